/*
 * Holds the pages of the help charts as constant data. A row's position, counted from 0, is the
 * number of its chart, so a row inserted or removed in the middle shifts all charts after it. A
 * row lists its pages in the order in which they are shown, and pages used by two charts are
 * constants defined ahead of the table. A page with only a number has a picture and no text.
 */
#include "ui/data/chart_pages.h"

namespace seirinki::XdGUI {
namespace {

// Some pages belong to two charts: in a fight they come later, by themselves.
constexpr ChartPage kAuto{123,
                          {"①の【オート】を選ぶと、全員が自分で戦います。",
                           "戦い方は、メニューの『戦略』にある『作戦』で変えられます。"}};
// Uses the same picture as `kAuto`, and the ② in the text refers to a mark in it. Both charts that
// contain this page show it right after `kAuto`.
constexpr ChartPage kRepeat{123,
                            {"②の【リピート】を選ぶと、それぞれが前回と同じ行動をします。"}};

// The text states rules of the battle in words: seven actions for one SP and at most three SP, so
// 21 actions fill an empty gauge. Nothing here links it to the battle's code, so both have to be
// changed together.
constexpr ChartPage kGauge{142,
                           {"７回行動すると、ＳＰが１溜まります。", "ＳＰは３まで溜められます。"}};
// Has the same picture as `kGauge`, so only the text changes between the two pages.
constexpr ChartPage kNewSkills{142,
                               {"ＳＰスキルは２系統あり、使うほど次の段階を覚えます。",
                                "条件を満たすと覚えるものもあります。"}};

}  // namespace

// clang-format off

constexpr Table<ChartPage> chart_pages{"chart_pages", {
    // CHART_MENU_TOP
    {{140, {"①のキャラを選ぶと、装備やスキルを変えられます。",
          "②のシステムには、ヘルプやオプションがあります。"}}},
    // CHART_TUBO
    {{126, {"エナジ壺は、いらない物をエナジエレメントに変えます。"}},
     {126, {"①で選んだ物が、②のポイントになります。",
          "１００ポイントで、エレメントが１個できます。",
          "珍しい物や、＋値の高い武具ほど、ポイントが多くなります。"}}},
    // CHART_HSHOUKAN
    {{134}},
    // CHART_RARE_BUGU
    {{127, {"町の装備屋に、強化された『レア武具』が並ぶことがあります。",
          "１個ずつしか買えないものもあります。"}}},
    // CHART_MAGIRU
    {{136}},
    // CHART_HYOUKAISITU
    {{143}},
    // CHART_JYUUSHOUKA
    {{144}},
    // CHART_MISSION
    {{128, {"条件を満たすと、報酬を１度だけ受け取れます。",
          "初級から極級まであり、級ごとに①のボーナス報酬もあります。",
          "②のボタンで、まとめて受け取れます。"}}},
    // CHART_BTL_PASS
    {{132}},
    // CHART_MBONUS
    {{139}},
    // CHART_MAP_WARP
    {{125, {"①で行き先を選ぶと、②で転移できます。",
          "ダンジョンからも出られます。",
          "物語の中では、転移できない時もあります。"}}},
    // CHART_ROULETTE
    {{129, {"カードを使ってルーレットを回すと、アイテムがもらえます。",
          "カードは、日付が変わると２枚ふえます。",
          "カードの枚数は、全セーブデータで共有されます。"}}},
    // CHART_AYASIYA
    {{138}},
    // CHART_AUTO_BTL
    {kAuto, kRepeat},
    // CHART_14
    {{121}},
    // CHART_BREAK
    {{142, {"行動するたびに『ＳＰゲージ』が溜まります。",
          "溜まったＳＰで、その人だけの『ＳＰスキル』が使えます。"}}, kGauge, kNewSkills},
    // CHART_BTL_START
    {{120, {"上の列で、①の次に並ぶ敵を先に倒せば、攻撃されずに済みます。",
          "②は、敵が次にすることと、それが届く範囲です。"}}, kAuto, kRepeat},
    // CHART_TAIKI
    {{133}},
    // CHART_BTMG
    {{130, {"戦闘では、①の印が敵の属性です。",
          "火の技は、風の敵によく効きます。ほかも、矢印のとおりです。"}}},
    // CHART_KOUCHOKU
    {{122, {"①の『硬直』が大きい技ほど、次の番が遅くなります。",
          "マイナスの技なら、早くなります。"}}},
    // CHART_HOSIBAN
    {{141}},
    // CHART_HENI
    {{124, {"『グラン』と付く敵は強く、動きが遅めです。",
          "『ラピド』と付く敵は動きが早く、ＨＰが低めです。",
          "どちらも、倒すとＥＸＰとＧＯＬＤを多くもらえます。"}}},
    // CHART_KANI_SELECT
    {{137, {"赤いマスが、攻撃の届く範囲です。",
          "敵やマスを選ぶと、ねらう場所を変えられます。"}}},
    // CHART_MAKAIZOU
    {{145}},
    // CHART_MGOUSEI
    {{146}},
    // CHART_25
    {{147}},
    // CHART_IMAKAIZOU
    {{148}},
    // CHART_27
    {{135}},
    // CHART_28
    {{149}},
    // CHART_HYOUSEI
    {{131}},
    // CHART_BREAK_MORE
    {kGauge, kNewSkills},
}};

}  // namespace seirinki::XdGUI

#include "data/texts/interface.h"

namespace seirinki::GDAT {

// clang-format off

constexpr List<std::string_view> sftKeyTbl{"sftKeyTbl", {
    "", "ﾒﾆｭｰ", "戻る", "キャンセル", "ﾏｯﾌﾟ", "戻る", "ﾀｲﾄﾙ", "限界", "単独", "ｽｷｯﾌﾟ", "次へ",
    "ｾｰﾌﾞ", "履歴", "",
}};

constexpr List<std::string_view> ask_str{"ask_str", {"いいえ", "は　い"}};

constexpr List<std::string_view> esc_ask_str{"esc_ask_str", {"離脱しない", "離脱する"}};

constexpr List<std::string_view> item_tab_str2{"item_tab_str2", {
    "消耗品", "武器", "防具", "装飾品", "貴重品",
}};

constexpr List<std::string_view> mayose_bairitu_str{"mayose_bairitu_str", {
    "無し", "半分", "標準", "２倍", "３倍",
}};

constexpr List<std::string_view> res_del_str{"res_del_str", {
    "本体データを削除", "外部ストレージのデータを削除", "キャンセル",
}};
constexpr List<std::string_view> res_down_str{"res_down_str", {
    "外部ストレージにダウンロード", "本体にダウンロード", "キャンセル",
}};
constexpr List<std::string_view> res_redown_str{"res_redown_str", {"再ダウンロード", "キャンセル"}};

constexpr List<std::string_view> gpad_opt_str{"gpad_opt_str", {
    "コントローラー使用", "決定/攻撃", "戻る/メニュー",
}};
constexpr List<std::string_view> gpad_opt_btn_str{"gpad_opt_btn_str", {
    "ボタンＡ", "ボタンＢ", "ボタンＣ", "ボタンＤ", "ボタンＥ", "ボタンＦ", "ボタンＧ", "ボタンＨ",
}};

constexpr List<std::string_view> num_str_large{"num_str_large", {
    "０", "１", "２", "３", "４", "５", "６", "７", "８", "９",
}};
constexpr List<std::string_view> num_str_small{"num_str_small", {
    "0", "1", "2", "3", "4", "5", "6", "7", "8", "9",
}};

constexpr List<std::string_view> minus_str{"minus_str", {"-", "－"}};
constexpr List<std::string_view> plus_str{"plus_str", {"+", "＋"}};

constexpr List<std::string_view> skl_err_str{"skl_err_str", {
    "",
    "ＥＰが足りません。",
    "ＳＰが足りません。",
    "対象が見つかりませんでした。",
    "使用できません。",
    "効果がありません。",
    "まだ効果が切れていません。",
    "すでに使用済みです。",
    "状態異常になっていません。",
    "ステータスアップしていません。",
    "使用回数が上限に達しました。",
    "ＨＰが足りません。",
    "ステータスダウンしていません。",
    "魔人化がクールタイム中のため使用できません。",
    "召喚された魔物がいないため使用できません。",
    "各魔物は１戦闘で１度だけ召喚できます。",
    "氷精がクールタイム中のため使用できません。",
    "魔改造では２個以上アイテムが必要です。",
}};

constexpr List<std::string_view> add_stat_str{"add_stat_str", {
    "最大ＨＰ", "最大ＥＰ", "ＳＴＲ", "ＶＩＴ", "ＭＮＤ", "ＭＤＥＦ", "ＡＧＬ",
}};

constexpr List<int> startOptionTbl{"startOptionTbl", {11, 31, 4, 27}};

constexpr Table<StartChoice> startOptionSetumei{"startOptionSetumei", {
    {
        {"『イージー』", "敵が弱く、不意打ちなどの危険が発生しない易しいモードです。"},
        {"『ノーマル』", "標準的な設定です。"},
        {"『ハード』", "敵が強く、レアドロップ率などがアップします。"},
        {"『ベリーハード』", "最高難易度で、激レアドロップ率などがアップします。"},
    },
    {
        {"『速度重視』", "負荷の高い処理を減らす事で、動作速度を向上させます。"},
        {"『標　準』", "標準的な設定です。"},
        {"『高品質』", "負荷は高くなりますが、グラフィックの質が向上します。"},
    },
    {
        {"『タップ操作(通常)』", "選択した場所にある程度障害物を避けながら移動します。"},
        {"『タップ操作(シンプル)』", "選択した場所に直線的に移動します。"},
        {"『パッド操作』", "画面左側に方向キー、右側に決定ボタンが表示されます。"},
        {"『パッド操作(大)』",
         "方向キーと決定ボタンが大きく表示されます。手の大きい方にオススメ。"},
        {"『パッド操作(小)』",
         "方向キーと決定ボタンが小さく表示されます。画面が大きいタブレット端末などでオススメ。"},
    },
    {
        {"『ゆっくり』", "会話中の文字を１文字ずつゆっくり表示します。"},
        {"『ふつう』", "会話中の文字を１文字ずつ普通の速度で表示します。"},
        {"『一度に』", "会話中の文字をパッと一度に表示します。"},
    },
}};

// clang-format on

}  // namespace seirinki::GDAT

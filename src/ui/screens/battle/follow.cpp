#include "ui/screens/battle/follow.h"

#include <utility>

#include "battle/commands/lists.h"
#include "battle/commands/menu.h"
#include "battle/commands/way.h"
#include "battle/flow/battlers.h"
#include "battle/flow/phases.h"
#include "battle/flow/target_cursor.h"
#include "battle/result/result_steps.h"
#include "battle/view/looked_at.h"
#include "party/roster.h"
#include "state/battler_marks.h"
#include "state/game_system.h"
#include "ui/data/help_charts.h"
#include "ui/framework/bridge.h"
#include "ui/framework/item_phase.h"

namespace seirinki::XdGUI {
namespace {

namespace phase = battle_phase;

// The layers of the battle screens. The tabs of a list are on the layer above the list.
constexpr int kMenuLayer = 0, kListLayer = 1, kTabLayer = 2, kPanelLayer = 3;
constexpr int kGameOverLayer = 4, kFoundLayer = 4;

enum class Shown { no, asleep, awake };

/// Choosing a command has several steps, which are phases of the battle (`btl_pha`), and each step
/// has a screen. Returns how the screen of a step is shown: awake during that step, asleep (hidden)
/// during later steps.
Shown step_shown(const GameLib& app, int step) {
    if (app.btl_pha == step) return Shown::awake;
    return came_by(app, step) ? Shown::asleep : Shown::no;
}

Shown menu_shown(const GameLib& app) {
    const bool asks = !app.btl_auto_flg_keep && IsBtlCommandDraw(app);
    return app.btl_pha == phase::command && !asks ? Shown::no : step_shown(app, phase::command);
}

void set_asleep(GameLib& app, int layer, bool asleep) {
    if (!Bridge::IsLayerRunning(app, layer) || Bridge::IsSleepLayer(app, layer) == asleep) return;
    asleep ? Bridge::XdGUISleep(app, layer) : Bridge::XdGUIWakeup(app, layer);
}

/// Opens, wakes, hides or closes the screens on these layers.
template <class Open>
void show(GameLib& app, std::initializer_list<int> layers, Shown shown, Open open) {
    const int first = *layers.begin();
    if (!Bridge::IsLayerRunning(app, first)) {
        if (shown == Shown::awake) open();
        return;
    }
    for (const int layer : layers) {
        if (shown == Shown::no) {
            Bridge::XdGUIEndLayer(app, layer);
        } else {
            set_asleep(app, layer, shown == Shown::asleep);
        }
    }
}

void open_menu(GameLib& app) {
    app.isBtlCommandMove = true;  // stays true until the buttons have slid in
    app.commandWait = 1;
    Bridge::XdGUIAdd(app, {.screen = EPrefab::Btl00_TOP,
                           .layer = kMenuLayer,
                           .phase = GetBtlTopMakeData(app, acting_battler(app), true)});
}

void open_items(GameLib& app) {
    constexpr int kBattleTabs = 1001;
    Bridge::XdGUIStack(app,
                       {.screen = EPrefab::Menu_ComTab, .layer = kTabLayer, .phase = kBattleTabs});
    Bridge::XdGUIAdd(app, {.screen = EPrefab::Menu01_item,
                           .layer = kListLayer,
                           .phase = ComposePhase(ItemPhase{.type = EItemView::Battle,
                                                           .itemId = remembered_choice(app)}),
                           .cname = "BattleItems"});
}

void open_skills(GameLib& app) {
    constexpr int kBreakTab = 6;
    const bool own = app.selBtl == choice::break_skill;
    Bridge::XdGUIStack(app, {.screen = EPrefab::Menu_ComTab,
                             .layer = kTabLayer,
                             .cname = own ? "BreakSkills_Tab" : "Btl_SkillTab"});
    Bridge::XdGUIAdd(
        app, {.screen = EPrefab::Menu02_skill,
              .layer = kListLayer,
              .phase = ComposePhase(SkillPhase{.charId = GetCharaID(app, acting_battler(app)),
                                               .type = own ? kBreakTab : 0,
                                               .skillId = remembered_choice(app),
                                               .isBattle = true}),
              .cname = "Btl_Skill"});
}

void open_formations(GameLib& app) {
    Bridge::XdGUIAdd(app, {.screen = EPrefab::Menu09_Jinkei,
                           .layer = kListLayer,
                           .param = {app.btl_jinkei_type},
                           .cname = "Btl_Jinkei"});
}

/// Shows the list of the current command. Only one list can be open at a time, because no command
/// has more than one.
void show_lists(GameLib& app) {
    constexpr std::pair<int, void (*)(GameLib&)> kLists[] = {{phase::item_list, open_items},
                                                             {phase::skill_list, open_skills},
                                                             {phase::formation, open_formations}};
    for (const auto& [step, open] : kLists) {
        const Shown shown = step_shown(app, step);
        if (shown == Shown::no) continue;
        return show(app, {kListLayer, kTabLayer}, shown, [&] { open(app); });
    }
    show(app, {kListLayer, kTabLayer}, Shown::no, [] {});
}

void show_back_button(GameLib& app, bool wanted) {
    const bool shown = app.sys->wk.menu_soft_key_draw;
    if (shown != wanted) wanted ? Bridge::BackBtn::Init(app, false) : Bridge::BackBtn::End(app);
}

/// Returns the help charts that can be due at the current step of a command.
std::initializer_list<int> charts_of(GameLib& app) {
    using namespace Info::Chart;
    static constexpr std::initializer_list<int> kMenu{CHART_BTL_START, CHART_HENI, CHART_JYUUSHOUKA,
                                                      CHART_AUTO_BTL};
    static constexpr std::initializer_list<int> kSkills{CHART_BTMG, CHART_KOUCHOKU};
    static constexpr std::initializer_list<int> kBreakSkills{CHART_BREAK, CHART_BREAK_MORE};
    static constexpr std::initializer_list<int> kAim{CHART_KANI_SELECT};
    switch (app.btl_pha) {
        case phase::command:
            return app.isBtlCommandMove || menu_shown(app) != Shown::awake
                       ? std::initializer_list<int>{}
                       : kMenu;
        case phase::skill_list:
            return app.selBtl == choice::break_skill ? kBreakSkills : kSkills;
        case phase::choose_enemy:  // choosing a single target needs no explanation
            return BtlAtkRangeTyepGet(app) == CursorKind::free ? std::initializer_list<int>{}
                                                               : kAim;
        default:
            return {};
    }
}

/// Opens a help chart if one is due. The battle waits until the player has read it. Only one chart
/// is shown per battle.
void BtlChartSet(GameLib& app) {
    if (app.has_explained || app.sys->BtlPlyCommandCtrl) return;
    const int character = GetCharaID(app, acting_battler(app));
    for (const int chart : charts_of(app)) {
        app.isBtlChartDraw = Info::Chart::ChartDrawChk(app, -1, chart, character);
        if (app.isBtlChartDraw) return;
    }
}

/// Returns the screen that the current step of the result shows over the panels, or `EPrefab::None`
/// if there is none.
Opening detail_of_result(const GameLib& app) {
    constexpr int kDropped = 19;
    switch (app.selPha) {
        case result_step::shows_formations:
            return {.screen = EPrefab::Btl07_Result_Jinkei, .layer = kListLayer};
        case result_step::shows_items:
            return {.screen = EPrefab::Btl07_Result01,
                    .layer = kListLayer,
                    .phase = app.getItem_pack_cnt,
                    .param = {0, kDropped}};
        default:
            return {.screen = EPrefab::None};
    }
}

/// Replaces the other battle screens with the result. The details of found items are shown over it.
void show_result(GameLib& app) {
    constexpr int kFadeSteps = 6;
    if (Bridge::IsContainPrefab(app, EPrefab::Btl00_BASE)) {
        Bridge::SetFadeSpeed(app, kFadeSteps);
        Bridge::XdGUIChange(app, {.screen = EPrefab::Btl07_Result,
                                  .layer = kMenuLayer,
                                  .trans = ETransition::FadeLayer});
        Bridge::XdGUIEndLayer(app, kPanelLayer);
    }
    const Opening detail = detail_of_result(app);
    if (detail.screen != EPrefab::None && !Bridge::IsContainPrefab(app, detail.screen)) {
        Bridge::XdGUIAdd(app, detail);
    }
    const bool details = app.selView != 0;
    for (const int layer : {kMenuLayer, kListLayer}) set_asleep(app, layer, details);
    show(app, {kFoundLayer, kFoundLayer + 1}, details ? Shown::awake : Shown::no, [&] {
        Bridge::XdGUIStack(
            app,
            {.screen = EPrefab::Menu_ComTab, .layer = kFoundLayer + 1, .cname = "FoundGoodsTabs"});
        Bridge::XdGUIAdd(
            app, {.screen = EPrefab::Menu01_item, .layer = kFoundLayer, .cname = "FoundGoods"});
    });
    show_back_button(app, details);
}

/// Shows the choices after a defeat. The screen with the party's panels is only put to sleep,
/// because the battle may continue.
void show_game_over(GameLib& app, bool over) {
    set_asleep(app, kPanelLayer, over);
    const bool asks = over && !app.efe_draw_flg;
    show(app, {kGameOverLayer}, asks ? Shown::awake : Shown::no, [&] {
        Bridge::XdGUIAdd(app, {.screen = EPrefab::Btl03_GameOver, .layer = kGameOverLayer});
    });
}

}  // namespace

void follow_battle(GameLib& app) {
    if (!Bridge::has_screen(app, EPrefab::Btl00_BASE)) return;
    const bool over = app.gamPha == kPhaseGameOver;
    if (app.gamPha != kPhaseBattle && !over) return Bridge::XdGUIEnd(app);
    if (!Bridge::IsActive(app)) {
        Bridge::XdGUIBegin(app, {.screen = EPrefab::Btl00_BASE, .layer = kPanelLayer});
    }
    if (app.btl_pha == phase::result) return show_result(app);
    keep_early_directions(app);
    show_game_over(app, over);
    show(app, {kMenuLayer}, menu_shown(app), [&] { open_menu(app); });
    show_lists(app);
    show_back_button(app, leads_back(app) || looked_at(app) >= 0);
    if (!app.isBtlChartDraw) BtlChartSet(app);
}

}  // namespace seirinki::XdGUI

#include "ui/screens/battle/phase_sync.h"

#include <utility>

#include "battle/commands/item_skill_lists.h"
#include "battle/commands/menu.h"
#include "battle/commands/phase_history.h"
#include "battle/flow/battlers.h"
#include "battle/flow/phases.h"
#include "battle/flow/target_cursor.h"
#include "battle/result/result_steps.h"
#include "battle/view/inspected_enemy.h"
#include "party/roster.h"
#include "state/battler_flags.h"
#include "state/game_system.h"
#include "ui/data/help_charts.h"
#include "ui/framework/bridge.h"
#include "ui/framework/item_phase.h"
#include "ui/screens/party/tab_bar.h"

namespace seirinki::XdGUI {
namespace {

namespace phase = battle_phase;

// The layers of the battle screens. The tabs of a list are on the layer above the list.
constexpr int kMenuLayer = 0, kListLayer = 1, kTabLayer = 2, kPanelLayer = 3;
constexpr int kGameOverLayer = 4, kFoundItemsLayer = 4, kFoundItemsTabLayer = 5;

enum class LayerState { closed, asleep, awake };

/// Choosing a command has several steps, which are phases of the battle (`btl_pha`), and each step
/// has a screen. Returns how the screen of a step is shown: awake during that step, asleep (hidden)
/// during later steps.
LayerState step_state(const GameLib& app, int step) {
    if (app.btl_pha == step) return LayerState::awake;
    return came_through_phase(app, step) ? LayerState::asleep : LayerState::closed;
}

LayerState menu_state(const GameLib& app) {
    const bool needs_command = !app.btl_auto_flg_keep && IsBtlCommandDraw(app);
    if (app.btl_pha == phase::command && !needs_command) return LayerState::closed;
    return step_state(app, phase::command);
}

void set_asleep(GameLib& app, int layer, bool asleep) {
    if (!Bridge::IsLayerRunning(app, layer) || Bridge::IsSleepLayer(app, layer) == asleep) return;
    if (asleep) {
        Bridge::XdGUISleep(app, layer);
    } else {
        Bridge::XdGUIWakeup(app, layer);
    }
}

/// Opens, wakes, hides or closes the screens on these layers. `open` opens all of them together.
template <class Open>
void set_layer_state(GameLib& app, std::initializer_list<int> layers, LayerState state, Open open) {
    const bool are_open = Bridge::IsLayerRunning(app, *layers.begin());
    if (!are_open) {
        if (state == LayerState::awake) open();
        return;
    }
    for (const int layer : layers) {
        if (state == LayerState::closed) {
            Bridge::XdGUIEndLayer(app, layer);
        } else {
            set_asleep(app, layer, state == LayerState::asleep);
        }
    }
}

void open_menu(GameLib& app) {
    constexpr bool kIsTurnStart = true;
    app.isBtlCommandMove = true;  // stays true until the buttons have slid in
    app.commandWait = 1;          // ignore direction keys that are still held down from earlier
    Bridge::XdGUIAdd(app, {.screen = EPrefab::Btl00_TOP,
                           .layer = kMenuLayer,
                           .phase = GetBtlTopMakeData(app, acting_battler(app), kIsTurnStart)});
}

void open_items(GameLib& app) {
    // The tabs are only queued here. They open together with the list.
    Bridge::XdGUIStack(app, {.screen = EPrefab::Menu_ComTab,
                             .layer = kTabLayer,
                             .phase = static_cast<int>(ECall::BattleItem)});
    Bridge::XdGUIAdd(app, {.screen = EPrefab::Menu01_item,
                           .layer = kListLayer,
                           .phase = ComposePhase(ItemPhase{.type = EItemView::Battle,
                                                           .itemId = remembered_choice(app)}),
                           .cname = "BattleItems"});
}

void open_skills(GameLib& app) {
    const bool is_break_list = app.selBtl == menu_command::break_skill;
    // The tabs are only queued here. They open together with the list.
    Bridge::XdGUIStack(app, {.screen = EPrefab::Menu_ComTab,
                             .layer = kTabLayer,
                             .cname = is_break_list ? "BreakSkills_Tab" : "Btl_SkillTab"});
    Bridge::XdGUIAdd(
        app, {.screen = EPrefab::Menu02_skill,
              .layer = kListLayer,
              .phase = ComposePhase(SkillPhase{
                  .charId = GetCharaID(app, acting_battler(app)),
                  .type = is_break_list ? SkillPhase::break_skills : SkillPhase::energy_skills,
                  .skillId = remembered_choice(app),
                  .isBattle = true}),
              .cname = "Btl_Skill"});
}

void open_found_item_details(GameLib& app) {
    // The tabs are only queued here. They open together with the list.
    Bridge::XdGUIStack(
        app,
        {.screen = EPrefab::Menu_ComTab, .layer = kFoundItemsTabLayer, .cname = "FoundGoodsTabs"});
    Bridge::XdGUIAdd(
        app, {.screen = EPrefab::Menu01_item, .layer = kFoundItemsLayer, .cname = "FoundGoods"});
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
        const LayerState state = step_state(app, step);
        if (state == LayerState::closed) continue;
        return set_layer_state(app, {kListLayer, kTabLayer}, state, [&] { open(app); });
    }
    set_layer_state(app, {kListLayer, kTabLayer}, LayerState::closed, [] {});
}

void show_back_button(GameLib& app, bool visible) {
    const bool is_visible = app.sys->wk.menu_soft_key_draw;
    if (visible == is_visible) return;
    if (visible) {
        Bridge::BackBtn::Init(app);
    } else {
        Bridge::BackBtn::End(app);
    }
}

/// Returns the help charts that can be due at the current step of a command.
std::initializer_list<int> help_charts_for_phase(GameLib& app) {
    using namespace Info::Chart;
    static constexpr std::initializer_list<int> kMenu{CHART_BTL_START, CHART_HENI, CHART_JYUUSHOUKA,
                                                      CHART_AUTO_BTL};
    static constexpr std::initializer_list<int> kSkills{CHART_BTMG, CHART_KOUCHOKU};
    static constexpr std::initializer_list<int> kBreakSkills{CHART_BREAK, CHART_BREAK_MORE};
    static constexpr std::initializer_list<int> kTargeting{CHART_KANI_SELECT};
    switch (app.btl_pha) {
        case phase::command:
            if (app.isBtlCommandMove || menu_state(app) != LayerState::awake) return {};
            return kMenu;
        case phase::skill_list:
            return app.selBtl == menu_command::break_skill ? kBreakSkills : kSkills;
        case phase::choose_enemy_target:  // choosing a single target needs no explanation
            if (BtlAtkRangeTyepGet(app) == CursorKind::any_area) return {};
            return kTargeting;
        default:
            return {};
    }
}

/// Opens a help chart if one is due. The battle waits until the player has read it. Only one chart
/// is shown per battle.
void BtlChartSet(GameLib& app) {
    constexpr int kAllLayers = -1;
    const bool is_played_automatically = app.sys->BtlPlyCommandCtrl != nullptr;
    if (app.has_shown_tutorial || is_played_automatically) return;
    const int character = GetCharaID(app, acting_battler(app));
    for (const int chart : help_charts_for_phase(app)) {
        app.isBtlChartDraw = Info::Chart::ChartDrawChk(app, kAllLayers, chart, character);
        if (app.isBtlChartDraw) return;
    }
}

/// Returns the screen that the current step of the result shows over the panels, or `EPrefab::None`
/// if there is none.
ScreenRequest result_detail_screen(const GameLib& app) {
    switch (app.selPha) {
        case result_step::new_formations:
            return {.screen = EPrefab::Btl07_Result_Jinkei, .layer = kListLayer};
        case result_step::found_items:
            return {.screen = EPrefab::Btl07_Result01, .layer = kListLayer};
        default:
            return {.screen = EPrefab::None};
    }
}

/// Replaces the screens of the battle with the panels of the result.
void open_result(GameLib& app) {
    constexpr int kFadeSteps = 6;
    Bridge::SetFadeSpeed(app, kFadeSteps);
    Bridge::XdGUIChange(
        app,
        {.screen = EPrefab::Btl07_Result, .layer = kMenuLayer, .trans = ETransition::FadeLayer});
    Bridge::XdGUIEndLayer(app, kPanelLayer);
}

/// Shows the current step of the result. The details of found items hide the other screens.
void show_result(GameLib& app) {
    const bool is_battle_shown = Bridge::IsContainPrefab(app, EPrefab::Btl00_BASE);
    if (is_battle_shown) open_result(app);
    const ScreenRequest detail = result_detail_screen(app);
    if (detail.screen != EPrefab::None && !Bridge::IsContainPrefab(app, detail.screen)) {
        Bridge::XdGUIAdd(app, detail);
    }
    const bool shows_item_details = app.selView != 0;
    for (const int layer : {kMenuLayer, kListLayer}) set_asleep(app, layer, shows_item_details);
    set_layer_state(app, {kFoundItemsLayer, kFoundItemsTabLayer},
                    shows_item_details ? LayerState::awake : LayerState::closed,
                    [&] { open_found_item_details(app); });
    show_back_button(app, shows_item_details);
}

/// Shows the choices after a defeat. The screen with the party's panels is only put to sleep,
/// because the battle may continue.
void show_game_over(GameLib& app, bool is_game_over) {
    set_asleep(app, kPanelLayer, is_game_over);
    const bool has_screen_effect = app.efe_draw_flg != 0;
    const bool shows_choices = is_game_over && !has_screen_effect;
    set_layer_state(
        app, {kGameOverLayer}, shows_choices ? LayerState::awake : LayerState::closed, [&] {
            Bridge::XdGUIAdd(app, {.screen = EPrefab::Btl03_GameOver, .layer = kGameOverLayer});
        });
}

}  // namespace

void update_battle_screens(GameLib& app) {
    if (!Bridge::has_screen(app, EPrefab::Btl00_BASE)) return;
    const bool is_game_over = app.gamPha == kPhaseGameOver;
    if (app.gamPha != kPhaseBattle && !is_game_over) return Bridge::XdGUIEnd(app);
    if (!Bridge::IsActive(app)) {
        Bridge::XdGUIBegin(app, {.screen = EPrefab::Btl00_BASE, .layer = kPanelLayer});
    }
    if (app.btl_pha == phase::result) return show_result(app);
    buffer_early_directions(app);
    show_game_over(app, is_game_over);
    set_layer_state(app, {kMenuLayer}, menu_state(app), [&] { open_menu(app); });
    show_lists(app);
    show_back_button(app, can_go_back(app) || tapped_enemy(app) >= 0);
    if (!app.isBtlChartDraw) BtlChartSet(app);
}

}  // namespace seirinki::XdGUI

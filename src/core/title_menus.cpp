/*
 * Runs the menus that open over the title. Help, options and load share one table and have two
 * phases each: the opening phase starts the screen and moves gamPha on, and the shown phase draws
 * the background until the bridge is no longer active. The settings for a new game do both in one
 * function and use startOptionIdx to tell whether their screen still has to be opened.
 */
#include "core/title_menus.h"

#include <algorithm>
#include <utility>

#include "core/field_phases.h"
#include "core/phases.h"
#include "core/title_background.h"
#include "core/title_screen.h"
#include "menu/menu_background.h"
#include "state/game_lib.h"
#include "ui/data/start_options.h"
#include "ui/framework/bridge.h"
#include "ui/framework/item_phase.h"
#include "ui/screens/system/system_tab.h"

namespace seirinki {
namespace {

namespace Bridge = XdGUI::Bridge;
namespace SystemTabPha = XdGUI::SystemTabPha;

struct TitleMenu {
    int opening_phase, shown_phase;  ///< the two phases of the menu
    int page;
    int choice;  ///< the choice on the title that opens it
};
constexpr TitleMenu kMenus[] = {
    {kPhaseHelp, kPhaseHelpShown, SystemTabPha::HelpOnly, title_choice::help},
    {kPhaseOptions, kPhaseOptionsShown, SystemTabPha::OptionOnly, title_choice::options},
    {kPhaseLoad, kPhaseLoadShown, SystemTabPha::LoadOnly, title_choice::load},
};

// Searches both phase columns, so it works before and after gamPha changes. The phase must be in
// kMenus, because the result is dereferenced directly.
const TitleMenu& menu_for_phase(int phase) {
    return *std::ranges::find_if(kMenus, [phase](const TitleMenu& menu) {
        return menu.opening_phase == phase || menu.shown_phase == phase;
    });
}

int return_to_title(GameLib& app, int choice) {
    // place_cursor takes this value when the title resets its menu, and sets it back to -1.
    app.returnPadCursor = static_cast<std::int16_t>(choice);
    app.title_jump = 0;
    app.menuBackFadeTime = 0;
    draw_title(app);
    app.gamPha = kPhaseTitleReturn;
    return kNoNextPhase;
}

/// Draws the title with the menu background over it.
void draw_menu_over_title(GameLib& app) {
    // Counts down to 0 while the menu fades in, and up to -1 while it fades out.
    std::int16_t& fade_time = app.menuBackFadeTime;
    constexpr int kFadedIn = 0, kFadedOut = -1;
    // changeNextPhasePhaTit starts the count at 8, so the title is drawn for eight calls (8 to 1)
    // and left out from the ninth.
    if (fade_time != kFadedIn) draw_title(app);
    draw_menu_back(app, menu_sky_alpha(fade_time));
    if (fade_time > kFadedIn) --fade_time;
    // Stops at -1, not 0: -4 becomes -1 after three calls, and the title stays visible until
    // return_to_title clears the count.
    if (fade_time < kFadedOut) ++fade_time;
}

}  // namespace

int open_title_menu(GameLib& app) {
    constexpr int kFadeSpeed = 10;
    // gamPha stays unchanged while another screen is active, so the opening is only postponed.
    if (Bridge::IsActive(app)) return kNoNextPhase;
    const TitleMenu& menu = menu_for_phase(app.gamPha);
    if (!XdGUI::has_system_page(app, menu.page)) return return_to_title(app, menu.choice);
    Bridge::SetFadeSpeed(app, kFadeSpeed);
    Bridge::XdGUIBegin(app, {.screen = XdGUI::EPrefab::MenuSystemTab,
                             .layer = 4,
                             .phase = menu.page,
                             .trans = XdGUI::ETransition::FadeLayer});
    app.gamPha = menu.shown_phase;
    return menu.shown_phase;
}

int run_title_menu(GameLib& app) {
    if (!Bridge::IsActive(app)) return return_to_title(app, menu_for_phase(app.gamPha).choice);
    draw_menu_over_title(app);
    return kNoNextPhase;
}

int run_new_game_settings(GameLib& app) {
    namespace Start = XdGUI::Info::Start;
    constexpr int kFadeSpeed = 10;
    if (app.startOptionIdx == Start::closed) {
        Start::Begin(app);
        Bridge::SetFadeSpeed(app, kFadeSpeed);
        Bridge::XdGUIBegin(app, {.screen = XdGUI::EPrefab::Title06_newgame00,
                                 .trans = XdGUI::ETransition::FadeLayer});
    }
    if (Bridge::IsActive(app)) {
        draw_menu_over_title(app);
        return kNoNextPhase;
    }
    // Resetting the index lets the next visit open the screen again. Any result except confirmed
    // leads back to the title.
    const bool is_confirmed = std::exchange(app.startOptionIdx, Start::closed) == Start::confirmed;
    return is_confirmed ? start_new_game(app) : return_to_title(app, title_choice::new_game);
}

}  // namespace seirinki

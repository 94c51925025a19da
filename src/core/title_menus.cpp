#include "core/title_menus.h"

#include <algorithm>
#include <utility>

#include "core/field_phases.h"
#include "core/phases.h"
#include "core/title_back.h"
#include "menu/menu_ground.h"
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
    int opens, shown;  ///< the two phases of the menu
    int page;
    int choice;  ///< the choice on the title that opens it
};
constexpr TitleMenu kMenus[] = {
    {kPhaseHelp, kPhaseHelpShown, SystemTabPha::HelpOnly, 4},
    {kPhaseOptions, kPhaseOptionsShown, SystemTabPha::OptionOnly, 3},
    {kPhaseLoad, kPhaseLoadShown, SystemTabPha::LoadOnly, 2},
};

const TitleMenu& menu_of(int phase) {
    return *std::ranges::find_if(kMenus, [phase](const TitleMenu& menu) {
        return menu.opens == phase || menu.shown == phase;
    });
}

int draw_title_again(GameLib& app, int choice) {
    app.returnPadCursor = static_cast<std::int16_t>(choice);
    app.title_jump = 0;
    app.menuBackFadeTime = 0;
    draw_title(app);
    app.gamPha = kPhaseTitleAgain;
    return kWait;
}

/// Draws the title with the menu background over it.
void draw_ground(GameLib& app) {
    std::int16_t& fade = app.menuBackFadeTime;
    if (fade != 0) draw_title(app);
    draw_menu_back(app, menu_ground_alpha(fade));
    if (fade > 0) --fade;
    // The fade-out stops at -1, so that the title stays visible until the screens have closed.
    if (fade < -1) ++fade;
}

}  // namespace

int open_title_menu(GameLib& app) {
    constexpr int kFadeSpeed = 10;
    if (Bridge::IsActive(app)) return kWait;
    const TitleMenu& menu = menu_of(app.gamPha);
    if (!XdGUI::has_system_page(app, menu.page)) return draw_title_again(app, menu.choice);
    Bridge::SetFadeSpeed(app, kFadeSpeed);
    Bridge::XdGUIBegin(app, {.screen = XdGUI::EPrefab::MenuSystemTab,
                             .layer = 4,
                             .phase = menu.page,
                             .trans = XdGUI::ETransition::FadeLayer});
    app.gamPha = menu.shown;
    return menu.shown;
}

int title_menu(GameLib& app) {
    if (!Bridge::IsActive(app)) return draw_title_again(app, menu_of(app.gamPha).choice);
    draw_ground(app);
    return kWait;
}

int start_settings(GameLib& app) {
    namespace Start = XdGUI::Info::Start;
    constexpr int kFadeSpeed = 10;
    if (app.startOptionIdx == Start::closed) {
        Start::Begin(app);
        Bridge::SetFadeSpeed(app, kFadeSpeed);
        Bridge::XdGUIBegin(app, {.screen = XdGUI::EPrefab::Title06_newgame00,
                                 .trans = XdGUI::ETransition::FadeLayer});
    }
    if (Bridge::IsActive(app)) {
        draw_ground(app);
        return kWait;
    }
    const bool begins = std::exchange(app.startOptionIdx, Start::closed) == Start::confirmed;
    return begins ? new_game(app) : draw_title_again(app, 0);
}

}  // namespace seirinki

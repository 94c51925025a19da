#include "ui/screens/records/menu_key.h"

#include "field/actors/field_menu.h"
#include "state/game_lib.h"
#include "state/input.h"
#include "ui/framework/pages.h"
#include "ui/framework/sound.h"

namespace seirinki::XdGUI {

bool is_over_field(const GameLib& app) { return app.mnuFlg == kScreenOverField; }

void change_to_menu(GameLib& app) {
    Bridge::Sound::PlaySe(app, ESound::OK);
    Bridge::change_all_pages(app, {.screen = EPrefab::Menu00_TOP, .layer = 0});
    // The screens over the field have a phase and a fade of their own. The menu runs in the phase
    // of the field, which `bk_gamPha` contains, and fades by itself.
    app.gamPha = app.bk_gamPha;
    app.back_fade_flg = 0;
    TopMenuDataInit(app);
    app.menuBackFadeTime = 0;  // the menu's background is already visible
}

}  // namespace seirinki::XdGUI

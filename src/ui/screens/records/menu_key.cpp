#include "ui/screens/records/menu_key.h"

#include "field/actors/field_menu.h"
#include "state/game_lib.h"
#include "state/input.h"
#include "ui/framework/pages.h"
#include "ui/framework/sound.h"

namespace seirinki::XdGUI {
namespace {

/// Puts the menu in the place of all that lies over the field.
void change_to_menu(GameLib& app) {
    Bridge::change_all_pages(app, {.screen = EPrefab::Menu00_TOP, .layer = 0});
    app.gamPha = app.bk_gamPha;
    app.back_fade_flg = 0;
    TopMenuDataInit(app);
    app.menuBackFadeTime = 0;  // its ground stands already
}

}  // namespace

std::unique_ptr<UiSoftButton> menu_key(GameLib& app, const Mapper& screen) {
    auto key = std::make_unique<UiSoftButton>(app);
    key->Initialize(screen.child("soft_button_R2"));
    key->SetText("メニューへ");
    key->Hide(app.mnuFlg != kScreenOverField);
    key->OnClickAction = [&app] {
        Bridge::Sound::PlaySe(app, ESound::OK);
        change_to_menu(app);
    };
    return key;
}

}  // namespace seirinki::XdGUI

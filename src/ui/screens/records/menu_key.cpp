#include "ui/screens/records/menu_key.h"

#include "field/actors/field_menu.h"
#include "state/game_lib.h"
#include "state/input.h"
#include "ui/framework/pages.h"
#include "ui/framework/sound.h"

namespace seirinki::XdGUI {

std::unique_ptr<UiSoftButton> menu_key(GameLib& app, const Mapper& screen) {
    auto key = std::make_unique<UiSoftButton>(app);
    key->Initialize(screen.child("soft_button_R2"));
    key->SetText("メニューへ");
    key->Hide(app.mnuFlg != kScreenOverField);
    key->OnClickAction = [&app] {
        Bridge::Sound::PlaySe(app, ESound::OK);
        Bridge::change_all_pages(app, {.screen = EPrefab::Menu00_TOP, .layer = 0});
        change_to_menu(app);
    };
    return key;
}

}  // namespace seirinki::XdGUI

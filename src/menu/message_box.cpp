#include "menu/message_box.h"

#include "input/key_masks.h"
#include "state/game_lib.h"

namespace seirinki {

void dialog(GameLib& app, std::string_view text) {
    if (!app.dialogFlg) app.dialogFlg = 1;
    _setSoftLabel(app, 0, "", 0);
    _setSoftLabel(app, 1, "", 0);
    app.diaStr = text;
    app.joy_wait = 5;
    app.diaTim = app.sysTim;
    app.dialogAniTime = 0;
}

}  // namespace seirinki

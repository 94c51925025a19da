#include "menu/message_box.h"

#include "input/key_masks.h"
#include "state/game_lib.h"

namespace seirinki {

void dialog(GameLib& app, std::string_view text) {
    constexpr int kDefaultKind = 1, kIgnoredInputFrames = 5;
    if (!app.dialogFlg) app.dialogFlg = kDefaultKind;
    for (const int side : {0, 1}) _setSoftLabel(app, side, "", 0);  // clears both labels
    app.diaStr = text;
    app.joy_wait = kIgnoredInputFrames;
    app.diaTim = app.sysTim;  // counts the frames while the box is open
    app.dialogAniTime = 0;
}

}  // namespace seirinki

#include "battle/view/connect.h"

#include "battle/flow/battlers.h"
#include "battle/view/animations.h"
#include "battle/view/background.h"
#include "battle/view/battlers.h"
#include "battle/view/frame.h"
#include "battle/view/models.h"
#include "battle/view/object_changes.h"
#include "effects/battle_effects.h"
#include "render/images.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

/// The ground, and the sheet with digits and icons. Models of fighters come one by one.
bool load_scene(GameLib& app) {
    choose_background(app);
    image_ptn_set_name_png(app, "set", 44, "sys01_ptn", 262, 6);
    return true;
}

/// The party comes running from behind.
void step_in(GameLib& app, int idx) {
    constexpr int kFrames = 20;
    constexpr float kBehind = -5;
    const auto& row = app.btl_chr_pos_dat[idx];
    const auto& scale = app.btl_chr_scale[idx];
    BtlObjTransformReset(app, idx, kBehind, {scale[0], scale[1], scale[2]});
    BtlObjPositionChgReq(app, idx, {row[0], row[1], row[2]}, kFrames, 0, Ease::out);
    BtlPlyAnimationSet(app, idx, party_motion::start);
}

void open(GameLib& app) {
    const int members = BtlPlayerMaxGet(app);
    constexpr int kSmallParty = 5;
    AllUpdateEnemyHPOffset(app);
    BtlCameraSet(app, members < kSmallParty);
    for (int idx = 0; idx < members; ++idx) step_in(app, idx);
}

void draw(GameLib& app) {
    run_object_changes(app);
    run_animations(app);
    BtlChrAutoMotionSpdReset(app);
    btl_main_draw(app);
}

void close(GameLib& app) {
    BtlPlyObjLayerAllOff(app);
    BtlEmyObjVisibleCamera(app);
    hide_background(app);
}

void fade(GameLib& app, int idx, int opacity, int frames) {
    BtlObjAlphaChangeReq(app, idx, opacity, frames, 0);
}

}  // namespace

void connect_battle_view(gameSystem& sys) {
    sys.BtlPlyObjLoad = [](GameLib& app, int position, bool) { BtlPlyObjLoad(app, position); };
    sys.stage.load_scene = load_scene;
    sys.stage.load_enemy = BtlEmyObjLoad;
    sys.stage.open = open;
    sys.stage.draw = draw;
    sys.stage.close = close;
    sys.stage.animate_party = BtlPlyAnimationSet;
    sys.stage.animate_enemy = BtlEmyAnimationSet;
    sys.stage.stop_party = BtlPlyAnimationStop;
    sys.stage.fade = fade;
}

}  // namespace seirinki

#include "battle/view/connect.h"

#include "battle/view/animations.h"
#include "battle/view/frame.h"
#include "battle/view/models.h"
#include "battle/view/object_changes.h"
#include "battle/view/scene.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

void draw(GameLib& app) {
    run_object_changes(app);
    run_animations(app);
    BtlChrAutoMotionSpdReset(app);
    btl_main_draw(app);
}

void fade(GameLib& app, int idx, int opacity, int frames) {
    BtlObjAlphaChangeReq(app, idx, opacity, frames, 0);
}

}  // namespace

void connect_battle_view(gameSystem& sys) {
    sys.BtlPlyObjLoad = [](GameLib& app, int position, bool) { BtlPlyObjLoad(app, position); };
    sys.stage.load_scene = load_battle_scene;
    sys.stage.load_enemy = [](GameLib& app, int idx, int area) { BtlEmyObjLoad(app, idx, area); };
    sys.stage.open = open_battle_scene;
    sys.stage.draw = draw;
    sys.stage.close = leave_battle_scene;
    sys.stage.animate_party = [](GameLib& app, int who, int motion) {
        BtlPlyAnimationSet(app, who, motion);
    };
    sys.stage.animate_enemy = BtlEmyAnimationSet;
    sys.stage.stop_party = [](GameLib& app, int who, int motion) {
        BtlPlyAnimationStop(app, who, motion);
    };
    sys.stage.fade = fade;
}

}  // namespace seirinki

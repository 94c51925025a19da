#include "battle/actions/poses.h"

#include "battle/battler_marks.h"
#include "battle/flow/battlers.h"
#include "battle/positions.h"
#include "render/models.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

/// Motions of the party, by their number in `GDAT::anime_name_tbl`, and one of the enemies.
constexpr int kDamage = 6, kDying = 7, kAttack = 9, kPoseOff = 25, kEnemyAttack = 3;

}  // namespace

void BtlChrStatusMotionChk(GameLib& app, int idx) {
    if (!IsBtlChr(app, idx)) return;
    const bool weak = (app.btl_chr_stat[idx] & ailment::weak_pose) ||
                      app.btl_chr_hp[idx] < app.btl_chr_hp_max[idx] / 5;
    const auto& stage = app.sys->stage;
    (weak ? stage.animate_party : stage.stop_party)(app, idx, kDying);

    constexpr int kHolds = mark::guards | mark::covers_all | mark::covers_front;
    int& marks = app.btl_chr_flg[idx];
    if (!(marks & mark::guard_command) || (marks & kHolds)) return;
    marks &= ~mark::guard_command;
    stage.animate_party(app, idx, kPoseOff);
}

void play_attack(GameLib& app, int idx) {
    if (IsBtlChr(app, idx)) {
        app.sys->stage.animate_party(app, idx, kAttack);
    } else {
        app.sys->stage.animate_enemy(app, idx - app.btl_ply_max, kEnemyAttack);
    }
}

void play_hurt(GameLib& app, int idx) {
    if (IsBtlChr(app, idx)) app.sys->stage.animate_party(app, idx, kDamage);
}

void turn_forward(GameLib& app, int idx) {
    app.btl_chr_vector[idx] = 0;
    const auto& scale = app.btl_chr_scale[idx];
    M_postScale(app, BtlChrObjIdxGet(app, idx), scale[0], scale[1], scale[2]);
}

}  // namespace seirinki

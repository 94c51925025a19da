/*
 * Chooses the animations that match a battler's HP, ailments and flags, and passes them to the
 * stage. Party members and enemies go through separate stage calls, and enemies are numbered from
 * 0 there.
 */
#include "battle/actions/poses.h"

#include "battle/flow/battlers.h"
#include "battle/motions.h"
#include "state/battler_flags.h"
#include "state/game_system.h"

namespace seirinki {

void BtlChrStatusMotionChk(GameLib& app, int idx) {
    if (!IsBtlChr(app, idx)) return;
    // Integer division rounds the limit down: with 104 maximum HP it is 20, so 19 HP counts as low
    // and 20 does not.
    const bool has_low_hp = app.btl_chr_hp[idx] < app.btl_chr_hp_max[idx] / 5;
    const bool is_weak = has_low_hp || (app.btl_chr_stat[idx] & ailment::common_ailments);
    const auto& stage = app.sys->stage;
    if (app.btl_chr_hp[idx] > 0) stage.stop_party_animation(app, idx, party_motion::death);
    if (is_weak) {
        stage.animate_party(app, idx, party_motion::weak);
    } else {
        stage.stop_party_animation(app, idx, party_motion::weak);
    }

    constexpr int kGuardingFlags =
        battler_flag::guarding | battler_flag::covers_all | battler_flag::covers_front;
    // Leave the guarding pose once the battler no longer guards.
    int& flags = app.btl_chr_flg[idx];
    // `guard_command` remembers that the pose is still shown. Clearing it below makes `pose_off`
    // play once instead of on every call.
    if (!(flags & battler_flag::guard_command) || (flags & kGuardingFlags)) return;
    flags &= ~battler_flag::guard_command;
    stage.animate_party(app, idx, party_motion::pose_off);
}

void play_attack_animation(GameLib& app, int idx) {
    if (IsBtlChr(app, idx)) {
        app.sys->stage.animate_party(app, idx, party_motion::attack);
    } else {
        app.sys->stage.animate_enemy(app, idx - app.btl_ply_max, enemy_motion::attack);
    }
}

void play_party_damage_animation(GameLib& app, int idx) {
    if (IsBtlChr(app, idx)) app.sys->stage.animate_party(app, idx, party_motion::damage);
}

void face_opponents(GameLib& app, int idx) {
    app.btl_chr_vector[idx] = 0;
    app.sys->stage.update_direction(app, idx);
}

}  // namespace seirinki

#include "battle/view/held_poses.h"

#include "battle/flow/battlers.h"
#include "battle/positions.h"
#include "battle/view/animations.h"
#include "effects/battle_effects.h"
#include "render/models.h"
#include "runtime/animator.h"
#include "state/game_lib.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

/// Returns the motion that continues a pose when `motion` is about to end, or an empty string for
/// motions that simply end.
std::string_view continuing_motion(std::string_view motion) {
    if (motion == "Magic" || motion == "Sp" || motion == "Casts") return "Casts";
    if (motion == "Damage" || motion == "Suffers") return "Suffers";
    return {};
}

}  // namespace

void hold_poses(GameLib& app) {
    constexpr float kNearEnd = 0.8f;
    if (!app.skl_effect_on) return;
    for (int idx = 0; idx < app.btl_chr_max; ++idx) {
        if (app.btl_chr_hp_write[idx] < 1) continue;
        const int slot = BtlChrObjIdxGet(app, idx);
        rt::Animator* animator = model_animator(app, slot);
        if (!animator) continue;
        const std::string_view current = animator->state().name;
        const bool suffers_without_reason = current == "Suffers" && was_missed(app, idx);
        if (suffers_without_reason) {  // return to the usual pose at once
            animator->restart();
            animator->speed = app.sys->ply_speed;
            continue;
        }
        if (animator->progress() < kNearEnd) continue;
        const std::string_view next = continuing_motion(current);
        const bool is_casting = next == "Casts" && idx == acting_battler(app);
        const bool is_suffering = next == "Suffers" && is_under_effect(app, idx);
        if (is_casting || is_suffering) play_motion(app, slot, next);
    }
}

}  // namespace seirinki

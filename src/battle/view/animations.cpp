/*
 * Starts and ends motions of the models in battle, either at once or after a number of frames.
 * Motion numbers become names, and `set_motion` looks the name up in the table of the party or the
 * enemies, depending on the slot, sets the animator parameter and remembers the current lasting
 * motion in `cobj_ply_motion_name`. Delayed starts wait in `btl_obj_ani_req` and delayed ends in
 * `chr_ani_end_req`, two fixed arrays in which -1 marks a free row. `update_battle_animations`
 * counts them down, carries them out through the same immediate functions and frees their rows.
 */
#include "battle/view/animations.h"

#include <algorithm>
#include <string>

#include "battle/flow/battlers.h"
#include "battle/motions.h"
#include "battle/positions.h"
#include "common/random.h"
#include "data/tables/battle_effects.h"
#include "data/tables/enemy_looks.h"
#include "effects/battle_effects.h"
#include "render/models.h"
#include "runtime/animator.h"
#include "runtime/scene.h"
#include "state/battler_flags.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

// Exclusive: the last enemy slot is 19.
constexpr int kEndOfEnemySlots = 20;
constexpr std::size_t kMotionColumn = 0;  ///< in `chr_ani_end_req`
constexpr std::int8_t kFreeRow = -1;      ///< motion in a free row

// Compared with the numbers in the type tables, so the order matters. A `kState` motion is
// remembered as the model's current one, a `kOnce` motion is only triggered, and a `kIgnored`
// motion doesn't reach the animator.
enum Kind : int { kOnce, kState, kIgnored };

int index_of(const List<std::string_view>& names, std::string_view name, int absent) {
    const auto found = std::ranges::find(names.cells, name);
    return found == names.cells.end() ? absent : static_cast<int>(found - names.cells.begin());
}

// Slots outside this range, whatever they hold, use the party's table.
bool is_enemy_slot(int slot) { return slot >= model_slot::enemies && slot < kEndOfEnemySlots; }

/// The animator parameter that starts a motion, and the motion's kind, from the party's or the
/// enemies' table. A name that isn't in the table is treated as the table's first motion.
struct Motion {
    rt::ParameterId parameter;
    int kind;
};
Motion motion_of(int slot, std::string_view name) {
    const bool is_enemy = is_enemy_slot(slot);
    const auto& names = is_enemy ? GDAT::emy_anime_name_tbl : GDAT::anime_name_tbl;
    const auto& kinds = is_enemy ? GDAT::emy_anime_type_tbl : GDAT::anime_type_tbl;
    const int index = index_of(names, name, 0);
    return {names[index], kinds[index]};
}

void set_motion(GameLib& app, int slot, std::string_view name, bool on) {
    // Without an animator, the remembered motion stays unchanged too.
    rt::Animator* animator = model_animator(app, slot);
    if (!animator) return;
    const Motion motion = motion_of(slot, name);
    if (motion.kind != kIgnored) animator->set(motion.parameter, on);
    std::string& state = app.sys->gsys.cobj_ply_motion_name[slot];
    if (on && motion.kind == kState) state = name;
    // Clears the name only if this motion is the remembered one, so ending an older motion doesn't
    // wipe out a newer one that has replaced it.
    if (!on && state == name) state.clear();
}

/// Makes a battler tumble forward if it is hit from behind, for example by a confused ally. Returns
/// false if it isn't hit from behind. The party faces in the direction of increasing x, the enemies
/// in the opposite direction.
bool play_shoved_motion(GameLib& app, BattlerIndex battler) {
    const int actor = acting_battler(app), slot = BtlChrObjIdxGet(app, battler);
    // Nobody is acting, or the battler has hurt itself, so there is no attacker behind it.
    if (actor < 0 || actor == battler) return false;
    // Opponents face each other, so only hits from the battler's own side are considered.
    if (IsBtlPlayer(app, actor) != IsBtlPlayer(app, battler)) return false;
    const rt::Object *attacker = model_object(app, BtlChrObjIdxGet(app, actor)),
                     *target = model_object(app, slot);
    if (!attacker || !target) return false;
    // With the attacker at x = 2 and the target at x = 5, the distance is 3: a party member is hit
    // from behind, an enemy from the front. At distance 0, neither counts as hit from behind.
    const float distance = target->position().x - attacker->position().x;
    const bool is_hit_from_behind = IsBtlPlayer(app, battler) ? distance > 0 : distance < 0;
    if (!is_hit_from_behind) return false;
    // `play_motion` also copes with a name that is missing from the slot's table, where
    // `BtlObjAnimationSet` would start the table's first motion instead.
    play_motion(app, slot, "Shoved");
    return true;
}

}  // namespace

int BtlPlyAniNameIdxGet(std::string_view name, int absent) {
    return index_of(GDAT::anime_name_tbl, name, absent);
}

int BtlEmyAniNameIdxGet(std::string_view name, int absent) {
    return index_of(GDAT::emy_anime_name_tbl, name, absent);
}

void BtlObjAnimationSet(GameLib& app, int slot, std::string_view name) {
    set_motion(app, slot, name, true);
}

void play_motion(GameLib& app, int slot, std::string_view name) {
    const auto& names = is_enemy_slot(slot) ? GDAT::emy_anime_name_tbl : GDAT::anime_name_tbl;
    // Names in the table take the normal path, so that their kind is respected and lasting motions
    // are remembered. Other names only set the parameter.
    if (names.contains(name)) return set_motion(app, slot, name, true);
    // Motions outside the tables are parameters of the animator.
    if (rt::Animator* animator = model_animator(app, slot)) {
        animator->set(rt::ParameterId(name), true);
    }
}

void BtlPlyAnimationSet(GameLib& app, BattlerIndex battler, int motion) {
    // The tumble replaces the damage motion, so the two don't start together.
    if (motion == party_motion::damage && play_shoved_motion(app, battler)) return;
    BtlObjAnimationSet(app, BtlChrObjIdxGet(app, battler), GDAT::anime_name_tbl[motion]);
}

void BtlEmyAnimationSet(GameLib& app, int enemy_index, int motion) {
    // Enemies come after the party in battler numbers: with a `btl_ply_max` of 5, enemy 2 is
    // battler 7. Its model slot is counted separately, from `model_slot::enemies`.
    if (motion == enemy_motion::damage && play_shoved_motion(app, app.btl_ply_max + enemy_index))
        return;
    BtlObjAnimationSet(app, model_slot::enemies + enemy_index, GDAT::emy_anime_name_tbl[motion]);
}

void BtlObjAnimationStop(GameLib& app, int slot, std::string_view name) {
    set_motion(app, slot, name, false);
}

void BtlPlyAnimationStop(GameLib& app, BattlerIndex battler, int motion) {
    BtlObjAnimationStop(app, BtlChrObjIdxGet(app, battler), GDAT::anime_name_tbl[motion]);
}

void BtlObjAnimationStopAll(GameLib& app, int slot, int except) {
    rt::Animator* animator = model_animator(app, slot);
    if (!animator) return;
    for (int motion = 0; motion < GDAT::anime_name_tbl.size(); ++motion) {
        // Motions of other kinds aren't held on, so there is nothing to end.
        if (motion == except || GDAT::anime_type_tbl[motion] != kState) continue;
        animator->set(GDAT::anime_name_tbl[motion], false);
    }
    app.sys->gsys.cobj_ply_motion_name[slot].clear();
}

void BtlObjAnimationReq(GameLib& app, int slot, std::string_view name, int wait) {
    auto& requests = app.btl_obj_ani_req;
    // Takes the first free row. Requests for the same slot don't replace each other.
    const auto free = std::ranges::find(requests, -1, &ObjAniReq::obj_idx);
    if (free == requests.end()) return;
    free->obj_idx = slot;
    free->wait = wait;
    free->ani_name = name;
}

void BtlPlyAnimationReq(GameLib& app, BattlerIndex battler, int motion, int wait) {
    BtlObjAnimationReq(app, BtlChrObjIdxGet(app, battler), GDAT::anime_name_tbl[motion], wait);
}

void BtlEmyAnimationReq(GameLib& app, int enemy_index, int motion, int wait) {
    BtlObjAnimationReq(app, model_slot::enemies + enemy_index, GDAT::emy_anime_name_tbl[motion],
                       wait);
}

void BtlObjAnimationReqReset(GameLib& app, int slot) {
    for (ObjAniReq& request : app.btl_obj_ani_req) {
        // Cancels all waiting starts of the slot. Delayed ends in `chr_ani_end_req` are not
        // affected.
        if (request.obj_idx == slot) request.obj_idx = -1;
    }
}

void BtlObjAnimationStopReq(GameLib& app, int motion, int slot, int wait) {
    // The wait is stored in 8 bits. Without this limit, a wait of 200 would turn into -56, which
    // counts as due, and the motion would end at the next update.
    constexpr int kMaxWait = 127;
    auto& requests = app.chr_ani_end_req;
    const auto free =
        std::ranges::find(requests, kFreeRow, [](const auto& row) { return row[kMotionColumn]; });
    if (free == requests.end()) return;
    *free = {static_cast<std::int8_t>(motion), static_cast<std::int8_t>(slot),
             static_cast<std::int8_t>(std::min(wait, kMaxWait))};
}

// Resets only the field that marks a row as free. The other values stay behind and are overwritten
// by the next request.
void reset_animations(GameLib& app) {
    for (ObjAniReq& request : app.btl_obj_ani_req) request.obj_idx = -1;
    for (auto& row : app.chr_ani_end_req) row[kMotionColumn] = kFreeRow;
}

void update_battle_animations(GameLib& app) {
    for (ObjAniReq& request : app.btl_obj_ani_req) {
        if (request.obj_idx < 0) continue;
        // A wait of 2 is lowered in the first two calls, and the motion starts in the third. A
        // wait of 0 starts in the next call.
        if (request.wait > 0) {
            --request.wait;
            continue;
        }
        BtlObjAnimationSet(app, request.obj_idx, request.ani_name);
        request.obj_idx = -1;
    }
    // Runs after the starts, so if a start and an end of the same motion are due in the same
    // frame, the motion ends up off. The bindings are references, so changing them changes the row
    // itself.
    for (auto& [motion, slot, wait] : app.chr_ani_end_req) {
        if (motion == kFreeRow) continue;
        if (wait > 0) {
            --wait;
            continue;
        }
        // Passes the name, not the number, because `set_motion` looks it up again in the enemies'
        // table if the slot is an enemy's.
        BtlObjAnimationStop(app, slot, GDAT::anime_name_tbl[motion]);
        motion = kFreeRow;
    }
}

void set_auto_pose(GameLib& app, bool on) {
    const std::string_view name = GDAT::anime_name_tbl[party_motion::automatic];
    for (int idx = 0; idx < app.btl_chr_max; ++idx) {
        set_motion(app, BtlChrObjIdxGet(app, idx), name, on);
    }
}

void BtlChrAutoMotionSpdReset(GameLib& app) {
    for (int idx = 0; idx < app.btl_chr_max; ++idx) {
        rt::Animator* animator = model_animator(app, BtlChrObjIdxGet(app, idx));
        // Speed 0 freezes the model in its current pose. The speed is only set here, not watched,
        // so call this again after the ailment or `ply_speed` has changed.
        const bool is_rock = app.btl_chr_stat[idx] & ailment::petrified;
        if (animator) animator->speed = is_rock ? 0 : app.sys->ply_speed;
    }
}

void restart_animation(GameLib& app, int slot) {
    rt::Animator* animator = model_animator(app, slot);
    if (!animator) return;
    // Must come before `state()` is read below, so that the name is that of the motion after the
    // restart.
    animator->restart();
    animator->speed = app.sys->ply_speed;
    // Start at a random point of the motion, so that the battlers don't move in step.
    const float start_seconds = static_cast<float>(srnd(app) % 60) / 60;
    // The start lies between 0 and 59/60 of a second, in steps of 1/60.
    animator->play(animator->state().name, start_seconds);
}

}  // namespace seirinki

/*
 * Tells battles where fighters stand and how far effects have come, and turns their wishes into
 * effect requests. Positions come from `battler_position`; `efe_pos_set` stores them as whole
 * hundredths in `efe_pos`, and `request_effect_on` adds them to the offsets of a request. The
 * checks for pain and misses read the table of damage requests, where a negative amount is a loss.
 * The state in `sys->effects` is optional, and the functions that use it test for it first. The
 * camera set here is the base view, to which zoom and tilt are added elsewhere.
 */
#include "effects/battle_effects.h"

#include <algorithm>
#include <optional>
#include <ranges>
#include <string>
#include <utility>

#include "battle/actions/damage_requests.h"
#include "battle/flow/battlers.h"
#include "battle/positions.h"
#include "battle/view/animations.h"
#include "battle/view/party_positions.h"
#include "common/text.h"
#include "data/engine/battle.h"
#include "data/tables/battle_backgrounds.h"
#include "data/tables/enemy_looks.h"
#include "data/tables/skill_lists.h"
#include "effects/battle_view.h"
#include "effects/effect_book.h"
#include "effects/effect_state.h"
#include "effects/requests.h"
#include "effects/shown_effect.h"
#include "effects/skill_visuals.h"
#include "render/models.h"
#include "runtime/animator.h"
#include "runtime/scene.h"
#include "state/battler_flags.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

/// Values of `saved::option_battle_effects`. 1 = all effects.
constexpr int kEffectsOff = 0, kReducedEffects = 2;

// Returns null without a library or for an index that isn't a battler, so callers need a fallback.
const EnemyAttackEffect* enemy_attack_effect(const GameLib& app, int attacker) {
    EffectLibrary* library = effect_library(app);
    if (!library || !is_battler(attacker)) return nullptr;
    // The look of the enemy selects the effect, not its index in battle: image 12 in colour 3
    // gives the key "mon12p3".
    const std::string picture = "mon" + ZeroFill(app.btl_chr_img_no[attacker], 2) + 'p' +
                                std::to_string(app.btl_chr_col_no[attacker]);
    return library->enemy_attack_effect(picture);
}

void store_effect_position(GameLib& app, const Vec3& position) {
    // The cast cuts off the rest towards zero, so 1.239 becomes 123.
    for (int axis = 0; axis < 3; ++axis) app.efe_pos[axis] = static_cast<int>(position[axis] * 100);
}

/// Whether a battler is about to take damage.
bool has_pending_damage(const GameLib& app, int idx) {
    for (int i = 0; i < app.dam_req_idx_max; ++i) {
        const bool is_damage = app.req_dam_tbl_num[i] < 0;  // negative amounts are losses
        // An amount of 0 doesn't count as damage here; `was_missed` deals with that case.
        if (is_damage && app.req_dam_tbl[i][request_column::target] == idx &&
            is_request_pending(app, i))
            return true;
    }
    return false;
}

}  // namespace

// Party members have a row in a position table, which is converted to the displayed position.
// Enemies are placed by their area instead, and an area below `kFirstEnemyArea` means that the
// enemy has no place.
std::optional<Vec3> battler_position(const GameLib& app, int idx) {
    if (!is_battler(idx)) return std::nullopt;
    if (idx < app.btl_ply_max) {
        if (idx >= static_cast<int>(app.btl_chr_pos_dat.size())) return std::nullopt;
        const auto& row = app.btl_chr_pos_dat[idx];
        return displayed_position({row[0], row[1], row[2]});
    }
    const int area = app.btl_chr_area[idx];
    if (area < kFirstEnemyArea) return std::nullopt;
    return BtlEmyPositionDataGet(app, idx, area);
}

bool IsBtlEffectDrawOk(const GameLib& app) {
    // Reduced effects pass this test too. The second option matters only while the battle runs
    // automatically.
    if (get(app, saved::option_battle_effects) <= kEffectsOff) return false;
    return !app.btl_auto_flg || get(app, saved::option_effects_in_auto) != 0;
}

bool are_effects_reduced(const GameLib& app) {
    return get(app, saved::option_battle_effects) == kReducedEffects;
}

// True also means that there is nothing to wait for: a negative index, an index past the end of
// the list and a missing effect state count as finished, so that the battle doesn't get stuck on
// them.
bool IsBtlEffectDrawEnd(const GameLib& app) {
    const int entry = app.battle_efe_idx;
    if (entry < 0 || !app.sys->effects) return true;
    const auto& requests = app.sys->effects->requests;
    if (entry >= static_cast<int>(requests.size())) return true;
    const bool are_effects_over = requests[entry].effect_id == -1;
    return are_effects_over || requests[entry].has_hit;
}

bool are_effects_active(const GameLib& app) {
    rt::Object* effects = app.sys->effects ? app.sys->effects->battle_effects.get() : nullptr;
    return effects && std::ranges::any_of(effects->all<EffectPlayer>(),
                                          [](const auto* effect) { return effect->is_busy(); });
}

void play_pain_animation(GameLib& app, int battler) {
    // Entries from `tag_set_idx_max` on aren't part of the current target list.
    const auto targets = app.btl_tag_set_tbl | std::views::take(app.tag_set_idx_max);
    const auto takes_damage = [&](int idx) {
        // Being a target is enough, even if no damage has been requested for the battler yet.
        return std::ranges::count(targets, idx) > 0 || has_pending_damage(app, idx);
    };
    const bool is_for_all = battler < 0;
    for (int idx = 0; idx < app.btl_chr_max; ++idx) {
        const bool is_hit = is_for_all ? takes_damage(idx) : idx == battler;
        const int slot = BtlChrObjIdxGet(app, idx);
        // A miss suppresses the pain animation even if the battler was named directly.
        const bool is_hurt = is_hit && !was_missed(app, idx);
        const rt::Animator* animator = is_hurt ? model_animator(app, slot) : nullptr;
        // Repeated calls must not restart a pain animation that is already running.
        if (animator && animator->state().name != "Suffers") play_motion(app, slot, "Suffers");
    }
}

bool is_under_effect(const GameLib& app, int battler) {
    rt::Object* effects = app.sys->effects ? app.sys->effects->battle_effects.get() : nullptr;
    if (!effects) return false;
    return std::ranges::any_of(effects->children(), [&](rt::Object* object) {
        const auto* effect = object->get<EffectPlayer>();
        if (!effect || !effect->is_hurting()) return false;
        const EffectSettings& settings = *effect->settings;
        // A negative `pain_seconds` means that the pain starts with the hit. With -1 and a hit at
        // 0.5 seconds, the battler counts as hurt from 0.5 seconds on.
        const bool starts_at_hit = settings.pain_seconds < 0;
        const float pain_start = starts_at_hit ? settings.hit_seconds : settings.pain_seconds;
        if (effect->time() < pain_start) return false;
        // An effect on a whole side has no single target.
        const bool is_target = effect->target == battler || effect->target < 0;
        // Looping effects don't hurt the battler. They only show, for example, which members a
        // skill is going to hit.
        return is_target && !effect->is_looping();
    });
}

// A miss needs at least one hit with the amount 0 and no loss among the battler's active requests.
// Amounts of 0 and -35 give false, a single HP hit of 0 gives true, and no requests at all give
// false.
bool was_missed(const GameLib& app, int battler) {
    bool missed = false;
    for (int i = 0; i < app.dam_req_idx_max; ++i) {
        const auto& row = app.req_dam_tbl[i];
        if (row[request_column::remaining_frames] < 0 || row[request_column::target] != battler)
            continue;
        const int amount = app.req_dam_tbl_num[i], kind = row[request_column::kind];
        if (amount < 0) return false;  // another hit has had an effect
        // An amount of 0 for another kind of request says nothing about whether the attack has
        // hit.
        const bool is_hit = kind == damage_kind::hp || kind == damage_kind::guarded;
        missed = missed || (is_hit && amount == 0);
    }
    return missed;
}

void BtlEffectRequestInit(GameLib& app, int act_idx) {
    if (app.sys->effects) app.sys->effects->actor = act_idx;
}

int normal_attack_effect(const GameLib& app, int attacker, int default_effect) {
    const EnemyAttackEffect* attack_effect = enemy_attack_effect(app, attacker);
    return attack_effect ? attack_effect->effect_id : default_effect;
}

bool has_ranged_attack(const GameLib& app, int attacker) {
    const EnemyAttackEffect* attack_effect = enemy_attack_effect(app, attacker);
    return attack_effect && attack_effect->is_ranged;
}

void efe_pos_set(GameLib& app, int idx, int mode) {
    // Without a model, a party member falls back to the default position below.
    if (mode == kCurrentPosition && idx < app.btl_ply_max) {
        if (const rt::Object* model = model_object(app, BtlChrObjIdxGet(app, idx))) {
            return store_effect_position(app, model->position());
        }
    }
    if (const auto position = battler_position(app, idx)) store_effect_position(app, *position);
}

int request_effect_on(GameLib& app, int idx, const EffectRequest& request, int mode) {
    efe_pos_set(app, idx, mode);
    // The offsets are in hundredths, like `efe_pos`: an x of 50 on a battler at 1.5 units becomes
    // 200. The sums go into a copy, so the caller can use the same request for several battlers.
    EffectRequest positioned_request = request;
    positioned_request.x += app.efe_pos[0];
    positioned_request.y += app.efe_pos[1];
    positioned_request.z += app.efe_pos[2];
    positioned_request.battler = idx;
    return effect_request_sub(app, positioned_request);
}

Vec3 tag_pos_vec_get(const GameLib& app, int idx, int ofsX) {
    return battler_position(app, idx).value_or(Vec3(0)) +
           Vec3(static_cast<float>(ofsX) / 100, 0, 0);
}

// Gives the targets 4, 4 and 6 the delays 0 for battler 4 and 10 for battler 6. Battlers who
// aren't listed keep their previous delay, so `BtlEffectWaitClear` has to remove old ones.
void BtlEffectWaitSet(GameLib& app) {
    constexpr std::int16_t kIntervalFrames = 10;
    if (!IsBtlEffectDrawOk(app)) return;
    std::array<bool, kBattlers> handled{};
    std::int16_t wait = 0;
    for (int i = 0; i < app.tag_set_idx_max && i < std::ssize(app.btl_tag_set_tbl); ++i) {
        const int target = app.btl_tag_set_tbl[i];
        // The range check must come first, because the target is also the index into `handled`.
        if (!is_battler(target) || handled[target]) continue;
        handled[target] = true;  // a target can be listed several times
        app.btl_req_wait_time[target] = wait;
        wait += kIntervalFrames;
    }
}

void BtlEffectWaitClear(GameLib& app) { app.btl_req_wait_time.fill(0); }

void BtlReflectEffect(GameLib& app, int idx, int wait) {
    constexpr int kOnParty = 438, kOnEnemy = 439;
    // Tests just the main option. Unlike with `IsBtlEffectDrawOk`, a reflection is therefore
    // requested in automatic battles even if their effects are disabled.
    if (get(app, saved::option_battle_effects) == kEffectsOff) return;
    request_effect_on(app, idx,
                      {.effect_id = idx < app.btl_ply_max ? kOnParty : kOnEnemy,
                       .wait = wait,
                       .is_primary = false,
                       .in_background = true});
}

bool IsNonEffectSkill(int sklID) { return GDAT::nonEffectSkillTbl.contains(sklID); }

int BtlSkillHatudouEffectNoGet(const GameLib& app) {
    constexpr int kPartyEnergyEffect = 5, kPartyEffect = 8, kEnemyEnergyEffect = 706,
                  kEnemyEffect = 705;
    // The first entry of the action queue is the battler who is acting now.
    const int actor = app.btl_act_que_tbl[0];
    const bool is_party_member = actor < app.btl_ply_max;
    const bool uses_energy = app.btl_com_dat == command::energy_skill;
    EffectLibrary* library = effect_library(app);
    // The named effects replace the numbered ones for energy skills that fill the stage. Without a
    // library there are no ids to look up, so the numbers below are used.
    if (library && uses_energy && fills_stage(app, app.selectSkillIdx))
        return library->id_of(is_party_member ? "charge-great" : "threat-great");
    if (is_party_member) return uses_energy ? kPartyEnergyEffect : kPartyEffect;
    return uses_energy ? kEnemyEnergyEffect : kEnemyEffect;
}

// The ranges exclude `end_item`: a row from 10 to 20 covers the items 10 to 19. Items outside the
// ranges use the first row, and the rarity is clamped because it is an index.
int BtlDropItemEffectNoGet(int item_no, int rare) {
    const int rarity = std::clamp(rare, 0, 2);
    for (const DropEffects& row : SYSDAT::dropEfeNoTbl) {
        if (item_no >= row.first_item && item_no < row.end_item) return row.effects[rarity];
    }
    return SYSDAT::dropEfeNoTbl[0].effects[rarity];
}

void efe_point_light_set(GameLib& app, int type, int area) {
    // A negative type returns before it can be used as an index, and keeps the previous light.
    if (type < 0 || !app.sys->effects) return;
    const auto& positions =
        area >= kFirstEnemyArea ? GDAT::efePointLightPosEmyTbl : GDAT::efePointLightPosTbl;
    // Stored as given, so a coordinate can still be `kSameAsEffect` when `GetEfePointLightPos`
    // returns it.
    app.sys->effects->point_light = {positions[type].x, positions[type].y, positions[type].z};
}

Vec3 GetEfePointLightPos(const GameLib& app) {
    return app.sys->effects ? app.sys->effects->point_light : Vec3(0);
}

void remove_battle_effects(GameLib& app) {
    efe_all_reset(app);
    reset_battle_camera(app);
    if (!app.sys->effects) return;
    auto& effects = app.sys->effects->battle_effects;
    if (effects) effects->destroy();
    // Other functions test this reference for null before they go through the effects, so it must
    // not outlive the object.
    effects = nullptr;
}

void pause_battle_effects(GameLib& app, bool paused) {
    rt::Object* effects = app.sys->effects ? app.sys->effects->battle_effects.get() : nullptr;
    if (!effects) return;
    effects->set_active(!paused);
    // The clock belongs to the scene, so deactivating the effects wouldn't start it again. This
    // happens both when pausing and when continuing.
    effects->scene().clock.scale = 1;  // an effect may have stopped the clock
}

// Writes the base view. `update_battle_camera` works on a copy of it, so zooming doesn't alter
// these values.
void BtlCameraSet(GameLib& app, int type) {
    constexpr float kFieldOfView = 16;  // all camera positions use the same field of view
    const CameraView view = GDAT::btl_cam_dat[type];
    app.sys->_cam = {view.position.x, view.position.y, view.position.z};
    app.sys->_rot = rt::quat_of_euler({view.angles.x, view.angles.y, view.angles.z});
    app.sys->field_of_view = kFieldOfView;
}

}  // namespace seirinki

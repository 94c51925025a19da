#include "battle/actions/normal_attack.h"

#include <algorithm>

#include "battle/action.h"
#include "battle/actions/attack_effects.h"
#include "battle/actions/damage.h"
#include "battle/actions/damage_requests.h"
#include "battle/actions/living_battlers.h"
#include "battle/actions/overkill.h"
#include "battle/actions/poses.h"
#include "battle/actions/skill_properties.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/messages.h"
#include "battle/flow/phases.h"
#include "battle/flow/targets.h"
#include "common/random.h"
#include "data/tables/battle_effects.h"
#include "data/tables/enemy_looks.h"
#include "effects/battle_effects.h"
#include "effects/requests.h"
#include "effects/skill_visuals.h"
#include "messages/battle.h"
#include "party/elements.h"
#include "party/equipped_gear.h"
#include "party/formations.h"
#include "party/roster.h"
#include "party/skills.h"
#include "platform/sound.h"
#include "state/battler_flags.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kFramesWithoutEffects = 6;
constexpr int kNextHitFrames = 18;  ///< frames between hits, and between healing numbers
constexpr int kExtraHitSkill = 43;  ///< once learned, this skill adds a hit

/// Effect numbers: an attack while effects are turned off, an attack of a companion, and running up
/// to the target (normally, fast, and while effects are turned off).
constexpr int kPlainAttackEffect = 88, kCompanionAttackEffect = 250, kRunEffect = 704,
              kFastRunEffect = 707, kPlainRunEffect = 710;

template <class Visit>
void for_each_target(const GameLib& app, Visit visit) {
    for (int i = 0; i < app.tag_set_idx_max; ++i) {
        if (const int idx = app.btl_tag_set_tbl[i]; idx != -1) visit(idx);
    }
}

/// Returns the battler that the attacker runs up to.
int find_main_target(const GameLib& app, BattleArea area) {
    const int aimed_battler =
        area < kPartyAreas ? BtlAreaChrGet(app, area) : BtlEmyAreaIdxGet(app, area);
    if (is_battler(aimed_battler) && app.btl_chr_hp_write[aimed_battler] > 0) return aimed_battler;
    int nearest = -1;  // areas are numbered from the front row to the back row
    for_each_target(app, [&](int idx) {
        if (nearest == -1 || app.btl_chr_area[idx] < app.btl_chr_area[nearest]) nearest = idx;
    });
    return nearest;
}

void start_countdown(GameLib& app, int frames) {
    app.btlCountTime = app.startBtlCountTime = static_cast<std::int16_t>(frames);
    if (!IsBtlEffectDrawOk(app)) app.btlCountTime = kFramesWithoutEffects;
}

void fail_without_target(GameLib& app) {
    app.attack_hit_flg = false;
    app.btl_pha = battle_phase::after_effects;
    app.skill_act_flg = app.isSkillActionMiss = true;
    BtlMessageReq2(app, message::no_target, 110);
}

/// The effect of a battler's attack, the frame in which it hits, and the effect of running up to
/// the target.
struct AttackAnimation {
    int effect, hit_frame, run_effect;  ///< `run_effect` is -1 if the attacker doesn't move
};

AttackAnimation party_attack_animation(const GameLib& app, int attacker) {
    constexpr int kCompanionFrames = 33;
    if (is_summoned(app, attacker)) return {kCompanionAttackEffect, kCompanionFrames, kRunEffect};
    const int character = GetCharaID(app, attacker);
    return {GDAT::nor_atk_efe_no_tbl[character], frames_until_hit(app, attacker),
            GDAT::mov_efe_no[character]};
}

AttackAnimation prepare_enemy_attack_animation(GameLib& app, int attacker) {
    const EnemyAttackLook look = GDAT::btl_emy_atk_efe_dat[app.btl_chr_img_no[attacker]];
    if (IsBtlEffectDrawOk(app)) app.btlCountTime = static_cast<std::int16_t>(look.hit_delay);
    constexpr int kFastRun = 2;
    const bool runs = look.run && app.btl_chr_size[attacker] <= enemy_size::block;
    if (runs) app.btlNonPositionResetFlg = true;  // it also runs back by itself
    const int run_effect = look.run == kFastRun ? kFastRunEffect : kRunEffect;
    return {normal_attack_effect(app, attacker, look.effect), look.hit_delay,
            runs ? run_effect : -1};
}

/// Starts the effects and animations of an attack. Returns the request index of the last effect.
int show_attack(GameLib& app, int attacker, int target, bool is_main_target) {
    constexpr int kPlainWait = -7;  // negative, so the effect starts at once
    constexpr bool kHasPartner = false;
    const bool shows_effects = IsBtlEffectDrawOk(app);
    BtlEffectRequestInit(app, attacker);
    const AttackAnimation animation = IsBtlChr(app, attacker)
                                          ? party_attack_animation(app, attacker)
                                          : prepare_enemy_attack_animation(app, attacker);
    // Start the effect early enough for its own hit to coincide with that of the animation.
    const int wait = shows_effects
                         ? std::max(0, animation.hit_frame - frames_to_hit(app, animation.effect))
                         : kPlainWait;
    const int request =
        request_effect_on(app, target,
                          {.effect_id = shows_effects ? animation.effect : kPlainAttackEffect,
                           .wait = wait,
                           .is_primary = is_main_target,
                           .is_miss = !app.attack_hit_flg});
    if (!is_main_target || !get(app, saved::option_battle_effects)) return request;
    app.sys->stage.run_and_hit(app, attacker, target, animation.hit_frame, kHasPartner);
    if (animation.run_effect == -1) return request;
    return request_effect_on(app, target,
                             {.effect_id = shows_effects ? animation.run_effect : kPlainRunEffect});
}

/// Shows another hit of the same attack. The attacker is already in front of the target.
void show_next_hit(GameLib& app, int attacker, int target, int wait) {
    if (!IsBtlEffectDrawOk(app)) return;
    const int effect = party_attack_animation(app, attacker).effect;
    request_effect_on(app, target,
                      {.effect_id = effect,
                       .wait = std::max(0, wait - frames_to_hit(app, effect)),
                       .is_primary = false,
                       .in_background = true});
    constexpr bool kMovesToTarget = false;
    app.sys->stage.hit_again(app, attacker, target, wait, kMovesToTarget);
}

/// Queues the damage of one hit. Returns the damage that the target actually takes.
std::int64_t queue_hit(GameLib& app, int target, std::int64_t damage, int kind, int wait) {
    const std::int64_t queued_amount =
        BtlDamageReqCtrl_O(app, target, {.amount = -damage, .kind = kind, .wait = wait});
    app.isBtlDamageReq = true;
    return -queued_amount;
}

/// Splits the damage of a hit into several small hits. On a metal body, each of them has a chance
/// of 50 % to deal no damage.
void queue_split_hits(GameLib& app, int attacker, int target, std::int64_t damage, int split_count,
                      int kind, int wait) {
    constexpr int kPartIntervalFrames = 2;
    const bool can_deflect = kind != damage_kind::critical && is_metal(app, target) &&
                             !soubi_kouka_chk(app, target, GearEffect::metal_piercing);
    app.all_damage_point = 0;
    for (int i = 0; i < split_count; ++i) {
        std::int64_t split_damage = damage ? std::max<std::int64_t>(1, damage / split_count) : 0;
        if (can_deflect && srnd(app) % 100 < 50) split_damage = 0;
        const auto dealt =
            queue_hit(app, target, split_damage, kind, wait + i * kPartIntervalFrames);
        app.all_damage_point += dealt;
        if (dealt) BtlComboNumAdd(app, attacker);
    }
    app.keep_atk_wait =
        static_cast<std::int8_t>(std::min(127, wait + (split_count - 1) * kPartIntervalFrames));
}

void queue_attack_healing(GameLib& app, int idx, std::int64_t amount) {
    constexpr int kHealDelayFrames = 60;
    BtlDamageReqCtrl(
        app, idx,
        {.amount = std::max<std::int64_t>(1, amount), .wait = app.healWaitOfs + kHealDelayFrames});
    app.healWaitOfs += kNextHitFrames;
}

/// Applies equipment that heals its wearer or the whole party by a part of a hit's damage.
void heal_by_gear(GameLib& app, int attacker) {
    if (const int percent = soubi_kouka_chk(app, attacker, GearEffect::hp_drain_on_attack)) {
        queue_attack_healing(app, attacker, app.all_damage_point * percent / 100);
    }
    if (!soubi_kouka_chk(app, attacker, GearEffect::party_heal_on_attack)) return;
    const int living_count = std::max(1, BtlLivingCountGet(app, BattlerGroup::members));
    for (int idx = 0; idx < BtlPlayerMaxGet(app); ++idx) {
        if (app.btl_chr_hp_write[idx] > 0)
            queue_attack_healing(app, idx, app.all_damage_point / living_count);
    }
}

/// Calculates the damage of one hit, 0 if it misses. Some equipment adds the healing that the
/// attacker has received. `btl_damage_point` is set to the damage without this bonus. A miss uses
/// up the attacker's bonuses, too.
std::int64_t determine_hit_damage(GameLib& app, int attacker, int target) {
    app.btl_damage_point =
        BtlBaceDamageGet(app, attacker, target, AttackKind::physical, app.norAtkCount);
    const std::int64_t damage = app.btl_damage_point + use_received_healing(app, attacker);
    const bool is_hit = app.nor_atk_hit_flg[target][app.norAtkCount];
    if (!is_hit) return 0;
    return is_metal(app, target) ? damage : std::max<std::int64_t>(1, damage);
}

/// Deals one hit of an attack. Returns the delay of the next hit in frames.
int deal_hit(GameLib& app, int attacker, int target, int wait, bool is_repeated) {
    constexpr int kVibrationFrames = 6, kCriticalFrames = 16;
    const std::int64_t damage = determine_hit_damage(app, attacker, target);
    const bool critical =
        (app.other_flg & action_flag::critical_hit) || app.nor_atk_cri_flg[target][app.norAtkCount];
    const int kind = critical ? damage_kind::critical : damage_kind::hit;
    if (critical) vib_time_set(app, kVibrationFrames);
    const int next_wait = IsBtlEffectDrawOk(app) ? wait + kNextHitFrames : wait;

    if (damage < 1) {  // the hit has missed or was deflected
        app.btl_damage_point = app.all_damage_point = queue_hit(app, target, 0, kind, wait);
        return next_wait;
    }
    const int damage_wait = critical ? wait + kCriticalFrames : wait;
    if (is_repeated) show_next_hit(app, attacker, target, damage_wait);
    if (const int split_count = soubi_kouka_chk(app, attacker, GearEffect::attack_split)) {
        const bool is_too_low = damage <= split_count;  // then all parts deal no damage
        queue_split_hits(app, attacker, target, is_too_low ? 0 : damage, split_count, kind,
                         damage_wait);
    } else {
        app.btl_damage_point = app.all_damage_point =
            queue_hit(app, target, damage, kind, damage_wait);
        if (app.all_damage_point) BtlComboNumAdd(app, attacker);
    }
    if (IsBtlPlayer(app, attacker)) heal_by_gear(app, attacker);
    return next_wait;
}

void attack_target(GameLib& app, int attacker, int target) {
    constexpr int kLastingCriticalFlags =
        battler_flag2::always_critical | battler_flag2::next_critical;
    const int hits = with_game_seed(
        app, [&](Seed& seed) { return BtlNormalAttackKaisuuGet(app, attacker, seed); });
    int wait = IsBtlEffectDrawOk(app) ? app.keep_atk_wait : 0;
    for (int i = 0; i < hits; ++i) {
        wait = deal_hit(app, attacker, target, wait, i > 0);
        if (!(app.btl_chr_flg2[attacker] & kLastingCriticalFlags)) {
            app.other_flg &= ~action_flag::critical_hit;
        }
    }
    BtlNormalAttackKoukaChk(app, attacker, target);
}

/// Returns the chance that an attack misses, without the effects of equipment.
int base_miss_chance(const GameLib& app, int attacker) {
    constexpr int kUsualChance = 2, kDarknessChance = 52, kSevereDarknessChance = 77;
    const int status = app.btl_chr_stat[attacker];
    if (status & ailment::severe_darkness) return kSevereDarknessChance;
    return status & ailment::darkness ? kDarknessChance : kUsualChance;
}

/// Returns the chance that an attack misses. In two formations, the party can't dodge attacks.
/// Equipment that rewards consecutive hits also makes the attacker less accurate.
int miss_chance(const GameLib& app, int attacker, int target) {
    if (JinkeiKoukaChk(app, target, Formation::normal_attack) ||
        JinkeiKoukaChk(app, target, Formation::dog_nose))
        return 0;
    const int party_bonus =
        IsBtlChr(app, target) ? soubi_kouka_chk(app, kAllMembers, GearEffect::party_attack_evasion)
                              : 0;
    return base_miss_chance(app, attacker) +
           soubi_kouka_chk(app, attacker, GearEffect::accuracy_penalty) +
           soubi_kouka_chk(app, attacker, GearEffect::consecutive_hit_damage) +
           soubi_kouka_chk(app, target, GearEffect::attack_evasion) + party_bonus;
}

/// Applies equipment effects after a missed attack: the target may counterattack, and the attacker
/// may act again.
void apply_miss_bonuses(GameLib& app, int target) {
    if (soubi_kouka_chk(app, target, GearEffect::counter_on_evasion)) {
        app.soubi_ncounter_flg = app.soubi_natk_kaihi_hangeki_flg = true;
    }
    if (soubi_kouka_chk(app, acting_battler(app), GearEffect::extra_action_on_miss))
        app.two_active_flg_renzoku = true;
}

}  // namespace

int frames_until_hit(const GameLib& app, int attacker) {
    constexpr int kExtraFrames = 5, kDefaultFrames = 38;
    if (!IsBtlPlayer(app, attacker)) return kDefaultFrames;
    constexpr int kFramesColumn = 0;
    return GDAT::norAtkWait[GetCharaID(app, attacker)][kFramesColumn] + kExtraFrames;
}

void BtlNormalAttackDataSet(GameLib& app, int actor, BattleArea area) {
    start_countdown(app, frames_until_hit(app, actor));
    app.btl_com_dat = command::attack;
    app.btlAction = action::party_attack;
    app.selectSkillIdx = app.selBtl = 0;
    app.btl_pha = battle_phase::action;
    app.btl_chr_flg[actor] |= battler_flag::attacking;
    app.nor_atk_all_flg =
        srnd(app) % 100 < soubi_kouka_chk(app, actor, GearEffect::all_enemy_attack_chance);

    BtlTargetReset(app);
    BtlTargetSetRange(app, area, BtlNormalAttackRangeGet(app, actor));
    if (get(app, saved::option_battle_effects)) play_attack_animation(app, actor);
    if (app.tag_set_idx_max == 0) return fail_without_target(app);
    roll_attack(app, actor, find_main_target(app, area));
}

void roll_attack(GameLib& app, int attacker, int main_target) {
    constexpr int kFirstHit = 0;
    for_each_target(app, [&](int idx) {
        BtlNormalAttackHitChk(app, attacker, idx);
        if (app.attack_hit_flg) BtlNormalAttackCriticalChk(app, attacker, idx);
        app.nor_atk_hit_flg[idx][kFirstHit] = app.attack_hit_flg;
        // `BtlNormalAttackCriticalChk` sets this flag if the hit is critical. Clear it, so that it
        // doesn't also apply to the hits on the next targets.
        app.nor_atk_cri_flg[idx][kFirstHit] = app.other_flg & action_flag::critical_hit;
        app.other_flg &= ~action_flag::critical_hit;
        app.battle_efe_idx =
            static_cast<std::int16_t>(show_attack(app, attacker, idx, idx == main_target));
    });
}

void BtlActionNorAttack(GameLib& app) {
    if (app.btlCountTime > 0) return;
    for_each_target(app, [&](int idx) {
        app.Attack_Target = idx;
        attack_target(app, BtlAttackChrIdxGet(app), idx);
    });
    ++app.norAtkCount;
    app.btl_pha = battle_phase::after_effects;
}

void BtlNormalAttackHitChk(GameLib& app, int attacker, int target) {
    constexpr int kHelplessAilments = ailment::paralysis | ailment::petrified | ailment::one_action;
    const int chance = miss_chance(app, attacker, target);
    const bool is_helpless = app.btl_chr_stat[target] & kHelplessAilments;
    app.attack_hit_flg = is_helpless || srnd(app) % 100 >= chance;
    if (soubi_kouka_chk(app, acting_battler(app), GearEffect::consecutive_hit_damage)) {
        app.Atk_Hit_Up_Num = app.attack_hit_flg ? app.Atk_Hit_Up_Num + 100 : 0;
    }
    if (!app.attack_hit_flg) apply_miss_bonuses(app, target);
}

void BtlNormalAttackCriticalChk(GameLib& app, int attacker, int target) {
    app.other_flg &= ~action_flag::critical_hit;
    const int rate = BtlCommonCriticalCheck(app, attacker, target) +
                     soubi_kouka_chk(app, attacker, GearEffect::attack_critical_chance) +
                     soubi_kouka_chk(app, attacker, GearEffect::critical_chance_doubled_on_attack);
    const bool succeeded = srnd(app) % 100 < rate;
    if (!succeeded && !(app.btl_chr_flg2[attacker] & battler_flag2::next_critical)) return;
    app.atk_critical_flg = true;
    app.other_flg |= action_flag::critical_hit;
}

int BtlNormalAttackKaisuuGet(const GameLib& app, int idx, Seed& seed) {
    if (!IsBtlChr(app, idx)) return 1;
    const int random_range = soubi_kouka_chk(app, idx, GearEffect::random_extra_attack_hits);
    const int hits = random_range >= 1 ? srnd(seed) % random_range + 2 : 1;
    const int character = GetCharaID(app, idx);
    const bool extra_hit = character >= 0 && IsSkillMasterZoku(app, character, kExtraHitSkill);
    return hits + soubi_kouka_chk(app, idx, GearEffect::extra_attack_hits) + extra_hit;
}

int BtlNormalAttackDamageUpChk(const GameLib& app, const Action& action, int idx, Seed& seed) {
    constexpr int kMaxCharge = 10, kMinRandomBonus = -70;
    const auto gear_bonus = [&](GearEffect effect) { return soubi_kouka_chk(app, idx, effect); };
    int sum = gear_bonus(GearEffect::attack_damage);
    if (IsBtlPlayer(app, idx)) {
        // The hits of the battler whose turn it is are counted, even if this is a counterattack.
        if (soubi_kouka_chk(app, action.actor, GearEffect::consecutive_hit_damage))
            sum += app.Atk_Hit_Up_Num;
        sum += std::min<int>(app.btl_ply_enazi[idx], kMaxCharge) *
               gear_bonus(GearEffect::attack_damage_per_stored_energy);
        if (const int max_random_bonus = gear_bonus(GearEffect::random_attack_damage))
            sum += srnd(seed) % (max_random_bonus - kMinRandomBonus + 1) + kMinRandomBonus;
        if (JinkeiKoukaChk(app, idx, Formation::normal_attack))
            sum += jinkei_kouka_up_chk(app, idx, 15);
    }
    const int status = app.btl_chr_stat[idx];
    if (status & ailment::rampage) {
        sum += 100;
    } else if (status & ailment::severe_rampage) {
        sum += 200;
    }
    if (!(app.other_flg & action_flag::counterattack)) return sum;
    const bool is_gear_counter =
        app.soubi_natk_kaihi_hangeki_flg || app.soubi_dam_mukou_hangeki_flg;
    return sum + gear_bonus(GearEffect::counter_damage) +
           soubi_kouka_chk(app, kAllMembers, GearEffect::poison_and_counter_damage) +
           (is_gear_counter ? 200 : 0);
}

void BtlNormalAttackFlgClear(GameLib& app) {
    app.nor_atk_hit_flg = {};
    app.nor_atk_cri_flg = {};
}

}  // namespace seirinki

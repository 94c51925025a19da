#include "battle/actions/normal_attack.h"

#include <algorithm>

#include "battle/action.h"
#include "battle/actions/attack_effects.h"
#include "battle/actions/damage.h"
#include "battle/actions/damage_requests.h"
#include "battle/actions/living.h"
#include "battle/actions/poses.h"
#include "battle/actions/skill_rows.h"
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
#include "effects/skill_looks.h"
#include "party/elements.h"
#include "party/formations.h"
#include "party/roster.h"
#include "party/skills.h"
#include "party/worn.h"
#include "platform/sound.h"
#include "say/battle.h"
#include "state/battler_marks.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kFramesWithoutEffects = 6;
constexpr int kNextHit = 18;      ///< frames between hits, and between healing numbers
constexpr int kLearnedBlow = 43;  ///< once learned, this skill adds a hit

/// Effect numbers: an attack while effects are turned off, an attack of a companion, and running up
/// to the target (normally, fast, and while effects are turned off).
constexpr int kPlainBlow = 88, kCompanionBlow = 250, kRun = 704, kFastRun = 707, kPlainRun = 710;

template <class Visit>
void for_each_target(const GameLib& app, Visit visit) {
    for (int i = 0; i < app.tag_set_idx_max; ++i) {
        if (const int idx = app.btl_tag_set_tbl[i]; idx != -1) visit(idx);
    }
}

/// Returns the battler that the attacker runs up to.
int main_target_of(const GameLib& app, AreaNo area) {
    const int aimed = area < kPartyAreas ? BtlAreaChrGet(app, area) : BtlEmyAreaIdxGet(app, area);
    if (is_battler(aimed) && app.btl_chr_hp_write[aimed] > 0) return aimed;
    int nearest = -1;
    for_each_target(app, [&](int idx) {
        if (nearest == -1 || app.btl_chr_area[idx] < app.btl_chr_area[nearest]) nearest = idx;
    });
    return nearest;
}

void start_count(GameLib& app, int frames) {
    app.btlCountTime = app.startBtlCountTime = static_cast<std::int16_t>(frames);
    if (!IsBtlEffectDrawOk(app)) app.btlCountTime = kFramesWithoutEffects;
}

void miss_everybody(GameLib& app) {
    app.attack_hit_flg = false;
    app.btl_pha = battle_phase::action_over;
    app.skill_act_flg = app.isSkillActionMiss = true;
    BtlMessageReq2(app, say::no_target, 110);
}

/// The effect of a battler's attack, the frame in which it hits, and the effect of running up to
/// the target.
struct BlowLook {
    int effect, lands, run;  ///< `run` is -1 if the attacker doesn't move
};

BlowLook look_of_member(const GameLib& app, int attacker) {
    constexpr int kCompanionFrames = 33;
    if (is_summoned(app, attacker)) return {kCompanionBlow, kCompanionFrames, kRun};
    const int character = GetCharaID(app, attacker);
    return {GDAT::nor_atk_efe_no_tbl[character], attack_frames(app, attacker),
            GDAT::mov_efe_no[character]};
}

BlowLook look_of_enemy(GameLib& app, int attacker) {
    const EnemyAttackLook look = GDAT::btl_emy_atk_efe_dat[app.btl_chr_img_no[attacker]];
    if (IsBtlEffectDrawOk(app)) app.btlCountTime = static_cast<std::int16_t>(look.hit_delay);
    const bool runs = look.flash && app.btl_chr_size[attacker] <= 1;
    if (runs) app.btlNonPositionResetFlg = true;
    const int run = look.flash == 2 ? kFastRun : kRun;
    return {seen_blow(app, attacker, look.effect), look.hit_delay, runs ? run : -1};
}

/// Starts the effects and animations of an attack. Returns the request index of the last effect.
int show_blow(GameLib& app, int attacker, int target, bool runs) {
    constexpr int kSooner = -7;
    const bool drawn = IsBtlEffectDrawOk(app);
    BtlEffectRequestInit(app, attacker);
    const BlowLook look =
        IsBtlChr(app, attacker) ? look_of_member(app, attacker) : look_of_enemy(app, attacker);
    const int begins = std::max(0, look.lands - frames_to_hit(app, look.effect));
    const int blow = request_effect_on(app, target,
                                       {.number = drawn ? look.effect : kPlainBlow,
                                        .wait = drawn ? begins : kSooner,
                                        .primary = runs,
                                        .misses = !app.attack_hit_flg});
    if (!runs || !get(app, place::option_battle_effects)) return blow;
    app.sys->stage.run_up(app, attacker, target, look.lands, false);
    if (look.run == -1) return blow;
    return request_effect_on(app, target, {.number = drawn ? look.run : kPlainRun});
}

/// Shows another hit of the same attack. The attacker is already in front of the target.
void show_next_hit(GameLib& app, int attacker, int target, int wait) {
    if (!IsBtlEffectDrawOk(app) || !get(app, place::option_battle_effects)) return;
    const int effect = look_of_member(app, attacker).effect;
    request_effect_on(app, target,
                      {.number = effect,
                       .wait = std::max(0, wait - frames_to_hit(app, effect)),
                       .primary = false,
                       .aside = true});
    app.sys->stage.swing(app, attacker, target, wait, false);
}

/// Queues the damage of one hit. Returns the damage that the target actually takes.
std::int64_t file_hit(GameLib& app, int target, std::int64_t damage, int kind, int wait) {
    const std::int64_t filed =
        BtlDamageReqCtrl_O(app, target, {.amount = -damage, .kind = kind, .wait = wait});
    app.isBtlDamageReq = true;
    return -filed;
}

/// Splits the damage of a hit into several small hits. On a metal body, each of them has a chance
/// of 50 % to deal no damage.
int file_split(GameLib& app, int attacker, int target, std::int64_t damage, int parts, int kind,
               int wait) {
    constexpr int kNextPart = 2;
    const bool slips = kind != damage_kind::critical && is_metal(app, target) &&
                       !soubi_kouka_chk(app, target, WornEffect::breaks_metal);
    app.all_damage_point = 0;
    for (int i = 0; i < parts; ++i) {
        std::int64_t part = damage ? std::max<std::int64_t>(1, damage / parts) : 0;
        if (slips && srnd(app) % 100 < 50) part = 0;
        const auto done = file_hit(app, target, part, kind, wait + i * kNextPart);
        app.all_damage_point += done;
        if (done) BtlComboNumAdd(app, attacker);
    }
    app.keep_atk_wait = static_cast<std::int8_t>(std::min(127, wait + (parts - 1) * kNextPart));
    return wait;
}

void heal_by_blow(GameLib& app, int idx, std::int64_t amount) {
    constexpr int kAfterBlow = 60;
    BtlDamageReqCtrl(
        app, idx,
        {.amount = std::max<std::int64_t>(1, amount), .wait = app.healWaitOfs + kAfterBlow});
    app.healWaitOfs += kNextHit;
}

/// Applies equipment that heals its wearer or the whole party by a part of a hit's damage.
void heal_from_hit(GameLib& app, int attacker) {
    if (const int percent = soubi_kouka_chk(app, attacker, WornEffect::blow_heals_wearer)) {
        heal_by_blow(app, attacker, app.all_damage_point * percent / 100);
    }
    if (!soubi_kouka_chk(app, attacker, WornEffect::blow_heals_all)) return;
    const int living = std::max(1, BtlLivingCountGet(app, Living::members));
    for (int idx = 0; idx < BtlPlayerMaxGet(app); ++idx) {
        if (app.btl_chr_hp_write[idx] > 0) heal_by_blow(app, idx, app.all_damage_point / living);
    }
}

std::int64_t damage_of_hit(GameLib& app, int attacker, int target) {
    std::int64_t damage = BtlBaceDamageGet(app, attacker, target, false, app.norAtkCount);
    app.btl_damage_point = damage;
    const int rate = soubi_kouka_chk(app, attacker, WornEffect::healing_becomes_damage);
    if (rate && app.BtlSoubiOverHealDamUpValue[attacker] > 0) {
        damage += std::int64_t{app.BtlSoubiOverHealDamUpValue[attacker]} * rate;
        app.BtlSoubiOverHealDamUpUse = true;
    }
    if (!app.nor_atk_hit_flg[target][app.norAtkCount]) return 0;
    return is_metal(app, target) ? damage : std::max<std::int64_t>(1, damage);
}

/// Deals one hit of an attack. Returns the delay of the next hit in frames.
int strike(GameLib& app, int attacker, int target, int wait, bool again) {
    constexpr int kVibration = 6, kAfterCritical = 16;
    std::int64_t damage = damage_of_hit(app, attacker, target);
    const bool critical =
        (app.other_flg & action_mark::all_critical) || app.nor_atk_cri_flg[target][app.norAtkCount];
    const int kind = critical ? damage_kind::critical : damage_kind::hit;
    if (critical) vib_time_set(app, kVibration);
    const int next = IsBtlEffectDrawOk(app) ? wait + kNextHit : wait;

    if (damage < 1) {
        app.btl_damage_point = app.all_damage_point = file_hit(app, target, 0, kind, wait);
        return next;
    }
    if (critical) wait += kAfterCritical;
    if (again) show_next_hit(app, attacker, target, wait);
    if (const int parts = soubi_kouka_chk(app, attacker, WornEffect::splits_blows)) {
        file_split(app, attacker, target, parts >= damage ? 0 : damage, parts, kind, wait);
    } else {
        app.btl_damage_point = app.all_damage_point = file_hit(app, target, damage, kind, wait);
        if (app.all_damage_point) BtlComboNumAdd(app, attacker);
    }
    if (IsBtlPlayer(app, attacker)) heal_from_hit(app, attacker);
    return next;
}

void strike_target(GameLib& app, int attacker, int target) {
    constexpr int kKeepsCritical = mark2::always_critical | mark2::next_critical;
    const int hits =
        with_luck(app, [&](Seed& luck) { return BtlNormalAttackKaisuuGet(app, attacker, luck); });
    int wait = IsBtlEffectDrawOk(app) ? app.keep_atk_wait : 0;
    for (int i = 0; i < hits; ++i) {
        wait = strike(app, attacker, target, wait, i > 0);
        if (!(app.btl_chr_flg2[attacker] & kKeepsCritical)) {
            app.other_flg &= ~action_mark::all_critical;
        }
    }
    BtlNormalAttackKoukaChk(app, attacker, target);
}

int miss_chance(const GameLib& app, int idx, int target) {
    constexpr int kEyes = ailment::darkness | ailment::severe_darkness;
    if (JinkeiKoukaChk(app, target, Formation::normal_attack) ||
        JinkeiKoukaChk(app, target, Formation::dog_nose))
        return 0;
    const int stat = app.btl_chr_stat[idx] & kEyes;
    const int blind = stat & ailment::severe_darkness ? 77 : stat ? 52 : 2;
    const int dodges =
        IsBtlChr(app, target) ? soubi_kouka_chk(app, -1, WornEffect::party_evades_blows) : 0;
    return blind + soubi_kouka_chk(app, idx, WornEffect::misses_more) +
           soubi_kouka_chk(app, idx, WornEffect::blow_damage_by_hits_in_row) +
           soubi_kouka_chk(app, target, WornEffect::evades_blows, 1) + dodges;
}

/// Applies equipment effects after a missed attack: the target may counterattack, and the attacker
/// may act again.
void reward_dodge(GameLib& app, int target) {
    if (soubi_kouka_chk(app, target, WornEffect::counters_misses)) {
        app.soubi_ncounter_flg = app.soubi_natk_kaihi_hangeki_flg = true;
    }
    if (soubi_kouka_chk(app, acting_battler(app), WornEffect::acts_again_after_miss))
        app.two_active_flg_renzoku = true;
}

}  // namespace

int attack_frames(const GameLib& app, int attacker) {
    constexpr int kAfterBlow = 5, kOthers = 38;
    if (!IsBtlPlayer(app, attacker)) return kOthers;
    return GDAT::norAtkWait[GetCharaID(app, attacker)][0] + kAfterBlow;
}

void BtlNormalAttackDataSet(GameLib& app, int actor, AreaNo area) {
    start_count(app, attack_frames(app, actor));
    app.btl_com_dat = command::attack;
    app.btlAction = action::party_attack;
    app.selectSkillIdx = app.selBtl = 0;
    app.btl_pha = battle_phase::action;
    app.btl_chr_flg[actor] |= mark::attacks;
    app.nor_atk_all_flg =
        srnd(app) % 100 < soubi_kouka_chk(app, actor, WornEffect::blow_may_hit_all);

    BtlTargetReset(app);
    BtlTargetSetRange(app, area, BtlNormalAttackRangeGet(app, actor));
    if (get(app, place::option_battle_effects)) play_attack(app, actor);
    if (app.tag_set_idx_max == 0) return miss_everybody(app);
    roll_attack(app, actor, main_target_of(app, area));
}

void roll_attack(GameLib& app, int attacker, int main_target) {
    for_each_target(app, [&](int idx) {
        BtlNormalAttackHitChk(app, attacker, idx);
        if (app.attack_hit_flg) BtlNormalAttackCriticalChk(app, attacker, idx);
        app.nor_atk_hit_flg[idx][0] = app.attack_hit_flg;
        app.nor_atk_cri_flg[idx][0] = app.other_flg & action_mark::all_critical;
        app.other_flg &= ~action_mark::all_critical;
        app.battle_efe_idx =
            static_cast<std::int16_t>(show_blow(app, attacker, idx, idx == main_target));
    });
}

void BtlActionNorAttack(GameLib& app) {
    if (app.btlCountTime > 0) return;
    for_each_target(app, [&](int idx) {
        app.Attack_Target = idx;
        strike_target(app, BtlAttackChrIdxGet(app), idx);
    });
    ++app.norAtkCount;
    app.btl_pha = battle_phase::action_over;
}

void BtlNormalAttackHitChk(GameLib& app, int idx, int target) {
    constexpr int kHelpless = ailment::paralysis | ailment::rock | ailment::one_action;
    const int chance = miss_chance(app, idx, target);
    app.attack_hit_flg = (app.btl_chr_stat[target] & kHelpless) || srnd(app) % 100 >= chance;
    if (soubi_kouka_chk(app, acting_battler(app), WornEffect::blow_damage_by_hits_in_row)) {
        app.Atk_Hit_Up_Num = app.attack_hit_flg ? app.Atk_Hit_Up_Num + 100 : 0;
    }
    if (!app.attack_hit_flg) reward_dodge(app, target);
}

void BtlNormalAttackCriticalChk(GameLib& app, int idx, int target) {
    app.other_flg &= ~action_mark::all_critical;
    const int rate = BtlCommonCriticalCheck(app, idx, target) +
                     soubi_kouka_chk(app, idx, WornEffect::critical_blows) +
                     soubi_kouka_chk(app, idx, WornEffect::more_criticals_of_all);
    const bool drawn = srnd(app) % 100 < rate;
    if (!drawn && !(app.btl_chr_flg2[idx] & mark2::next_critical)) return;
    app.atk_critical_flg = true;
    app.other_flg |= action_mark::all_critical;
}

int BtlNormalAttackKaisuuGet(const GameLib& app, int idx, Seed& luck) {
    if (!IsBtlChr(app, idx)) return 1;
    const int drawn = soubi_kouka_chk(app, idx, WornEffect::blows_by_luck);
    const int hits = drawn >= 1 ? srnd(luck) % drawn + 2 : 1;
    const int character = GetCharaID(app, idx);
    const bool learned = character >= 0 && IsSkillMasterZoku(app, character, kLearnedBlow);
    return hits + soubi_kouka_chk(app, idx, WornEffect::more_blows) + learned;
}

int BtlNormalAttackDamageUpChk(const GameLib& app, const Action& action, int idx, Seed& luck) {
    constexpr int kMostCharge = 10;
    const auto worn = [&](WornEffect effect) { return soubi_kouka_chk(app, idx, effect); };
    int sum = worn(WornEffect::blow_damage);
    if (IsBtlPlayer(app, idx)) {
        if (soubi_kouka_chk(app, action.actor, WornEffect::blow_damage_by_hits_in_row))
            sum += app.Atk_Hit_Up_Num;
        sum += std::min<int>(app.btl_ply_enazi[idx], kMostCharge) *
               worn(WornEffect::blow_damage_by_charge);
        if (const int wild = worn(WornEffect::wild_blows)) sum += srnd(luck) % (wild + 71) - 70;
        if (JinkeiKoukaChk(app, idx, Formation::normal_attack))
            sum += jinkei_kouka_up_chk(app, idx, 15);
    }
    const int stat = app.btl_chr_stat[idx];
    if (stat & ailment::rampage) {
        sum += 100;
    } else if (stat & ailment::severe_rampage) {
        sum += 200;
    }
    if (!(app.other_flg & action_mark::counterattack)) return sum;
    const bool avenges = app.soubi_natk_kaihi_hangeki_flg || app.soubi_dam_mukou_hangeki_flg;
    return sum + worn(WornEffect::counter_damage) +
           soubi_kouka_chk(app, -1, WornEffect::poison_and_counter_damage) + (avenges ? 200 : 0);
}

void BtlNormalAttackFlgClear(GameLib& app) {
    app.nor_atk_hit_flg = {};
    app.nor_atk_cri_flg = {};
}

}  // namespace seirinki

#include "battle/flow/enemy_skill_targets.h"

#include <algorithm>

#include "battle/actions/living.h"
#include "battle/actions/skill_rows.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemies.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/enemy_targets.h"
#include "battle/flow/target_cursor.h"
#include "battle/flow/targets.h"
#include "common/random.h"
#include "data/tables/skills.h"
#include "party/roster.h"
#include "state/battler_marks.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

constexpr int kRaised =
    ailment::agl_up | ailment::atk_up | ailment::def_up | ailment::mnd_up | ailment::mdef_up;
constexpr int kVariant = mark2::large | mark2::rapid;

/// Returns the first battler from `first` up to, but not including, `end` for which `suits` is
/// true, or `kNoBattler`.
template <class Suits>
int first_of(int first, int end, Suits suits) {
    for (int idx = first; idx < end; ++idx) {
        if (suits(idx)) return idx;
    }
    return kNoBattler;
}
template <class Suits>
int first_enemy(const GameLib& app, Suits suits) {
    return first_of(app.btl_ply_max, app.btl_chr_max, suits);
}
template <class Suits>
int first_of_party(const GameLib& app, Suits suits) {
    return first_of(0, app.btl_ply_max, suits);
}

bool lives(const GameLib& app, int idx) { return app.btl_chr_hp[idx] > 0; }

/// Returns the wounded ally with the lowest percentage of HP, or `kNoBattler`.
int most_wounded(const GameLib& app) {
    int found = kNoBattler, least = 100;
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        const std::int64_t hp = app.btl_chr_hp[idx];
        if (hp < 1 || hp >= app.btl_chr_hp_max[idx] || is_summoned(app, idx)) continue;
        const int percent = static_cast<int>(hp * 100 / app.btl_chr_hp_max[idx]);
        if (percent >= least && found != kNoBattler) continue;
        found = idx;
        least = percent;
    }
    return found;
}

/// Returns the ally with the most HP if it has more than the enemy itself, otherwise `kNoBattler`.
int strongest_friend(const GameLib& app, int idx) {
    int found = kNoBattler, most = app.btl_chr_hp[idx];
    for (int other = app.btl_ply_max; other < app.btl_chr_max; ++other) {
        if (app.btl_chr_hp[other] <= most) continue;
        found = other;
        most = app.btl_chr_hp[other];
    }
    return found;
}

int friend_without_variant(const GameLib& app, int idx) {
    return first_enemy(app, [&](int other) {
        return other != idx && app.btl_chr_hp_write[other] > 0 &&
               !(app.btl_chr_flg2[other] & kVariant);
    });
}

/// Whether an enemy can merge: it needs another enemy of its kind and a free area beside itself.
bool can_unite(const GameLib& app, int idx) {
    const int kind = app.btl_emy_no[idx - app.btl_ply_max], area = app.btl_chr_area[idx];
    const int other = first_enemy(app, [&](int one) {
        return one != idx && lives(app, one) && app.btl_emy_no[one - app.btl_ply_max] == kind;
    });
    if (other == kNoBattler) return false;
    const int column = (area - kPartyAreas) % kEnemyColumns;
    const bool left = column > 0 && IsBtlEmyAreaFree(app, area - 1, true);
    const bool right = column < kEnemyColumns - 1 && IsBtlEmyAreaFree(app, area + 1, true);
    return left || right;
}

bool can_call(const GameLib& app, int idx) {
    return !app.normalBtlMode || IsBtlEmyCanPlaced(app, app.btl_chr_size[idx], 1, true);
}

SkillPlan aim_at(GameLib& app, int target, SkillPlan otherwise) {
    if (target == kNoBattler) return otherwise;
    app.Attack_Target = target;
    return SkillPlan::used;
}

SkillPlan aim_by_effect(GameLib& app, int idx, const SkillRow& skill) {
    using enum SkillPlan;
    const int target = app.Attack_Target;
    switch (skill.effect1) {
        case SkillCode::revives:
            return aim_at(
                app,
                first_enemy(app,
                            [&](int one) { return !lives(app, one) && !is_summoned(app, one); }),
                attacks_anybody);
        case SkillCode::makes_variant: {
            const bool suits =
                !(app.btl_chr_flg2[target] & kVariant) && app.btl_chr_hp_write[target] > 0;
            return suits ? used : aim_at(app, friend_without_variant(app, idx), attacks_anybody);
        }
        case SkillCode::copies_hp:
            return aim_at(app, strongest_friend(app, idx), attacks_anybody);
        case SkillCode::steals_raise:
            return aim_at(
                app, first_of_party(app, [&](int one) { return app.btl_chr_stat[one] & kRaised; }),
                attacks);
        default: {
            const int anybody = app.btl_ply_max + srnd(app) % std::max<int>(1, app.btl_emy_all_max);
            return aim_at(app, BtlChangeDeathTarget(app, anybody, Instead::random), attacks);
        }
    }
}

SkillPlan aim_support(GameLib& app, int idx, const SkillRow& skill) {
    using enum SkillPlan;
    const bool heals = skill.type == skill_type::heal || skill.type == skill_type::heal_strike;
    if (heals) return aim_at(app, most_wounded(app), attacks_anybody);
    if (IsNonMeSkill(app.selectSkillIdx)) {
        const int other =
            first_enemy(app, [&](int one) { return lives(app, one) && !IsBtlActiveChr(app, one); });
        const bool for_self = other == kNoBattler && skill.effect2 == SkillCode::turns_on_self;
        return aim_at(app, for_self ? idx : other, attacks);
    }
    if (skill.effect2 == SkillCode::for_kind) {
        return aim_at(app,
                      first_enemy(app,
                                  [&](int one) {
                                      return lives(app, one) &&
                                             app.btl_emy_no[one - app.btl_ply_max] == skill.param3;
                                  }),
                      attacks);
    }
    if (skill.effect1 == SkillCode::unites) {
        return aim_at(app, can_unite(app, idx) ? idx : kNoBattler, attacks_anybody);
    }
    if (skill.effect1 == SkillCode::splits || skill.effect1 == SkillCode::calls_friends) {
        const bool splits = skill.effect1 == SkillCode::splits;  // into two enemies of equal size
        if (!can_call(app, idx) || (splits && !has_whole_room(app, app.btl_chr_size[idx])))
            return attacks_anybody;
        return aim_at(app, idx, attacks);
    }
    const int range = skill.range;
    if (range == 1 || range == 2 || range == 17 || range == range_code::neighbours) {
        return aim_at(app, idx, attacks);
    }
    return aim_by_effect(app, idx, skill);
}

/// Whether a support skill would be wasted, because the target already has the stat raise or is a
/// companion, or because there is no ally to cover.
bool is_wasted(const GameLib& app, const SkillRow& skill) {
    if (skill.effect2 == SkillCode::covers_friends && BtlLivingCountGet(app, Living::enemies) <= 1)
        return true;
    const int target = app.Attack_Target;
    const int value = static_cast<int>(skill.effect1);  // 0 to 3 raise AGL, ATK, DEF or MND
    if (value < 0 || value > 3) return false;
    return (app.btl_chr_stat[target] & (1 << value)) || is_summoned(app, target);
}

SkillPlan aim_attack_skill(GameLib& app, const SkillRow& skill) {
    using enum SkillPlan;
    constexpr int kCharacter = 2, kMarks = ailment::any_target;
    const int target = app.Attack_Target;
    const auto raised = [&](int one) { return (app.btl_chr_stat[one] & kRaised) != 0; };
    switch (skill.effect1) {
        case SkillCode::strips_help:
        case SkillCode::strips_raises:
            return raised(target) ? aim_at(app, first_of_party(app, raised), used) : used;
        case SkillCode::steals_raise:
            return aim_at(app, first_of_party(app, raised), attacks);
        case SkillCode::lowers_most_hp_to_one:
            if (app.btl_chr_hp_max[target] != 1 && !is_summoned(app, target)) return used;
            return aim_at(app,
                          first_of(0, BtlPlayerMaxGet(app),
                                   [&](int one) { return app.btl_chr_hp_max[one] != 1; }),
                          attacks);
        case SkillCode::for_one_member: {
            const int slot = hen_tairetu_idx_get(app, kCharacter);
            return aim_at(app, slot >= 0 && lives(app, slot) ? slot : kNoBattler, attacks);
        }
        case SkillCode::kills_marked: {
            const int marked =
                first_of_party(app, [&](int one) { return (app.btl_chr_stat[one] & kMarks) != 0; });
            return marked == kNoBattler ? attacks : used;
        }
        default:
            return used;
    }
}

}  // namespace

SkillPlan aim_skill(GameLib& app, int idx) {
    const SkillRow skill = skill_row(app.selectSkillIdx);
    if (!IsSupportTypeSkill(app.selectSkillIdx)) return aim_attack_skill(app, skill);
    const SkillPlan plan = aim_support(app, idx, skill);
    return plan == SkillPlan::used && is_wasted(app, skill) ? SkillPlan::attacks_anybody : plan;
}

void BtlEmySkillTargetAreaSet(GameLib& app) {
    const int actor = acting_battler(app), skill = app.selectSkillIdx;
    const int area = BtlSkillTargetChk(app, app.btl_chr_area[app.Attack_Target]);
    const int range = GetSkillTargetType(app, skill, actor);
    const auto hits = [&](int from) {
        BtlTargetReset(app);
        BtlTargetSetRange(app, from, range);
        return app.tag_set_idx_max > 0;
    };
    std::int8_t& chosen = app.btl_chr_skill_tag[actor];
    chosen = static_cast<std::int8_t>(area);
    if (hits(area)) return;
    const bool support = IsSupportTypeSkill(skill);
    for (int from = support ? kPartyAreas : 0; from < (support ? kAreas : kPartyAreas); ++from) {
        if (!hits(from)) continue;
        chosen = static_cast<std::int8_t>(from);
        return;
    }
}

int GetBtlEmyEventSkillTarget(GameLib& app, int skill_id) {
    const int actor = acting_battler(app);
    const int anybody = GetBtlEmyFastRandomTarget(app);
    const SkillRow skill = skill_row(skill_id);
    const auto aim = [&](int target, int area_of) {
        app.btl_chr_skill_tag[actor] = static_cast<std::int8_t>(app.btl_chr_area[area_of]);
        return target;
    };
    const int range = skill.range;
    if (range == 1 || range == 2 || range == 17 || range == range_code::neighbours) {
        return aim(actor, actor);
    }
    if (skill.effect1 == SkillCode::revives) {
        const int fallen = first_enemy(app, [&](int one) { return !lives(app, one); });
        return fallen == kNoBattler ? anybody : aim(fallen, fallen);
    }
    if (IsSupportTypeSkill(skill_id)) {
        if (!IsNonMeSkill(skill_id)) return aim(anybody, actor);
        const int other =
            first_enemy(app, [&](int one) { return lives(app, one) && !IsBtlActiveChr(app, one); });
        return other == kNoBattler ? aim(anybody, actor) : aim(other, other);
    }
    app.btl_com_dat = command::energy_skill;
    app.selectSkillIdx = skill_id;
    BtlEmySkillTargetSet(app, actor, app.btl_chr_area[anybody]);
    return anybody;
}

}  // namespace seirinki

/*
 * Adds up the percentage points by which one hit's damage is raised or lowered, and ends the
 * one-time bonuses that the hit has used. damage_points wraps the hit in a Strike, picks helpers
 * by the kind of damage, the side of the target and the side of the attacker, and then adds the
 * terms common to these cases. The helpers return signed points that are summed, not multiplied
 * together, and the total is not clamped here, so it can be negative. damage_points only reads the
 * game state, but it may draw from the seed, so a second call for the same hit can give another
 * result. spend_bonuses must run after damage_points for the same hit, because it resets a counter
 * that the sum reads.
 */
#include "battle/actions/damage_points.h"

#include <algorithm>
#include <bit>
#include <cstdint>

#include "battle/action.h"
#include "battle/actions/ailments.h"
#include "battle/actions/living.h"
#include "battle/actions/normal_attack.h"
#include "battle/actions/skill_rows.h"
#include "battle/actions/stat_changes.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemies.h"
#include "battle/flow/enemy_actions.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/messages.h"
#include "common/random.h"
#include "data/tables/battle_effects.h"
#include "data/tables/elements.h"
#include "data/tables/encounters.h"
#include "data/tables/enemies.h"
#include "data/tables/skills.h"
#include "party/boosts.h"
#include "party/formations.h"
#include "party/gear_lookups.h"
#include "party/items.h"
#include "party/roster.h"
#include "party/skills.h"
#include "party/worn.h"
#include "state/battler_marks.h"
#include "state/game_lib.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

// ailment_points uses this mask in two ways: as a yes or no test on the target, and to count the
// attacker's set bits. A flag added here therefore changes both bonuses.
constexpr int kLowered = ailment::agl_down | ailment::atk_down | ailment::def_down |
                         ailment::mnd_down | ailment::mdef_down;

/// A hit, with helper functions for calculating its bonuses.
struct Strike {
    // app and action are references while skill is held by value, so a Strike must not outlive the
    // game state and the hit that it was built from.
    const GameLib& app;
    const Action& action;
    int user, target;
    SkillRow skill;

    Strike(const GameLib& game, const Hit& hit)
        : app(game),
          action(hit.action),
          user(hit.user),
          target(hit.target),
          skill(skill_row(hit.action.skill)) {}

    // Asks about the attacker's equipment, while target_worn asks about the target's. Guards come
    // back as positive numbers, so callers have to subtract them.
    int worn(WornEffect effect, int mode = 0) const {
        return soubi_kouka_chk(app, user, effect, mode);
    }
    int target_worn(WornEffect effect, int mode = 0) const {
        return soubi_kouka_chk(app, target, effect, mode);
    }
    // Passes -1 instead of a battler's index, which asks for the effect across the party rather
    // than for one wearer.
    int party_worn(WornEffect effect) const { return soubi_kouka_chk(app, -1, effect); }

    /// `has` returns whether either of the skill's two effects has this code; `first` only checks
    /// the first effect.
    bool has(SkillCode code) const { return skill.effect1 == code || skill.effect2 == code; }
    // The position of a code matters because param1 usually belongs to the first effect. Using
    // `has` where `first` is meant would also pay param1 to skills that carry the code second.
    bool first(SkillCode code) const { return skill.effect1 == code; }

    // Gives 0 unless the formation works for this battler. The rate passes through
    // jinkei_kouka_up_chk even when the caller subtracts the result, so penalties are adjusted by
    // the same rule as bonuses.
    int formation(BattlerNo battler, Formation number, int rate) const {
        return JinkeiKoukaChk(app, battler, number) ? jinkei_kouka_up_chk(app, battler, rate) : 0;
    }
    bool first_turn() const { return app.btl_chr_turn[user] == 1; }
    // btl_keep_sp is a single value, not one per battler, so this and ep_missing are only
    // meaningful for the battler whose EP was kept there.
    bool full_ep() const { return app.btl_keep_sp == app.btl_chr_sp_max[user]; }
    bool full_hp(int idx) const { return app.btl_chr_hp_write[idx] == app.btl_chr_hp_max[idx]; }
};

// Areas are numbered row by row, first the party's and then the enemies'. The enemy offset is
// removed before dividing, so area kPartyAreas is row 0 and column 0 on the enemy side. Both sides
// give row numbers that can be compared with row::front, row::middle and row::back.
int row_of(const GameLib& app, int idx) {
    const int area = app.btl_chr_area[idx];
    return area < kPartyAreas ? area / kPartyColumns : (area - kPartyAreas) / kEnemyColumns;
}

// Must use the same offset and width as row_of: the quotient is the row and the remainder is the
// column.
int column_of(const GameLib& app, int idx) {
    const int area = app.btl_chr_area[idx];
    return area < kPartyAreas ? area % kPartyColumns : (area - kPartyAreas) % kEnemyColumns;
}

/// Scales a bonus by how much is missing: 0 if `now` equals `most`, the full bonus if `now` is 0.
int part_missing(std::int64_t bonus, int now, int most) {
    // With a bonus of 20 and 30 of 120 HP left, this gives 20 * 90 / 120 = 15. The 64-bit bonus
    // keeps the product from overflowing with large HP values, and a maximum of 0 gives 0 instead
    // of a division by zero. The result is rounded towards zero.
    return most > 0 ? static_cast<int>(bonus * (most - now) / most) : 0;
}
int hp_missing(const GameLib& app, int bonus, int idx) {
    return part_missing(bonus, app.btl_chr_hp_write[idx], app.btl_chr_hp_max[idx]);
}
int ep_missing(const GameLib& app, int bonus, int idx) {
    return part_missing(bonus, app.btl_keep_sp, app.btl_chr_sp_max[idx]);
}

/// Returns the sum of an equipment effect over all living neighbours of `idx`.
int from_neighbours(const GameLib& app, int idx, WornEffect effect) {
    int sum = 0;
    for (int i = 0; i < BtlPlayerMaxGet(app); ++i) {
        if (i == idx || app.btl_chr_hp_write[i] < 1) continue;
        // Adjacency is judged by the area a battler stands on, not by its index, so changing
        // positions changes who contributes.
        if (!IsBtlAreaRinsetu(app.btl_chr_area[idx], app.btl_chr_area[i])) continue;
        sum += soubi_kouka_chk(app, i, effect);
    }
    return sum;
}

/// An equipment effect that only applies to attacks with this element.
struct ElementEffect {
    // A bit from `elements`, tested with &, so one skill can match several rows. Bane below holds
    // a plain number from `element`, compared with ==. The two kinds of value are not
    // interchangeable.
    int element;
    WornEffect effect;
};
template <std::size_t Count>
int by_element(int elements, const ElementEffect (&effects)[Count], auto worn) {
    int sum = 0;
    // Matching elements add up. A skill with fire and water collects both effects, and `worn` is
    // called once for each match, so anything extra that it adds is counted again per element.
    for (const auto& [element, effect] : effects) sum += elements & element ? worn(effect) : 0;
    return sum;
}

/// Returns the change of the attacker's MND minus the change of the target's MDEF, both in
/// percentage points. Raised stats count as positive, lowered stats as negative.
int mind_ranks(const Strike& hit) {
    // With MND at +20 and MDEF at +40 the result is -20. A skill that ignores raised MDEF turns
    // the 40 into 0 and gets 20. A lowered MDEF of -20 passes through std::min unchanged, so the
    // attacker still gains from it and gets 40.
    const int guard = rank_of(hit.app, hit.target, changing::mdef);
    return rank_of(hit.app, hit.user, changing::mnd) -
           (hit.has(SkillCode::ignores_raised_mdef) ? std::min(0, guard) : guard);
}

// The kind-specific part of the sum for energy hits, the counterpart of body_points. The block for
// attackers on the party's side holds most terms; the stat changes, the item rule and the target's
// guard apply outside it too.
int energy_points(const Strike& hit, Seed& luck) {
    constexpr ElementEffect kElements[] = {{elements::fire, WornEffect::fire_energy_damage},
                                           {elements::water, WornEffect::water_energy_damage},
                                           {elements::earth, WornEffect::earth_energy_damage},
                                           {elements::wind, WornEffect::wind_energy_damage},
                                           {elements::dark, WornEffect::dark_energy_damage},
                                           {elements::light, WornEffect::light_energy_damage}};
    const GameLib& app = hit.app;
    int sum = mind_ranks(hit);
    if (IsBtlChr(app, hit.user)) {
        sum += hit.worn(WornEffect::energy_damage) + hit.worn(WornEffect::energy_damage_in_pair) +
               (hit.full_ep() ? hit.worn(WornEffect::skill_damage_at_full_ep) : 0);
        // skl_combo_draw_num has to reach 100 here. The general chain bonus in damage_points reads
        // a different counter, skl_combo_num.
        if (app.skl_combo_draw_num > 99) sum += hit.worn(WornEffect::energy_damage_in_long_chains);
        sum += by_element(hit.skill.elements, kElements,
                          [&](WornEffect effect) { return hit.worn(effect); });
        if (hit.skill.elements & elements::fire)
            sum += hit.party_worn(WornEffect::party_fire_energy_damage);
        sum += CheatValueGet(app, Cheat::energy_damage);
        if (hit.first_turn()) sum += hit.worn(WornEffect::first_turn_energy_damage);
        if (app.btl_chr_flg2[hit.user] & mark2::energy_up) sum += 30;
        // Needs both the skill's code and the mark on the attacker. Without the mark, the skill
        // gets nothing extra.
        if (hit.first(SkillCode::harder_if_repeated) &&
            (app.btl_chr_flg2[hit.user] & mark2::harder_if_repeated))
            sum += hit.skill.param1;
        sum -= hit.formation(hit.user, Formation::speed_fight, 15);
        // The random draw is only made if the formation works, because && stops early. Moving the
        // draw ahead of the check would use up the seed for other hits and change later results.
        // The chance and the loss are adjusted separately: at unchanged rates, 33 rolls out of 100
        // cost 50 points.
        if (JinkeiKoukaChk(app, hit.user, Formation::energy_ecology) &&
            srnd(luck) % 100 < jinkei_kouka_up_chk(app, hit.user, 33)) {
            sum -= jinkei_kouka_up_chk(app, hit.user, 50);
        }
        // energy_boost also costs body hits points in body_points, and energy_point costs
        // attackers in the front row points in row_points. At unchanged rates, energy_point gives
        // a front attacker's energy hit 33 - 50 = -17 in total.
        sum += hit.formation(hit.user, Formation::energy_boost, 66) +
               hit.formation(hit.user, Formation::energy_point, 33);
    }
    if (hit.action.command != command::item) sum += hit.worn(WornEffect::energy_damage_but_items);
    return sum - hit.target_worn(WornEffect::guards_energy, 1);
}

/// Returns by how much the attacker's ATK is raised minus by how much the target's DEF is raised,
/// in percentage points. Lowered stats count as negative. Some body skills use MND and MDEF
/// instead.
int body_ranks(const Strike& hit) {
    const GameLib& app = hit.app;
    // The code in the second effect switches to mind_ranks, which still honours
    // ignores_raised_mdef as the first effect. The code in the first effect below takes the plain
    // difference, so a raised MDEF always counts there.
    if (hit.action.uses_skill() && hit.skill.effect2 == SkillCode::mnd_strikes_mdef)
        return mind_ranks(hit);
    if (hit.action.uses_skill() && hit.first(SkillCode::mnd_rank_strikes_mdef)) {
        return rank_of(app, hit.user, changing::mnd) - rank_of(app, hit.target, changing::mdef);
    }
    const int guard = rank_of(app, hit.target, changing::def);
    int sum = rank_of(app, hit.user, changing::atk) -
              (hit.has(SkillCode::ignores_raised_def) ? std::min(0, guard) : guard);
    // Only a raised MND is added. Without std::max, a lowered MND would weaken a skill that is
    // meant to gain from it.
    if (hit.has(SkillCode::mnd_rank_adds))
        sum += std::max(0, rank_of(app, hit.user, changing::mnd));
    return sum;
}

// The kind-specific part of the sum for body hits. The skill bonuses need the body skill command,
// the bonuses below them also apply to other body hits of a player, and normal attacks get an
// extra amount that may use the seed.
int body_points(const Strike& hit, Seed& luck) {
    const GameLib& app = hit.app;
    int sum = body_ranks(hit);
    const int stat = app.btl_chr_stat[hit.target];
    if (IsBtlPlayer(app, hit.user)) {
        if (hit.action.command == command::body_skill) {
            sum += hit.worn(WornEffect::body_skill_damage);
            if (IsBreakSkill(hit.action.skill)) sum += hit.worn(WornEffect::body_sp_skill_damage);
            // skill_damage_at_full_ep is also added in energy_points. A hit goes through only one
            // of the two functions, so it is not counted twice.
            if (hit.full_ep())
                sum += hit.worn(WornEffect::body_skill_damage_at_full_ep) +
                       hit.worn(WornEffect::skill_damage_at_full_ep);
            if (app.btl_chr_pos[hit.user] == row::back)
                sum += hit.worn(WornEffect::back_body_skill_damage);
            if (app.skl_combo_draw_num > 99)
                sum += hit.worn(WornEffect::body_skill_damage_in_long_chains);
        }
        // Every living friend counts here, wherever they stand. The attacker is left out, so their
        // own copy of this equipment does not help them.
        for (int i = 0; i < BtlPlayerMaxGet(app); ++i) {
            if (i != hit.user && app.btl_chr_hp[i] > 0)
                sum += soubi_kouka_chk(app, i, WornEffect::friends_body_damage);
        }
        sum += from_neighbours(app, hit.user, WornEffect::neighbours_body_damage);
        if (stat & ailment::weak_pose) sum += hit.worn(WornEffect::body_damage_to_ailing);
        if (stat & ailment::def_down) sum += hit.worn(WornEffect::body_damage_to_lowered_def);
        sum += hit.worn(WornEffect::body_damage) + hit.worn(WornEffect::body_damage_in_pair) -
               hit.formation(hit.user, Formation::energy_boost, 50);
    }
    if (IsBtlChr(app, hit.user)) {
        sum += CheatValueGet(app, Cheat::physical_damage);
        if (hit.first_turn()) sum += hit.worn(WornEffect::first_turn_body_damage);
    }
    if (hit.action.command == command::attack)
        sum += BtlNormalAttackDamageUpChk(app, hit.action, hit.user, luck);
    return sum - hit.target_worn(WornEffect::guards_body);
}

/// An element, and the code of skills that deal more damage to battlers of this element.
struct Bane {
    // A plain number from `element`, compared with the battler's single element. `elements` holds
    // bits instead.
    int element;
    SkillCode code;
};

int points_against_member(const Strike& hit) {
    constexpr Bane kBanes[] = {{element::water, SkillCode::damage_to_water_members},
                               {element::wind, SkillCode::damage_to_wind},
                               {element::fire, SkillCode::damage_to_fire_members},
                               {element::earth, SkillCode::damage_to_earth}};
    const GameLib& app = hit.app;
    const int idx = hit.target;
    // Both stats must be at the highest rank. One at the top and the other a rank lower gives
    // nothing.
    const auto at_top = [&](int one, int other) {
        return change_of(app, idx, one) == kTopRank && change_of(app, idx, other) == kTopRank;
    };
    int sum = 0;
    if (IsBtlPlayer(app, idx)) {
        sum += hit.target_worn(WornEffect::takes_more, 1) + hit.target_worn(WornEffect::fierce);
        if (at_top(changing::def, changing::mdef))
            sum -= hit.target_worn(WornEffect::guards_at_top_def_and_mdef);
        if (at_top(changing::def, changing::mnd))
            sum -= hit.target_worn(WornEffect::guards_at_top_def_and_mnd);
    }
    for (const Bane& bane : kBanes) {
        if (app.btl_ply_zoku[idx] != bane.element || !hit.has(bane.code)) continue;
        // The amount follows the position of the code: param1 for the first effect, param2 for the
        // second. If both effects have the same code, only param1 is added.
        sum += hit.first(bane.code) ? hit.skill.param1 : hit.skill.param2;
    }
    const int row = row_of(app, idx);
    // The back row is always shielded, the middle row only while ForwardSoubiFlg is set, and the
    // front row never.
    if (row == row::back || (row == row::middle && app.ForwardSoubiFlg))
        sum -= hit.party_worn(WornEffect::shields_rows_behind);
    return sum;
}

int skill_points_against_enemy(const Strike& hit, int element) {
    constexpr Bane kBanes[] = {{element::none, SkillCode::damage_to_plain},
                               {element::fire, SkillCode::damage_to_fire},
                               {element::water, SkillCode::damage_to_water},
                               {element::earth, SkillCode::damage_to_earth},
                               {element::wind, SkillCode::damage_to_wind}};
    int sum = 0;
    for (const Bane& bane : kBanes) {
        // Only the first effect counts here, unlike the table for members, so the amount is always
        // param1.
        if (element == bane.element && hit.first(bane.code)) sum += hit.skill.param1;
    }
    if (element != element::water && hit.first(SkillCode::damage_to_all_but_water))
        sum += hit.skill.param1;
    // Fire is checked first and ends the function. A skill with fire and water gets the fire bonus
    // but not the one for water and earth, which is paid once even if a skill has both of those
    // elements.
    if (hit.skill.elements & elements::fire)
        return sum + hit.worn(WornEffect::fire_skills_against_enemies);
    const bool others = hit.skill.elements & (elements::water | elements::earth);
    return sum + (others ? hit.worn(WornEffect::water_and_earth_skills_against_enemies) : 0);
}

int points_against_enemy(const Strike& hit, bool energy) {
    const GameLib& app = hit.app;
    // Enemies come after the party in the battler arrays, so the offset btl_ply_max has to be
    // removed before indexing a table that only holds enemies. The target must be an enemy.
    const int number = hit.target - app.btl_ply_max, element = app.btl_emy_zoku[number];
    const SkillRow& skill = hit.skill;
    int sum = 0;
    // This takes 50 points from the sum rather than halving the final damage. Together with
    // bonuses of 50 from elsewhere it comes to 0.
    if (energy && GDAT::magicDamageHalfGroup.contains(get(app, place::monster_group))) sum -= 50;
    for (const ElementSlayer& slayer : GDAT::soubiMonZokuDamUpTbl) {
        if (slayer.element == element) sum += hit.worn(slayer.effect);
    }
    if (hit.action.uses_skill()) sum += skill_points_against_enemy(hit, element);
    // The bonus is paid once, however many ailments and lowered stats the target has.
    if (GetIjyouAllNum(app, hit.target) + GetStatusDownAllNum(app, hit.target, false) > 0) {
        sum += hit.worn(WornEffect::damage_to_weakened);
    }
    // These two conditions accept the code in either position but always pay param1. param3 is the
    // lowest chain length, and param2 is the exact hit count. spend_bonuses sets SkillHitNum back
    // to 0, so it must not run before this check.
    if (hit.has(SkillCode::damage_by_chain) && app.skl_combo_draw_num >= skill.param3)
        sum += skill.param1;
    if (hit.has(SkillCode::last_hit_counts) && app.SkillHitNum == skill.param2) sum += skill.param1;
    // The bonus is multiplied by the number of areas, not by the extra ones. An enemy on 2 areas
    // with a param1 of 20 gives 40, while an enemy on a single area gives 0.
    if (const int areas = BtlEmyAreaPlacedCount(app, hit.target); areas > 1) {
        sum += areas * ((hit.first(SkillCode::damage_to_wide) ? skill.param1 : 0) +
                        hit.worn(WornEffect::damage_to_wide_enemies));
    }
    const int turn = app.btl_chr_turn[hit.user];
    if ((hit.first(SkillCode::damage_on_first_turn) && turn == 1) ||
        (hit.first(SkillCode::damage_on_second_turn) && turn == 2))
        sum += skill.param1;
    return sum + (hit.first_turn() ? hit.worn(WornEffect::first_turn_damage_to_enemies) : 0);
}

/// Returns the bonuses for the skill of a party member. They depend on the skill's elements and
/// cost and, for a break skill, on its level.
int own_skill_points(const Strike& hit) {
    constexpr ElementEffect kElements[] = {{elements::fire, WornEffect::fire_skill_damage},
                                           {elements::water, WornEffect::water_skill_damage},
                                           {elements::earth, WornEffect::earth_skill_damage},
                                           {elements::wind, WornEffect::wind_skill_damage},
                                           {elements::dark, WornEffect::dark_skill_damage},
                                           {elements::light, WornEffect::light_skill_damage}};
    const GameLib& app = hit.app;
    // Only the low eight bits count as elements. A skill with nothing but higher bits is therefore
    // treated as plain.
    const int elements = hit.skill.elements & 0xff, skill = hit.action.skill;
    // element_skill_damage is added inside the callback, so a skill with two elements gets it
    // twice and a plain skill never does.
    int sum = by_element(elements, kElements, [&](WornEffect effect) {
        return hit.worn(effect) + hit.worn(WornEffect::element_skill_damage);
    });
    if (elements == 0) sum += hit.worn(WornEffect::plain_skill_damage);
    const int own = BtlChrInitZokuGet(app, hit.user);
    // The character's element is a number starting at 1, while the skill's elements are bits, so
    // element 2 is tested with bit 1, which is the value 2. The check for own > 0 prevents a shift
    // by a negative amount.
    if (own > 0 && (elements & 1 << (own - 1)))
        sum += hit.worn(WornEffect::own_element_skill_damage);
    // The cost bonus is per 10 EP but is multiplied before it is divided: an effect of 5 and a
    // cost of 24 give 120 / 10 = 12. Dividing the cost first would give 10.
    sum += hit.worn(WornEffect::dearer_and_stronger_skills) / 2 +
           hit.worn(WornEffect::skill_damage) +
           hit.worn(WornEffect::damage_by_skill_cost) * hit.skill.cost / 10;
    if (IsBreakSkill(skill)) {
        if (GetSkillTargetType(app, skill, hit.user) == 0)
            sum += hit.worn(WornEffect::single_sp_skill_damage);
        sum += sp_skill_dam_hosei(app, hit.user, skill);
    }
    return sum;
}

int row_points(const Strike& hit) {
    const GameLib& app = hit.app;
    // The lambda runs at once and sums the equipment of everyone in the party's back row.
    // Attackers in the middle and front rows receive it; those in the back row do not, not even
    // from their neighbours.
    const int row = row_of(app, hit.user), from_back = [&] {
        int sum = 0;
        for (int i = 0; i < app.btl_ply_max; ++i) {
            if (row_of(app, i) == row::back)
                sum += soubi_kouka_chk(app, i, WornEffect::damage_for_rows_ahead);
        }
        return sum;
    }();
    if (row == row::back)
        return hit.worn(WornEffect::back_row_damage) +
               hit.formation(hit.user, Formation::phalanx, 20);
    // The middle row returns here, so the formation terms below are for the front row only.
    if (row == row::middle) return hit.worn(WornEffect::middle_row_damage) + from_back;
    return hit.worn(WornEffect::front_row_damage) +
           hit.formation(hit.user, Formation::point_attack, 100) -
           hit.formation(hit.user, Formation::castle_wall, 33) -
           hit.formation(hit.user, Formation::energy_point, 50) + from_back;
}

/// Returns the bonuses that depend on how much HP and EP the attacker and its target have lost or
/// have left.
int health_points(const Strike& hit) {
    const GameLib& app = hit.app;
    // `both` is the bonus and also its own upper limit. With 40, half the HP missing gives 20 and
    // three quarters of the EP missing gives 30; the total of 50 is cut to 40.
    const int user = hit.user, most = app.btl_chr_hp_max[user],
              both = hit.worn(WornEffect::damage_by_lost_hp_and_ep);
    int sum = hp_missing(app, hit.worn(WornEffect::damage_by_lost_hp), user) +
              hp_missing(app, hit.worn(WornEffect::damage_by_wounds), hit.target) +
              ep_missing(app, hit.worn(WornEffect::damage_by_lost_ep), user) +
              std::min(both, hp_missing(app, both, user) + ep_missing(app, both, user));
    if (hit.full_hp(user)) sum += hit.worn(WornEffect::damage_when_healthy);
    if (hit.full_hp(hit.target)) sum += hit.worn(WornEffect::damage_to_healthy);
    // The threshold is a quarter of the maximum HP, rounded down, and includes the limit itself.
    // With a maximum of 333 it is 83, so 83 HP still qualifies.
    if (most * 25 / 100 >= app.btl_chr_hp_write[user])
        sum += hit.worn(WornEffect::damage_near_death);
    if (hit.full_ep() && app.btl_chr_hp[user] >= most)
        sum += hit.worn(WornEffect::damage_at_full_hp_and_ep);
    return sum;
}

int ailment_points(const Strike& hit) {
    const int own = hit.app.btl_chr_stat[hit.user], other = hit.app.btl_chr_stat[hit.target];
    // popcount counts the set bits, so one bit of weak_pose plus lowered ATK and DEF makes 3, and
    // an effect of 10 then gives 30. The tests below pay once regardless of the number.
    const int suffered = own & (ailment::weak_pose | kLowered);
    int sum = hit.worn(WornEffect::damage_by_own_ailments) *
              std::popcount(static_cast<unsigned>(suffered));
    if (own & ailment::weak_pose) sum += hit.worn(WornEffect::damage_when_ailing);
    if (other & ailment::weak_pose) sum += hit.worn(WornEffect::damage_to_ailing);
    if (other & kLowered) sum += hit.worn(WornEffect::damage_to_lowered);
    return sum;
}

// Defeated enemies are skipped, so the answer can turn true during a battle. With no living enemy
// it is true as well.
bool only_earth_enemies(const GameLib& app) {
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        if (app.btl_chr_hp[idx] > 0 && app.btl_emy_zoku[idx - app.btl_ply_max] != element::earth)
            return false;
    }
    return true;
}

/// Returns the bonuses that depend on the state of the battle, such as the number of turns, the
/// positions and the living battlers.
int battle_points(const Strike& hit) {
    const GameLib& app = hit.app;
    const int user = hit.user, enemies = BtlLivingCountGet(app, Living::enemies);
    int sum = 0;
    if (IsBtlPlayer(app, user)) {
        sum += hit.worn(WornEffect::damage_by_targets) * hit.action.targets +
               app.btl_all_trun * hit.worn(WornEffect::damage_by_turns);
        if (app.btl_chr_pos[user] == row::front) sum += hit.worn(WornEffect::front_damage);
        if (plans_against(app, hit.target, user)) sum += hit.worn(WornEffect::damage_to_aggressors);
        // Both sides count columns from their area number modulo 6, so equal remainders mean that
        // attacker and target face each other.
        if (app.btl_chr_area[user] % 6 == app.btl_chr_area[hit.target] % 6)
            sum += hit.worn(WornEffect::damage_in_own_column);
    }
    sum += from_neighbours(app, user, WornEffect::neighbours_damage);
    // A param1 of 10 and three living enemies give 30. The next line instead pays param1 once, and
    // only if a single enemy is left.
    if (hit.first(SkillCode::power_by_enemies)) sum += hit.skill.param1 * enemies;
    if (hit.first(SkillCode::damage_to_single_enemy) && enemies == 1) sum += hit.skill.param1;
    // The 70 points apply to any attacker from the party's side; the equipment only adds to them.
    if (app.btl_chr_flg2[hit.target] & mark2::hunted)
        sum += hit.worn(WornEffect::damage_to_hunted) + 70;
    // The modulo keeps the index within kPartyBattlers, so an attacker with a higher battler
    // number shares the kill count of a party slot.
    sum += app.btlKillEmyValue[user % kPartyBattlers] * hit.worn(WornEffect::damage_by_kills, 1) +
           hit.worn(WornEffect::fierce) + hit.worn(WornEffect::frail);
    if (hit.first_turn()) sum += hit.worn(WornEffect::first_turn_damage);
    if (app.btl_chr_turn[user] < 4) sum += hit.worn(WornEffect::damage_in_three_turns);
    sum += hit.worn(WornEffect::damage) + hit.party_worn(WornEffect::party_damage) +
           GetStatusUpAllNum(app, user, true) * hit.worn(WornEffect::damage_by_raises);
    // The equipment is checked first, so the enemies are only searched if the bonus could apply.
    if (const int more = hit.party_worn(WornEffect::damage_to_earth_alone);
        more && only_earth_enemies(app))
        sum += more;
    sum += hit.worn(WornEffect::damage_by_living_members) * BtlLivingCountGet(app, Living::party);
    // A summoned battler also gains from the equipment of its master, which is looked up by the
    // master's index.
    if (is_summoned(app, user))
        sum += soubi_kouka_chk(app, app.btl_master_idx[user], WornEffect::companion_damage);
    // An added chain number lowers the threshold: with 2 added, the bonus starts when
    // skl_combo_num is 8 instead of 10.
    if (app.skl_combo_num >= 10 - GetBtlComboAddNum(app, user, hit.action.skill))
        sum += hit.worn(WornEffect::damage_from_tenth_hit);
    return sum;
}

/// Returns the damage bonus of equipment that only works while the actor's ATK and AGL are fully
/// raised. `spend_bonuses` makes sure that both return to normal afterwards.
int spent_ranks(const Strike& hit) {
    // The ranks are those of the action's actor, while the equipment is that of hit.user. A result
    // other than 0 is also the signal for spend_bonuses, so equipment without this effect never
    // uses up the raised stats.
    const int actor = hit.action.actor, more = hit.worn(WornEffect::damage_for_top_atk_and_agl);
    const bool at_top = change_of(hit.app, actor, changing::atk) == kTopRank &&
                        change_of(hit.app, actor, changing::agl) == kTopRank;
    return at_top ? more : 0;
}

int points_of_member(const Strike& hit) {
    int sum = battle_points(hit) + row_points(hit) + health_points(hit) + ailment_points(hit) +
              spent_ranks(hit);
    if (hit.action.uses_skill()) sum += own_skill_points(hit);
    // For a follow-up, the bonus comes from the skill kept in keepSkillIdx, not from the skill of
    // this hit. That is why a second skill row is loaded.
    if (hit.app.isJakutenTuigekiEnd) {
        const SkillRow kept = skill_row(hit.app.keepSkillIdx);
        if (kept.effect1 == SkillCode::damage_of_what_follows) sum += kept.param1;
    }
    return sum;
}

// The counterpart of points_of_member. Most terms are guards worn by the target and are
// subtracted; charges and armed enemies add points.
int points_of_enemy(const Strike& hit) {
    constexpr ElementEffect kGuards[] = {{elements::fire, WornEffect::guards_fire},
                                         {elements::water, WornEffect::guards_water},
                                         {elements::earth, WornEffect::guards_earth_and_wind},
                                         {elements::wind, WornEffect::guards_earth_and_wind},
                                         {elements::dark, WornEffect::guards_dark},
                                         {elements::light, WornEffect::guards_light}};
    constexpr WornEffect kEnemyGuards[] = {WornEffect::guards_fire_enemies,
                                           WornEffect::guards_water_enemies,
                                           WornEffect::guards_earth_enemies};
    constexpr int kEnergyKind = 10, kKindBits = static_cast<int>(0x800000feu);
    const GameLib& app = hit.app;
    const int number = hit.user - app.btl_ply_max, element = app.btl_emy_zoku[number];
    const auto guard = [&](WornEffect effect) { return hit.target_worn(effect); };
    // Each count in skl_count is worth 15 points, so a count of 3 adds 45.
    int sum = hit.skill.effect2 == SkillCode::charge_adds ? 15 * app.skl_count[hit.user] : 0;
    // The array is indexed by the element number minus one, so its order has to follow the element
    // numbers. The range check keeps other elements from reading outside it; they have no guard of
    // this kind.
    if (element >= element::fire && element <= element::earth)
        sum -= guard(kEnemyGuards[element - 1]);
    // Earth and wind share one guard, so a skill with both elements has it subtracted twice.
    if (hit.action.uses_skill()) sum -= by_element(hit.skill.elements, kGuards, guard);
    if (BtlEmyAreaPlacedCount(app, hit.user) > 1) sum -= guard(WornEffect::guards_wide_enemies);
    // Bit 0 and bits 8 to 30 are masked out before the comparison. Values of 10 and 11 both match,
    // and a negative value never does because its sign bit is kept.
    if ((app.monster_dat_tbl[number][enemy_row::look] & kKindBits) == kEnergyKind) {
        sum += app.btl_ply_enazi[hit.user];
    }
    // Looks for the mark on all battlers after the party, not just on the attacker. The return at
    // the first match means that several armed ones still add 35 only once.
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        if (app.btl_chr_flg2[idx] & mark2::armed) return sum + 35;
    }
    return sum;
}

int companions(const GameLib& app) {
    int count = 0;
    for (int idx = BtlPlayerMaxGet(app); idx < app.btl_chr_max; ++idx) {
        count += is_summoned(app, idx) && app.btl_chr_hp_write[idx] > 0;
    }
    return count;
}

/// Returns the number of living battlers on the party's side, not counting the actor. If `beside`
/// is true, only counts the actor's neighbours.
int others(const Strike& hit, bool beside) {
    const GameLib& app = hit.app;
    // The actor is left out, not hit.user, so the count stays with the one who carries out the
    // action.
    const int actor = hit.action.actor;
    int count = 0;
    for (int idx = 0; idx < app.btl_ply_max; ++idx) {
        if (idx == actor || app.btl_chr_hp_write[idx] < 1) continue;
        // A true condition adds 1. IsBtlAreaRinsetu is only asked if `beside` is set.
        count += !beside || IsBtlAreaRinsetu(app.btl_chr_area[actor], app.btl_chr_area[idx]);
    }
    return count;
}

// The skill's aim is stored as an area. A member stands on one area and can be compared directly,
// but an enemy may cover several, so the area is first turned into the enemy that occupies it.
bool is_aimed_at(const Strike& hit) {
    const int area = hit.app.btl_chr_skill_tag[hit.user];
    return IsBtlChr(hit.app, hit.target) ? hit.app.btl_chr_area[hit.target] == area
                                         : BtlEmyAreaIdxGet(hit.app, area) == hit.target;
}

/// Returns a bonus that grows as the target's next turn gets closer. It is 0 if the target has to
/// wait for a whole turn or longer.
int slowness_points(const Strike& hit) {
    // With an average speed of 10, a whole turn is 400. A target with a counter of 100 and a
    // param1 of 50 gives 50 * 300 / 400 = 37.
    const int turn = hit.app.btlChrAverageSpd * 40;
    const int counter = hit.app.btl_act_que_time_cnt[hit.target];
    return counter < turn ? hit.skill.param1 * (turn - counter) / turn : 0;
}

// Turns a change into whole ranks. A lowered stat counts as 0, so it cannot cancel a raised one
// when two stats are added up.
int steps_of(const GameLib& app, int idx, int value) {
    return std::max(0, change_of(app, idx, value)) / kRank;
}

/// The damage bonus that certain skills get in a certain situation. Only the first row with one of
/// the skill's codes applies. If its bonus is 0 and `looks_on` is set, the search continues with
/// the next rows.
struct SkillBonus {
    // Says which effect must hold the code. `either` does not change the amount: the WHEN rows
    // still pay param1 if the code is the second effect.
    enum Place { first, second, either } place;
    SkillCode code;
    int (*points)(const Strike& hit);
    bool looks_on = false;
};
// These expand to lambdas without captures, which convert to the plain function pointer in
// SkillBonus. The argument can use `hit` because the lambda's parameter has that name.
#define WHEN(condition) [](const Strike& hit) { return (condition) ? hit.skill.param1 : 0; }
#define TIMES(count) [](const Strike& hit) { return hit.skill.param1 * (count); }
// The order matters. A row without `looks_on` ends the search even with 0 points, so a skill's
// second effect is only reached if no such row matches its first. With damage_at_full_ep first and
// damage_at_full_hp second, full EP gives 25 and nothing else; otherwise the search goes on and
// full HP can give param1.
constexpr SkillBonus kSkillBonuses[] = {
    {SkillBonus::first, SkillCode::damage_to_front, WHEN(row_of(hit.app, hit.target) == row::front)},
    {SkillBonus::first, SkillCode::damage_to_middle, WHEN(row_of(hit.app, hit.target) == row::middle)},
    {SkillBonus::first, SkillCode::damage_to_back, WHEN(row_of(hit.app, hit.target) == row::back)},
    {SkillBonus::first, SkillCode::damage_to_first_column,
     WHEN(column_of(hit.app, hit.target) == 0)},
    {SkillBonus::first, SkillCode::damage_without_chain, WHEN(hit.app.skl_combo_draw_num_sub == 0)},
    {SkillBonus::first, SkillCode::damage_with_share_of_hp,
     [](const Strike& hit) {
         // param1 is the share of the maximum HP that the attacker needs, and param3 is the bonus.
         const int needed = BtlHpCalc(hit.app.btl_chr_hp_max[hit.user], hit.skill.param1);
         return hit.app.btl_chr_hp_write[hit.user] >= needed ? hit.skill.param3 : 0;
     }},
    {SkillBonus::first, SkillCode::damage_by_charge, TIMES(hit.app.btl_ply_enazi[hit.user])},
    {SkillBonus::first, SkillCode::damage_by_raises,
     TIMES(GetStatusUpAllNum(hit.app, hit.user, false))},
    {SkillBonus::first, SkillCode::damage_by_own_lowerings,
     TIMES(GetStatusDownAllNum(hit.app, hit.user, false))},
    {SkillBonus::first, SkillCode::damage_to_lowered,
     WHEN(GetStatusDownAllNum(hit.app, hit.target, false) > 0)},
    {SkillBonus::first, SkillCode::damage_at_raised_atk,
     WHEN(change_of(hit.app, hit.user, changing::atk) > 0)},
    {SkillBonus::first, SkillCode::damage_at_raised_mnd,
     WHEN(change_of(hit.app, hit.user, changing::mnd) > 0)},
    {SkillBonus::first, SkillCode::damage_at_raised_agl,
     WHEN(change_of(hit.app, hit.user, changing::agl) > 0)},
    {SkillBonus::first, SkillCode::damage_by_raised_atk_and_agl,
     TIMES(steps_of(hit.app, hit.user, changing::atk) +
           steps_of(hit.app, hit.user, changing::agl))},
    {SkillBonus::first, SkillCode::damage_by_raises_too,
     TIMES(GetStatusUpAllNum(hit.app, hit.user, false))},
    {SkillBonus::first, SkillCode::damage_by_companions_called,
     TIMES(BtlLivingCountGet(hit.app, Living::summoned))},
    {SkillBonus::first, SkillCode::damage_to_confused,
     WHEN(hit.app.btl_chr_stat[hit.target] & ailment::confusion)},
    {SkillBonus::first, SkillCode::damage_to_poisoned,
     WHEN(hit.app.btl_chr_stat[hit.target] & ailment::any_poison)},
    {SkillBonus::first, SkillCode::damage_to_poisoned_and_paralysed,
     [](const Strike& hit) {
         const int stat = hit.app.btl_chr_stat[hit.target];
         // Paralysis only doubles the bonus for poison. A target that is paralysed but not
         // poisoned gives 0.
         if (!(stat & ailment::any_poison)) return 0;
         return hit.skill.param1 * (stat & ailment::paralysis ? 2 : 1);
     }},
    {SkillBonus::first, SkillCode::damage_to_aimed_at, WHEN(is_aimed_at(hit))},
    {SkillBonus::second, SkillCode::damage_to_aimed_at,
     [](const Strike& hit) { return is_aimed_at(hit) ? hit.skill.param2 : 0; }},
    {SkillBonus::first, SkillCode::damage_by_ailments_handed_over, TIMES(hit.app.pasteCount)},
    {SkillBonus::first, SkillCode::damage_at_raised_def,
     WHEN(hit.app.btl_chr_stat[hit.user] & ailment::def_up)},
    {SkillBonus::second, SkillCode::damage_by_companions, TIMES(companions(hit.app))},
    {SkillBonus::first, SkillCode::damage_to_ailing,
     [](const Strike& hit) {
         // The amount is fixed at 30 and does not come from the skill's parameters. The rows for
         // full EP and a full gauge have fixed amounts too.
         return hit.app.btl_chr_stat[hit.target] & ailment::weak_pose ? 30 : 0;
     }},
    {SkillBonus::first, SkillCode::damage_by_things_held,
     TIMES(get_have_item_num(hit.app, hit.skill.param3))},
    {SkillBonus::first, SkillCode::damage_at_full_ep,
     [](const Strike& hit) { return hit.full_ep() ? 25 : 0; }, true},
    {SkillBonus::first, SkillCode::damage_at_full_gauge,
     [](const Strike& hit) { return hit.app.btl_keep_bp == kFullGauge ? 50 : 0; }, true},
    {SkillBonus::first, SkillCode::damage_from_front, WHEN(row_of(hit.app, hit.user) == row::front),
     true},
    {SkillBonus::either, SkillCode::damage_at_full_hp_and_ep,
     WHEN(hit.full_hp(hit.user) && hit.full_ep()), true},
    {SkillBonus::either, SkillCode::damage_with_so_much_hp,
     WHEN(hit.app.btl_keep_hp >= hit.skill.param3), true},
    {SkillBonus::either, SkillCode::damage_at_full_hp, WHEN(hit.full_hp(hit.user)), true},
    {SkillBonus::first, SkillCode::damage_to_healthy,
     WHEN(hit.app.btl_chr_hp[hit.target] == hit.app.btl_chr_hp_max[hit.target]), true},
    {SkillBonus::first, SkillCode::damage_to_weak,
     [](const Strike& hit) {
         const int few = BtlHpCalc(hit.app.btl_chr_hp_max[hit.target], hit.skill.param3);
         return hit.app.btl_chr_hp_write[hit.target] < few ? hit.skill.param3 : 0;
     }},
    {SkillBonus::first, SkillCode::damage_to_companions, WHEN(is_summoned(hit.app, hit.target)),
     true},
    {SkillBonus::first, SkillCode::damage_to_slow, slowness_points},
    {SkillBonus::first, SkillCode::damage_to_last_enemy,
     WHEN(BtlLivingCountGet(hit.app, Living::enemies) == 1)},
    {SkillBonus::first, SkillCode::damage_to_four, WHEN(hit.app.tag_set_idx_max_kp == 4)},
    {SkillBonus::first, SkillCode::damage_to_so_many,
     WHEN(hit.app.tag_set_idx_max_kp == hit.skill.param3)},
    {SkillBonus::first, SkillCode::damage_by_neighbours, TIMES(others(hit, true))},
    {SkillBonus::first, SkillCode::damage_by_friends, TIMES(others(hit, false))},
    {SkillBonus::first, SkillCode::damage_by_lost_hp,
     [](const Strike& hit) { return hp_missing(hit.app, hit.skill.param1, hit.action.actor); }},
    {SkillBonus::first, SkillCode::damage_by_gauge, TIMES(hit.app.btl_keep_bp)},
    {SkillBonus::first, SkillCode::damage_when_following, WHEN(hit.app.isJakutenTuigekiEnd)},
};
#undef WHEN
#undef TIMES

int skill_points(const Strike& hit) {
    for (const SkillBonus& bonus : kSkillBonuses) {
        // The first half covers `first` and `either`, the second half covers `second` and
        // `either`.
        const bool carried = (bonus.place != SkillBonus::second && hit.first(bonus.code)) ||
                             (bonus.place != SkillBonus::first && hit.skill.effect2 == bonus.code);
        if (!carried) continue;
        const int points = bonus.points(hit);
        if (points || !bonus.looks_on) return points;
    }
    return 0;
}

int formation_points(const Strike& hit) {
    // berserker counts for both sides of the hit: at unchanged rates, an attacker and a target who
    // both have it add 30.
    int sum = hit.formation(hit.user, Formation::berserker, 15) +
              hit.formation(hit.target, Formation::berserker, 15) -
              hit.formation(hit.user, Formation::life_save, 25) +
              hit.formation(hit.target, Formation::special_attacker, 25);
    // This is the defensive half of castle_wall. The loss for attackers in the front row is in
    // row_points.
    if (row_of(hit.app, hit.target) == row::front)
        sum -= hit.formation(hit.target, Formation::castle_wall, 33);
    return sum;
}

/// Returns the damage modifiers from states of the attacker and the target that apply to all kinds
/// of damage.
int state_points(const Strike& hit) {
    const GameLib& app = hit.app;
    const int user = hit.user, target = hit.target, stat = app.btl_chr_stat[target];
    int sum = app.btl_turn_dam_up[user];
    // The points are only read here. spend_bonuses sets the flag for ending them, so all hits
    // worked out before that get the bonus.
    if (app.btl_chr_flg3[user] & mark3::next_damage_up) sum += app.BtlNextDamUpValue[user];
    // Each state counts on either side of the hit. Two reckless battlers add 100, while a reckless
    // attacker and a cautious target cancel out. The three flag fields have separate sets of
    // marks: `mark` belongs to btl_chr_flg, `mark2` to btl_chr_flg2 and `mark3` to btl_chr_flg3.
    for (const int idx : {user, target}) {
        if (app.btl_chr_flg[idx] & mark::reckless) sum += 50;
        if (app.btl_chr_flg3[idx] & mark3::cautious) sum -= 50;
    }
    if (app.btl_chr_flg2[target] & (mark2::large | mark2::rapid))
        sum += hit.worn(WornEffect::damage_to_variants);
    // Only hits between the two sides get this bonus, not those on an ally.
    if (app.btl_chr_vector[target] && IsBtlChr(app, user) != IsBtlChr(app, target)) sum += 100;
    if (app.btl_chr_flg2[user] & mark2::more_actions) sum += 100;
    if (app.btl_chr_flg3[target] & mark3::double_damage) sum += 100;
    if (app.btl_chr_flg3[target] & mark3::less_damage) {
        sum -= static_cast<int>(app.BtlDamDownValue[target]);
    }
    // The severe form replaces the normal one, so a target with both states adds 30, not 45.
    if (stat & ailment::severe_target) return sum + 30;
    return sum + (stat & ailment::target ? 15 : 0);
}

/// Returns the damage penalty for the rows of the attacker and the target: 0 in the front row, -15
/// in the middle row and -30 in the back row. It only applies to battlers on the party's side, and
/// not to an attacker who shoots.
int distance_points(const Strike& hit) {
    constexpr int kLost[] = {0, -15, -30}, kArcher = 5;
    const GameLib& app = hit.app;
    // Only party slot 5 can count as shooting, and only with a weapon, since -1 means none. This
    // cancels the loss for the attacker's own row but not the one for the target's.
    const bool shoots =
        hit.user == kArcher && GetCharaWeaponID(app, GetCharaID(app, hit.user)) != -1;
    int sum = 0;
    if (IsBtlChr(app, hit.user) && !shoots) sum += kLost[row_of(app, hit.user)];
    // The losses add up: a middle-row attacker hitting an ally in the back row loses 15 + 30 = 45
    // points.
    if (IsBtlChr(app, hit.target)) sum += kLost[row_of(app, hit.target)];
    return sum;
}

}  // namespace

int BtlComboDamageUpGet(int hits, const SkillRow& skill) {
    constexpr int kStep = 25, kMost = 250;
    if (hits < 1) return 0;
    // `hits` excludes the current hit, so 1 is added. Steps change every 25 hits: 23 earlier hits
    // are still step 0, and 24 make step 1. Long chains stay on the last entry of the table.
    const int step = std::min((hits + 1) / kStep, GDAT::hitDamageBonus.size() - 1);
    // The limit of 250 applies before the skill's increase, so a skill with a param1 of 20 can
    // reach 250 + 50 = 300.
    int more = std::min((hits + 1) * GDAT::hitDamageBonus[step] / 100, kMost);
    if (skill.effect1 == SkillCode::chain_counts_more) more += more * skill.param1 / 100;
    return more;
}

int sp_skill_dam_hosei(const GameLib& app, int party_slot, int skill) {
    constexpr int kBonuses[] = {0, 10, 20, 30, 40, 50, 60, 70, 80, 100};
    const int character = GetCharaID(app, party_slot);
    if (character < 0) return 0;
    // The remainder gives the skill's place among the character's own break skills, and halving it
    // pairs them: places 0 and 1 are tier 0, places 2 and 3 are tier 1.
    const int tier = (skill - kFirstBreakSkill) % kOwnBreakSkills / 2;
    // The clamp keeps the level inside the table. Levels rise by 10 points each up to 80 at level
    // 8, and level 9 jumps to 100.
    return kBonuses[std::clamp(get(app, place::break_skill_level(tier, character)), 0, 9)];
}

int damage_points(const GameLib& app, const Hit& hit, Seed& luck) {
    const Strike strike(app, hit);
    int sum = hit.energy ? energy_points(strike, luck) : body_points(strike, luck);
    // The target's side and the attacker's side are checked separately, so a hit on an ally
    // combines points_against_member with points_of_member.
    sum += IsBtlChr(app, hit.target) ? points_against_member(strike)
                                     : points_against_enemy(strike, hit.energy);
    sum += IsBtlChr(app, hit.user) ? points_of_member(strike) : points_of_enemy(strike);
    sum += skill_points(strike) + formation_points(strike) + state_points(strike);
    // The equipment scales the chain bonus instead of being added to the sum: an effect of 50
    // turns a chain bonus of 40 into 150 * 40 / 100 = 60. Without a chain it gives nothing.
    sum += (strike.worn(WornEffect::chain_damage) + 100) *
           BtlComboDamageUpGet(app.skl_combo_num, strike.skill) / 100;
    sum -= strike.target_worn(WornEffect::takes_less);
    const bool held_off =
        strike.skill.effect2 == SkillCode::weaker_against_back && IsBtlChr(app, hit.target);
    if (held_off && row_of(app, hit.target) == row::back) sum -= 25;
    // Rows weaken body hits only. Energy hits skip distance_points completely.
    return hit.energy ? sum : sum + distance_points(strike);
}

void spend_bonuses(GameLib& app, const Hit& hit) {
    const Strike strike(app, hit);
    // Clears the count that points_against_enemy compares with param2, so the next count starts
    // from 0. This happens whether or not the bonus was reached.
    if (IsBtlEnemy(app, hit.target) && strike.has(SkillCode::last_hit_counts)) app.SkillHitNum = 0;
    // The flags set here and below only request the change; the stats and the bonus value
    // themselves are left as they are. Checking spent_ranks again ensures that only equipment that
    // paid a bonus costs the raised stats.
    if (IsBtlChr(app, hit.user) && spent_ranks(strike)) app.NextStatDeleteFlg[hit.user] = true;
    if (app.btl_chr_flg3[hit.user] & mark3::next_damage_up) app.BtlNextDamUpFlg[hit.user] = true;
}

}  // namespace seirinki

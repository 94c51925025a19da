/*
 * Works out what a piece of gear gains from used-up pieces and then carries out the exchange. The
 * forecast only reads the game state, and both the automatic selection and the real synthesis use
 * it, so they agree on the result. Carrying it out raises the piece first, then removes the
 * materials and finally refreshes the party's stats. Positions can shift when gear is discarded,
 * so the improved piece is found again by its data id.
 */
#include "activities/synthesis.h"

#include <algorithm>

#include "data/tables/crafting.h"
#include "party/equip.h"
#include "party/equipped_gear.h"
#include "party/gold_and_statistics.h"
#include "party/items.h"
#include "party/roster.h"
#include "party/stats.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

/// Returns the rank of an item within its kind, from weak to strong, or -1 if it has no rank.
int gear_rank(GearKind gear, int item) {
    // Weapon numbers run through blocks of 23, one per character, and the ranking covers a single
    // block. Weapon number 50 is therefore looked up as 4, while armour is looked up by its full
    // number.
    constexpr int kWeaponsPerCharacter = 23;
    const int number = item - first_item_of(gear);
    const bool weapon = gear == GearKind::weapon;
    const auto& ranks = weapon ? GDAT::wep_atk_upper_idx : GDAT::amr_def_upper_idx;
    const auto found = std::ranges::find(ranks, weapon ? number % kWeaponsPerCharacter : number);
    return found == ranks.end() ? -1 : static_cast<int>(found - ranks.begin());
}

// The cost of a level depends on the attack or defence value that the piece has at that level.
// `extra_levels` asks for the cost at a higher level without changing the piece.
int exp_for_next_level(const GameLib& app, GearKind gear, int position, int extra_levels = 0) {
    return gear_next_exp(gear_value_at(app, gear, position, extra_levels));
}

bool is_selected(const Synthesis& synthesis, int position) {
    return std::ranges::find(synthesis.materials, position) != synthesis.materials.end();
}

}  // namespace

int CustomAddExpGet(const GameLib& app, GearKind gear, int base, int material) {
    constexpr int kMaxExp = 999'999;
    constexpr int kArmourPercent = 70, kSameWeaponPercent = 45, kOtherWeaponPercent = 40;
    constexpr int kPercentPerRank = 2;
    const int item = gear_piece_at(app, gear, material).item;
    const int rank_difference =
        gear_rank(gear, item) - gear_rank(gear, gear_piece_at(app, gear, base).item);
    // The level plus one keeps a piece at level 0 from being worth nothing. A piece at level 4
    // that needs 100 for its next level is worth 500.
    const int material_exp =
        exp_for_next_level(app, gear, material) * (gear_level(app, gear, material) + 1);
    int percent = kArmourPercent;
    if (gear == GearKind::weapon)
        percent = rank_difference == 0 ? kSameWeaponPercent : kOtherWeaponPercent;
    // Each division drops the fraction, so the order of the steps matters. With 500 and a weapon
    // three ranks above the base, 40% gives 200, and 94% of that gives 188. Three ranks below the
    // base, the factor is 106% and the result 212.
    int exp = percent * material_exp / 100 * (100 - kPercentPerRank * rank_difference) / 100;
    // The material's own bonus comes on top of the reduced amount: 10% of 188 adds 18, which makes
    // 206.
    exp += exp * GetSoubiKoukaParam(item, GearEffect::forging_experience_bonus) / 100;
    return std::clamp(exp, 1, kMaxExp);
}

Growth expected_growth(const GameLib& app, const Synthesis& synthesis) {
    const auto [gear, base, materials] = synthesis;
    const int level = gear_level(app, gear, base);
    Growth growth;
    growth.exp =
        get_gear_param(app, gear, gear_piece_at(app, gear, base).data_id, gear_field::experience);
    for (const int material : materials) growth.exp += CustomAddExpGet(app, gear, base, material);
    growth.exp_needed = exp_for_next_level(app, gear, base);
    // Pays for one level at a time, since each has its own price. With 110 experience and prices
    // of 40 and 50, the piece rises two levels and keeps 20 towards the third.
    while (growth.exp >= growth.exp_needed && level + growth.levels < GetSoubiLvMax()) {
        growth.exp -= growth.exp_needed;
        ++growth.levels;
        growth.exp_needed = exp_for_next_level(app, gear, base, growth.levels);
    }
    growth.is_max_level = level + growth.levels >= GetSoubiLvMax();
    // Leftover experience is lost at the highest level. `apply_growth` stores this 0, and
    // `progress_text` shows dashes instead of numbers.
    if (growth.is_max_level) growth.exp = 0;
    growth.value = gear_value_at(app, gear, base, growth.levels) - gear_value_at(app, gear, base);
    return growth;
}

std::string progress_text(const Growth& growth) {
    if (growth.is_max_level) return "----";
    return std::to_string(growth.exp) + " / " + std::to_string(growth.exp_needed);
}

bool is_favourite(const GameLib& app, GearKind gear, int position) {
    return get_gear_param(app, gear, gear_piece_at(app, gear, position).data_id,
                          gear_field::favourite_mark) > 0;
}

// Flips the mark. The negated result is stored as 1 or 0, which fits the test for values above 0
// in `is_favourite`.
void ChangeBuguLock(GameLib& app, GearKind gear, int position) {
    set_gear_param(app, gear, gear_piece_at(app, gear, position).data_id,
                   gear_field::favourite_mark, !is_favourite(app, gear, position));
}

void select_materials(const GameLib& app, Synthesis& synthesis, const std::vector<int>& positions) {
    for (const int position : positions) {
        // Tested before each piece with those selected so far. The piece that reaches the highest
        // level is still included, and the ones after it are left out.
        if (expected_growth(app, synthesis).is_max_level) return;
        const bool is_equipped = position >= kFirstEquippedPosition;
        if (!is_equipped && !is_favourite(app, synthesis.gear, position) &&
            !is_selected(synthesis, position))
            synthesis.materials.push_back(position);
    }
}

namespace {

/// Raises the level of the piece by what the materials are worth. Also updates the achievement for
/// the highest level of a weapon.
void apply_growth(GameLib& app, const Synthesis& synthesis) {
    const auto& [gear, base, materials] = synthesis;
    const GearPiece piece = gear_piece_at(app, gear, base);
    // Must be calculated before the level and experience are written, because it reads both from
    // the piece.
    const Growth growth = expected_growth(app, synthesis);
    const int level = gear_level(app, gear, base) + growth.levels;
    set_gear_param(app, gear, piece.data_id, gear_field::level, level);
    set_gear_param(app, gear, piece.data_id, gear_field::experience, growth.exp);
    // Keeps the highest level ever reached, even if that weapon is later used up. Conditions of
    // sub-quests read the same value.
    if (gear == GearKind::weapon) {
        set(app, saved::max_weapon_level, std::max(get(app, saved::max_weapon_level), level));
        trophy_data_chk(app);
    }
}

/// Updates the stats and restores the HP of all party members.
void update_party_stats(GameLib& app) {
    for (int slot = 0; slot < saved::party_slots.count; ++slot) {
        const int member = GetCharaID(app, slot);
        // An empty slot has a negative id.
        if (member < 0) continue;
        all_stat_add(app, member);
        CharaResetHPMP(app, member);
    }
}

}  // namespace

SynthesisResult CustomAction(GameLib& app, const Synthesis& synthesis) {
    const auto& [gear, base, materials] = synthesis;
    const GearPiece piece = gear_piece_at(app, gear, base);
    const bool is_in_bag = piece.character < 0;
    // Comes first because the forecast needs the materials, which the steps below remove.
    apply_growth(app, synthesis);

    // A character who loses a piece can wear the improved one instead.
    SynthesisResult result{.base = base};
    // Worn materials are taken off their wearers here, whether or not these can use the improved
    // piece. The first who can is remembered, but just if the piece is in the bag, since otherwise
    // someone already wears it.
    for (const int material : materials) {
        const int wearer = gear_piece_at(app, gear, material).character;
        if (wearer < 0) continue;
        destroy_equipped_gear(app, gear, wearer);
        const bool can_equip =
            CanSoubiChara(wearer, piece.item) && !encountSoubiCheck(app, piece.item, wearer);
        if (is_in_bag && result.wearer < 0 && can_equip) result.wearer = wearer;
    }
    discard_gear(app, gear, materials);
    // The pieces in the bag may have moved.
    if (is_in_bag) result.base = find_gear_in_bag(app, gear, piece.data_id);
    // Comes last, so that the stats reflect both the raised piece and the gear that wearers have
    // lost.
    update_party_stats(app);
    return result;
}

}  // namespace seirinki

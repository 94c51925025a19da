/*
 * Turns pieces of gear into experience for another piece of the same kind. `growth_of` works out
 * the outcome without changing the game; `choose_all` asks it when to stop, and `CustomAction`
 * applies its result. Pieces are named by position, but their stored level and experience go by
 * the record that `piece_at` returns, which is how `CustomAction` finds the base again once the
 * materials are gone.
 */
#include "features/synthesis.h"

#include <algorithm>

#include "data/tables/crafting.h"
#include "party/counters.h"
#include "party/equip.h"
#include "party/items.h"
#include "party/roster.h"
#include "party/stats.h"
#include "party/worn.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

/// Returns the rank of an item within its kind, from weak to strong, or -1 if it has no rank.
int rank_of(Gear gear, int item) {
    constexpr int kWeaponsOfOne = 23;
    const int number = item - first_item_of(gear);
    const bool weapon = gear == Gear::weapon;
    const auto& ranks = weapon ? GDAT::wep_atk_upper_idx : GDAT::amr_def_upper_idx;
    // Weapons share one ranking in groups of 23, so number 25 is looked up as 2; armour is looked
    // up by its full number.
    const auto found = std::ranges::find(ranks, weapon ? number % kWeaponsOfOne : number);
    return found == ranks.end() ? -1 : static_cast<int>(found - ranks.begin());
}

int needed_for_next(const GameLib& app, Gear gear, int position, int more_levels = 0) {
    return gear_next_exp(gear_value_at(app, gear, position, more_levels));
}

bool is_chosen(const Synthesis& synthesis, int position) {
    return std::ranges::find(synthesis.materials, position) != synthesis.materials.end();
}

}  // namespace

int CustomAddExpGet(const GameLib& app, Gear gear, int base, int material) {
    constexpr int kMost = 999'999;
    const int item = piece_at(app, gear, material).item;
    const int distance = rank_of(gear, item) - rank_of(gear, piece_at(app, gear, base).item);
    // A weapon at level 4 that needs 40 for its next level is worth 40 * 5 = 200. At equal rank it
    // brings 45 percent, 90; ten ranks above the base 80 * 80 / 100 = 64, ten ranks below 80 * 120
    // / 100 = 96.
    const int worth = needed_for_next(app, gear, material) * (gear_level(app, gear, material) + 1);
    const bool weapon = gear == Gear::weapon;
    int exp = distance == 0 ? (weapon ? 45 : 70) * worth / 100
                            : (weapon ? 40 : 70) * worth / 100 * (100 - 2 * distance) / 100;
    exp += exp * GetSoubiKoukaParam(item, WornEffect::teaches) / 100;
    // More than 50 ranks above the base make the share negative; the piece still brings 1.
    return std::clamp(exp, 1, kMost);
}

Growth growth_of(const GameLib& app, const Synthesis& synthesis) {
    const auto [gear, base, materials] = synthesis;
    const int level = gear_level(app, gear, base);
    Growth growth;
    growth.exp = get_gear_param(app, gear, piece_at(app, gear, base).record, gear_part::experience);
    for (const int material : materials) growth.exp += CustomAddExpGet(app, gear, base, material);
    growth.needed = needed_for_next(app, gear, base);
    // With 100 experience and steps of 40 and 50, the piece rises two levels and keeps 10. The
    // step is looked up anew for each level.
    while (growth.exp >= growth.needed && level + growth.levels < GetSoubiLvMax()) {
        growth.exp -= growth.needed;
        growth.needed = needed_for_next(app, gear, base, ++growth.levels);
    }
    growth.full = level + growth.levels >= GetSoubiLvMax();
    if (growth.full) growth.exp = 0;
    growth.value = gear_value_at(app, gear, base, growth.levels) - gear_value_at(app, gear, base);
    return growth;
}

std::string progress(const Growth& growth) {
    if (growth.full) return "----";
    return std::to_string(growth.exp) + " / " + std::to_string(growth.needed);
}

bool is_favourite(const GameLib& app, Gear gear, int position) {
    return get_gear_param(app, gear, piece_at(app, gear, position).record, gear_part::lock) > 0;
}

void ChangeBuguLock(GameLib& app, Gear gear, int position) {
    set_gear_param(app, gear, piece_at(app, gear, position).record, gear_part::lock,
                   !is_favourite(app, gear, position));
}

void choose_all(const GameLib& app, Synthesis& synthesis, const std::vector<int>& positions) {
    for (const int position : positions) {
        // Asked again before each piece, since the material added last may have been enough.
        if (growth_of(app, synthesis).full) return;
        const bool worn = position >= kWornFrom;
        if (!worn && !is_favourite(app, synthesis.gear, position) &&
            !is_chosen(synthesis, position))
            synthesis.materials.push_back(position);
    }
}

Synthesised CustomAction(GameLib& app, const Synthesis& synthesis) {
    const auto& [gear, base, materials] = synthesis;
    const Piece piece = piece_at(app, gear, base);
    // Must come before anything is written, because it reads the base's present level and
    // experience.
    const Growth growth = growth_of(app, synthesis);
    const int level = gear_level(app, gear, base) + growth.levels;
    set_gear_param(app, gear, piece.record, gear_part::level, level);
    set_gear_param(app, gear, piece.record, gear_part::experience, growth.exp);
    if (gear == Gear::weapon) {
        set(app, place::weapon_record, std::max(get(app, place::weapon_record), level));
        trophy_data_chk(app);
    }

    Synthesised result{.base = base};
    // Worn materials come off before they are discarded. Only a base that nobody wears is offered,
    // to the first of these wearers who can use it.
    for (const int material : materials) {
        const int wearer = piece_at(app, gear, material).character;
        if (wearer < 0) continue;
        lose_worn(app, gear, wearer);
        const bool fits =
            CanSoubiChara(wearer, piece.item) && !encountSoubiCheck(app, piece.item, wearer);
        if (piece.character < 0 && result.wearer < 0 && fits) result.wearer = wearer;
    }
    discard_gear(app, gear, materials);
    // Discarding can move pieces in the bag, so an unworn base is looked up by its record.
    if (piece.character < 0) result.base = find_in_bag(app, gear, piece.record);

    // Members may have lost a piece or wear the stronger one, so their stats are worked out again.
    for (int slot = 0; slot < place::party_slots.count; ++slot) {
        const int member = GetCharaID(app, slot);
        if (member < 0) continue;
        all_stat_add(app, member);
        CharaResetHPMP(app, member);
    }
    return result;
}

}  // namespace seirinki

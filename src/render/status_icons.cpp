/*
 * Counts the status icons to draw beside a battler. For three of the four kinds, the bits that the
 * caller passes are enough. For states, the count is a sum over the battler's three flag words,
 * its energy and, for enemies, a trait from the monster table; there the passed ailments only
 * serve to leave out resistances that would repeat an ailment's icon.
 */
#include "render/status_icons.h"

#include <bit>
#include <cstdint>

#include "data/tables/ailments.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

/// Bits of `btl_chr_flg`, `btl_chr_flg2` and `btl_chr_flg3`.
struct StateFlags {
    int flags, flags2, flags3;
};

// However many of these states are set, together they add one icon. The masks are in the order of
// the three flag words, so a constant must stay with its own word.
constexpr StateFlags kStatesWithSharedIcon{
    battler_flag::reflects_energy | battler_flag::blocks_energy | battler_flag::blocks_damage |
        battler_flag::reflects_physical_hit,
    battler_flag2::takes_1_physical_damage | battler_flag2::energy_mirror |
        battler_flag2::takes_1_energy_damage | battler_flag2::physical_mirror,
    battler_flag3::skill_immune_once | battler_flag3::damage_reduced |
        battler_flag3::energy_immune | battler_flag3::physical_immune |
        battler_flag3::energy_immune_once | battler_flag3::physical_guard_once |
        battler_flag3::hit_immune};

// Here each set bit adds an icon of its own: thorns and reckless together count as 2.
constexpr StateFlags kStatesWithOwnIcon{
    battler_flag::damaged_each_turn | battler_flag::ailment_immune | battler_flag::thorns |
        battler_flag::counterattacks | battler_flag::covers_all | battler_flag::reckless,
    battler_flag2::critical_up | battler_flag2::damage_heals | battler_flag2::damage_gives_ep,
    battler_flag3::cautious | battler_flag3::heals_each_turn | battler_flag3::flinched |
        battler_flag3::absorbs_fire | battler_flag3::absorbs_water | battler_flag3::absorbs_wind |
        battler_flag3::next_damage_up};

// The cast is needed because `std::popcount` accepts only unsigned types.
int count_bits(int flags) { return std::popcount(static_cast<std::uint32_t>(flags)); }

// The index isn't checked here, so the caller must first make sure that it is a row of
// `monster_dat_tbl`.
bool is_immune_to_physical_hits(const GameLib& app, int enemy_index) {
    constexpr int kTraitsColumn = 20, kPhysicalImmunity = 0x2000;  // see battle/flow/enemies.h
    return app.monster_dat_tbl[enemy_index][kTraitsColumn] & kPhysicalImmunity;
}

int count_ailments(std::uint32_t ailments) {
    int count = 0;
    // Counts list entries, not bits: a bit that is in no entry adds nothing.
    for (const int ailment : GDAT::stat_darw_list) count += (ailments & ailment) != 0;
    return count;
}

/// Counts resistances, except those whose ailment already has an icon.
int count_resistances(std::uint32_t resistances, std::uint32_t ailments) {
    int count = 0;
    for (int i = 0; i < GDAT::stat_taisei_darw_list.size(); ++i) {
        // The two lists are parallel: entry i of one is the resistance to the ailment in entry i
        // of the other. A change to the order or length of one must be made in both.
        const bool is_resistant = (resistances & GDAT::stat_taisei_darw_list[i]) != 0,
                   has_ailment = (ailments & GDAT::stat_darw_list[i]) != 0;
        if (is_resistant && !has_ailment) ++count;
    }
    return count;
}

int count_status_icons(const GameLib& app, std::uint32_t ailments, int idx) {
    // An index outside the battlers, such as -1, has no icons. The other battler arrays are read
    // with the same index, so they must be as long as this one.
    if (idx < 0 || idx >= static_cast<int>(app.btl_chr_flg.size())) return 0;
    const int flags = app.btl_chr_flg[idx], flags2 = app.btl_chr_flg2[idx],
              flags3 = app.btl_chr_flg3[idx];
    // Enemies follow the `btl_ply_max` player places. If that were 4, battler 6 would be enemy 2,
    // and battler 3 would give -1 and count as a player.
    const int enemy_index = idx - app.btl_ply_max;
    const bool is_enemy =
        enemy_index >= 0 && enemy_index < static_cast<int>(app.monster_dat_tbl.size());
    const bool has_shared_icon = flags & kStatesWithSharedIcon.flags ||
                                 flags2 & kStatesWithSharedIcon.flags2 ||
                                 flags3 & kStatesWithSharedIcon.flags3 ||
                                 (is_enemy && is_immune_to_physical_hits(app, enemy_index));
    // The two kinds of revival share one icon.
    const bool will_revive = flags & battler_flag::will_revive_partly ||
                             flags3 & battler_flag3::will_revive_with_full_hp;
    const bool has_energy = is_enemy && app.btl_ply_enazi[idx] > 0;
    // The third flag word is used twice: for the resistances and for the states with their own
    // icon. The bools add 0 or 1.
    return count_resistances(static_cast<std::uint32_t>(flags3), ailments) + has_shared_icon +
           will_revive + has_energy + count_bits(flags & kStatesWithOwnIcon.flags) +
           count_bits(flags2 & kStatesWithOwnIcon.flags2) +
           count_bits(flags3 & kStatesWithOwnIcon.flags3);
}

}  // namespace

int st_icon_draw_num_get(const GameLib& app, int stat, StatusIconKind mode, int idx) {
    const auto bits = static_cast<std::uint32_t>(stat);
    switch (mode) {
        // Bit n = stat n is raised, bit n + 5 = stat n is lowered. Both use the same icon.
        case StatusIconKind::stat_changes:
            // If stat 0 is both raised and lowered and stat 2 is lowered, `bits` is 0xa1. Shifted
            // it is 0x05, combined 0xa5 and masked 0x05, which makes two icons.
            return std::popcount((bits | bits >> 5) & 0x1fu);
        case StatusIconKind::ailments:
            return count_ailments(bits);
        case StatusIconKind::states:
            return count_status_icons(app, bits, idx);
        case StatusIconKind::lowered_stats:
            return std::popcount(bits & ailment::lowered_stats);
    }
    return 0;
}

}  // namespace seirinki

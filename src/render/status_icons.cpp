#include "render/status_icons.h"

#include <bit>
#include <cstdint>

#include "data/tables/ailments.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

constexpr std::uint32_t bit(int number) { return 1u << number; }

// States that share one icon, which is shown if any of these bits is set in `btl_chr_flg`,
// `btl_chr_flg2` or `btl_chr_flg3`.
constexpr std::uint32_t kSharedIconFlags1 = 0x20406000;
constexpr std::uint32_t kSharedIconFlags2 = 0x1c080;
constexpr std::uint32_t kSharedIconFlags3 = 0x80d00045;

// States that have their own icon.
constexpr std::uint32_t kOwnIconFlags1 = bit(7) | bit(8) | bit(10) | bit(11) | bit(20) | bit(31);
constexpr std::uint32_t kOwnIconFlags2 = bit(4) | bit(13) | bit(25);
constexpr std::uint32_t kOwnIconFlags3 =
    bit(5) | bit(10) | bit(11) | bit(14) | bit(18) | bit(24) | bit(27);

int count_ailments(std::uint32_t stat) {
    int count = 0;
    for (const int ailment : GDAT::stat_darw_list) count += (stat & ailment) != 0;
    return count;
}

/// Counts resistances, except those whose ailment already has an icon.
int count_resistances(std::uint32_t stat, std::uint32_t states) {
    int count = 0;
    for (int i = 0; i < GDAT::stat_taisei_darw_list.size(); ++i) {
        count +=
            (GDAT::stat_taisei_darw_list[i] & states) != 0 && (GDAT::stat_darw_list[i] & stat) == 0;
    }
    return count;
}

int count_status_icons(const GameLib& app, std::uint32_t stat, int idx) {
    if (idx < 0 || idx >= static_cast<int>(app.btl_chr_flg.size())) return 0;
    const auto flags1 = static_cast<std::uint32_t>(app.btl_chr_flg[idx]);
    const auto flags2 = static_cast<std::uint32_t>(app.btl_chr_flg2[idx]);
    const auto flags3 = static_cast<std::uint32_t>(app.btl_chr_flg3[idx]);
    const int enemy = idx - app.btl_ply_max;
    const bool is_enemy = enemy >= 0 && enemy < static_cast<int>(app.monster_dat_tbl.size());
    const bool is_immune_to_physical_hits =
        is_enemy && (app.monster_dat_tbl[enemy][20] & bit(13)) != 0;

    int count = count_resistances(stat, flags3);
    count += (flags1 & kSharedIconFlags1) != 0 || (flags2 & kSharedIconFlags2) != 0 ||
             (flags3 & kSharedIconFlags3) != 0 || is_immune_to_physical_hits;
    count += (flags1 & bit(25)) != 0 || (flags3 & bit(4)) != 0;
    count += std::popcount(flags1 & kOwnIconFlags1) + std::popcount(flags2 & kOwnIconFlags2) +
             std::popcount(flags3 & kOwnIconFlags3);
    count += is_enemy && app.btl_ply_enazi[idx] > 0;
    return count;
}

}  // namespace

int st_icon_draw_num_get(const GameLib& app, int stat, StatusIconKind mode, int idx) {
    const auto bits = static_cast<std::uint32_t>(stat);
    switch (mode) {
        // Bit n = stat n is raised, bit n + 5 = stat n is lowered. Both use the same icon.
        case StatusIconKind::stat_changes:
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

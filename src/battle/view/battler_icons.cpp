/*
 * Builds the list of icons that describe a battler's condition and draws as much of it as fits at
 * the given place. `icons_of` collects the entries afresh on each call, always in the order stat
 * changes, resistances, ailments, other states, and nothing is stored between calls.
 * `BtlChangeStatusDraw` picks a page of that list by the clock `app.sysTim`, gets each place from
 * `GetStatusIconPos` and hands the entry to `draw_icon`. `state_count` takes a separate path
 * through `st_icon_draw_num_get`, so its result can differ from `icon_count`.
 */
#include "battle/view/battler_icons.h"

#include <algorithm>
#include <cstdlib>
#include <vector>

#include "battle/actions/ailment_kinds.h"
#include "battle/actions/stat_changes.h"
#include "battle/actions/status_counters.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemies.h"
#include "battle/formations.h"
#include "data/tables/ailments.h"
#include "party/stats.h"
#include "render/numbers.h"
#include "render/patterns.h"
#include "render/status_icons.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

// A page of six fills two enemy rows of three. It stays for 180 ticks of `app.sysTim`.
constexpr int kIconsPerPage = 6, kPageFrames = 180;
constexpr int kPartyIconsPerRow = 5, kEnemyIconsPerRow = 3;

// One entry of the list. `kind` decides what `draw_icon` adds to the pattern: a frame and an
// arrow, a resistance mark, a number of turns, or nothing.
struct Icon {
    enum Kind { plain, raised, lowered, resistance, ailment } kind;
    int pattern;
    int value = 0;  ///< steps of a stat change, or turns that an ailment lasts
};

/// A state. Its icon is shown if any of these bits is set.
struct StateIcon {
    int pattern;
    int flags1 = 0, flags2 = 0, flags3 = 0;
    int trait = 0;  ///< of an enemy
};
// The order here is the order on the screen. One entry gives at most one icon, however many of its
// bits are set, so several protections share pattern 498. Pattern 492 has three entries instead,
// so a battler that is both reckless and cautious shows it twice.
constexpr StateIcon kStateIcons[]{
    {.pattern = 498,
     .flags1 = battler_flag::blocks_energy | battler_flag::blocks_damage,
     .flags2 = battler_flag2::takes_1_physical_damage | battler_flag2::takes_1_energy_damage,
     .flags3 = battler_flag3::skill_immune_once | battler_flag3::damage_reduced |
               battler_flag3::energy_immune | battler_flag3::energy_immune_once |
               battler_flag3::physical_immune | battler_flag3::physical_guard_once |
               battler_flag3::hit_immune,
     .trait = enemy_trait::physical_immunity},
    {.pattern = 572, .flags3 = battler_flag3::absorbs_fire},
    {.pattern = 573, .flags3 = battler_flag3::absorbs_water},
    {.pattern = 574, .flags3 = battler_flag3::absorbs_wind},
    {.pattern = 545,
     .flags1 = battler_flag::reflects_energy | battler_flag::reflects_physical_hit,
     .flags2 = battler_flag2::energy_mirror | battler_flag2::physical_mirror},
    {.pattern = 495, .flags2 = battler_flag2::damage_heals},
    {.pattern = 496, .flags2 = battler_flag2::damage_gives_ep},
    {.pattern = 547, .flags1 = battler_flag::ailment_immune},
    {.pattern = 505,
     .flags1 = battler_flag::will_revive_partly,
     .flags3 = battler_flag3::will_revive_with_full_hp},
    {.pattern = 548, .flags1 = battler_flag::covers_all},
    {.pattern = 499, .flags1 = battler_flag::counterattacks},
    {.pattern = 543, .flags3 = battler_flag3::heals_each_turn},
    {.pattern = 551, .flags1 = battler_flag::thorns},
    {.pattern = 492, .flags1 = battler_flag::reckless},
    {.pattern = 492, .flags3 = battler_flag3::cautious},
    {.pattern = 492, .flags3 = battler_flag3::next_damage_up},
    {.pattern = 494, .flags1 = battler_flag::damaged_each_turn},
};

// A mask left at 0 matches nothing, so an entry needs to name only the flag words that it uses.
bool has_state(const GameLib& app, int idx, const StateIcon& state) {
    return (app.btl_chr_flg[idx] & state.flags1) || (app.btl_chr_flg2[idx] & state.flags2) ||
           (app.btl_chr_flg3[idx] & state.flags3) || (enemy_traits(app, idx) & state.trait);
}

void add_stat_change_icons(const GameLib& app, int idx, std::vector<Icon>& icons) {
    constexpr int kStatsWithIcon = 4;  // all stats but MDEF, which has no icon
    const int stat = app.btl_chr_stat[idx];
    for (int i = 0; i < kStatsWithIcon; ++i) {
        // If the bits for raised and lowered were both set, the stat would count as raised.
        const bool up = stat & GDAT::stat_up_flg_list[i];
        if (!up && !(stat & GDAT::stat_down_flg_list[i])) continue;
        icons.push_back({up ? Icon::raised : Icon::lowered, GDAT::stat_moji_icon_list[i],
                         GetBtlStatUpdownRank(app, idx, GDAT::stat_get_tbl[i])});
    }
}

// Entry `i` of every `GDAT` list used here belongs to the same ailment, so the lists must be
// changed together.
void add_ailments(const GameLib& app, int idx, std::vector<Icon>& icons) {
    const int stat = app.btl_chr_stat[idx];
    for (int i = 0; i < GDAT::stat_darw_list.size(); ++i) {
        const bool is_resistant = app.btl_chr_flg3[idx] & GDAT::stat_taisei_darw_list[i];
        // Once the ailment itself is present, its own icon from the next loop replaces the
        // resistance icon.
        if (is_resistant && !(stat & GDAT::stat_darw_list[i])) {
            icons.push_back({Icon::resistance, GDAT::stat_darw_ticon_tbl[i]});
        }
    }
    for (int i = 0; i < GDAT::stat_darw_list.size(); ++i) {
        if (!(stat & GDAT::stat_darw_list[i])) continue;
        const int turns = GetBtlRemainingStatusCounter(app, idx, GDAT::sta_ijyou_tim_flg_tbl[i]);
        icons.push_back({Icon::ailment, GDAT::stat_darw_icon_tbl[i], turns});
    }
    constexpr int kFirstIconPattern = 262;
    for (const AilmentKind& kind : kAilmentKinds) {
        // An `icon` of 0 means that the loop above or no icon at all covers this kind. Otherwise
        // it is an offset: 3 would give pattern 265. One set bit of the kind is enough.
        if (!kind.icon || !(stat & kind.all_bits())) continue;
        const int turns = GetBtlRemainingStatusCounter(app, idx, kind.counter);
        icons.push_back({Icon::ailment, kFirstIconPattern + kind.icon, turns});
    }
}

void add_states(const GameLib& app, int idx, std::vector<Icon>& icons) {
    for (const StateIcon& state : kStateIcons) {
        if (has_state(app, idx, state)) icons.push_back({Icon::plain, state.pattern});
    }
}

std::vector<Icon> icons_of(const GameLib& app, int idx) {
    std::vector<Icon> icons;
    add_stat_change_icons(app, idx, icons);
    add_ailments(app, idx, icons);
    add_states(app, idx, icons);
    return icons;
}

/// Whether there is room for an icon in the row above a companion. The row holds five icons. If
/// there are more, the first five and the others alternate, the others for twice as long.
bool has_room_in_row(const GameLib& app, int count, int index) {
    if (count <= kPartyIconsPerRow) return true;
    // The cycle is 540 ticks long. With six icons, ticks 0 to 179 show indices 0 to 4, and ticks
    // 180 to 539 show index 5.
    const bool shows_first_icons = app.sysTim % (3 * kPageFrames) < kPageFrames;
    return shows_first_icons == (index < kPartyIconsPerRow);
}

void draw_icon(GameLib& app, const Icon& icon, float x, float y) {
    constexpr int kFramePattern = 575, kResistancePattern = 522;
    constexpr int kIconSize = 60, kArrowSize = 50;  // in percent
    // Patterns for raised and lowered stats, each by one step and by several.
    constexpr int kArrows[2][2] = {{281, 582}, {282, 583}};
    constexpr Vec2 kNoOffset{0}, kStatOffset{2}, kArrowOffset{5, 13};
    constexpr int kCounterXOffset = 26, kCounterYOffset = 12;
    const auto draw = [&](int pattern, const Vec2& offset, int size) {
        draw_ptn_sub(app, pattern, x + offset.x, y + offset.y, size, size);
    };
    if (icon.kind == Icon::raised || icon.kind == Icon::lowered) {
        draw(kFramePattern, kNoOffset, kIconSize);
        draw(icon.pattern, kStatOffset, kIconSize);
        // A stat lowered by two steps uses row 1, column 1, which is pattern 583. A value of 0,
        // from a change smaller than one step, gets the same arrow as a single step.
        const int row = icon.kind == Icon::lowered ? 1 : 0, column = icon.value > 1 ? 1 : 0;
        draw(kArrows[row][column], kArrowOffset, kArrowSize);
        return;
    }
    draw(icon.pattern, kNoOffset, kIconSize);
    // The resistance mark goes on top of the ailment's picture, so it has to be drawn second.
    if (icon.kind == Icon::resistance) draw(kResistancePattern, kNoOffset, kIconSize);
    if (icon.kind == Icon::ailment) {
        draw_kazu_img_sub(app, icon.value, 1, static_cast<int>(x) + kCounterXOffset,
                          static_cast<int>(y) + kCounterYOffset, {.size = kCounter});
    }
}

}  // namespace

// The sheet holds ten patterns in a row for each enemy. Icon 377 with colour 3 gives (377 - 375) *
// 10 + 3 = 23. A colour number above 9 would run into the next enemy's patterns.
int enemy_face_pattern(const GameLib& app, int idx) {
    constexpr int kFirstIcon = 375, kVariantsPerEnemy = 10;
    const int icon_index = BtlActQueEmyIconGet(app, idx) - kFirstIcon;
    return icon_index * kVariantsPerEnemy + app.btl_chr_col_no[idx];
}

// Drops the sign, so callers must take the direction from the bits in `btl_chr_stat`. The division
// rounds down, and a change smaller than `kStatStep` gives 0. A `stat` without a case of its own
// is treated as agility.
int GetBtlStatUpdownRank(const GameLib& app, int idx, int stat) {
    const auto change = [&] {
        switch (Stat{stat}) {
            case Stat::strength:
                return app.btl_chr_add_str[idx];
            case Stat::vitality:
                return app.btl_chr_add_def[idx];
            case Stat::mind:
                return app.btl_chr_add_mnd[idx];
            case Stat::magic_defence:
                return app.btl_chr_add_mdef[idx];
            default:
                return app.btl_chr_add_agl[idx];
        }
    };
    return std::abs(change()) / kStatStep;
}

Vec2 GetStatusIconPos(const GameLib& app, int idx, int x, int y, int count, int index) {
    constexpr int kIconWidth = 38, kIconHeight = 28;
    // For the party, `x` is the left edge of the row. Index 5 wraps to the place of index 0, which
    // works because `has_room_in_row` doesn't let both through at once.
    if (!IsBtlEnemy(app, idx)) return {x + index % kPartyIconsPerRow * kIconWidth, y};
    // For an enemy, `x` is the middle of the rows and `y` belongs to the lowest one. With five
    // icons, indices 0 to 2 start at x - 57. Indices 3 and 4 form a row of two, which starts at x
    // - 38 and is 28 pixels higher. If `count` is a multiple of three, the remainder is 0 and all
    // rows count as full.
    const int last_row_size = count % kEnemyIconsPerRow;
    const bool is_in_last_row = count - index <= last_row_size;
    const int row_size = is_in_last_row ? last_row_size : kEnemyIconsPerRow;
    const int half_row_width = row_size * kIconWidth / 2;
    return {x + index % kEnemyIconsPerRow * kIconWidth - half_row_width,
            y - index / kEnemyIconsPerRow * kIconHeight};
}

int state_count(const GameLib& app, int idx) {
    const int stat = app.btl_chr_stat[idx];
    // Ailments that have an icon number in `kAilmentKinds` are counted here and added to the three
    // groups that `st_icon_draw_num_get` counts.
    const auto ailments_with_own_icon = std::ranges::count_if(
        kAilmentKinds,
        [&](const AilmentKind& kind) { return kind.icon && stat & kind.all_bits(); });
    return static_cast<int>(ailments_with_own_icon) +
           st_icon_draw_num_get(app, stat, StatusIconKind::stat_changes, idx) +
           st_icon_draw_num_get(app, stat, StatusIconKind::ailments, idx) +
           st_icon_draw_num_get(app, stat, StatusIconKind::states, idx);
}

// Counts the icons of all pages, not just those visible at the moment.
int icon_count(const GameLib& app, int idx) { return static_cast<int>(icons_of(app, idx).size()); }

void BtlChangeStatusDraw(GameLib& app, int idx, int x, int y) {
    const std::vector<Icon> icons = icons_of(app, idx);
    const int count = static_cast<int>(icons.size());
    // Without this return, `pages` would be 0 and the remainder below would divide by zero.
    if (count == 0) return;
    // Rounds up: seven icons need (7 + 5) / 6 = 2 pages. At tick 200, 200 / 180 % 2 is 1, so the
    // loop runs from index 6 to the end of the list.
    const int pages = (count + kIconsPerPage - 1) / kIconsPerPage;
    const int first = app.sysTim / kPageFrames % pages * kIconsPerPage;
    const int end = std::min(first + kIconsPerPage, count);
    for (int i = first; i < end; ++i) {
        // The row test needs the index in the whole list, while the position below needs the place
        // within the page.
        if (!IsBtlEnemy(app, idx) && !has_room_in_row(app, count, i)) continue;
        const Vec2 at = GetStatusIconPos(app, idx, x, y, count, i - first);
        draw_icon(app, icons[static_cast<std::size_t>(i)], at.x, at.y);
    }
}

}  // namespace seirinki

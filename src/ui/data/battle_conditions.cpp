#include "ui/data/battle_conditions.h"

#include <algorithm>
#include <array>
#include <cstdlib>

#include "battle/actions/ailment_kinds.h"
#include "battle/actions/stat_changes.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"

namespace seirinki::XdGUI {
namespace {

/// The icon of a condition. It is shown if at least one of these flags is set and none of
/// `excluded_by`.
struct IconRule {
    int icon;
    int flg = 0, flg2 = 0, flg3 = 0, stat = 0;
    int excluded_by = 0;
};

constexpr int kEnergyGuards = battler_flag2::physical_damage_1 | battler_flag2::energy_damage_1;
constexpr int kGuards = battler_flag3::skill_guard | battler_flag3::damage_reduced |
                        battler_flag3::energy_immune | battler_flag3::physical_immune |
                        battler_flag3::energy_immune_once | battler_flag3::physical_guard_once |
                        battler_flag3::hit_immune;

constexpr IconRule kCommonAilments[]{
    {.icon = 281, .flg3 = battler_flag3::resists_poison, .excluded_by = ailment::poison},
    {.icon = 282, .flg3 = battler_flag3::resists_darkness, .excluded_by = ailment::darkness},
    {.icon = 283, .flg3 = battler_flag3::resists_paralysis, .excluded_by = ailment::paralysis},
    {.icon = 284, .flg3 = battler_flag3::resists_sleep, .excluded_by = ailment::sleep},
    {.icon = 229, .stat = ailment::poison},
    {.icon = 240, .stat = ailment::severe_poison},
    {.icon = 259, .stat = ailment::darkness},
    {.icon = 241, .stat = ailment::paralysis},
    {.icon = 231, .stat = ailment::sleep},
};
constexpr IconRule kConditions[]{
    {.icon = 236,
     .flg = battler_flag::blocks_damage | battler_flag::guarding,
     .flg2 = kEnergyGuards,
     .flg3 = kGuards},
    {.icon = 310, .flg3 = battler_flag3::absorbs_fire},
    {.icon = 311, .flg3 = battler_flag3::absorbs_water},
    {.icon = 312, .flg3 = battler_flag3::absorbs_wind},
    {.icon = 289, .flg = battler_flag::reflects_physical_hit},
    {.icon = 243, .flg = battler_flag::revival_ready, .flg3 = battler_flag3::revival_prepared},
    {.icon = 233, .flg2 = battler_flag2::damage_heals},
    {.icon = 234, .flg2 = battler_flag2::damage_gives_ep},
    {.icon = 285, .flg = battler_flag::ailment_immune},
    {.icon = 286,
     .flg = battler_flag::covers_all | battler_flag::covers_front | battler_flag::covers_two_rows},
    {.icon = 237, .flg = battler_flag::counterattacks},
    {.icon = 281, .flg3 = battler_flag3::heals_each_turn},
    {.icon = 289, .flg = battler_flag::thorns},
    {.icon = 232, .flg = battler_flag::reckless},
    {.icon = 288, .flg3 = battler_flag3::cautious},
    {.icon = 282, .flg3 = battler_flag3::next_damage_up},
    {.icon = 239, .flg = battler_flag::damaged_each_turn},
    {.icon = 230, .flg3 = battler_flag3::isolated},
    {.icon = 238, .flg3 = battler_flag3::formation_bonus_up},
    {.icon = 282, .flg2 = battler_flag2::critical},
    {.icon = 283,
     .flg = battler_flag::reflects_energy,
     .flg2 = battler_flag2::energy_mirror | battler_flag2::physical_mirror},
    {.icon = 235, .flg = battler_flag::blocks_energy},
};

void add_stat_changes(const GameLib& app, int battler, std::vector<ConditionIcon>& icons) {
    for (int stat = 0; stat < stat::count; ++stat) {
        if (!(app.btl_chr_stat[battler] & stat_change_flags(stat))) continue;
        const int change = stat_change(app, battler, stat);
        icons.push_back(change_icon(stat, change < 0, std::abs(change) >= kMaxStatChange));
    }
}

}  // namespace

ConditionIcon change_icon(int stat, bool lowered, bool is_large) {
    constexpr std::array kLetters{17, 14, 15, 16, 34};
    constexpr int kGround = 313, kUp = 19, kDown = 20, kFarUp = 320, kFarDown = 321;
    const int up = is_large ? kFarUp : kUp, down = is_large ? kFarDown : kDown;
    return {kLetters[stat], kGround, lowered ? down : up};
}

std::vector<ConditionIcon> GetConditionData(const GameLib& app, int battler) {
    std::vector<ConditionIcon> icons;
    add_stat_changes(app, battler, icons);
    const int stat = app.btl_chr_stat[battler];
    const auto add = [&](const IconRule& row) {
        const bool set = app.btl_chr_flg[battler] & row.flg ||
                         app.btl_chr_flg2[battler] & row.flg2 ||
                         app.btl_chr_flg3[battler] & row.flg3 || stat & row.stat;
        if (set && !(stat & row.excluded_by)) icons.push_back({row.icon});
    };
    std::ranges::for_each(kCommonAilments, add);
    for (const AilmentKind& kind : kAilmentKinds) {
        if (kind.icon && stat & kind.bits()) icons.push_back({kind.icon});
    }
    std::ranges::for_each(kConditions, add);
    return icons;
}

}  // namespace seirinki::XdGUI

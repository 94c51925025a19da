#include "ui/data/battle_conditions.h"

#include <algorithm>
#include <array>
#include <cstdlib>

#include "battle/actions/ailment_kinds.h"
#include "battle/actions/stat_changes.h"
#include "state/battler_marks.h"
#include "state/game_lib.h"

namespace seirinki::XdGUI {
namespace {

/// The icon of a condition. It is shown if at least one of these flags is set and none of `unless`.
struct Row {
    int icon;
    int flg = 0, flg2 = 0, flg3 = 0, stat = 0;
    int unless = 0;
};

constexpr int kEnergyGuards = mark2::blows_do_1 | mark2::energy_does_1;
constexpr int kGuards = mark3::skill_guard | mark3::less_damage | mark3::no_energy |
                        mark3::no_blows | mark3::no_energy_once | mark3::blow_guard_once |
                        mark3::no_hits;

constexpr Row kCommonAilments[]{
    {.icon = 281, .flg3 = mark3::resists_poison, .unless = ailment::poison},
    {.icon = 282, .flg3 = mark3::resists_darkness, .unless = ailment::darkness},
    {.icon = 283, .flg3 = mark3::resists_paralysis, .unless = ailment::paralysis},
    {.icon = 284, .flg3 = mark3::resists_sleep, .unless = ailment::sleep},
    {.icon = 229, .stat = ailment::poison},
    {.icon = 240, .stat = ailment::severe_poison},
    {.icon = 259, .stat = ailment::darkness},
    {.icon = 241, .stat = ailment::paralysis},
    {.icon = 231, .stat = ailment::sleep},
};
constexpr Row kConditions[]{
    {.icon = 236,
     .flg = mark::blocks_damage | mark::guards,
     .flg2 = kEnergyGuards,
     .flg3 = kGuards},
    {.icon = 310, .flg3 = mark3::absorbs_fire},
    {.icon = 311, .flg3 = mark3::absorbs_water},
    {.icon = 312, .flg3 = mark3::absorbs_wind},
    {.icon = 289, .flg = mark::reflects_blow},
    {.icon = 243, .flg = mark::revival_ready, .flg3 = mark3::revival_armed},
    {.icon = 233, .flg2 = mark2::damage_heals},
    {.icon = 234, .flg2 = mark2::damage_gives_ep},
    {.icon = 285, .flg = mark::no_ailments},
    {.icon = 286, .flg = mark::covers_all | mark::covers_front | mark::covers_two_rows},
    {.icon = 237, .flg = mark::counters},
    {.icon = 281, .flg3 = mark3::heals_by_turn},
    {.icon = 289, .flg = mark::thorns},
    {.icon = 232, .flg = mark::reckless},
    {.icon = 288, .flg3 = mark3::cautious},
    {.icon = 282, .flg3 = mark3::next_damage_up},
    {.icon = 239, .flg = mark::hurt_at_turn},
    {.icon = 230, .flg3 = mark3::isolated},
    {.icon = 238, .flg3 = mark3::formation_up},
    {.icon = 282, .flg2 = mark2::critical},
    {.icon = 283, .flg = mark::reflects_energy, .flg2 = mark2::mirror | mark2::blow_mirror},
    {.icon = 235, .flg = mark::blocks_energy},
};

void add_changes(const GameLib& app, int battler, std::vector<ConditionIcon>& icons) {
    for (int value = 0; value < changing::count; ++value) {
        if (!(app.btl_chr_stat[battler] & change_bits(value))) continue;
        const int change = change_of(app, battler, value);
        icons.push_back(change_icon(value, change < 0, std::abs(change) >= kTopRank));
    }
}

}  // namespace

ConditionIcon change_icon(int value, bool lowered, bool far) {
    constexpr std::array kLetters{17, 14, 15, 16, 34};
    constexpr int kGround = 313, kUp = 19, kDown = 20, kFarUp = 320, kFarDown = 321;
    const int up = far ? kFarUp : kUp, down = far ? kFarDown : kDown;
    return {kLetters[value], kGround, lowered ? down : up};
}

std::vector<ConditionIcon> GetConditionData(const GameLib& app, int battler) {
    std::vector<ConditionIcon> icons;
    add_changes(app, battler, icons);
    const int stat = app.btl_chr_stat[battler];
    const auto add = [&](const Row& row) {
        const bool set = app.btl_chr_flg[battler] & row.flg ||
                         app.btl_chr_flg2[battler] & row.flg2 ||
                         app.btl_chr_flg3[battler] & row.flg3 || stat & row.stat;
        if (set && !(stat & row.unless)) icons.push_back({row.icon});
    };
    std::ranges::for_each(kCommonAilments, add);
    for (const AilmentKind& kind : kAilmentKinds) {
        if (kind.icon && stat & kind.bits()) icons.push_back({kind.icon});
    }
    std::ranges::for_each(kConditions, add);
    return icons;
}

}  // namespace seirinki::XdGUI

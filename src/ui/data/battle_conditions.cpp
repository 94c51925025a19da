/*
 * Turns the flag words of a battler into the list of icons for its panel. Tables of rules pair an
 * icon with the bits that show it, and `GetConditionData` applies them in a fixed sequence after
 * the icons of changed stats. The order of the rows is therefore the order on the panel. The list
 * is built anew on each call and nothing is stored.
 */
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
    // Each mask is tested against its own word: `btl_chr_flg`, `btl_chr_flg2`, `btl_chr_flg3` and
    // `btl_chr_stat`. A mask left at 0 matches nothing.
    int flags = 0, flags2 = 0, flags3 = 0, ailments = 0;
    // Tested against `btl_chr_stat` only, so just ailment bits have an effect here.
    int excluded_by = 0;
};

constexpr int kOneDamageFlags =
    battler_flag2::takes_1_physical_damage | battler_flag2::takes_1_energy_damage;
// These bits share one rule with the other guards, so a battler with several guards still gets a
// single icon.
constexpr int kGuardFlags = battler_flag3::skill_immune_once | battler_flag3::damage_reduced |
                            battler_flag3::energy_immune | battler_flag3::physical_immune |
                            battler_flag3::energy_immune_once | battler_flag3::physical_guard_once |
                            battler_flag3::hit_immune;

// A resistance gives way to the ailment itself: a poisoned battler that also resists poison shows
// 229 but not 281.
constexpr IconRule kCommonAilments[]{
    {.icon = 281, .flags3 = battler_flag3::resists_poison, .excluded_by = ailment::poison},
    {.icon = 282, .flags3 = battler_flag3::resists_darkness, .excluded_by = ailment::darkness},
    {.icon = 283, .flags3 = battler_flag3::resists_paralysis, .excluded_by = ailment::paralysis},
    {.icon = 284, .flags3 = battler_flag3::resists_sleep, .excluded_by = ailment::sleep},
    {.icon = 229, .ailments = ailment::poison},
    {.icon = 240, .ailments = ailment::severe_poison},
    {.icon = 259, .ailments = ailment::darkness},
    {.icon = 241, .ailments = ailment::paralysis},
    {.icon = 231, .ailments = ailment::sleep},
};
// Some images stand for several conditions, such as 282. Every matching row adds its own entry, so
// the number of an icon doesn't tell which condition caused it.
constexpr IconRule kConditions[]{
    {.icon = 236,
     .flags = battler_flag::blocks_damage | battler_flag::guarding,
     .flags2 = kOneDamageFlags,
     .flags3 = kGuardFlags},
    {.icon = 310, .flags3 = battler_flag3::absorbs_fire},
    {.icon = 311, .flags3 = battler_flag3::absorbs_water},
    {.icon = 312, .flags3 = battler_flag3::absorbs_wind},
    {.icon = 289, .flags = battler_flag::reflects_physical_hit},
    {.icon = 243,
     .flags = battler_flag::will_revive_partly,
     .flags3 = battler_flag3::will_revive_with_full_hp},
    {.icon = 233, .flags2 = battler_flag2::damage_heals},
    {.icon = 234, .flags2 = battler_flag2::damage_gives_ep},
    {.icon = 285, .flags = battler_flag::ailment_immune},
    {.icon = 286,
     .flags =
         battler_flag::covers_all | battler_flag::covers_front | battler_flag::covers_two_rows},
    {.icon = 237, .flags = battler_flag::counterattacks},
    {.icon = 281, .flags3 = battler_flag3::heals_each_turn},
    {.icon = 289, .flags = battler_flag::thorns},
    {.icon = 232, .flags = battler_flag::reckless},
    {.icon = 288, .flags3 = battler_flag3::cautious},
    {.icon = 282, .flags3 = battler_flag3::next_damage_up},
    {.icon = 239, .flags = battler_flag::damaged_each_turn},
    {.icon = 230, .flags3 = battler_flag3::isolated},
    {.icon = 238, .flags3 = battler_flag3::formation_bonus_up},
    {.icon = 282, .flags2 = battler_flag2::critical},
    {.icon = 283,
     .flags = battler_flag::reflects_energy,
     .flags2 = battler_flag2::energy_mirror | battler_flag2::physical_mirror},
    {.icon = 235, .flags = battler_flag::blocks_energy},
};

void add_stat_change_icons(const GameLib& app, int battler, std::vector<ConditionIcon>& icons) {
    for (int stat = 0; stat < stat_id::count; ++stat) {
        // The bits in `btl_chr_stat` decide whether the stat is shown; the amount from
        // `stat_change` only chooses the arrow.
        if (!(app.btl_chr_stat[battler] & stat_change_flags(stat))) continue;
        const int change = stat_change(app, battler, stat);
        icons.push_back(change_icon(stat, change < 0, std::abs(change) >= kMaxStatChange));
    }
}

}  // namespace

// `stat` is used as an index without a check, so it has to be from 0 to 4. For example, stat 1
// with a small decrease gives icon 14, background 313 and arrow 20.
ConditionIcon change_icon(int stat, bool is_lowered, bool is_large) {
    constexpr std::array kStatIcons{17, 14, 15, 16, 34};  // indexed by `stat_id`
    constexpr int kBackground = 313, kUp = 19, kDown = 20, kDoubleUp = 320, kDoubleDown = 321;
    const int up = is_large ? kDoubleUp : kUp, down = is_large ? kDoubleDown : kDown;
    return {kStatIcons[stat], kBackground, is_lowered ? down : up};
}

std::vector<ConditionIcon> GetConditionData(const GameLib& app, int battler) {
    std::vector<ConditionIcon> icons;
    add_stat_change_icons(app, battler, icons);
    const int ailments = app.btl_chr_stat[battler];
    const auto add = [&](const IconRule& rule) {
        const bool is_set = app.btl_chr_flg[battler] & rule.flags ||
                            app.btl_chr_flg2[battler] & rule.flags2 ||
                            app.btl_chr_flg3[battler] & rule.flags3 || ailments & rule.ailments;
        // Only the icon is given, so background and arrow keep their -1.
        if (is_set && !(ailments & rule.excluded_by)) icons.push_back({rule.icon});
    };
    std::ranges::for_each(kCommonAilments, add);
    for (const AilmentKind& kind : kAilmentKinds) {
        // Kinds whose icon is 0 are left out. One bit of a kind is enough to show it.
        if (kind.icon && ailments & kind.all_bits()) icons.push_back({kind.icon});
    }
    std::ranges::for_each(kConditions, add);
    return icons;
}

}  // namespace seirinki::XdGUI

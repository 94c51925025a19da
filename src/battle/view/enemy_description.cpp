#include "battle/view/enemy_description.h"

#include <algorithm>
#include <array>
#include <initializer_list>
#include <iterator>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "battle/actions/ailment_kinds.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemies.h"
#include "battle/view/intent_icons.h"
#include "data/tables/ailments.h"
#include "data/texts/battle.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

constexpr std::string_view kPhraseSeparator = "　", kNameSeparator = "・";

/// Returns the number of the line of text that explains an icon. `icons` lists the icons in the
/// order of these lines.
int line_index(std::span<const int> icons, int icon) {
    return static_cast<int>(std::ranges::find(icons, icon) - icons.begin());
}

std::string plan_description(const GameLib& app, int idx) {
    using namespace intent_icon;
    // In the order of `btl_plan_str`, whose first line is the beginning of all texts. Only the
    // first six plans name their targets.
    constexpr int kPlanIcons[] = {physical_hit,
                                  physical_skill,
                                  strong_physical_hit,
                                  energy_skill,
                                  strong_energy_skill,
                                  debuff,
                                  buff,
                                  defend,
                                  charge,
                                  counterattack,
                                  heal,
                                  other};
    constexpr int kPlansWithTargets = 6;
    // In the order of `btl_reach_str`.
    constexpr int kTargetIcons[] = {single_target, column, whole_row, whole_side};
    const auto intent = enemy_intent(app, idx);
    if (!intent) return {};
    const int line = line_index(kPlanIcons, intent->action_icon);
    std::string text(GDAT::btl_plan_str[0]);
    if (line < kPlansWithTargets)
        text += GDAT::btl_reach_str[line_index(kTargetIcons, intent->target_icon)];
    return text + std::string(GDAT::btl_plan_str[1 + line]);
}

std::string join_names(const std::vector<std::string_view>& names, std::string_view ending) {
    std::string all;
    for (const std::string_view name : names) {
        if (!all.empty()) all += kNameSeparator;
        all += name;
    }
    return all.empty() ? all : all + std::string(ending);
}

/// A state of an enemy, which is active if any of these bits is set. `btl_state_str` has a line for
/// each state in `kDescribedStates`, followed by the lines for ailments.
struct DescribedState {
    int flags1, flags2, flags3;
    int trait = 0;
};
constexpr DescribedState kDescribedStates[]{
    {0, battler_flag2::two_actions, 0},
    {battler_flag::blocks_damage, 0, battler_flag3::hit_immune},
    {0, battler_flag2::takes_1_physical_damage,
     battler_flag3::physical_immune | battler_flag3::physical_guard_once,
     enemy_trait::physical_immunity},
    {battler_flag::blocks_energy, battler_flag2::takes_1_energy_damage,
     battler_flag3::energy_immune | battler_flag3::energy_immune_once},
    {0, 0, battler_flag3::absorbs_fire},
    {0, 0, battler_flag3::absorbs_water},
    {0, 0, battler_flag3::absorbs_wind},
    {0, 0, battler_flag3::skill_immune_once},
    {0, 0, battler_flag3::damage_reduced},
    {battler_flag::reflects_physical_hit, battler_flag2::physical_mirror, 0},
    {battler_flag::reflects_energy, battler_flag2::energy_mirror, 0},
    {0, battler_flag2::damage_heals, 0},
    {0, battler_flag2::damage_gives_ep, 0},
    {battler_flag::ailment_immune, 0, 0},
    {battler_flag::will_revive_partly, 0, battler_flag3::will_revive_with_full_hp},
    {battler_flag::covers_all, 0, 0},
    {battler_flag::counterattacks, 0, 0},
    {0, 0, battler_flag3::heals_each_turn},
    {battler_flag::thorns, 0, 0},
    {battler_flag::reckless, 0, 0},
    {0, 0, battler_flag3::cautious},
    {0, 0, battler_flag3::next_damage_up},
    {battler_flag::damaged_each_turn, 0, 0},
    {0, battler_flag2::critical_up, 0},
    {0, 0, battler_flag3::flinched},
};

bool has_described_state(const GameLib& app, int idx, const DescribedState& state) {
    return app.btl_chr_flg[idx] & state.flags1 || app.btl_chr_flg2[idx] & state.flags2 ||
           app.btl_chr_flg3[idx] & state.flags3 || enemy_traits(app, idx) & state.trait;
}

/// Returns the texts for an enemy's states, and for its ailments that have texts of their own.
std::vector<std::string> single_state_texts(const GameLib& app, int idx) {
    std::vector<std::string> texts;
    int line = 0;  // of `btl_state_str`
    for (const DescribedState& state : kDescribedStates) {
        if (has_described_state(app, idx, state)) texts.emplace_back(GDAT::btl_state_str[line]);
        ++line;
    }
    for (const AilmentKind& kind : kAilmentKinds) {
        if (!kind.icon) continue;
        if (app.btl_chr_stat[idx] & kind.all_bits()) texts.emplace_back(GDAT::btl_state_str[line]);
        ++line;
    }
    return texts;
}

/// Returns one text for all common ailments of an enemy, one for its raised stats, one for its
/// lowered stats, and one for its resistances. A text is empty if there is nothing to list.
std::array<std::string, 4> list_texts(const GameLib& app, int idx) {
    const int stat = app.btl_chr_stat[idx], flags3 = app.btl_chr_flg3[idx];
    std::vector<std::string_view> ailments, resistances, raised, lowered;
    for (int i = 0; i < GDAT::stat_darw_list.size(); ++i) {
        const std::string_view name = GDAT::btl_ailment_str[i];
        if (stat & GDAT::stat_darw_list[i])
            ailments.push_back(name);
        else if (flags3 & GDAT::stat_taisei_darw_list[i])
            resistances.push_back(name);
    }
    constexpr int kStatsWithIcon = 4;  // all stats but MDEF, which has no icon
    for (int i = 0; i < kStatsWithIcon; ++i) {
        if (stat & GDAT::stat_up_flg_list[i]) raised.push_back(GDAT::btl_value_str[i]);
        if (stat & GDAT::stat_down_flg_list[i]) lowered.push_back(GDAT::btl_value_str[i]);
    }
    enum Ending { after_ailments, after_raised, after_lowered, after_resistances };
    return {join_names(ailments, GDAT::btl_sign_end_str[after_ailments]),
            join_names(raised, GDAT::btl_sign_end_str[after_raised]),
            join_names(lowered, GDAT::btl_sign_end_str[after_lowered]),
            join_names(resistances, GDAT::btl_sign_end_str[after_resistances])};
}

/// Returns the meaning of all of an enemy's icons in words, the most urgent first.
std::vector<std::string> state_descriptions(const GameLib& app, int idx) {
    std::vector<std::string> descriptions = single_state_texts(app, idx);
    std::ranges::copy(list_texts(app, idx), std::back_inserter(descriptions));
    std::erase(descriptions, "");
    return descriptions;
}

/// Returns the number of characters in a Japanese text.
std::size_t character_count(std::string_view text) {
    constexpr std::size_t kBytesPerCharacter = 3;
    return text.size() / kBytesPerCharacter;
}

}  // namespace

std::string enemy_description(const GameLib& app, int idx) {
    constexpr std::size_t kMaxLineLength = 38;
    constexpr int kPageFrames = 180;
    const std::string plan = plan_description(app, idx);
    std::vector<std::string> pages{plan};
    // Every page starts with the plan, followed by as many states as fit.
    for (const std::string& state : state_descriptions(app, idx)) {
        if (pages.back().size() > plan.size() &&
            character_count(pages.back() + state) >= kMaxLineLength)
            pages.push_back(plan);
        if (!pages.back().empty()) pages.back() += kPhraseSeparator;
        pages.back() += state;
    }
    return pages[static_cast<std::size_t>(app.sysTim / kPageFrames) % pages.size()];
}

}  // namespace seirinki

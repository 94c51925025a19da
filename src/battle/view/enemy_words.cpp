#include "battle/view/enemy_words.h"

#include <algorithm>
#include <initializer_list>
#include <string_view>
#include <utility>
#include <vector>

#include "battle/actions/ailment_kinds.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemies.h"
#include "battle/view/intents.h"
#include "data/tables/ailments.h"
#include "data/texts/battle.h"
#include "state/battler_marks.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

constexpr std::string_view kGap = "　", kAnd = "・";

/// Returns the number of the line of text that explains an icon. This is the icon's position in the
/// list `signs`.
int line_of(int sign, std::initializer_list<int> signs) {
    return static_cast<int>(std::ranges::find(signs, sign) - signs.begin());
}

std::string words_of_plan(const GameLib& app, int idx) {
    using namespace intent_sign;
    constexpr int kAgainstParty = 6;  // only the first six plans in the list name their targets
    const auto intent = intent_of(app, idx);
    if (!intent) return {};
    const int line =
        line_of(intent->action, {blow, body, great_blow, energy, great_energy, weakens, strengthens,
                                 shields, gathers, strikes_back, heals, other});
    std::string words(GDAT::btl_plan_str[0]);
    if (line < kAgainstParty)
        words += GDAT::btl_reach_str[line_of(intent->reach, {one, across, rank, all})];
    return words + std::string(GDAT::btl_plan_str[1 + line]);
}

std::string joined(const std::vector<std::string_view>& names, std::string_view end) {
    std::string all;
    for (const std::string_view name : names) {
        if (!all.empty()) all += kAnd;
        all += name;
    }
    return all.empty() ? all : all + std::string(end);
}

/// A state of an enemy, which is active if any of these bits is set. `btl_state_str` has a line for
/// each state in `kToldStates`, followed by the lines for ailments.
struct State {
    int flags1, flags2, flags3;
    int trait = 0;
};
constexpr State kToldStates[]{
    {0, mark2::two_actions, 0},
    {mark::blocks_damage, 0, mark3::no_hits},
    {0, mark2::blows_do_1, mark3::no_blows | mark3::blow_guard_once, enemy_trait::no_blows},
    {mark::blocks_energy, mark2::energy_does_1, mark3::no_energy | mark3::no_energy_once},
    {0, 0, mark3::absorbs_fire},
    {0, 0, mark3::absorbs_water},
    {0, 0, mark3::absorbs_wind},
    {0, 0, mark3::skill_guard},
    {0, 0, mark3::less_damage},
    {mark::reflects_blow, mark2::blow_mirror, 0},
    {mark::reflects_energy, mark2::mirror, 0},
    {0, mark2::damage_heals, 0},
    {0, mark2::damage_gives_ep, 0},
    {mark::no_ailments, 0, 0},
    {mark::revival_ready, 0, mark3::revival_armed},
    {mark::covers_all, 0, 0},
    {mark::counters, 0, 0},
    {0, 0, mark3::heals_by_turn},
    {mark::thorns, 0, 0},
    {mark::reckless, 0, 0},
    {0, 0, mark3::cautious},
    {0, 0, mark3::next_damage_up},
    {mark::hurt_at_turn, 0, 0},
    {0, mark2::critical_up, 0},
    {0, 0, mark3::flinched},
};

/// Returns the meaning of all of an enemy's icons in words, the most urgent first.
std::vector<std::string> words_of_states(const GameLib& app, int idx) {
    const int stat = app.btl_chr_stat[idx], marks3 = app.btl_chr_flg3[idx];
    const int traits = app.monster_dat_tbl[idx - app.btl_ply_max][enemy_row::flags];
    std::vector<std::string> words;
    const auto add = [&](std::string text) {
        if (!text.empty()) words.push_back(std::move(text));
    };
    int line = 0;
    for (const State& state : kToldStates) {
        const std::string_view text = GDAT::btl_state_str[line++];
        if (app.btl_chr_flg[idx] & state.flags1 || app.btl_chr_flg2[idx] & state.flags2 ||
            marks3 & state.flags3 || traits & state.trait) {
            add(std::string(text));
        }
    }
    for (const AilmentKind& kind : kAilmentKinds) {
        if (!kind.icon) continue;
        const std::string_view text = GDAT::btl_state_str[line++];
        if (stat & kind.bits()) add(std::string(text));
    }
    std::vector<std::string_view> ill, immune, up, down;
    for (int i = 0; i < GDAT::stat_darw_list.size(); ++i) {
        const std::string_view name = GDAT::btl_ailment_str[i];
        if (stat & GDAT::stat_darw_list[i])
            ill.push_back(name);
        else if (marks3 & GDAT::stat_taisei_darw_list[i])
            immune.push_back(name);
    }
    constexpr int kShown = 4;  // all stats but MDEF, which has no icon
    for (int i = 0; i < kShown; ++i) {
        if (stat & GDAT::stat_up_flg_list[i]) up.push_back(GDAT::btl_value_str[i]);
        if (stat & GDAT::stat_down_flg_list[i]) down.push_back(GDAT::btl_value_str[i]);
    }
    add(joined(ill, GDAT::btl_sign_end_str[0]));
    add(joined(up, GDAT::btl_sign_end_str[1]));
    add(joined(down, GDAT::btl_sign_end_str[2]));
    add(joined(immune, GDAT::btl_sign_end_str[3]));
    return words;
}

/// Returns the number of characters in a Japanese text, where each character takes up three bytes.
std::size_t letters(std::string_view text) { return text.size() / 3; }

}  // namespace

std::string words_about(const GameLib& app, int idx) {
    constexpr std::size_t kRoom = 38;
    constexpr int kPageFrames = 180;
    const std::string plan = words_of_plan(app, idx);
    std::vector<std::string> pages{plan};
    for (const std::string& state : words_of_states(app, idx)) {
        if (pages.back().size() > plan.size() && letters(pages.back() + state) >= kRoom)
            pages.push_back(plan);
        if (!pages.back().empty()) pages.back() += kGap;
        pages.back() += state;
    }
    return pages[static_cast<std::size_t>(app.sysTim / kPageFrames) % pages.size()];
}

}  // namespace seirinki

#include "party/story.h"

#include <algorithm>

#include "data/engine/map_rules.h"
#include "data/tables/menus.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

/// Gates (points in the story, see story.h) without a row in `storyHensuChkTbl`. They are passed
/// when a chapter reaches a certain step.
struct StoryStep {
    Gate gate;
    int chapter, step;
};
constexpr StoryStep kSteps[] = {{Gate::break_skills_3, 5, 70},
                                {Gate::break_skills_6, 8, 10},
                                {Gate::ship_rises, 8, 10},
                                {Gate::laboratory_returns, 7, 110},
                                {Gate::ending, 10, 110},
                                {Gate::exchange_of_centria, 4, 30},
                                {Gate::exchange_of_tower, 5, 90},
                                {Gate::exchange_of_empire, 7, 30},
                                {Gate::ship, 7, 10},
                                {Gate::airship, 8, 10},
                                {Gate::second_formation, 6, 40},
                                {Gate::warps_for_good, 10, 90}};

}  // namespace

bool has_passed(const GameLib& app, Gate gate) {
    const auto* needed = std::ranges::find(kSteps, gate, &StoryStep::gate);
    if (needed == std::end(kSteps)) return StoryHensuChk(app, static_cast<int>(gate));
    return get(app, place::story_progress[needed->chapter]) >= needed->step;
}

bool is_now(const GameLib& app, const SYSDAT::StoryTime& when) {
    const int value = get(app, place::save16(when.value));
    return value >= when.from && (when.until < 0 || value < when.until);
}

bool IsNowMapRuraLock(const GameLib& app) {
    const int here = get(app, place::place_name);
    return std::ranges::any_of(SYSDAT::map_rura_kinsi_tbl, [&](const SYSDAT::WarpBan& ban) {
        return ban.place == here && is_now(app, ban.when);
    });
}

bool StoryHensuChk(const GameLib& app, int gate) {
    if (gate < 0 || gate >= GDAT::storyHensuChkTbl.size()) return false;
    const StoryCheck check = GDAT::storyHensuChkTbl[gate];
    if (check.element < 0) return true;
    const Place progress =
        check.area == 0 ? place::save16(check.element) : place::save_byte(check.element);
    return get(app, progress) >= check.threshold;
}

int StoryShopRankGet(const GameLib& app) { return 1 << StoryShopRankIdxGet(app); }

int StoryShopRankIdxGet(const GameLib& app) {
    // Passing gate 5 to 15 selects bit 2 to 12 of `StoryShopRankGet`. Bit 1 isn't used.
    constexpr int kFirst = 5, kLast = 15, kFirstBit = 2;
    for (int gate = kLast; gate >= kFirst; --gate)
        if (StoryHensuChk(app, gate)) return gate - kFirst + kFirstBit;
    return 0;
}

}  // namespace seirinki

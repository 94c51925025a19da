#include "party/story_points.h"

#include <algorithm>

#include "data/engine/map_rules.h"
#include "data/tables/menus.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

/// Gates (points in the story, see story_points.h) without a row in `storyHensuChkTbl`. They are
/// passed when a chapter reaches a certain step.
struct StoryStep {
    StoryPoint point;
    int chapter, step;
};
constexpr StoryStep kStoryPointSteps[] = {{StoryPoint::break_skills_3, 5, 70},
                                          {StoryPoint::break_skills_6, 8, 10},
                                          {StoryPoint::ship_rises, 8, 10},
                                          {StoryPoint::laboratory_returns, 7, 110},
                                          {StoryPoint::ending, 10, 110},
                                          {StoryPoint::centria_exchange, 4, 30},
                                          {StoryPoint::tower_exchange, 5, 90},
                                          {StoryPoint::empire_exchange, 7, 30},
                                          {StoryPoint::ship, 7, 10},
                                          {StoryPoint::airship, 8, 10},
                                          {StoryPoint::second_formation, 6, 40},
                                          {StoryPoint::permanent_warps, 10, 90}};

}  // namespace

bool has_reached(const GameLib& app, StoryPoint point) {
    const auto* entry = std::ranges::find(kStoryPointSteps, point, &StoryStep::point);
    if (entry == std::end(kStoryPointSteps)) return StoryHensuChk(app, static_cast<int>(point));
    return get(app, saved::story_progress[entry->chapter]) >= entry->step;
}

bool is_in_story_period(const GameLib& app, const SYSDAT::StoryPeriod& period) {
    const int value = get(app, saved::save16(period.variable));
    return value >= period.first_value && (period.end_value < 0 || value < period.end_value);
}

bool IsNowMapRuraLock(const GameLib& app) {
    const int current_place = get(app, saved::location);
    return std::ranges::any_of(SYSDAT::map_rura_kinsi_tbl, [&](const SYSDAT::WarpBan& ban) {
        return ban.place == current_place && is_in_story_period(app, ban.when);
    });
}

bool has_passed(const GameLib& app, const StoryCheck& check) {
    if (check.variable < 0) return true;
    constexpr int kSavedShort = 0;
    const SavedValue progress = check.kind == kSavedShort ? saved::save16(check.variable)
                                                          : saved::save_byte(check.variable);
    return get(app, progress) >= check.threshold;
}

bool StoryHensuChk(const GameLib& app, int gate) {
    return gate >= 0 && gate < GDAT::storyHensuChkTbl.size() &&
           has_passed(app, GDAT::storyHensuChkTbl[gate]);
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

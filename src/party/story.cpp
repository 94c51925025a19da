#include "party/story.h"

#include "data/tables/menus.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

/// The other gates, in their order: a chapter, and how far it has come.
struct Step {
    int chapter;
    int step;
};
constexpr Step kSteps[] = {{5, 70}, {8, 10}, {8, 10}, {7, 110}, {10, 110},
                           {4, 30}, {5, 90}, {7, 30}, {7, 10},  {8, 10}};
constexpr int kFirstStep = static_cast<int>(Gate::break_skills_3);

}  // namespace

bool has_passed(const GameLib& app, Gate gate) {
    const int number = static_cast<int>(gate);
    if (number < kFirstStep) return StoryHensuChk(app, number);
    const Step needed = kSteps[number - kFirstStep];
    return get(app, place::story_progress[needed.chapter]) >= needed.step;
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
    // Gates 5 to 15 raise the rank, from bit 2 on. Nothing has bit 1.
    constexpr int kFirst = 5, kLast = 15, kFirstBit = 2;
    for (int gate = kLast; gate >= kFirst; --gate)
        if (StoryHensuChk(app, gate)) return gate - kFirst + kFirstBit;
    return 0;
}

}  // namespace seirinki

// "@" words about the game: what people own, know and have done, and where they go.

#include <algorithm>
#include <cstdio>

#include "bake/scripts.h"

namespace bake {
namespace {

/// "@quest 13 done, 14 begins": what ends one quest and begins the next.
void quest(MessageWriter& page, Words& words) {
    constexpr int kFirstState = 400, kUnderWay = 1, kDone = 2;
    const auto state = [&](int quest, int value) {
        page.now("%F(" + std::to_string(kFirstState + quest) + "," + std::to_string(value) + ")%");
    };
    do {
        const std::string name(words.peek());
        const int quest = words.number_of(page.names(), Named::quest);
        if (words.take("done")) {
            state(quest, kDone);
            continue;
        }
        if (!words.take("begins")) words.wrong("@quest 13 done, 14 begins");
        const auto begins = page.names().quests.find(quest);
        if (begins == page.names().quests.end()) words.wrong("there is no quest " + name);
        state(quest, kUnderWay);
        for (const auto& [value, step] : begins->second)
            page.now("%H(" + std::to_string(value) + "," + std::to_string(step) + ")%");
    } while (words.take(","));
}

/// "@warp PLACE X Y FACING": the banner names the new place.
void warp(MessageWriter& page, Words& words) {
    constexpr int kPlaceName = 421;
    const Goal goal = words.goal(page.names());
    const std::string x = words.cell(), y = words.cell();
    const std::string facing = words.next("right, up, left or down");
    constexpr std::pair<std::string_view, char> kFacings[] = {
        {"right", 'R'}, {"up", 'U'}, {"left", 'L'}, {"down", 'D'}};
    const auto* letter =
        std::ranges::find(kFacings, facing, &std::pair<std::string_view, char>::first);
    if (letter == std::end(kFacings))
        words.wrong("'" + facing + "' should be right, up, left or down");
    char map[8];
    std::snprintf(map, sizeof map, "0x%02X", goal.code());
    if (!goal.here)
        page.now("%H(" + std::to_string(kPlaceName) + "," + std::to_string(goal.place + 1) + ")%");
    page.alone("%t(" + std::string(map) + ",X" + x + ",Y" + y + "," + letter->second + ")%");
}

/// "@battle GROUP [on STAGE]"
void battle(MessageWriter& page, Words& words) {
    const int group = words.number("a group of monsters");
    const int stage = words.take("on") ? words.number_of(page.names(), Named::stage) : -1;
    page.feature("G=0,P=" + std::to_string(group) + ",F=" + std::to_string(stage));
}

/// The game stores some values otherwise than they are written.
void value(MessageWriter& page, Words& words) {
    constexpr int kPlaceName = 421;
    const int element = words.number("the number of a value"), number = words.number();
    page.now("%H(" + std::to_string(element) + "," +
             std::to_string(number + (element == kPlaceName)) + ")%");
}

constexpr PageWord kWords[] = {
    {"flag", "%F({number},{number})%"},
    {"value", "", PageWord::together, value},
    {"add", "%A({number},{number})%"},
    {"gold", "%y({number})%"},
    {"item", "%i({item},{count})%"},
    {"take", "%I({item},{count})%"},
    {"join", "%c(CON={member})%"},
    {"leave", "%c(COF={member})%"},
    {"heal", "%c(YAD=1)%"},
    {"quest", "", PageWord::together, quest},
    {"warp", "", PageWord::together, warp},
    {"battle", "", PageWord::together, battle},
    {"words", "%c({rest})%"},
    {"code", "%{rest}%"},
};

}  // namespace

std::span<const PageWord> story_words() { return kWords; }

}  // namespace bake

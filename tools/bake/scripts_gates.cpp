#include <algorithm>
#include <iterator>
#include <limits>

#include "bake/scripts.h"

// A scene that the story can't do without begins where nobody gets past it (see `try_ways`).

namespace bake {
namespace {

/// Words that move the story on: a quest or one of its chapters, what is to be done next, and a
/// scene that goes on elsewhere.
bool moves_story(std::string_view text, const StoryValues& values) {
    if (text.starts_with("@quest ") || text.starts_with("@advice ")) return true;
    if (text.starts_with("@warp ")) return text.find(" then ") != text.npos;
    if (!text.starts_with("@value ") && !text.starts_with("@add ")) return false;
    constexpr int kLastChapter = 11;
    const ScriptLine line{0, 0, std::string(text.substr(text.find(' ') + 1))};
    Words words(line);
    const auto value = is_number(words.peek()) ? words.number() : values.find(false, words.peek());
    return value && *value >= 1 && *value <= kLastChapter;
}

/// Whether whoever comes there is moved, so that they can't go on.
bool turns_back(std::string_view text) {
    return text.starts_with("@walk party") || text.starts_with("@party ") ||
           text.starts_with("@warp ");
}

struct Range {
    int least = std::numeric_limits<int>::min(), most = std::numeric_limits<int>::max();
};

Range range_of(const Condition& condition) {
    switch (condition.is) {
        case Condition::equal:
            return {condition.number, condition.number};
        case Condition::least:
            return {.least = condition.number};
        case Condition::most:
            return {.most = condition.number};
        case Condition::below:
            return {.most = condition.number - 1};
        case Condition::above:
            return {.least = condition.number + 1};
        default:
            return {};
    }
}

/// Whether the second condition holds wherever the first does.
bool follows(const Condition& given, const Condition& asked) {
    if (given.of != asked.of || given.element != asked.element) return false;
    const Range known = range_of(given), wanted = range_of(asked);
    if (asked.is == Condition::other)
        return (given.is == Condition::other && given.number == asked.number) ||
               (given.is != Condition::other &&
                (known.least > asked.number || known.most < asked.number));
    return given.is != Condition::other && known.least >= wanted.least && known.most <= wanted.most;
}

bool holds(const Conditions& given, const Conditions& asked) {
    return std::ranges::all_of(asked, [&](const Condition& one) {
        return std::ranges::any_of(given,
                                   [&](const Condition& known) { return follows(known, one); });
    });
}

}  // namespace

std::vector<Gate> gates_of(const ScriptLines& lines, const Cast& cast, const StoryValues& values) {
    const std::set<std::string> moving =
        scenes_that(lines, [&](std::string_view text) { return moves_story(text, values); });
    const auto says = [&](const Cast::Touch& touch, const auto& test) {
        const std::size_t end = block_end(lines, touch.below, 0);
        return std::any_of(lines.begin() + static_cast<long>(touch.below),
                           lines.begin() + static_cast<long>(end),
                           [&](const ScriptLine& line) { return test(line.text); });
    };
    const auto leads_on = [&](const std::string& text) {
        return moves_story(text, values) || leads_to(text, moving);
    };
    std::vector<Gate> gates;
    for (const Cast::Touch& touch : cast.touches()) {
        if (touch.sought || touch.standing || !says(touch, leads_on)) continue;
        Gate gate{touch.place, touch.line};
        for (const Cast::Touch& other : cast.touches()) {
            const bool same = lines[other.below].text == lines[touch.below].text;
            if (&other != &touch && holds(touch.when, other.when) &&
                (same || (!says(other, leads_on) && says(other, turns_back))))
                gate.shut.push_back(other.place);
        }
        for (const Cast::Placed& one : cast.placed()) {
            if (holds(touch.when, one.when)) gate.people.push_back(one.at);
        }
        gates.push_back(std::move(gate));
    }
    return gates;
}

}  // namespace bake

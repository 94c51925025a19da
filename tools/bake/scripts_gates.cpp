#include <algorithm>
#include <iterator>
#include <limits>
#include <optional>

#include "bake/scripts.h"

// Finds the scenes that the story depends on. They have to start at places that the party can't
// avoid (see `try_ways`).

namespace bake {
namespace {

/// Whether a line advances the story: a quest or one of its chapters, the next objective, or a
/// scene that continues elsewhere.
bool moves_story(std::string_view text, const StoryValues& values) {
    if (text.starts_with("@quest ") || text.starts_with("@advice ")) return true;
    if (text.starts_with("@warp ")) return text.find(" then ") != text.npos;
    return moves_chapter(text, values);
}

/// Whether a line moves the party back, so that it can't continue on its path.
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

/// Whether the second condition is always true if the first one is.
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

/// Whether the second conditions may be true if the first ones are. Conditions about other values
/// count as true.
bool may_hold(const Conditions& given, const Conditions& asked) {
    return std::ranges::all_of(asked, [&](const Condition& one) {
        return std::ranges::all_of(given, [&](const Condition& known) {
            const bool other = known.of != one.of || known.element != one.element;
            return other || follows(known, one);
        });
    });
}

/// Returns the condition that is true after a line such as "@value 4 80" or "@here 柵 2", or
/// nothing for other lines.
std::optional<Condition> written(std::string_view text, Local& local) {
    const bool here = text.starts_with("@here ");
    if (!here && !text.starts_with("@value ")) return std::nullopt;
    const ScriptLine line{0, 0, std::string(text.substr(text.find(' ') + 1))};
    Words words(line);
    Condition condition;
    condition.element = here ? local.visit_value(words) : local.names.values.read(words, false);
    condition.number = words.number();
    return condition;
}

/// Finds pairs of places whose scenes belong in a certain order: the second one only starts after
/// the first.
class Order {
  public:
    Order(const ScriptLines& lines, const Cast& cast, Local& local)
        : lines_(lines), cast_(cast), local_(local) {}

    /// If the scene at the second place only starts after the one at the first place, adds the
    /// first place as a gate. `bake` then checks that the party can't reach the second place first
    /// when it comes from the person who sends it to the gate.
    void add(const Cast::Touch& first, const Cast::Touch& then, std::vector<Gate>& gates) const {
        for (const Condition& asked : first.when) {
            const bool step = asked.of == Condition::value && asked.is == Condition::equal;
            if (!step || asked.number == 0) continue;  // no person sends the party here
            const auto leads = [&](const std::string& text) {
                const auto now = written(text, local_);
                return now && now->element == asked.element && now->number != asked.number &&
                       holds_after(*now, then.when);
            };
            if (!says(first.below, leads)) continue;
            Gate gate{first.place, first.line};
            gate.next = then.place;
            gate.from = senders(asked, first.when);
            if (!gate.from.empty()) gates.push_back(std::move(gate));
        }
    }

  private:
    template <class Test>
    bool says(std::size_t below, const Test& test) const {
        const std::size_t end = block_end(lines_, below, 0);
        return std::any_of(lines_.begin() + static_cast<long>(below),
                           lines_.begin() + static_cast<long>(end),
                           [&](const ScriptLine& line) { return test(line.text); });
    }
    static bool holds_after(const Condition& now, const Conditions& asked) {
        return std::ranges::any_of(asked, [&](const Condition& one) {
            return one.is == Condition::equal && follows(now, one);
        });
    }
    /// Returns the people who are there while `when` is true and whose conversation leads to
    /// `state`.
    std::vector<Standing> senders(const Condition& state, const Conditions& when) const {
        const auto sets = [&](std::string_view text) {
            const auto now = written(text, local_);
            return now && now->element == state.element && now->number == state.number;
        };
        const std::set<std::string> scenes = scenes_that(lines_, sets);
        std::vector<Standing> found;
        for (std::size_t i = 0; i < lines_.size(); ++i) {
            if (lines_[i].indent > 0 || !lines_[i].text.starts_with("talk ")) continue;
            if (!says(i + 1, [&](const std::string& text) {
                    return sets(text) || leads_to(text, scenes);
                }))
                continue;
            const std::string talkers = lines_[i].text + " ";
            for (const Cast::Placed& one : cast_.placed()) {
                if (talkers.find(" " + one.at.name + " ") != talkers.npos &&
                    may_hold(when, one.when))
                    found.push_back(one.at);
            }
        }
        return found;
    }

    const ScriptLines& lines_;
    const Cast& cast_;
    Local& local_;
};

}  // namespace

std::vector<Gate> gates_of(const ScriptLines& lines, const Cast& cast, Local& local) {
    const StoryValues& values = local.names.values;
    const Order order(lines, cast, local);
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
        if (touch.sought || touch.standing) continue;
        for (const Cast::Touch& then : cast.touches()) {
            if (&then != &touch && !then.standing && says(then, leads_on))
                order.add(touch, then, gates);
        }
        if (!says(touch, leads_on)) continue;
        Gate gate{touch.place, touch.line};
        for (const Cast::Touch& other : cast.touches()) {
            const bool same = says(
                other, [&](const std::string& text) { return text == lines[touch.below].text; });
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

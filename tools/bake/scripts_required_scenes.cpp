#include <algorithm>
#include <iterator>
#include <limits>
#include <optional>

#include "bake/scripts.h"

// Finds the scenes that the story depends on. They have to start at places that the party can't
// avoid (see `check_map_paths`).

namespace bake {
namespace {

/// Whether a line advances the story: a quest or one of its chapters, the next objective, or a
/// scene that continues elsewhere.
bool advances_story(std::string_view text, const StoryValues& values) {
    if (text.starts_with("@quest ") || text.starts_with("@advice ")) return true;
    if (text.starts_with("@warp ")) return text.find(" then ") != text.npos;
    return advances_chapter(text, values);
}

/// Whether a line moves the party back, so that it can't continue on its path.
bool sends_party_back(std::string_view text) {
    return text.starts_with("@walk party") || text.starts_with("@party ") ||
           text.starts_with("@warp ");
}

struct Range {
    int min = std::numeric_limits<int>::min(), max = std::numeric_limits<int>::max();
};

Range range_of(const Condition& condition) {
    switch (condition.comparison) {
        case Condition::equal:
            return {condition.number, condition.number};
        case Condition::at_least:
            return {.min = condition.number};
        case Condition::at_most:
            return {.max = condition.number};
        case Condition::below:
            return {.max = condition.number - 1};
        case Condition::above:
            return {.min = condition.number + 1};
        default:
            return {};
    }
}

/// Whether the second condition is always true if the first one is.
bool implies(const Condition& given, const Condition& required) {
    if (given.subject != required.subject || given.id != required.id) return false;
    const Range range = range_of(given), required_range = range_of(required);
    const bool needs_other_value = required.comparison == Condition::not_equal;
    if (given.comparison == Condition::not_equal)
        return needs_other_value && given.number == required.number;
    if (needs_other_value) return range.min > required.number || range.max < required.number;
    return range.min >= required_range.min && range.max <= required_range.max;
}

bool implies_all(const Conditions& given, const Conditions& required) {
    return std::ranges::all_of(required, [&](const Condition& condition) {
        return std::ranges::any_of(given,
                                   [&](const Condition& fact) { return implies(fact, condition); });
    });
}

/// Whether the second conditions may be true if the first ones are. Conditions about other values
/// count as true.
bool may_be_true(const Conditions& given, const Conditions& required) {
    return std::ranges::all_of(required, [&](const Condition& condition) {
        return std::ranges::all_of(given, [&](const Condition& fact) {
            const bool is_unrelated = fact.subject != condition.subject || fact.id != condition.id;
            return is_unrelated || implies(fact, condition);
        });
    });
}

/// Returns the condition that is true after a line such as "@value 4 80" or "@here 柵 2", or
/// nothing for other lines.
std::optional<Condition> condition_after(std::string_view text, LocalNames& local) {
    const bool is_visit_value = text.starts_with("@here ");
    if (!is_visit_value && !text.starts_with("@value ")) return std::nullopt;
    const ScriptLine line{0, 0, std::string(text.substr(text.find(' ') + 1))};
    WordReader words(line);
    Condition condition;
    condition.id = is_visit_value ? local.read_visit_value(words)
                                  : local.names.values.read_id(words, StoryValues::value);
    condition.number = words.read_number();
    return condition;
}

/// Whether `test` returns true for a line of the block that starts at `from`.
template <class Test>
bool block_contains(const ScriptLines& lines, std::size_t from, const Test& test) {
    const std::size_t end = block_end(lines, from, 0);
    return std::any_of(lines.begin() + static_cast<long>(from),
                       lines.begin() + static_cast<long>(end),
                       [&](const ScriptLine& line) { return test(line.text); });
}

/// Finds pairs of places whose scenes belong in a certain order: the second one only starts after
/// the first.
class SceneOrder {
  public:
    SceneOrder(const ScriptLines& lines, const Cast& cast, LocalNames& local)
        : lines_(lines), cast_(cast), local_(local) {}

    /// If the scene at the second place only starts after the one at the first place, adds the
    /// first place as a gate. `bake` then checks that the party can't reach the second place first
    /// when it comes from the person who sends it to the gate.
    void add(const Cast::Touch& first, const Cast::Touch& then, std::vector<Gate>& gates) const {
        for (const Condition& step : first.when) {
            const bool is_step =
                step.subject == Condition::value && step.comparison == Condition::equal;
            if (!is_step || step.number == 0) continue;  // no person sends the party here
            const auto leads_to_second = [&](const std::string& text) {
                const auto now = condition_after(text, local_);
                return now && now->id == step.id && now->number != step.number &&
                       allows_scene(*now, then.when);
            };
            if (!block_contains(lines_, first.first_line, leads_to_second)) continue;
            Gate gate{first.bounds, first.line};
            gate.next_bounds = then.bounds;
            gate.senders = senders(step, first.when);
            if (!gate.senders.empty()) gates.push_back(std::move(gate));
        }
    }

  private:
    static bool allows_scene(const Condition& now, const Conditions& required) {
        return std::ranges::any_of(required, [&](const Condition& condition) {
            return condition.comparison == Condition::equal && implies(now, condition);
        });
    }
    /// Returns the people who are there while `when` is true and whose conversation leads to
    /// `state`.
    std::vector<Obstacle> senders(const Condition& state, const Conditions& when) const {
        const auto sets_state = [&](std::string_view text) {
            const auto now = condition_after(text, local_);
            return now && now->id == state.id && now->number == state.number;
        };
        const std::set<std::string> scenes = scenes_with_line(lines_, sets_state);
        std::vector<Obstacle> found;
        for (std::size_t i = 0; i < lines_.size(); ++i) {
            if (lines_[i].indent > 0 || !lines_[i].text.starts_with("talk ")) continue;
            if (!block_contains(lines_, i + 1, [&](const std::string& text) {
                    return sets_state(text) || starts_scene(text, scenes);
                }))
                continue;
            const std::string talkers = lines_[i].text + " ";
            for (const Cast::PlacedPerson& person : cast_.placed_people()) {
                if (talkers.find(" " + person.obstacle.name + " ") != talkers.npos &&
                    may_be_true(when, person.when))
                    found.push_back(person.obstacle);
            }
        }
        return found;
    }

    const ScriptLines& lines_;
    const Cast& cast_;
    LocalNames& local_;
};

}  // namespace

std::vector<Gate> find_gates(const ScriptLines& lines, const Cast& cast, LocalNames& local) {
    const StoryValues& values = local.names.values;
    const SceneOrder order(lines, cast, local);
    const std::set<std::string> story_scenes = scenes_with_line(
        lines, [&](std::string_view text) { return advances_story(text, values); });
    const auto continues_story = [&](const Cast::Touch& touch) {
        return block_contains(lines, touch.first_line, [&](const std::string& text) {
            return advances_story(text, values) || starts_scene(text, story_scenes);
        });
    };
    // Whether another place starts the same scene or only stops the party, so that it can't be
    // passed before the scene either.
    const auto blocks_path_until = [&](const Cast::Touch& scene, const Cast::Touch& other) {
        const std::string& first_text = lines[scene.first_line].text;
        const bool is_same_scene = block_contains(
            lines, other.first_line, [&](const std::string& text) { return text == first_text; });
        return is_same_scene || (!continues_story(other) &&
                                 block_contains(lines, other.first_line, sends_party_back));
    };
    std::vector<Gate> gates;
    for (const Cast::Touch& touch : cast.touches()) {
        if (touch.is_objective || touch.starts_when_standing) continue;
        for (const Cast::Touch& then : cast.touches()) {
            if (&then != &touch && !then.starts_when_standing && continues_story(then))
                order.add(touch, then, gates);
        }
        if (!continues_story(touch)) continue;
        Gate gate{touch.bounds, touch.line};
        for (const Cast::Touch& other : cast.touches()) {
            if (&other != &touch && implies_all(touch.when, other.when) &&
                blocks_path_until(touch, other))
                gate.blocked_areas.push_back(other.bounds);
        }
        for (const Cast::PlacedPerson& person : cast.placed_people()) {
            if (implies_all(touch.when, person.when)) gate.people.push_back(person.obstacle);
        }
        gates.push_back(std::move(gate));
    }
    return gates;
}

}  // namespace bake

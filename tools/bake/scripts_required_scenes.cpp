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
bool advances_story(const ScriptLine& line, const StoryValues& values) {
    const std::string_view text = line.text;
    if (text.starts_with("@quest ") || text.starts_with("@advice ")) return true;
    if (text.starts_with("@warp ")) return text.find(" then ") != text.npos;
    return advances_chapter(line, values);
}

/// Whether a line moves the party back, so that it can't continue on its path.
bool sends_party_back(const ScriptLine& line) {
    const std::string_view text = line.text;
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

/// Whether all required conditions are certainly true if the given ones are.
bool implies_all(const Conditions& given, const Conditions& required) {
    return std::ranges::all_of(required, [&](const Condition& condition) {
        return std::ranges::any_of(given,
                                   [&](const Condition& fact) { return implies(fact, condition); });
    });
}

/// Whether all required conditions may be true if the given ones are. That is also the case if the
/// given ones are about other values.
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
std::optional<Condition> condition_after(const ScriptLine& line, LocalNames& local) {
    WordReader words(line);
    const auto equals_next_number = [&](int value) {
        return Condition{Condition::value, Condition::equal, value, words.read_number()};
    };
    if (words.accept("@value"))
        return equals_next_number(local.names.values.read_id(words, StoryValues::value));
    if (words.accept("@here")) return equals_next_number(local.read_visit_value(words));
    return std::nullopt;
}

/// Finds the gates of a script, which are the scenes that the story depends on.
class GateFinder {
  public:
    GateFinder(const ScriptLines& lines, const Cast& cast, LocalNames& local)
        : lines_(lines), cast_(cast), local_(local) {
        story_scenes_ = scenes_leading_to(lines, [&](const ScriptLine& line) {
            return advances_story(line, local.names.values);
        });
    }

    std::vector<Gate> find_all() const {
        std::vector<Gate> gates;
        for (const Cast::Touch& place : cast_.touches()) {
            if (place.is_objective || place.starts_when_standing) continue;
            for (const Cast::Touch& next : cast_.touches()) {
                if (&next != &place && !next.starts_when_standing && continues_story(next))
                    add_gates_before(next, place, gates);
            }
            if (continues_story(place)) gates.push_back(gate_at(place));
        }
        return gates;
    }

  private:
    bool continues_story(const Cast::Touch& place) const {
        return block_contains(lines_, place.first_line, [&](const ScriptLine& line) {
            return advances_story(line, local_.names.values) || starts_scene(line, story_scenes_);
        });
    }

    /// Returns a place where the story continues as a gate that blocks the way to everything behind
    /// it.
    Gate gate_at(const Cast::Touch& place) const {
        Gate gate{place.bounds, place.line};
        for (const Cast::Touch& other : cast_.touches()) {
            if (&other != &place && implies_all(place.when, other.when) &&
                is_closed_before(place, other))
                gate.blocked_areas.push_back(other.bounds);
        }
        for (const Cast::PlacedPerson& person : cast_.placed_people()) {
            if (implies_all(place.when, person.when)) gate.people.push_back(person.obstacle);
        }
        return gate;
    }

    /// Whether the party can't get past the other place before the scene of `place` has run: it
    /// starts the same scene, or it only stops the party.
    bool is_closed_before(const Cast::Touch& place, const Cast::Touch& other) const {
        const std::string& first_text = lines_[place.first_line].text;
        const bool is_same_scene =
            block_contains(lines_, other.first_line,
                           [&](const ScriptLine& line) { return line.text == first_text; });
        return is_same_scene || (!continues_story(other) &&
                                 block_contains(lines_, other.first_line, sends_party_back));
    }

    /// If the scene at `next` only starts after the one at `place`, adds `place` as a gate. The
    /// party must not be able to reach `next` first when it comes from the people who send it to
    /// `place`.
    void add_gates_before(const Cast::Touch& next, const Cast::Touch& place,
                          std::vector<Gate>& gates) const {
        for (const Condition& state : place.when) {
            // People send the party to the place by setting a value. At first, the value is 0.
            const bool can_be_set_by_people = state.subject == Condition::value &&
                                              state.comparison == Condition::equal &&
                                              state.number != 0;
            if (!can_be_set_by_people) continue;
            const auto allows_next_scene = [&](const ScriptLine& line) {
                const auto new_state = condition_after(line, local_);
                return new_state && new_state->id == state.id && *new_state != state &&
                       std::ranges::count(next.when, *new_state) > 0;
            };
            if (!block_contains(lines_, place.first_line, allows_next_scene)) continue;
            Gate gate{place.bounds, place.line};
            gate.next_bounds = next.bounds;
            gate.senders = find_senders(place, state);
            if (!gate.senders.empty()) gates.push_back(std::move(gate));
        }
    }

    /// Returns the people who send the party to a place: a conversation with them leads to `state`,
    /// one of the conditions of the place.
    std::vector<Obstacle> find_senders(const Cast::Touch& place, const Condition& state) const {
        const auto leads_to_state = [&](const ScriptLine& line) {
            return condition_after(line, local_) == state;
        };
        const std::set<std::string> scenes = scenes_leading_to(lines_, leads_to_state);
        std::vector<Obstacle> senders;
        for (std::size_t i = 0; i < lines_.size(); ++i) {
            if (lines_[i].indent > 0 || !lines_[i].text.starts_with("talk ")) continue;
            if (!block_contains(lines_, i + 1, [&](const ScriptLine& line) {
                    return leads_to_state(line) || starts_scene(line, scenes);
                }))
                continue;
            const std::string names = lines_[i].text + " ";
            for (const Cast::PlacedPerson& person : cast_.placed_people()) {
                if (names.find(" " + person.obstacle.name + " ") != names.npos &&
                    may_be_true(place.when, person.when))
                    senders.push_back(person.obstacle);
            }
        }
        return senders;
    }

    const ScriptLines& lines_;
    const Cast& cast_;
    LocalNames& local_;
    std::set<std::string> story_scenes_;
};

}  // namespace

std::vector<Gate> find_gates(const ScriptLines& lines, const Cast& cast, LocalNames& local) {
    return GateFinder(lines, cast, local).find_all();
}

}  // namespace bake

#include <algorithm>
#include <array>

#include "bake/scripts.h"
#include "script/beat_timer.h"

namespace bake {
namespace {

constexpr std::array<std::string_view, 6> kSigns{"=", "!=", ">=", "<=", "<", ">"};
constexpr int kMaxId = 200 * 200 - 1;  ///< two digits in `encode_for_people`
constexpr int kMaxNumber = 100'000'000;

/// Reads a comparison such as "= 3".
void read_comparison(Condition& condition, WordReader& words) {
    const auto* sign = std::ranges::find(kSigns, words.peek());
    if (sign == kSigns.end())
        words.fail("this condition needs a comparison with =, !=, >=, <=, < or >");
    words.accept(*sign);
    condition.comparison = static_cast<Condition::Comparison>(sign - kSigns.begin());
    condition.number = words.read_number();
}

/// Reads a comparison, or nothing: the value then has to be at least 1.
void read_optional_comparison(Condition& condition, WordReader& words) {
    if (std::ranges::count(kSigns, words.peek()) > 0) return read_comparison(condition, words);
    condition.comparison = Condition::at_least;
    condition.number = 1;
}

/// Reads "quest 13 runs" or "quest 13 done".
void read_quest_condition(Condition& condition, WordReader& words, const Names& names) {
    condition.subject = Condition::flag;
    condition.id =
        seirinki::saved::quest_states.first.index + words.read_id(names, NameKind::quest);
    constexpr std::array<std::string_view, 3> kStates{"waits", "runs", "done"};
    const std::string state = words.read_word("runs, done or waits");
    const auto* known_state = std::ranges::find(kStates, state);
    if (known_state == kStates.end())
        words.fail("expected runs, done or waits after the quest, not '" + state + "'");
    condition.number = static_cast<int>(known_state - kStates.begin());
    // A side quest has the value 3 after its reward has been paid.
    if (state == "done") condition.comparison = Condition::at_least;
}

/// Reads "item ヒールドロップ 3": at least this number in the bag or worn.
void read_item_condition(Condition& condition, WordReader& words, const Names& names) {
    condition.subject = Condition::item;
    condition.id = words.read_id(names, NameKind::item);
    condition.comparison = Condition::at_least;
    condition.number = is_number(words.peek()) ? words.read_number() : 1;
}

Condition read_condition(WordReader& words, LocalNames& local) {
    Condition condition;
    const StoryValues& values = local.names.values;
    if (is_number(words.peek()) || words.accept("value") ||
        values.find(StoryValues::value, words.peek())) {
        condition.id = values.read_id(words, StoryValues::value);
        read_comparison(condition, words);
    } else if (words.accept("flag")) {
        condition.subject = Condition::flag;
        condition.id = values.read_id(words, StoryValues::flag);
        read_optional_comparison(condition, words);
    } else if (words.accept("gold")) {
        condition.subject = Condition::gold;
        read_comparison(condition, words);
    } else if (words.accept("item")) {
        read_item_condition(condition, words, local.names);
    } else if (words.accept("quest")) {
        read_quest_condition(condition, words, local.names);
    } else if (words.accept("with")) {
        condition.subject = Condition::member;
        condition.id = words.read_id(local.names, NameKind::member);
        condition.number = 1;
    } else if (words.accept("closest")) {
        condition.subject = Condition::closest;
        condition.id = words.read_id(local.names, NameKind::member);
        condition.number = 1;
    } else if (words.accept("chosen")) {
        condition.id = seirinki::saved::choice_answer.index;
        condition.number =
            words.accept("nobody") ? -1 : words.read_id(local.names, NameKind::member);
    } else if (words.accept("seen") || words.accept("gone")) {
        condition.subject = Condition::map_flag;
        condition.id = local.flag_id(words.line(), words.read_word("a name"));
        condition.number = 1;
    } else if (words.accept("visited")) {
        condition.subject = Condition::visited;
        // `saved::open_warp_points` begins with location 1.
        condition.id = words.read_destination(local.names).location - 1;
        condition.number = 1;
    } else if (words.peek() == "sown" || words.peek() == "grown") {
        condition.subject = Condition::plant;
        condition.comparison = Condition::at_least;
        constexpr int kSown = 1, kGrown = 2;
        condition.number = words.read_word("sown or grown") == "sown" ? kSown : kGrown;
        condition.id = read_plant_clock(words);
    } else if (words.accept("beat")) {
        condition.id = seirinki::saved::map_visit_values[seirinki::beat_value::current_count].index;
        read_comparison(condition, words);
    } else if (words.accept("here")) {
        condition.id = local.read_visit_value(words);
        read_optional_comparison(condition, words);
    } else {
        const std::string word(words.peek());
        words.fail("unknown condition '" + word +
                   "'; if this line is text, write no space after its colon. Possible conditions "
                   "are 4 >= 70, flag 229, gold >= 50, item ヒールドロップ 3, "
                   "quest 13 done, with タミー, closest タミー, chosen タミー, "
                   "seen EVENT, gone PERSON, "
                   "visited PLACE, sown 1, grown 1, here NAME, and \"no\" before any of them");
    }
    return condition;
}

/// Returns the negated comparison, for "no".
Condition::Comparison opposite(Condition::Comparison is) {
    constexpr Condition::Comparison kOpposites[] = {Condition::not_equal, Condition::equal,
                                                    Condition::below,     Condition::above,
                                                    Condition::at_least,  Condition::at_most};
    return kOpposites[is];
}

int code_of(const Condition& condition) {
    constexpr int kSubjectUnit = 8;  // leaves room for the comparison
    return kSubjectUnit * condition.subject + condition.comparison;
}

void append_word(std::string& bytes, int number) {
    bytes += static_cast<char>(number);
    bytes += static_cast<char>(number >> 8);
}

}  // namespace

int read_plant_clock(WordReader& words) {
    const int clock = words.read_number("the number of a clock, 1 to 11");
    if (clock < 1 || clock >= seirinki::saved::plant_timer_on.count)
        words.fail("the number of the plant's clock must be 1 to 11, not " + std::to_string(clock));
    return clock;
}

Conditions read_conditions(WordReader& words, LocalNames& local) {
    Conditions conditions;
    do {
        const bool is_negated = words.accept("no");
        Condition condition = read_condition(words, local);
        if (is_negated) condition.comparison = opposite(condition.comparison);
        if (condition.id < 0 || condition.id > kMaxId || condition.number < -1 ||
            condition.number >= kMaxNumber)
            words.fail("a number in this condition is out of range");
        conditions.push_back(condition);
    } while (words.accept("and"));
    return conditions;
}

/// Returns a condition for the table of people. Its bytes have to be below 200, because higher
/// values start a different entry.
std::string encode_for_people(const Condition& condition) {
    constexpr int kConditionCode = 221, kBase = 200;
    std::string bytes{static_cast<char>(kConditionCode), static_cast<char>(code_of(condition)),
                      static_cast<char>(condition.id % kBase),
                      static_cast<char>(condition.id / kBase)};
    int remaining = condition.number + 1;  // because the number may be -1
    for (int i = 0; i < 4; ++i, remaining /= kBase) bytes += static_cast<char>(remaining % kBase);
    return bytes;
}

std::string encode_for_events(const Condition& condition) {
    constexpr int kConditionCode = 0x0100, kBase = 10'000;
    std::string bytes;
    for (const int word : {kConditionCode, code_of(condition), condition.id,
                           (condition.number + 1) % kBase, (condition.number + 1) / kBase})
        append_word(bytes, word);
    return bytes;
}

std::string encode_for_messages(const Conditions& conditions) {
    std::string text;
    for (const Condition& condition : conditions) {
        text += (text.empty() ? "ASK=" : "&ASK=") + std::to_string(code_of(condition)) + "," +
                std::to_string(condition.id) + "," + std::to_string(condition.number);
    }
    return text;
}

}  // namespace bake

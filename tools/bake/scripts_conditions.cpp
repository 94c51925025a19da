#include <algorithm>
#include <array>

#include "bake/scripts.h"
#include "script/beat.h"

namespace bake {
namespace {

constexpr std::array<std::string_view, 6> kSigns{"=", "!=", ">=", "<=", "<", ">"};
constexpr int kMostElement = 200 * 200 - 1, kMostNumber = 100'000'000;

/// Reads a comparison such as "= 3". If it is optional and missing, the value has to be at least 1.
void comparison(Condition& condition, Words& words, bool may_miss) {
    const auto* sign = std::ranges::find(kSigns, words.peek());
    if (sign == kSigns.end() && may_miss) {
        condition.is = Condition::least;
        condition.number = 1;
        return;
    }
    if (sign == kSigns.end())
        words.wrong("this condition needs a comparison with =, !=, >=, <=, < or >");
    words.take(*sign);
    condition.is = static_cast<Condition::Is>(sign - kSigns.begin());
    condition.number = words.number();
}

/// Reads "quest 13 runs" or "quest 13 done".
void quest(Condition& condition, Words& words, const Names& names) {
    condition.of = Condition::flag;
    condition.element =
        seirinki::place::quest_states.first.at + words.number_of(names, Named::quest);
    const std::string state = words.next("runs, done or waits");
    if (state != "runs" && state != "done" && state != "waits")
        words.wrong("expected runs, done or waits after the quest, not '" + state + "'");
    condition.number = state == "runs" ? 1 : state == "done" ? 2 : 0;
    // A side quest has the value 3 after its reward has been paid.
    if (state == "done") condition.is = Condition::least;
}

/// Reads "item ヒールドロップ 3": at least this number in the bag or worn.
void item(Condition& condition, Words& words, const Names& names) {
    condition.of = Condition::item;
    condition.element = words.number_of(names, Named::item);
    condition.is = Condition::least;
    condition.number = is_number(words.peek()) ? words.number() : 1;
}

Condition read_condition(Words& words, Local& local) {
    Condition condition;
    const StoryValues& values = local.names.values;
    if (is_number(words.peek()) || words.take("value") || values.find(false, words.peek())) {
        condition.element = values.read(words, false);
        comparison(condition, words, false);
    } else if (words.take("flag")) {
        condition.of = Condition::flag;
        condition.element = values.read(words, true);
        comparison(condition, words, true);
    } else if (words.take("gold")) {
        condition.of = Condition::gold;
        comparison(condition, words, false);
    } else if (words.take("item")) {
        item(condition, words, local.names);
    } else if (words.take("quest")) {
        quest(condition, words, local.names);
    } else if (words.take("with")) {
        condition.of = Condition::member;
        condition.element = words.number_of(local.names, Named::member);
        condition.number = 1;
    } else if (words.take("closest")) {
        condition.of = Condition::closest;
        condition.element = words.number_of(local.names, Named::member);
        condition.number = 1;
    } else if (words.take("chosen")) {
        condition.element = seirinki::place::choice_answer.at;
        condition.number = words.take("nobody") ? -1 : words.number_of(local.names, Named::member);
    } else if (words.take("seen") || words.take("gone")) {
        condition.of = Condition::mark;
        condition.element = local.mark(words.line(), words.next("a name"), false);
        condition.number = 1;
    } else if (words.take("visited")) {
        condition.of = Condition::visited;
        condition.element = words.goal(local.names).place - 1;
        condition.number = 1;
    } else if (words.peek() == "sown" || words.peek() == "grown") {
        condition.of = Condition::plant;
        condition.is = Condition::least;
        condition.number = words.next("") == "sown" ? 1 : 2;
        condition.element = plant_clock(words);
    } else if (words.take("beat")) {
        condition.element = seirinki::place::map_visit[seirinki::beat_value::now].at;
        comparison(condition, words, false);
    } else if (words.take("here")) {
        condition.element = local.visit_value(words);
        comparison(condition, words, true);
    } else {
        const std::string word(words.peek());
        words.wrong("unknown condition '" + word +
                    "'; possible are 4 >= 70, flag 229, gold >= 50, item ヒールドロップ 3, "
                    "quest 13 done, with タミー, closest タミー, chosen タミー, "
                    "seen EVENT, gone PERSON, "
                    "visited PLACE, sown 1, grown 1, here NAME, and \"no\" before any of them");
    }
    return condition;
}

/// Returns the negated comparison, for "no".
Condition::Is opposite(Condition::Is is) {
    constexpr Condition::Is kOpposites[] = {Condition::other, Condition::equal, Condition::below,
                                            Condition::above, Condition::least, Condition::most};
    return kOpposites[is];
}

int code_of(const Condition& condition) { return 8 * condition.of + condition.is; }

void add_word(std::string& bytes, int number) {
    bytes += static_cast<char>(number);
    bytes += static_cast<char>(number >> 8);
}

}  // namespace

int plant_clock(Words& words) {
    const int clock = words.number("the number of a clock, 1 to 11");
    if (clock < 1 || clock >= seirinki::place::plant_timer_on.count)
        words.wrong("the number of the plant's clock must be 1 to 11, not " +
                    std::to_string(clock));
    return clock;
}

Conditions read_conditions(Words& words, Local& local) {
    Conditions conditions;
    do {
        const bool no = words.take("no");
        Condition condition = read_condition(words, local);
        if (no) condition.is = opposite(condition.is);
        if (condition.element < 0 || condition.element > kMostElement || condition.number < -1 ||
            condition.number >= kMostNumber)
            words.wrong("a number in this condition is out of range");
        conditions.push_back(condition);
    } while (words.take("and"));
    return conditions;
}

/// Returns a condition for the table of people. Its bytes have to be below 200, because higher
/// values start a different entry.
std::string for_people(const Condition& condition) {
    constexpr int kAsk = 221, kDigit = 200;
    std::string bytes{static_cast<char>(kAsk), static_cast<char>(code_of(condition)),
                      static_cast<char>(condition.element % kDigit),
                      static_cast<char>(condition.element / kDigit)};
    int rest = condition.number + 1;
    for (int i = 0; i < 4; ++i, rest /= kDigit) bytes += static_cast<char>(rest % kDigit);
    return bytes;
}

std::string for_events(const Condition& condition) {
    constexpr int kAsk = 0x0100, kDigit = 10'000;
    std::string bytes;
    for (const int word : {kAsk, code_of(condition), condition.element,
                           (condition.number + 1) % kDigit, (condition.number + 1) / kDigit})
        add_word(bytes, word);
    return bytes;
}

std::string for_messages(const Conditions& conditions) {
    std::string text;
    for (const Condition& condition : conditions) {
        text += (text.empty() ? "ASK=" : "&ASK=") + std::to_string(code_of(condition)) + "," +
                std::to_string(condition.element) + "," + std::to_string(condition.number);
    }
    return text;
}

}  // namespace bake

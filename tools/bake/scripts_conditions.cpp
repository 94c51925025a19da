/*
 * Turns the words of a condition, such as "no quest 13 done and gold >= 50", into `Condition`
 * records and packs these for people, events and messages. `read_conditions` splits the words at
 * "and", while `read_condition` picks the subject by its first words and leaves the comparison to
 * helpers. The encoders for people and events cut numbers to bytes or words without checking them,
 * so they rely on the range check in `read_conditions`. Subject and comparison share one code in
 * all three formats, but only people and events get the number plus one.
 */
#include <algorithm>
#include <array>

#include "bake/scripts.h"
#include "script/beat_timer.h"

namespace bake {
namespace {

constexpr int kMaxId = 200 * 200 - 1;  ///< two digits in `encode_for_people`
// Keeps the number within both tables: `number_code` gives at most 100,000,000, which
// `encode_for_events` splits into the words 0 and 10,000.
constexpr int kMaxNumber = 100'000'000;
constexpr int kNobody = -1;  ///< number for "chosen nobody"
constexpr int kTrue = 1;     ///< number for subjects that are only true or false

struct ComparisonSign {
    std::string_view sign;
    Condition::Comparison comparison, opposite;
};
// The signs are compared as whole words, so the order of the rows doesn't matter. `opposite` needs
// a row for each comparison, because it uses the result of its search without checking it.
constexpr ComparisonSign kSigns[] = {
    {"=", Condition::equal, Condition::not_equal}, {"!=", Condition::not_equal, Condition::equal},
    {">=", Condition::at_least, Condition::below}, {"<=", Condition::at_most, Condition::above},
    {"<", Condition::below, Condition::at_least},  {">", Condition::above, Condition::at_most},
};

/// Return the condition that a value, flag or other subject has at least, or exactly, this number.
Condition at_least(Condition::Subject subject, int id, int number) {
    return {subject, Condition::at_least, id, number};
}

Condition equals(Condition::Subject subject, int id, int number) {
    return {subject, Condition::equal, id, number};
}

/// Reads a comparison such as "= 3". `id` is the number of the value or flag that it is about.
Condition read_comparison(WordReader& words, Condition::Subject subject, int id = 0) {
    const auto* found = std::ranges::find(kSigns, words.peek(), &ComparisonSign::sign);
    if (found == std::end(kSigns))
        words.fail("this condition needs a comparison with =, !=, >=, <=, < or >");
    words.accept(found->sign);
    return {subject, found->comparison, id, words.read_number()};
}

/// Like `read_comparison`, but without a comparison the value or flag has to be at least 1.
Condition read_optional_comparison(WordReader& words, Condition::Subject subject, int id) {
    // Only peeks, so that another word, such as "and", is left for the caller.
    const bool has_comparison = std::ranges::count(kSigns, words.peek(), &ComparisonSign::sign) > 0;
    return has_comparison ? read_comparison(words, subject, id) : at_least(subject, id, 1);
}

/// Reads "13 runs" or "13 done", after "quest".
Condition read_quest_condition(WordReader& words, const Names& names) {
    const int flag =
        seirinki::saved::quest_states.first.index + words.read_id(names, NameKind::quest);
    // The position is the flag's value: 0 for waits, 1 for runs and 2 for done, so the order has
    // to stay.
    constexpr std::array<std::string_view, 3> kStates{"waits", "runs", "done"};
    const std::string state = words.read_word("runs, done or waits");
    const auto* found = std::ranges::find(kStates, state);
    if (found == kStates.end())
        words.fail("expected runs, done or waits after the quest, not '" + state + "'");
    const int number = static_cast<int>(found - kStates.begin());
    // A side quest has the value 3 after its reward has been paid.
    if (state == "done") return at_least(Condition::flag, flag, number);
    return equals(Condition::flag, flag, number);
}

Condition read_condition(WordReader& words, LocalNames& local) {
    namespace saved = seirinki::saved;
    const Names& names = local.names;
    const StoryValues& values = names.values;
    // Only the word "value" is consumed here; a number or a value's name stays for `read_id`.
    // Because this test comes first, a value's name wins over the keywords below.
    if (is_number(words.peek()) || words.accept("value") ||
        values.find(StoryValues::value, words.peek()))
        return read_comparison(words, Condition::value, values.read_id(words, StoryValues::value));
    if (words.accept("flag"))
        return read_optional_comparison(words, Condition::flag,
                                        values.read_id(words, StoryValues::flag));
    if (words.accept("gold")) return read_comparison(words, Condition::gold);
    if (words.accept("item")) {  // in the bag or worn
        const int item = words.read_id(names, NameKind::item);
        // Without a number, one is enough. "item ヒールドロップ 3" needs at least 3, and with "no" before
        // it fewer than 3.
        return at_least(Condition::item, item, is_number(words.peek()) ? words.read_number() : 1);
    }
    if (words.accept("quest")) return read_quest_condition(words, names);
    if (words.accept("with"))
        return equals(Condition::member, words.read_id(names, NameKind::member), kTrue);
    if (words.accept("closest"))
        return equals(Condition::closest, words.read_id(names, NameKind::member), kTrue);
    if (words.accept("chosen")) {
        const int member =
            words.accept("nobody") ? kNobody : words.read_id(names, NameKind::member);
        return equals(Condition::value, saved::choice_answer.index, member);
    }
    // Both words give the same test, that a flag of this map is 1. They differ only for the reader
    // of the script.
    if (words.accept("seen") || words.accept("gone"))
        return equals(Condition::map_flag, local.flag_id(words.line(), words.read_word("a name")),
                      kTrue);
    if (words.accept("visited")) {
        // `saved::open_warp_points` begins with location 1.
        return equals(Condition::visited, words.read_destination(names).location - 1, kTrue);
    }
    // "sown" stays true when the plant has grown, because both ask for at least their stage. "no
    // grown" also holds for a plant that is only sown.
    constexpr int kSown = 1, kGrown = 2;
    if (words.accept("sown")) return at_least(Condition::plant, read_plant_timer(words), kSown);
    if (words.accept("grown")) return at_least(Condition::plant, read_plant_timer(words), kGrown);
    if (words.accept("beat")) {
        const int count = saved::map_visit_values[seirinki::beat_value::current_count].index;
        return read_comparison(words, Condition::value, count);
    }
    if (words.accept("here"))
        return read_optional_comparison(words, Condition::value, local.read_visit_value(words));
    // There is no return after this call, so `fail` must not come back.
    words.fail("unknown condition '" + std::string(words.peek()) +
               "'; if this line is text, write no space after its colon. Possible conditions "
               "are 4 >= 70, flag 229, gold >= 50, item ヒールドロップ 3, "
               "quest 13 done, with タミー, closest タミー, chosen タミー, "
               "seen EVENT, gone PERSON, "
               "visited PLACE, sown 1, grown 1, here NAME, and \"no\" before any of them");
}

/// Returns the negated comparison, for "no".
Condition::Comparison opposite(Condition::Comparison comparison) {
    return std::ranges::find(kSigns, comparison, &ComparisonSign::comparison)->opposite;
}

int code_of(const Condition& condition) {
    constexpr int kSubjectUnit = 8;  // leaves room for the comparison
    // Subject 2 with comparison 3 gives 8 * 2 + 3 = 19. For people the code has to stay below 200,
    // which leaves room for subjects up to 24.
    return kSubjectUnit * condition.subject + condition.comparison;
}

/// Returns the number for the tables of people and events. It is one higher, because these tables
/// can't store `kNobody`.
int number_code(const Condition& condition) { return condition.number + 1; }

void append_word(std::string& bytes, int number) {
    // The low byte comes first: id 39,999 is 0x9C3F and becomes 3F 9C. Higher bits than these 16
    // are lost.
    bytes += static_cast<char>(number);
    bytes += static_cast<char>(number >> 8);
}

}  // namespace

int read_plant_timer(WordReader& words) {
    const int timer = words.read_number("the number of a clock, 1 to 11");
    if (timer < 1 || timer >= seirinki::saved::plant_timer_on.count)
        words.fail("the number of the plant's clock must be 1 to 11, not " + std::to_string(timer));
    return timer;
}

Conditions read_conditions(WordReader& words, LocalNames& local) {
    Conditions conditions;
    do {
        // "no" covers just the condition behind it: "no flag 229 and gold >= 50" means that flag
        // 229 is below 1 and that gold is at least 50.
        const bool is_negated = words.accept("no");
        Condition condition = read_condition(words, local);
        if (is_negated) condition.comparison = opposite(condition.comparison);
        // -1 is let through as a number for "chosen nobody", but not as an id, which "visited"
        // would give for location 0.
        if (condition.id < 0 || condition.id > kMaxId || condition.number < kNobody ||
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
    int remaining = number_code(condition);
    // Writes four digits, the lowest first, even if they are 0, so an entry has 8 bytes. Number
    // 1234 is stored as 1235, which gives 35, 6, 0, 0.
    for (int i = 0; i < 4; ++i, remaining /= kBase) bytes += static_cast<char>(remaining % kBase);
    return bytes;
}

// Writes five words, so 10 bytes. Number 12,345 is stored as 12,346, which gives the words 2346
// and 1. Some bytes are 0, so the result has to be used with its length.
std::string encode_for_events(const Condition& condition) {
    constexpr int kConditionCode = 0x0100, kBase = 10'000;
    const int number = number_code(condition);
    std::string bytes;
    for (const int word :
         {kConditionCode, code_of(condition), condition.id, number % kBase, number / kBase})
        append_word(bytes, word);
    return bytes;
}

std::string encode_for_messages(const Conditions& conditions) {
    std::string text;
    for (const Condition& condition : conditions) {
        // The number is written as it is, without the one that `number_code` adds, so nobody is -1
        // here. Without conditions the text stays empty.
        text += (text.empty() ? "ASK=" : "&ASK=") + std::to_string(code_of(condition)) + "," +
                std::to_string(condition.id) + "," + std::to_string(condition.number);
    }
    return text;
}

}  // namespace bake

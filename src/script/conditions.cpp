#include "script/conditions.h"

#include <cstdint>

#include "data/tables/items.h"
#include "party/gear.h"
#include "party/items.h"
#include "party/roster.h"
#include "party/skills.h"
#include "platform/clock.h"
#include "script/scene_flags.h"
#include "script/script_image.h"
#include "script/variables.h"
#include "state/game_lib.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

enum class CompareOp { equal, not_equal, at_least, at_most, less, greater };

bool compare_values(CompareOp op, std::int64_t value, std::int64_t number) {
    switch (op) {
        case CompareOp::equal:
            return value == number;
        case CompareOp::not_equal:
            return value != number;
        case CompareOp::at_least:
            return value >= number;
        case CompareOp::at_most:
            return value <= number;
        case CompareOp::less:
            return value < number;
        case CompareOp::greater:
            return value > number;
    }
    return false;
}

/// Returns 1 for a full bag, 2 if there is room for exactly one more piece, else 0.
int bag_fullness(int owned, int capacity) {
    if (owned >= capacity) return 1;
    return owned == capacity - 1 ? 2 : 0;
}

/// Compares one decimal digit of `value` with the same digit of `number`. This way a variable can
/// store up to five states, one in each digit. The lowest digit of `number` that isn't 0 is
/// compared: 300 checks whether the hundreds digit of `value` is 3.
bool digit_matches(int value, int number) {
    int unit = 1;
    while (unit < 100'000 && number / unit % 10 == 0) unit *= 10;
    return value / unit % 10 == number / unit % 10;
}

struct Comparison {
    int code;
    CompareOp op;
};

/// The codes of comparisons in event tables. A condition with a code from 225 to 228 is sufficient
/// on its own, so these comparisons also have a second code.
constexpr Comparison kVariableComparisons[] = {
    {225, CompareOp::at_most},  {250, CompareOp::at_most},   {226, CompareOp::at_least},
    {251, CompareOp::at_least}, {227, CompareOp::not_equal}, {246, CompareOp::not_equal},
    {228, CompareOp::equal},    {247, CompareOp::equal},     {248, CompareOp::less},
    {249, CompareOp::greater},
};
constexpr Comparison kFlagComparisons[] = {
    {240, CompareOp::not_equal}, {241, CompareOp::equal},   {242, CompareOp::less},
    {243, CompareOp::greater},   {244, CompareOp::at_most}, {245, CompareOp::at_least},
};

template <std::size_t N>
bool compare_by_code(const Comparison (&comparisons)[N], int code, int value, int number) {
    for (const Comparison& comparison : comparisons) {
        if (comparison.code == code) return compare_values(comparison.op, value, number);
    }
    return false;
}

/// What a message condition checks.
enum class ConditionSubject { flag, variable, item, item_or_equipped, gold, energy_elements };

struct ConditionWord {
    std::string_view word;
    ConditionSubject subject;
    CompareOp op;
};

constexpr ConditionWord kConditionWords[] = {
    {"FEQ", ConditionSubject::flag, CompareOp::equal},
    {"FDE", ConditionSubject::flag, CompareOp::at_least},
    {"FGE", ConditionSubject::flag, CompareOp::at_least},
    {"FSE", ConditionSubject::flag, CompareOp::at_most},
    {"FLE", ConditionSubject::flag, CompareOp::at_most},
    {"HEQ", ConditionSubject::variable, CompareOp::equal},
    {"HNE", ConditionSubject::variable, CompareOp::not_equal},
    {"HDE", ConditionSubject::variable, CompareOp::at_least},
    {"HGE", ConditionSubject::variable, CompareOp::at_least},
    {"HSE", ConditionSubject::variable, CompareOp::at_most},
    {"HLE", ConditionSubject::variable, CompareOp::at_most},
    {"IEQ2", ConditionSubject::item_or_equipped, CompareOp::equal},
    {"IDE2", ConditionSubject::item_or_equipped, CompareOp::at_least},
    {"ISE2", ConditionSubject::item_or_equipped, CompareOp::at_most},
    {"IEQ", ConditionSubject::item, CompareOp::equal},
    {"IDE", ConditionSubject::item, CompareOp::at_least},
    {"IGE", ConditionSubject::item, CompareOp::at_least},
    {"ISE", ConditionSubject::item, CompareOp::at_most},
    {"ILE", ConditionSubject::item, CompareOp::at_most},
    {"GEQ", ConditionSubject::gold, CompareOp::equal},
    {"GDE", ConditionSubject::gold, CompareOp::at_least},
    {"GGE", ConditionSubject::gold, CompareOp::at_least},
    {"GSE", ConditionSubject::gold, CompareOp::at_most},
    {"GLE", ConditionSubject::gold, CompareOp::at_most},
    {"EDE", ConditionSubject::energy_elements, CompareOp::at_least},
};

/// Evaluates a message condition that compares a value with a number. The numbers after the word
/// depend on what the condition checks:
/// - a flag or variable, and the number to compare it with
/// - the group of an item, its index in the group, and the number to compare its amount with
/// - gold and energy elements: only the number to compare them with
bool evaluate_word(GameLib& app, const ConditionWord& word, int first, int second, int third) {
    const auto item = [&] { return GDAT::item_base_tbl[first] + second; };
    switch (word.subject) {
        case ConditionSubject::flag:
            return compare_values(word.op, get(app, saved::save_byte(first)), second);
        case ConditionSubject::variable:
            hen_calc_chk(app, first);  // rolls the random number if this variable contains it
            return compare_values(word.op, hensu_chk_data_get(app, first, second), second);
        case ConditionSubject::item:
            return compare_values(word.op, item_get(app, item()), third);
        case ConditionSubject::item_or_equipped:
            return compare_values(word.op, get_have_item_num(app, item()), third);
        case ConditionSubject::gold:
            return compare_values(word.op, get(app, saved::gold), first);
        case ConditionSubject::energy_elements:
            return compare_values(word.op, get(app, saved::energy_elements), first);
    }
    return true;
}

/// Returns which of the other five characters trusts アルベ most. If several trust him equally,
/// returns the one he has known longest.
int closest_companion(const GameLib& app) {
    int closest = 1;
    for (int member = 2; member < 6; ++member) {
        if (get(app, saved::companion_trust[member - 1]) >
            get(app, saved::companion_trust[closest - 1]))
            closest = member;
    }
    return closest;
}

/// Returns the state of the plant with this growth timer: 0 = nothing sown, 1 = not ripe yet, 2 =
/// ripe.
int plant_state(const GameLib& app, int timer) {
    if (get(app, saved::plant_timer_on[timer]) <= 0) return 0;
    for (const int part : {0, 1, 2}) {
        if (ueki_time_get(app, timer, part) > 0) return 1;
    }
    return 2;
}

/// What a condition in a script's code or tables checks.
enum class ElementKind { flag, variable, item, gold, member, mark, closest, visited, plant };

/// Returns the value of an element, for a condition that compares it with `compared_value`.
std::int64_t element_value(const GameLib& app, ElementKind kind, int element, int compared_value) {
    switch (kind) {
        case ElementKind::flag:
            return get(app, saved::save_byte(element));
        case ElementKind::variable:
            return hensu_chk_data_get(app, element, compared_value);
        case ElementKind::item:  // `get_have_item_num` also counts treasury keys that were used
            return is_key_item(element) ? item_get(app, element) : get_have_item_num(app, element);
        case ElementKind::gold:
            return get(app, saved::gold);
        case ElementKind::member:
            return hen_narabi_idx_get(app, element) >= 0;
        case ElementKind::mark:
            return get(app, scene_flag(app, element));
        case ElementKind::closest:
            return closest_companion(app) == element;
        case ElementKind::visited:
            return get(app, saved::open_warp_points[element]);
        case ElementKind::plant:
            return plant_state(app, element);
    }
    return 0;
}

/// Whether a condition of a message holds. Unknown words count as holding.
bool is_message_condition_true(GameLib& app, std::string_view word, int first, int second,
                               int third) {
    const bool is_flag_set = get(app, saved::save_byte(first)) & 1;
    if (word == "FON") return is_flag_set;
    if (word == "FOF" || word == "FOFF") return !is_flag_set;
    if (word == "HBON") return get(app, saved::story_flags[first]);
    if (word == "HBOFF") return !get(app, saved::story_flags[first]);
    if (word == "ASK") return is_condition_true(app, first, second, third);
    if (word == "SKLCHK") return IsSkillMaster(app, first, second);
    for (const ConditionWord& condition : kConditionWords) {
        if (condition.word == word) return evaluate_word(app, condition, first, second, third);
    }
    return true;
}

}  // namespace

int hensu_chk_data_get(const GameLib& app, int variable, int compared_value) {
    switch (variable) {
        case saved::always_zero.index:
        case saved::always_zero_2.index:
            return 0;
        case saved::weapon_bag_query.index:
            return bag_fullness(get_have_wep_num(app), get_now_wep_have_max(app));
        case saved::armour_bag_query.index:
            return bag_fullness(get_have_amr_num(app), get_now_amr_have_max(app));
        case saved::member_query.index:
            return hen_narabi_idx_get(app, compared_value) >= 0 ? compared_value : -1;
        case saved::player_facing.index: {
            const auto leader = static_cast<std::size_t>(app.plyIdx);
            return leader < app.gchr_muki.size() ? static_cast<std::uint8_t>(app.gchr_muki[leader])
                                                 : 0;
        }
        case saved::energy_elements.index:
            return get(app, saved::energy_elements);
        case saved::party_size_query.index:
            return leader_num_get(app);
        default:
            return get(app, saved::save16(variable));
    }
}

bool is_condition_true(const GameLib& app, int code, int element, int number) {
    const auto kind = static_cast<ElementKind>(code / 8);  // 8 codes for each kind
    const auto op = static_cast<CompareOp>(code % 8);
    return compare_values(op, element_value(app, kind, element, number), number);
}

// Numbers are stored as base-200 digits, because larger bytes are reserved for codes. The compared
// value is stored + 1, so that it can be -1.
bool evaluate_next_condition(const GameLib& app, int& at) {
    constexpr int kBase = 200;
    const auto read_number = [&](int digits) {
        int sum = 0;
        for (int i = 0, unit = 1; i < digits; ++i, unit *= kBase) {
            sum += unit * get_byte_code(app, at);
            ++at;
        }
        return sum;
    };
    const int code = read_number(1), element = read_number(2), stored_value = read_number(4);
    return is_condition_true(app, code, element, stored_value - 1);
}

ConditionsResult evaluate_conditions(const GameLib& app, int at) {
    bool all_true = true;
    while (get_byte_code(app, at) == kConditionCode) {
        ++at;
        if (!evaluate_next_condition(app, at)) all_true = false;
    }
    return {.all_true = all_true, .end = at};
}

bool chk_hensu(const GameLib& app, int variable, int number, int mode) {
    constexpr int kDigitNotEqual = 229, kDigitEqual = 230;
    const int value = hensu_chk_data_get(app, variable, number);
    if (mode == kDigitEqual) return digit_matches(value, number);
    if (mode == kDigitNotEqual) return !digit_matches(value, number);
    return compare_by_code(kVariableComparisons, mode, value, number);
}

bool chk_flg(const GameLib& app, int flag, int number, int mode) {
    return compare_by_code(kFlagComparisons, mode, get(app, saved::save_byte(flag)), number);
}

bool chk_data(GameLib& app, int item, int expected, int count) {
    app.item_chk_cnt = count;
    return item_chk(app, item, ItemAction::check_amount) == expected;
}

int ScrIfChk(GameLib& app, std::string_view word, int first, int second, int third) {
    return !is_message_condition_true(app, word, first, second, third);
}

}  // namespace seirinki

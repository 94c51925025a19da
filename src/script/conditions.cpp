#include "script/conditions.h"

#include <cstdint>

#include "data/tables/items.h"
#include "party/gear.h"
#include "party/items.h"
#include "party/roster.h"
#include "party/skills.h"
#include "platform/clock.h"
#include "script/image.h"
#include "script/marks.h"
#include "script/variables.h"
#include "state/game_lib.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

enum class Is { equal, other, least, most, below, above };

bool holds(Is comparison, std::int64_t value, std::int64_t number) {
    switch (comparison) {
        case Is::equal:
            return value == number;
        case Is::other:
            return value != number;
        case Is::least:
            return value >= number;
        case Is::most:
            return value <= number;
        case Is::below:
            return value < number;
        case Is::above:
            return value > number;
    }
    return false;
}

/// Returns 1 for a full bag, 2 if there is room for exactly one more piece, else 0.
int fullness(int held, int room) { return held >= room ? 1 : held == room - 1 ? 2 : 0; }

/// Compares one decimal digit of `value` with the same digit of `number`. This way a variable can
/// store up to five states, one in each digit. The lowest digit of `number` that isn't 0 is
/// compared: 300 checks whether the hundreds digit of `value` is 3.
bool digit_agrees(int value, int number) {
    int place = 1;
    while (place < 100'000 && number / place % 10 == 0) place *= 10;
    return value / place % 10 == number / place % 10;
}

struct Comparison {
    int mode;
    Is is;
};

constexpr Comparison kOfVariables[] = {
    {225, Is::most},  {250, Is::most},  {226, Is::least}, {251, Is::least}, {227, Is::other},
    {246, Is::other}, {228, Is::equal}, {247, Is::equal}, {248, Is::below}, {249, Is::above},
};
constexpr Comparison kOfFlags[] = {
    {240, Is::other}, {241, Is::equal}, {242, Is::below},
    {243, Is::above}, {244, Is::most},  {245, Is::least},
};

template <std::size_t N>
bool compare(const Comparison (&known)[N], int mode, int value, int number) {
    for (const Comparison& comparison : known) {
        if (comparison.mode == mode) return holds(comparison.is, value, number);
    }
    return false;
}

/// What a message condition checks. The numbers after the condition's word select the flag,
/// variable or item; the last number is the value to compare it with.
enum class Of { flag, variable, item, item_or_worn, gold, guild_points };

struct ConditionWord {
    std::string_view word;
    Of of;
    Is is;
};

constexpr ConditionWord kWords[] = {
    {"FEQ", Of::flag, Is::equal},          {"FDE", Of::flag, Is::least},
    {"FGE", Of::flag, Is::least},          {"FSE", Of::flag, Is::most},
    {"FLE", Of::flag, Is::most},           {"HEQ", Of::variable, Is::equal},
    {"HNE", Of::variable, Is::other},      {"HDE", Of::variable, Is::least},
    {"HGE", Of::variable, Is::least},      {"HSE", Of::variable, Is::most},
    {"HLE", Of::variable, Is::most},       {"IEQ2", Of::item_or_worn, Is::equal},
    {"IDE2", Of::item_or_worn, Is::least}, {"ISE2", Of::item_or_worn, Is::most},
    {"IEQ", Of::item, Is::equal},          {"IDE", Of::item, Is::least},
    {"IGE", Of::item, Is::least},          {"ISE", Of::item, Is::most},
    {"ILE", Of::item, Is::most},           {"GEQ", Of::gold, Is::equal},
    {"GDE", Of::gold, Is::least},          {"GGE", Of::gold, Is::least},
    {"GSE", Of::gold, Is::most},           {"GLE", Of::gold, Is::most},
    {"EDE", Of::guild_points, Is::least},
};

bool word_holds(GameLib& app, const ConditionWord& word, int first, int second, int third) {
    const auto item = [&] { return GDAT::item_base_tbl[first] + second; };
    switch (word.of) {
        case Of::flag:
            return holds(word.is, get(app, place::save_byte(first)), second);
        case Of::variable:
            hen_calc_chk(app, first);
            return holds(word.is, hensu_chk_data_get(app, first, second), second);
        case Of::item:
            return holds(word.is, item_get(app, item()), third);
        case Of::item_or_worn:
            return holds(word.is, get_have_item_num(app, item()), third);
        case Of::gold:
            return holds(word.is, get(app, place::gold), first);
        case Of::guild_points:
            return holds(word.is, get(app, place::guild_points), first);
    }
    return true;
}

/// Returns which of the other five characters trusts アルベ most. If several trust him equally,
/// returns the one he has known longest.
int closest_companion(const GameLib& app) {
    int closest = 1;
    for (int member = 2; member < 6; ++member) {
        if (get(app, place::companion_value[member - 1]) >
            get(app, place::companion_value[closest - 1]))
            closest = member;
    }
    return closest;
}

/// Returns the state of the plant with this growth timer: 0 = nothing sown, 1 = not ripe yet, 2 =
/// ripe.
int growth(const GameLib& app, int clock) {
    if (get(app, place::plant_timer_on[clock]) <= 0) return 0;
    for (const int part : {0, 1, 2}) {
        if (ueki_time_get(app, clock, part) > 0) return 1;
    }
    return 2;
}

}  // namespace

int hensu_chk_data_get(const GameLib& app, int variable, int asked) {
    switch (variable) {
        case place::reads_zero.at:
        case place::reads_zero_too.at:
            return 0;
        case place::weapon_bag_query.at:
            return fullness(get_have_wep_num(app), get_now_wep_have_max(app));
        case place::armour_bag_query.at:
            return fullness(get_have_amr_num(app), get_now_amr_have_max(app));
        case place::member_query.at:
            return hen_narabi_idx_get(app, asked) >= 0 ? asked : -1;
        case place::player_facing.at: {
            const auto leader = static_cast<std::size_t>(app.plyIdx);
            return leader < app.gchr_muki.size() ? static_cast<std::uint8_t>(app.gchr_muki[leader])
                                                 : 0;
        }
        case place::guild_points.at:
            return get(app, place::guild_points);
        case place::party_size_query.at:
            return leader_num_get(app);
        default:
            return get(app, place::save16(variable));
    }
}

bool asked(const GameLib& app, int code, int element, int number) {
    enum { flag, variable, item, money, member, mark, closest, visited, plant };
    const auto value = [&]() -> std::int64_t {
        switch (code / 8) {
            case flag:
                return get(app, place::save_byte(element));
            case variable:
                return hensu_chk_data_get(app, element, number);
            case item:  // `get_have_item_num` also counts treasury keys that were used
                return is_key_item(element) ? item_get(app, element)
                                            : get_have_item_num(app, element);
            case money:
                return get(app, place::gold);
            case member:
                return hen_narabi_idx_get(app, element) >= 0;
            case mark:
                return get(app, scene_mark(app, element));
            case closest:
                return closest_companion(app) == element;
            case visited:
                return get(app, place::open_warp_points[element]);
            case plant:
                return growth(app, element);
        }
        return 0;
    };
    return holds(static_cast<Is>(code % 8), value(), number);
}

// Numbers are stored as base-200 digits, because larger bytes are reserved for codes.
bool question_holds(const GameLib& app, int& at) {
    const auto number = [&](int digits) {
        int sum = 0;
        for (int i = 0, unit = 1; i < digits; ++i, unit *= 200)
            sum += unit * get_byte_code(app, at++);
        return sum;
    };
    const int code = number(1), element = number(2), compared = number(4) - 1;
    return asked(app, code, element, compared);
}

bool chk_hensu(const GameLib& app, int variable, int number, int mode) {
    constexpr int kDigitOther = 229, kDigitEqual = 230;
    const int value = hensu_chk_data_get(app, variable, number);
    if (mode == kDigitEqual) return digit_agrees(value, number);
    if (mode == kDigitOther) return !digit_agrees(value, number);
    return compare(kOfVariables, mode, value, number);
}

bool chk_flg(const GameLib& app, int flag, int number, int mode) {
    return compare(kOfFlags, mode, get(app, place::save_byte(flag)), number);
}

bool chk_data(GameLib& app, int item, int answer, int count) {
    app.item_chk_cnt = count;
    return item_chk(app, item, ItemDeed::ask) == answer;
}

int ScrIfChk(GameLib& app, std::string_view word, int first, int second, int third) {
    const bool on = get(app, place::save_byte(first)) & 1;
    if (word == "FON") return !on;
    if (word == "FOF" || word == "FOFF") return on;
    if (word == "HBON") return !get(app, place::story_bits[first]);
    if (word == "HBOFF") return get(app, place::story_bits[first]);
    if (word == "ASK") return !asked(app, first, second, third);
    if (word == "SKLCHK") return !IsSkillMaster(app, first, second);
    for (const ConditionWord& known : kWords) {
        if (known.word == word) return !word_holds(app, known, first, second, third);
    }
    return 0;
}

}  // namespace seirinki

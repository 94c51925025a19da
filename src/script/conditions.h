#pragma once

#include <string_view>

namespace seirinki {
struct GameLib;

// Conditions on the state of the game, which byte code, event tables and messages check. `bake`
// encodes some of them as numbers.

/// Returns a variable's value for a condition that compares it with `compared_value`. Some
/// variables aren't stored. Their value, such as the size of the party, is computed at each call.
int hensu_chk_data_get(const GameLib& app, int variable, int compared_value);

/// Whether a condition is true. `code` is 8 × the kind of element (flag, variable, item …) + the
/// kind of comparison with `number`. `element` is the number of the flag, variable or item.
bool is_condition_true(const GameLib& app, int code, int element, int number);
/// The code that precedes each condition in the tables of a script. `evaluate_next_condition` reads
/// a condition from position `at`, and moves `at` past it.
inline constexpr int kConditionCode = 221;
bool evaluate_next_condition(const GameLib& app, int& at);
struct ConditionsResult {
    bool all_true;
    int end;  ///< position after the last condition
};
/// Evaluates all conditions that follow each other from position `at` on.
ConditionsResult evaluate_conditions(const GameLib& app, int at);

/// Compares a variable or a flag with `number`. `mode` is the comparison's code in event tables.
bool chk_hensu(const GameLib& app, int variable, int number, int mode);
bool chk_flg(const GameLib& app, int flag, int number, int mode);

/// Whether the party has `count` of this item, if `expected` is 1, or doesn't have them, if
/// `expected` is 0.
bool chk_data(GameLib& app, int item, int expected, int count);

/// Checks a condition of a message, such as "FON" with the number of a flag. Returns 0 if it holds
/// and 1 if it doesn't; unknown words count as holding.
int ScrIfChk(GameLib& app, std::string_view word, int first, int second, int third);

}  // namespace seirinki

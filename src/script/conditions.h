#pragma once

#include <string_view>

namespace seirinki {
struct GameLib;

// Conditions on the state of the game, asked by byte code, event tables and messages. Those that
// `bake` packs into numbers are called questions.

/// Returns a variable's value for a condition that compares it with `asked`. Some variables store
/// nothing: what they stand for, such as the size of the party, is counted at each call.
int hensu_chk_data_get(const GameLib& app, int variable, int asked);

/// Whether a question of `bake` holds. `code` is 8 × the kind of thing that is looked at (a flag, a
/// variable, an item …) + how it is compared with `number`. `element` is the number of that flag,
/// variable or item.
bool asked(const GameLib& app, int code, int element, int number);
/// Questions in the tables of a script stand behind this code. `question_holds` reads one from
/// position `at`, which moves past it.
inline constexpr int kQuestionCode = 221;
bool question_holds(const GameLib& app, int& at);

/// Compares a variable or a flag; `mode` is the code that event tables use for the comparison.
bool chk_hensu(const GameLib& app, int variable, int number, int mode);
bool chk_flg(const GameLib& app, int flag, int number, int mode);

/// Whether the answer to "does the party have `count` of this item?" is `answer` (1 yes, 0 no).
bool chk_data(GameLib& app, int item, int answer, int count);

/// Checks a condition of a message, such as "FON" with the number of a flag. Returns 0 if it holds
/// and 1 if it doesn't; unknown words count as holding.
int ScrIfChk(GameLib& app, std::string_view word, int first, int second, int third);

}  // namespace seirinki

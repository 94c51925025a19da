#pragma once

#include <string_view>

namespace seirinki {
struct GameLib;

// Questions that byte code, event tables and messages ask about the story.

/// A variable as conditions read it: some stand for something that is counted anew.
int hensu_chk_data_get(const GameLib& app, int variable, int asked);

/// A question as `bake` writes it: what is looked at and how it is compared, in one code.
bool asked(const GameLib& app, int code, int element, int number);
/// The same as it stands in the tables of a script, behind this code; `at` moves past it.
inline constexpr int kQuestionCode = 221;
bool question_holds(const GameLib& app, int& at);

/// Compares a variable or a flag; `mode` is the code that event tables use for the comparison.
bool chk_hensu(const GameLib& app, int variable, int number, int mode);
bool chk_flg(const GameLib& app, int flag, int number, int mode);

/// Whether the answer to "are there `count` of this item?" is `answer`.
bool chk_data(GameLib& app, int item, int answer, int count);

/// A condition of a message, such as "FON" with a flag: 0 when it holds, 1 when it doesn't. Unknown
/// words hold.
int ScrIfChk(GameLib& app, std::string_view word, int first, int second, int third);

}  // namespace seirinki

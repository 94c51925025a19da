#pragma once

#include <string>
#include <vector>

namespace seirinki {
struct GameLib;

/// A question to the player. The first answer does what the question asks about. The last one
/// leaves everything as it is, and so does the back key. Screens show a question with
/// `Bridge::ask`; where no screen runs, as on the title, the caller draws it anew in every frame.
class Question {
  public:
    std::string text;  ///< one or two lines
    std::vector<std::string> answers{"はい", "いいえ"};
    bool safe = false;  ///< nothing can be lost by the first answer: the cursor begins on it

    /// Draws the question across the whole screen. The first of two answers is on the right, as on
    /// screens.
    void draw(GameLib& app, int cursor) const;
};

/// The button that the player has chosen among `count`, by a tap or by confirming the one under the
/// cursor; -1 while there is none. The buttons have the keys from `KEY_DIR_0` on. While the player
/// uses keys, a tap on another button only moves the cursor there.
int chosen_answer(GameLib& app, int count);
/// The same with a cursor of its own and keys from `first_key` on.
int chosen_answer(GameLib& app, int count, int& cursor, int first_key);

}  // namespace seirinki

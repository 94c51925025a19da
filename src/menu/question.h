#pragma once

#include <string>
#include <vector>

namespace seirinki {
struct GameLib;

/// What the player is asked, wherever. The first answer does it; the last one leaves everything as
/// it is, and the back key gives it. Screens show it with `Bridge::ask`; where none run, as on the
/// title, it is drawn anew in every frame.
class Question {
  public:
    std::string text;  ///< one or two lines
    std::vector<std::string> answers{"はい", "いいえ"};
    bool safe = false;  ///< nothing can be lost by the first answer: the cursor begins on it

    /// Across the screen, with the first of two answers on the right, as in screens.
    void draw(GameLib& app, int cursor) const;
};

/// What was chosen among `count` buttons, by a tap or by confirming the one under the cursor; -1
/// while nothing was. They have the keys from `KEY_DIR_0` on. While keys are in use, a tap beside
/// the cursor only moves it there.
int chosen_answer(GameLib& app, int count);
/// The same with a cursor of its own and keys from `first_key` on.
int chosen_answer(GameLib& app, int count, int& cursor, int first_key);

}  // namespace seirinki

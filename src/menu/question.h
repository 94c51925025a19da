#pragma once

#include <string>
#include <vector>

namespace seirinki {
struct GameLib;

/// A question to the player. The first answer carries out the action in question. The last answer
/// and the back key leave everything unchanged. Screens show a question with `Bridge::ask_question`. If no
/// screen is open, as on the title, the caller has to draw the question in every frame.
class Question {
  public:
    std::string text;  ///< one or two lines
    std::vector<std::string> answers{"はい", "いいえ"};
    bool is_harmless = false;  ///< the first answer can't lose anything, so the cursor starts on it

    /// Draws the question across the whole width of the screen. The answers are arranged from right
    /// to left, with the first one on the right.
    void draw(GameLib& app, int cursor) const;
};

/// Returns which of `count` buttons the player has chosen, by tapping it or by confirming the one
/// under the cursor, or -1 if none. The buttons use the keys from `KEY_DIR_0` on. While the player
/// uses keys, a tap on another button only moves the cursor there.
int chosen_answer(GameLib& app, int count);
/// Like the overload above, but with a separate cursor and with the keys from `first_key` on.
int chosen_answer(GameLib& app, int count, int& cursor, int first_key);

}  // namespace seirinki

#pragma once

#include <deque>
#include <string>

namespace seirinki {

struct Notice {
    std::string title, message;
    bool stays_until_touch = false;  ///< stays until the player touches the screen
};

/// Notices that slide in from the top of the screen, one after another.
struct NoticeQueue {
    enum class Step { idle, next, slide_in, show, slide_out };

    std::deque<Notice> waiting;
    Notice current;
    Step step = Step::idle;
    int width = 0, y = 0;
    int frames_left = 0;
    float saving_symbol_seconds = 0;  ///< seconds for which the saving symbol is still shown
};

}  // namespace seirinki

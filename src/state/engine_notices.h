#pragma once

#include <deque>
#include <string>

namespace seirinki {

struct Notice {
    std::string title, message;
    bool hold = false;  ///< stays until the screen is touched
};

/// Notices that slide in from the top of the screen, one after the other.
struct NoticeBoard {
    enum class Step { idle, next, slide_in, show, slide_out };

    std::deque<Notice> waiting;
    Notice shown;
    Step step = Step::idle;
    int width = 0, y = 0;
    int frames_left = 0;
    float saving = 0;  ///< seconds left of the sign that the game is being saved
};

}  // namespace seirinki

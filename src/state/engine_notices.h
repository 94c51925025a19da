#pragma once

#include <deque>
#include <string>

namespace seirinki {

struct Notice {
    std::string title, message;
    bool hold = false;  ///< stays until the player touches the screen
};

/// Notices that slide in from the top of the screen, one after another.
struct NoticeBoard {
    enum class Step { idle, next, slide_in, show, slide_out };

    std::deque<Notice> waiting;
    Notice shown;
    Step step = Step::idle;
    int width = 0, y = 0;
    int frames_left = 0;
    float saving = 0;  ///< seconds for which the saving symbol is still shown
};

}  // namespace seirinki

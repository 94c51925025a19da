#pragma once

namespace seirinki {
struct GameLib;

/// What one frame of feeding has put on the page.
struct Fed {
    bool anything = false;
    bool commands = false;    ///< among it commands, ...
    bool jump_last = false;   ///< ... the last of which leads elsewhere
    bool label_line = false;  ///< the line names a section and is dropped
};

/// Reads the message on to its next stop: the end of a page, a choice, a pause.
Fed feed_message(GameLib& app, bool whole);

}  // namespace seirinki

#pragma once

namespace seirinki {
struct GameLib;

/// Reads the message on to its next stop: the end of a page, a choice, a pause. False when there
/// was nothing to read.
bool feed_message(GameLib& app);

}  // namespace seirinki

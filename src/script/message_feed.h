#pragma once

namespace seirinki {
struct GameLib;

/// Reads the message up to its next stop: the end of a page, a choice or a pause. Returns false if
/// there was nothing to read.
bool read_message(GameLib& app);

}  // namespace seirinki

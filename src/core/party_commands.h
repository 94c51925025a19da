#pragma once

namespace seirinki {
struct GameLib;

/// A frame in which the party's player is asked: for a command, for an item or skill, for a
/// formation, or whether to run away. Members who can't be asked, and automatic battles, choose by
/// themselves.
void ask_party(GameLib& app);

}  // namespace seirinki

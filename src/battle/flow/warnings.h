#pragma once

namespace seirinki {
struct GameLib;
struct BehaviourEntry;

// Lines that tell what an enemy is about to do ("before …" in monsters.txt). They are said when
// that action is really next, one for each plan, and stand until it has come or its reason has
// gone. Meanwhile nothing else is said.

bool is_warning(const BehaviourEntry& entry);
/// Whether somebody is about to do what `speaker` would warn of, and nobody has told yet.
bool has_warning(const GameLib& app, int speaker, const BehaviourEntry& entry);
/// It is being said.
void begin_warning(GameLib& app, int speaker, const BehaviourEntry& entry);
/// The line that was said and is still ahead, or -1.
int standing_warning(const GameLib& app);

}  // namespace seirinki

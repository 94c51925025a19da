#pragma once

namespace seirinki {
struct GameLib;

// A command is given step by step: the menu, perhaps a list, then a target. Each step is a phase of
// the battle and leads back to the one before. The screens follow these phases by themselves
// (ui/screens/battle/follow.h).

void go_on_to(GameLib& app, int phase);
/// Goes one step back; does nothing at the first one.
void go_back(GameLib& app);
/// Forgets the steps once the command is given, so that none leads back any more.
void forget_way(GameLib& app);

/// Whether the player is asked for something.
bool is_asked(const GameLib& app);
/// Whether the player went through this phase and can return there.
bool came_by(const GameLib& app, int phase);
/// Whether there is a step back from here.
bool leads_back(const GameLib& app);
/// Whether the player asks to go back: by key, pad, or the round button.
bool asks_back(const GameLib& app);

}  // namespace seirinki

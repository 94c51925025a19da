#pragma once

namespace seirinki {
struct GameLib;
struct gameSystem;

/// Registers what happens when the leader changes (the followers are set up again) and before the
/// game is saved (the positions of moved objects, the music, and whether the party stands on a
/// pending event are stored). Call when an engine is set up.
void register_actor_callbacks(gameSystem& sys);

/// Creates the characters whose conditions in the map's event table hold (see script/triggers.h),
/// and removes the others.
void char_make_ctrl(GameLib& app);

/// Opens a treasure box permanently: on the map, in the save and in the counters. `row` is its
/// index among all boxes of the game.
void open_treasure_box(GameLib& app, int row);
/// Cleans up after a message: the character that was spoken to stands still again, balloons and
/// props disappear, and the game is saved at the next stop.
void clean_up_after_message(GameLib& app);

/// Returns the field character that a number in a script refers to. Numbers from 246 refer to
/// members of the party, and to the character that an event is about.
int gchr_idx_chg(const GameLib& app, int number);

}  // namespace seirinki

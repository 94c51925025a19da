#pragma once

namespace seirinki {
struct GameLib;
struct gameSystem;

/// The followers change with the leader, and saved games keep what was moved. Call it when an
/// engine is set up.
void connect_actors(gameSystem& sys);

/// Makes the characters that the event table has chosen, and takes away those it has not.
void char_make_ctrl(GameLib& app);

/// Opens a treasure box for good: on the map, in the saved game and in the counters. `row` counts
/// all boxes of the game.
void open_box(GameLib& app, int row);
/// A message is over: who was spoken to turns back, balloons go, the player may talk again.
void settle_after_message(GameLib& app);

/// The field character that a script means. From 246 on numbers stand for members of the party and
/// for whoever an event is about.
int gchr_idx_chg(const GameLib& app, int number);

}  // namespace seirinki

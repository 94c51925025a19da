#pragma once

#include <string_view>

// The messages of a battle (two lines at the top of the screen) with their timers, the chain of
// hits, and the moving icons of the turn order.

namespace seirinki {
struct GameLib;

/// The battle's speed: by how many whole frames its waits shrink in each frame.
int speed_step(const GameLib& app);
/// The same for messages. Players don't read faster in a faster battle, so speech always counts
/// down at normal speed, unless the party fights automatically.
int reading_step(const GameLib& app);

/// Shows `first` and `rest` together in the first line, and holds the battle for ten frames longer
/// than `time`. With a time below 1 the line stays until it is cleared.
void BtlMessageReq(GameLib& app, std::string_view first, std::string_view rest, int time);
/// The same in the second line; while effects are off, in the first.
void BtlMessageReq2(GameLib& app, std::string_view text, int time);
void BtlMessageClear(GameLib& app);
/// Removes lines whose time is over. Called once a frame.
void BtlMessageCtrl(GameLib& app);
/// Shows a message that a piece of gear has just taken effect.
void BtlItemKoukaMesageSet(GameLib& app, int item);
/// Runs the timer of actions and of enemies' speech. Called once a frame.
void BtlTimeCtrl(GameLib& app);

/// How many hits a single hit of a battler adds to the chain.
int GetBtlComboAddNum(const GameLib& app, int idx, int skill);
void BtlComboNumAdd(GameLib& app, int idx);
/// Adds hits to the number that is shown, and with `counts` to the chain itself.
void BtlComboNumForDrawCtrlAdd(GameLib& app, int hits, bool counts);
/// Ends the chain of hits if the other side acts now.
void BtlComboResetChk(GameLib& app);
/// Counts the shown number up to the real one. Called once a frame.
void BtlComboDrawControl(GameLib& app);

/// Shows the new order of turns at once, without moving icons.
void BtlActTblCopy(GameLib& app);
/// Starts moving the icons of battlers whose place in the order of turns has changed.
void ActMoveChgChk(GameLib& app);
/// Moves these icons. Called once a frame.
void BtlActIcomMoveTimeCtrl(GameLib& app);
bool IsBtlActIconMove(const GameLib& app);

}  // namespace seirinki

#pragma once

#include <string_view>

// Battle messages (two lines at the top of the screen) with their timers, the hit combo, and the
// moving icons of the turn order.

namespace seirinki {
struct GameLib;

/// Returns the battle speed: the whole number of frames by which waits are shortened in each frame.
int battle_speed(const GameLib& app);
/// Like `battle_speed`, but for messages. Players don't read faster in a faster battle, so speech
/// always counts down at normal speed, except in automatic battle.
int message_speed(const GameLib& app);

/// Shows `first` and `rest` together in the first line, and pauses the battle for ten frames longer
/// than `frames`. If `frames` is below 1, the line stays until it is cleared.
void BtlMessageReq(GameLib& app, std::string_view first, std::string_view rest, int frames);
/// Like `BtlMessageReq`, but uses the second line, or the first line while effects are turned off.
void BtlMessageReq2(GameLib& app, std::string_view text, int frames);
void BtlMessageClear(GameLib& app);
/// Removes message lines whose time has run out. Call once per frame.
void BtlMessageCtrl(GameLib& app);
/// Shows a message that a piece of equipment has just taken effect.
void BtlItemKoukaMesageSet(GameLib& app, int item);
/// Runs the countdowns that make the battle wait during an action or a line of dialogue. Call once
/// per frame.
void BtlTimeCtrl(GameLib& app);

/// Returns how many hits a single hit of a battler adds to the combo.
int GetBtlComboAddNum(const GameLib& app, int idx, int skill);
void BtlComboNumAdd(GameLib& app, int idx);
/// Adds hits to the displayed number, but not to the combo itself.
void BtlComboNumForDrawCtrlAdd(GameLib& app, int hits);
/// Adds hits that a skill gives in addition, and shows a message.
void extend_combo(GameLib& app, int hits);
/// Ends the combo if the other side acts now.
void BtlComboResetChk(GameLib& app);
/// Increases the displayed number of hits until it equals the real one. Call once per frame.
void BtlComboDrawControl(GameLib& app);

/// Shows the new turn order immediately, without moving icons.
void BtlActTblCopy(GameLib& app);
/// Starts moving all icons by one place, because the next battler has its turn.
void move_icons_for_new_turn(GameLib& app);
/// Starts moving the icons of battlers whose position in the turn order has changed.
void ActMoveChgChk(GameLib& app);
/// Moves the icons that the two functions above have started to move. Call once per frame.
void BtlActIcomMoveTimeCtrl(GameLib& app);
bool IsBtlActIconMove(const GameLib& app);

}  // namespace seirinki

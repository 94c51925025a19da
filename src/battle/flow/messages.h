#pragma once

#include <string_view>

// What a battle says: two lines at the top of the screen, its timer, the chain of hits, and the
// icons of the turn order as they move.

namespace seirinki {
struct GameLib;

/// Whole frames by which waits shrink: the battle's speed.
int speed_step(const GameLib& app);
/// The same for what is to be read. Nobody reads quicker in a quick battle, so what somebody says
/// stands as long as ever, unless the party fights by itself.
int reading_step(const GameLib& app);

/// Says `first` and `rest` in the first line and holds the battle for ten frames longer than asked.
/// With a time below 1 the line stays until it is cleared.
void BtlMessageReq(GameLib& app, std::string_view first, std::string_view rest, int time);
/// The same in the second line; while effects are off, in the first.
void BtlMessageReq2(GameLib& app, std::string_view text, int time);
void BtlMessageClear(GameLib& app);
/// Once a frame: lines whose time is over go.
void BtlMessageCtrl(GameLib& app);
/// Names a piece of gear that has just helped.
void BtlItemKoukaMesageSet(GameLib& app, int item);
/// Once a frame: the timer of actions and of what enemies say.
void BtlTimeCtrl(GameLib& app);

/// Hits that one action of a battler adds to the chain.
int GetBtlComboAddNum(const GameLib& app, int idx, int skill);
void BtlComboNumAdd(GameLib& app, int idx);
/// Adds to the number that is shown, and to the chain itself if asked.
void BtlComboNumForDrawCtrlAdd(GameLib& app, int hits, bool counts);
/// A chain ends when the other side acts.
void BtlComboResetChk(GameLib& app);
/// Once a frame: the shown number counts up.
void BtlComboDrawControl(GameLib& app);

/// Shows the new order of turns at once.
void BtlActTblCopy(GameLib& app);
/// Lets the icons of whoever has changed places slide.
void ActMoveChgChk(GameLib& app);
/// Once a frame: moves them.
void BtlActIcomMoveTimeCtrl(GameLib& app);
bool IsBtlActIconMove(const GameLib& app);

}  // namespace seirinki

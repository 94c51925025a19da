#pragma once

// Whose turn it is. Every battler has a counter that runs down by its speed; whoever reaches 0
// first acts, and then waits as long as the action asks.

namespace seirinki {
struct GameLib;

/// Starts the timeline: who comes first, and whether one side takes the other by surprise.
void BtlActQueInit(GameLib& app);
/// Lets the counters run until somebody may act (`act_chr_flg`, head of `btl_act_que_tbl`). For a
/// turn that goes on with the same battler nothing happens, unless a preview (`preview`) asks.
void BtlActQueCtrl(GameLib& app, bool turn_ended, bool preview);
/// Adds to a battler's counter what its action costs.
void BtlActEndTimeSet(GameLib& app, int idx, bool turn_ended, bool skill);
/// That cost. At the end of a turn it shows whether the battler comes sooner or later than usual.
int BtlActQueTimeWaitGet(GameLib& app, int idx, bool turn_ended, bool skill);

/// Works out the next 30 to act (`btl_act_order_tbl`). Nothing else changes; with `after_action`
/// the head has acted already.
void BtlActOrderTblSet(GameLib& app, bool after_action);

/// Battlers still in the queue: those who haven't fallen.
int queue_length(const GameLib& app);
/// Where in the queue a battler is, or `absent`.
int BtlActQueTblIdxGet(const GameLib& app, int idx, int absent);  ///< nobody calls it yet
void BtlActQueTblIdxDelete(GameLib& app, int idx);

/// Whether this turn has a second action.
bool IsBtlTwoAtionTurn(const GameLib& app, int idx);

/// The mean speed of a battle, its unit of time.
int BtlChrAverageSpdGet(const GameLib& app);
/// An average battler's time from one turn to the next.
int turn_length(const GameLib& app);

// Nobody calls these yet; each says what it is for.

/// A battler's counter on a gauge from 0 to 422.
int BtlActQuePosGet(const GameLib& app, int idx);

}  // namespace seirinki

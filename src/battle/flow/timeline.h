#pragma once

// Whose turn it is. Every battler has a counter that runs down by its speed; whoever reaches 0
// first acts, and then waits as long as the action asks.

namespace seirinki {
struct GameLib;
struct Timeline;

/// Starts the timeline: who comes first, and whether one side takes the other by surprise.
void BtlActQueInit(GameLib& app);
/// Lets the counters run until somebody may act (`act_chr_flg`, head of `btl_act_que_tbl`). For a
/// turn that goes on with the same battler nothing happens, unless it is the `first` one.
void BtlActQueCtrl(GameLib& app, bool turn_ended, bool first);
/// Ends a turn: adds to the battler's counter what it costs, and shows whether it comes sooner or
/// later than usual.
void BtlActEndTimeSet(GameLib& app, int idx);

/// Works out the next 30 to act (`btl_act_order_tbl`), as if the head ended its turn now. Nothing
/// else changes.
void BtlActOrderTblSet(GameLib& app);

// Whoever looks ahead lets a copy run: `Timeline line = app;`

/// What counts for the wait after a turn.
struct Turn {
    int skill = 0;
    bool pays_skill = false;  ///< its own wait comes on top
    bool earned = false;      ///< what the battler has earned since its last turn shortens it
};
/// Adds the wait to a battler's counter. The result is below 0 when it comes sooner than usual, and
/// above when later.
int pay_turn(const GameLib& app, Timeline& line, int idx, const Turn& turn);
/// Shows the next 30 from there on; the head has paid.
void show_order(GameLib& app, Timeline line);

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

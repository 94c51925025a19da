#pragma once

// The turn order. Every battler has a counter that decreases according to its speed. The first
// battler to reach 0 acts, and then waits for as long as its action costs.

namespace seirinki {
struct GameLib;
struct Timeline;

/// Starts the timeline: sets the initial counters, and decides at random whether one side takes the
/// other by surprise.
void BtlActQueInit(GameLib& app);
/// Runs the counters until a battler can act (`act_chr_flg`, first entry of `btl_act_que_tbl`).
/// Does nothing while the same battler's turn continues (`turn_ended` is false), except in the
/// `first` turn of a battle.
void BtlActQueCtrl(GameLib& app, bool turn_ended, bool first);
/// Ends a turn: adds its cost to the battler's counter, and shows an effect if the battler's next
/// turn comes sooner or later than usual.
void BtlActEndTimeSet(GameLib& app, int idx);

/// Calculates which battlers get the next 30 turns (`btl_act_order_tbl`), as if the first battler
/// in the queue ended its turn now. Changes nothing else.
void BtlActOrderTblSet(GameLib& app);

// To look ahead, run a copy of the timeline: `Timeline line = app;`

/// The factors that determine how long a battler waits after its turn.
struct Turn {
    int skill = 0;
    bool pays_skill = false;  ///< the skill's own wait is added
    bool earned = false;      ///< bonuses earned since the last turn shorten the wait
};
/// Adds the wait to a battler's counter. Returns a negative value if the battler's next turn comes
/// sooner than usual, and a positive one if it comes later.
int pay_turn(const GameLib& app, Timeline& line, int idx, const Turn& turn);
/// Writes the next 30 turns of `line` to `btl_act_order_tbl`. The counter of the first battler in
/// the queue must already include its wait.
void show_order(GameLib& app, Timeline line);

/// Returns how many battlers are in the queue, which contains all battlers that haven't fallen.
int queue_length(const GameLib& app);
/// Returns a battler's position in the queue, or `absent`.
int BtlActQueTblIdxGet(const GameLib& app, int idx, int absent);  ///< not called yet
void BtlActQueTblIdxDelete(GameLib& app, int idx);

/// Whether a battler still has a second action in this turn.
bool IsBtlTwoAtionTurn(const GameLib& app, int idx);

/// Returns the average speed of all battlers, which the timeline uses to measure time.
int BtlChrAverageSpdGet(const GameLib& app);
/// Returns the time between two turns of an average battler.
int turn_length(const GameLib& app);

// Not called yet.

/// Returns the position of a battler's counter on a gauge from 0 to 422.
int BtlActQuePosGet(const GameLib& app, int idx);

}  // namespace seirinki

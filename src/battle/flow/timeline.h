#pragma once

// The order of turns. Every battler has a counter that runs down by its speed; the first battler to
// reach 0 acts, and then waits as long as its action costs.

namespace seirinki {
struct GameLib;
struct Timeline;

/// Starts the timeline: sets the first counters, and draws whether one side takes the other by
/// surprise.
void BtlActQueInit(GameLib& app);
/// Runs the counters until a battler may act (`act_chr_flg`, head of `btl_act_que_tbl`). Does
/// nothing while the turn of the same battler goes on (`turn_ended` is false), except in the
/// `first` turn of a battle.
void BtlActQueCtrl(GameLib& app, bool turn_ended, bool first);
/// Ends a turn: adds its cost to the battler's counter, and shows an effect if the battler's next
/// turn comes sooner or later than usual.
void BtlActEndTimeSet(GameLib& app, int idx);

/// Works out whose turns the next 30 are (`btl_act_order_tbl`), as if the head of the queue ended
/// its turn now. Nothing else changes.
void BtlActOrderTblSet(GameLib& app);

// To look ahead, let a copy of the timeline run: `Timeline line = app;`

/// What decides how long a battler waits after its turn.
struct Turn {
    int skill = 0;
    bool pays_skill = false;  ///< the skill's own wait is added
    bool earned = false;      ///< bonuses earned since the battler's last turn shorten the wait
};
/// Adds the wait to a battler's counter. Returns a value below 0 if its next turn comes sooner than
/// usual, and above 0 if it comes later.
int pay_turn(const GameLib& app, Timeline& line, int idx, const Turn& turn);
/// Writes the next 30 turns from `line` on to `btl_act_order_tbl`. The wait of the head of the
/// queue has to be in its counter already.
void show_order(GameLib& app, Timeline line);

/// How many battlers are in the queue: all that haven't fallen.
int queue_length(const GameLib& app);
/// Where in the queue a battler is, or `absent`.
int BtlActQueTblIdxGet(const GameLib& app, int idx, int absent);  ///< nobody calls it yet
void BtlActQueTblIdxDelete(GameLib& app, int idx);

/// Whether a battler still has a second action in this turn.
bool IsBtlTwoAtionTurn(const GameLib& app, int idx);

/// The average speed of all battlers, by which the timeline measures time.
int BtlChrAverageSpdGet(const GameLib& app);
/// An average battler's time from one turn to the next.
int turn_length(const GameLib& app);

// Nobody calls these yet; each says what it is for.

/// A battler's counter on a gauge from 0 to 422.
int BtlActQuePosGet(const GameLib& app, int idx);

}  // namespace seirinki

#pragma once

// The turn order. Every battler has a waiting time (`btl_act_que_time_cnt`), which decreases
// according to its speed. The first battler whose waiting time reaches 0 acts, and then waits for
// as long as its action costs.

namespace seirinki {
struct GameLib;
struct Timeline;

/// Starts the timeline: sets the initial waiting times, and decides at random whether one side
/// takes the other by surprise.
void BtlActQueInit(GameLib& app);
/// Decreases the waiting times until a battler can act (`act_chr_flg`, first entry of
/// `btl_act_que_tbl`). Call at the start of a battle, and when a turn has ended.
void BtlActQueCtrl(GameLib& app);
/// Ends a turn: adds its cost to the battler's waiting time, and shows an effect if the battler's
/// next turn comes sooner or later than usual.
void BtlActEndTimeSet(GameLib& app, int idx);

/// Calculates which battlers get the next 30 turns (`btl_act_order_tbl`), as if the first battler
/// in the queue ended its turn now. Changes nothing else.
void BtlActOrderTblSet(GameLib& app);

/// Returns the timeline of the battle, which is a part of `GameLib`. To look ahead, copy it and let
/// time pass in the copy.
Timeline& current_timeline(GameLib& app);
const Timeline& current_timeline(const GameLib& app);

/// The factors that determine how long a battler waits after its turn.
struct Turn {
    int skill = 0;
    bool adds_skill_wait = false;  ///< the skill's own wait is added
    bool uses_bonuses = false;     ///< bonuses earned since the last turn shorten the wait
};
/// Adds the cost of a turn to a battler's waiting time. Returns a negative value if the battler's
/// next turn comes sooner than usual, and a positive one if it comes later.
int add_turn_wait(const GameLib& app, Timeline& timeline, int idx, const Turn& turn);
/// Writes the next 30 turns of `timeline` to `btl_act_order_tbl`. The waiting time of the first
/// battler in the queue must already include the cost of its current turn.
void write_turn_order(GameLib& app, Timeline timeline);

/// Returns how many battlers are in the queue, which contains all battlers that haven't fallen.
int queue_length(const GameLib& app);
/// Adds a battler that has just joined the battle to the end of the queue.
void add_to_queue(GameLib& app, int idx);
/// Returns a battler's position in the queue, or `absent`.
int BtlActQueTblIdxGet(const GameLib& app, int idx, int absent);  ///< not called yet
void BtlActQueTblIdxDelete(GameLib& app, int idx);

/// Whether a battler still has a second action in this turn.
bool IsBtlTwoAtionTurn(const GameLib& app, int idx);

/// Returns the average speed of all battlers, which the timeline uses to measure time.
int BtlChrAverageSpdGet(const GameLib& app);
/// Returns the time between two turns of an average battler.
int average_turn_length(const GameLib& app);

// Not called yet: the function below.

/// Returns a battler's waiting time as a position on a gauge from 0 to 422.
int BtlActQuePosGet(const GameLib& app, int idx);

}  // namespace seirinki

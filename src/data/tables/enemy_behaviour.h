#pragma once

#include "data/table.h"

namespace seirinki {

/// One line of a behaviour script. If its conditions hold, the enemy performs its action.
struct BehaviourEntry {
    int condition;  ///< a `behaviour::` condition
    int parameter;
    int action;        ///< 0-100 = row of `btl_emy_act_tbl`, above = `behaviour::` event
    int argument = 0;  ///< speech line or skill id of the event
    /// How often the entry can be used in a battle, 0 = unlimited. For events: 0 = once, 100 =
    /// unlimited.
    int uses = 0;
    int condition2 = 0;  ///< `behaviour::Further`, 0 = none
    /// Effect that is shown with a line of dialogue on the enemy. If negative, the effect with the
    /// number -`shows` is shown on each living party member.
    int shows = 0;
};

/// The entries are checked in order. The condition of the last one is always met.
struct BehaviourScript {
    int target_row = 0;  ///< row of `btl_emy_tag_thk_tbl`
    Cells<BehaviourEntry> entries = {};
};

/// One of several choices, which are checked from left to right. Each check uses a new random
/// number from 0 to 99. The first choice whose `percent` is higher than this number is taken.
struct ChanceCode {
    int percent;
    int code;
};

namespace behaviour {
enum Condition {
    always = 0,
    hp_below = 1,           ///< own HP is at most `parameter` percent
    every_turns = 2,        ///< own turn count is a multiple of `parameter`
    allies_at_most = 4,     ///< at most `parameter` enemies are alive
    same_kind = 5,          ///< at least `parameter` enemies of its own kind can act
    member_fallen = 6,      ///< for events: a member has fallen, or all if `parameter` is 6
    member_present = 7,     ///< for events: character `parameter` takes part
    hp_below_turn = 8,      ///< like `hp_below`, but events wait for its own turn
    turn_is = 9,            ///< own turn count is `parameter`
    fallen_for = 10,        ///< an enemy has been down for `parameter` turns
    mirrors_at_least = 11,  ///< for events: `parameter` members reflect attacks
    allies_at_least = 13,   ///< at least `parameter` enemies are alive
    /// at least one enemy is neither paralysed nor petrified; always holds if `parameter` is 0
    somebody_able = 14,
    skill_count = 15,
    battle_turn = 16,  ///< for events: turn count of the battle is `parameter`
    odd_turn = 17,
    stock_at_least = 18,     ///< own stored energy is at least `parameter`
    odd_turn_count = 19,     ///< own turn count is odd, but only every `parameter`th time
    before_skill = 20,       ///< for events: skill `parameter` is its next action
    before_great_blow = 21,  ///< for events: an enemy has gathered strength and strikes next
};
/// A second condition that has to be met as well.
enum Further {
    weakened = 1,              ///< the enemy itself has a lowered stat or an ailment
    party_max_hp_above_1 = 2,  ///< a member's maximum HP isn't 1 yet
    friends_need_cure = 3,
    skill_out_of_turn = 4,  ///< the skill is used out of turn
    ailing = 5,             ///< the enemy itself has an ailment
    unlinked = 6,
    party_marked = 7,
    even_turn = 8,
};
enum Event {
    speak = 101,            ///< says the line in `argument`
    cast_now = 103,         ///< uses the skill in `argument` out of turn
    speak_in_turn = 104,    ///< says the lines that open this battle (`fast_msg_tbl`)
    speak_of_battle = 105,  ///< says its own line for this battle (`msg_tbl_idx_tbl`)
    more_turns = 106,       ///< acts several times in a row
    double_action = 107,    ///< performs two actions
    use_skill = 108,        ///< uses the skill in `argument`
    more_turns_hard = 109,  ///< like `more_turns`, but only on hard and very hard
};
}  // namespace behaviour

namespace GDAT {

/// The behaviour scripts of enemies, indexed by script number (the eighteenth cell of an enemy's
/// record).
extern const List<BehaviourScript> btl_emy_thk_tbl;
/// The actions of enemies, with their chances: 0 = attack, 1 = flee, 2 = any skill, 3-7 = the skill
/// with index 0-4, 8 and 9 = the first five or first four skills, one after the other, 10 and
/// 11 = the skill with index 3 now and the one with index 4 or 1 next time.
extern const Table<ChanceCode> btl_emy_act_tbl;
/// The targets of enemies, with their chances.
extern const Table<ChanceCode> btl_emy_tag_thk_tbl;

}  // namespace GDAT
}  // namespace seirinki

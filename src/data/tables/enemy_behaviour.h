#pragma once

#include "data/table.h"

namespace seirinki {

/// One line of a behaviour script: when it holds, the enemy acts by it.
struct BehaviourEntry {
    int condition;  ///< a `behaviour::` condition
    int parameter;
    int action;          ///< 0-100 a row of `btl_emy_act_tbl`, above that a `behaviour::` event
    int argument = 0;    ///< speech line or skill id of the event
    int uses = 0;        ///< most uses in a battle, 0 unlimited; events: 0 once, 100 unlimited
    int condition2 = 0;  ///< `behaviour::Further`, 0 none
    int shows = 0;       ///< effect on the enemy that speaks; below 0: on each of the party
};

/// The entries are tried in order; the last one always holds.
struct BehaviourScript {
    int target_row = 0;  ///< row of `btl_emy_tag_thk_tbl`
    Cells<BehaviourEntry> entries = {};
};

/// Rolled from left to right: the first `percent` that a fresh roll of 0-99 stays below wins.
struct ChanceCode {
    int percent;
    int code;
};

namespace behaviour {
enum Condition {
    always = 0,
    hp_below = 1,           ///< own HP at most ... percent
    every_turns = 2,        ///< own turn count is a multiple of ...
    allies_at_most = 4,     ///< living enemies
    same_kind = 5,          ///< able enemies of its own kind, at least
    member_fallen = 6,      ///< events: somebody fell; 6 = everybody
    member_present = 7,     ///< events: this character fights
    hp_below_turn = 8,      ///< as 1, events only at its own turn
    turn_is = 9,            ///< own turn count
    fallen_for = 10,        ///< an ally has been down for ... turns
    mirrors_at_least = 11,  ///< events: members who throw attacks back
    allies_at_least = 13,   ///< living enemies
    somebody_able = 14,     ///< 1: one of them isn't paralysed or a rock; 0 always holds
    skill_count = 15,
    battle_turn = 16,  ///< events: the battle's turn count
    odd_turn = 17,
    stock_at_least = 18,     ///< its energy stock
    odd_turn_count = 19,     ///< the ...th odd turn
    before_skill = 20,       ///< events: this skill is its next action
    before_great_blow = 21,  ///< events: one of them has gathered strength and strikes next
};
/// What has to hold as well.
enum Further {
    weakened = 1,      ///< itself
    party_has_hp = 2,  ///< somebody whose most HP isn't 1
    friends_need_cure = 3,
    skill_out_of_turn = 4,  ///< it can be one
    ailing = 5,             ///< itself
    unlinked = 6,
    party_targeted = 7,
    even_turn = 8,
};
enum Event {
    speak = 101,            ///< says the line in `argument`
    cast_now = 103,         ///< uses the skill in `argument` out of turn
    speak_in_turn = 104,    ///< the lines that open this battle, `fast_msg_tbl`
    speak_of_battle = 105,  ///< its own line for this battle, `msg_tbl_idx_tbl`
    more_turns = 106,       ///< acts several times in a row
    double_action = 107,    ///< two actions
    use_skill = 108,        ///< uses the skill in `argument`
    more_turns_hard = 109,  ///< as 106 on hard and very hard
};
}  // namespace behaviour

namespace GDAT {

/// By script number, the eighteenth cell of an enemy's record.
extern const List<BehaviourScript> btl_emy_thk_tbl;
/// What an enemy does: 0 attack, 1 flee, 2 any skill, 3-7 skill 0-4, 8 and 9 skills in turn,
/// 10 and 11 skill 3 and then skill 4 or 1.
extern const Table<ChanceCode> btl_emy_act_tbl;
/// Whom an enemy aims at.
extern const Table<ChanceCode> btl_emy_tag_thk_tbl;

}  // namespace GDAT
}  // namespace seirinki

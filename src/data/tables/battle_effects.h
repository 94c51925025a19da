#pragma once

#include "data/table.h"
#include "data/tables/points.h"

namespace seirinki::GDAT {

/// By animation parameter of a party model: its name, and how it is set (0 = once, as a trigger,
/// 1 = on and off, 2 = never).
extern const List<std::string_view> anime_name_tbl;
extern const List<int> anime_type_tbl;

// Normal attacks, by character.
extern const List<int> nor_atk_efe_no_tbl;  ///< hit effect
extern const List<int> mov_efe_no;   ///< effect while the attacker runs to its target, -1 none
extern const Table<int> norAtkWait;  ///< cell 0: frames of the attack

extern const List<int> nonHitCountUpDamFlg;  ///< kinds of damage that the hit counter ignores
extern const List<int> hitDamageBonus;
extern const List<Point2> multi_dam_pos;  ///< offsets of the damage numbers of several hits
extern const Table<int> anime_link_tbl;   ///< by chain of effects: {effect, frame} pairs, then -1

/// Frames before the first of several prizes appears, by row of `anime_link_tbl`.
extern const List<int> gatya_efe_wait_tbl;

// Not used yet: everything below.
/// Where faces slide in when several members act together.
extern const Table<int> btlCutinEfePosX;
extern const Table<int> btlCutinEfeID;  ///< the effects behind these faces
/// Effects for a resonance between party members, which the game doesn't have.
extern const Table<int> resonionMoveEfeID;
/// By number of hits: how many frames before the end of a normal attack each hit lands. Unused,
/// because the effects define these times.
extern const Table<int> norAtkDamageTiming;
extern const List<Point2> renkeiHoseiPos;  ///< x and z of each follow-up attacker beside the target
/// Effects to keep loaded, if loading ever takes too long.
extern const List<int> liteParticleTbl;

}  // namespace seirinki::GDAT

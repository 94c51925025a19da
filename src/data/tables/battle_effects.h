#pragma once

#include "data/table.h"
#include "data/tables/places.h"

namespace seirinki::GDAT {

/// By animation parameter of a party model: name, and 0 trigger, 1 switch, 2 left alone.
extern const List<std::string_view> anime_name_tbl;
extern const List<int> anime_type_tbl;

// Normal attacks, by character.
extern const List<int> nor_atk_efe_no_tbl;  ///< hit effect
extern const List<int> mov_efe_no;          ///< effect while closing in, -1 none
extern const Table<int> norAtkWait;         ///< cell 0: frames of the attack

extern const List<int> nonHitCountUpDamFlg;  ///< damage kinds that don't feed the hit counter
extern const List<int> hitDamageBonus;
extern const List<Place2> multi_dam_pos;  ///< spread of the numbers of a multi-hit
extern const Table<int> anime_link_tbl;   ///< {effect, frame} pairs, ends with -1

// Materials of the party's models.

/// Frames before the first of several drawn prizes, by row of `anime_link_tbl`.
extern const List<int> gatya_efe_wait_tbl;

// Nobody asks for these yet; each says what it is for.
extern const Table<int> btlCutinEfePosX;    ///< where faces slide in when several act together
extern const Table<int> btlCutinEfeID;      ///< the effects behind them
extern const Table<int> resonionMoveEfeID;  ///< what flies between members who answer each other
/// Frames left when each hit of a blow lands; effects tell it themselves.
extern const Table<int> norAtkDamageTiming;
extern const List<Place2> renkeiHoseiPos;  ///< x and z of each follow-up attacker beside the target
extern const List<int> liteParticleTbl;  ///< effects kept ready, should loading one ever take time

}  // namespace seirinki::GDAT

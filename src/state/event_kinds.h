#pragma once

// What runs on a map, by its number in `place::event_kind`. The program that all maps share
// (content/scripts/000_common.script) has lines for each.

namespace seirinki::event_kind {

enum : int {
    talk = 4,
    box = 13,
    hint = 15,
    entry = 22,  ///< a map was entered
    boards_ship = 26,
    leaves_ship = 27,
    boards_airship = 28,
    leaves_airship = 29,
    lands_airship = 30,
    inn = 31,   ///< a counter with two answers; others have four
    news = 39,  ///< what a pop-up tells
    shoes = 40,
    calls_third = shoes,  ///< the third vehicle, which no map has
    boards_third = 41,
    contact = 62,  ///< somebody has walked into the party
};

}  // namespace seirinki::event_kind

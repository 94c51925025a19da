#pragma once

// The kinds of events on a map, as stored in `place::event_kind`. The script that all maps share
// (content/scripts/000_common.script) handles each kind.

namespace seirinki::event_kind {

enum : int {
    talk = 4,
    box = 13,
    hint = 15,
    entry = 22,  ///< the party has entered a map
    boards_ship = 26,
    leaves_ship = 27,
    boards_airship = 28,
    leaves_airship = 29,
    lands_airship = 30,
    inn = 31,   ///< the counter of an inn, which offers two answers; other counters offer four
    news = 39,  ///< shows the text of a pop-up
    shoes = 40,
    calls_third = shoes,  ///< calls the third vehicle; no map uses it
    boards_third = 41,
    contact = 62,  ///< a character has walked into the party
};

}  // namespace seirinki::event_kind

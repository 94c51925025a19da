#pragma once

#include "state/game_lib.h"
#include "state/save_map.h"

namespace seirinki {

/// What a map's script remembers for the whole game: events that were seen, people who are gone.
/// `bake` numbers what the script names. S[10160-10999], 384 bits a map.
inline constexpr PlaceList scene_marks = place::bits16(10160, 840);

inline Place scene_mark(const GameLib& app, int mark) {
    constexpr int kOfAMap = 384;
    return scene_marks[get(app, place::map) * kOfAMap + mark];
}

}  // namespace seirinki

#pragma once

#include "field/actors/behaviour.h"

namespace seirinki {
struct GameLib;

/// The description of a character in the event data of a map, or of a treasure box in the table of
/// boxes.
struct CharacterRecord {
    static constexpr int kBytes = 20;
    static constexpr int kFrontal = 15;  ///< as `facing`: looks down, and never turns to the party
    static constexpr int kPlays = 0x80;  ///< bit of byte 13: is only there for one scene

    int x = 0, y = 0;  ///< in cells
    int image = 0;
    int facing = 3;
    int type = 0;
    int movement = movement::stands;
    bool stands_apart = false;  ///< stands on the map even while travelling with the party
    int special = 0;  ///< 1 and 2: talks across a table; 3: can be carried; for a box its number
    int width = 1, height = 1;     ///< of the body, in cells
    int shift_x = 0, shift_y = 0;  ///< in dots; above 100: less 100, and only the picture moves
    int lower = 0;                 ///< dots by which the picture is lowered, for sitting characters
    int behaviour = 0;             ///< bits of `bearing`
    int box_place = 0;
    int opacity = 0;  ///< percent; 0 means full, 1 invisible; 100 more: without a shadow
    int event = 255;  ///< 255 for none
    int turn = 0;     ///< quarter turns and mirroring; from 10 on a size in percent
};

/// Reads the record at a position of the event script.
CharacterRecord read_character(const GameLib& app, int at);

/// Makes a character in a slot. False when it is only a picture on the map, which takes no slot.
bool gchr_Chara(GameLib& app, int num, const CharacterRecord& record);

/// Create and remove the people and things that scripts change while the party is on the map.
void sub_mst_make_ctrl(GameLib& app);
void sub_obj_make_ctrl(GameLib& app);

}  // namespace seirinki

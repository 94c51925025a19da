#pragma once

#include "field/actors/behaviour.h"

namespace seirinki {
struct GameLib;

/// How the event data of a map describes a character, or the table of treasure boxes a box.
struct CharacterRecord {
    static constexpr int kBytes = 20;
    static constexpr int kFrontal = 15;  ///< facing: down, and never turning to a talker
    static constexpr int kPlays = 0x80;  ///< bit of byte 13: is there for one scene

    int x = 0, y = 0;  ///< in cells
    int image = 0;
    int facing = 3;
    int type = 0;
    int movement = movement::stands;
    bool stands_apart = false;  ///< is on the map even while travelling with the party
    int special = 0;  ///< 1 and 2: talks across a table; 3: can be carried; number of a box
    int width = 1, height = 1;     ///< of the body, in cells
    int shift_x = 0, shift_y = 0;  ///< dots; above 100, less 100 and only as it is drawn
    int lower = 0;                 ///< dots, as it is drawn: who sits
    int behaviour = 0;             ///< bits of `bearing`
    int box_place = 0;
    int opacity = 0;  ///< percent; 1 unseen, 0 full; 100 more without a shadow
    int event = 255;  ///< 255 for none
    int turn = 0;     ///< quarter turns and mirroring; from 10 on a size in percent
};

/// Reads the record at a position of the event script.
CharacterRecord read_character(const GameLib& app, int at);

/// Makes a character in a slot. False when it is only a picture on the map, which takes no slot.
bool gchr_Chara(GameLib& app, int num, const CharacterRecord& record);

/// People and things that scripts bring and take away while one is on the map.
void sub_mst_make_ctrl(GameLib& app);
void sub_obj_make_ctrl(GameLib& app);

}  // namespace seirinki

#pragma once

#include "field/actors/behaviour.h"
#include "field/actors/directions.h"

namespace seirinki {
struct GameLib;

/// The description of a character in a map's event data, or of a treasure box in the table of
/// boxes.
struct CharacterRecord {
    static constexpr int kBytes = 20;
    static constexpr int kAlwaysFacesDown = 15;  ///< `facing` value: looks down and never turns
    static constexpr int kOneSceneFlag = 0x80;   ///< bit of byte 13: only on the map for one scene

    int x = 0, y = 0;  ///< in cells
    int image = 0;
    int facing = facing::down;
    int type = 0;
    int movement = movement::stationary;
    bool is_always_on_map = false;  ///< on the map even while this person travels with the party
    /// 1 and 2 = talks across a table, 3 = can be carried, 4 = partner (pair.h); for a treasure
    /// box, its index in `tbox_data`
    int special = 0;
    int width = 1, height = 1;     ///< size of the body, in cells
    int shift_x = 0, shift_y = 0;  ///< in pixels; above 100: subtract 100, moves only the picture
    int picture_drop = 0;  ///< pixels by which the picture is lowered, for sitting characters
    int traits = 0;        ///< bits of `trait`
    int box_location = 0;
    int opacity = 0;  ///< percent; 0 = opaque, 1 = invisible; add 100 for no shadow
    int event = 255;  ///< 255 for none
    int turn = 0;     ///< quarter turns, + 4 for a mirrored picture
    int size = 100;   ///< percent
};

/// Reads the record at a position in the event script.
CharacterRecord read_character(const GameLib& app, int record_offset);

/// Creates a character in a slot. If the record is only a picture on the map, which doesn't take a
/// slot, adds the picture and returns false.
bool gchr_Chara(GameLib& app, int num, const CharacterRecord& record);

/// Create and remove the characters in slots that are reserved for monsters and for objects. These
/// functions do nothing at present, because no script fills the lists `makMstIdx` and `makObjIdx`.
void sub_mst_make_ctrl(GameLib& app);
void sub_obj_make_ctrl(GameLib& app);

}  // namespace seirinki

#pragma once

#include <array>
#include <string>

#include "state/types.h"

// Small structs that the engine object stores many of.

namespace seirinki {

/// A character that is about to be drawn on a layer of the map.
struct ChrSpr {
    int x = 0, y = 0;  ///< map position in pixels
    int sprno = 0;     ///< image number
    int muki = 0;      ///< direction
    int alpha = 0;
    int type = 0;  ///< type 3 also blocks its cell
    int map_high = 0;
    int layer = 0;
};

/// A rectangle of cells where one path crosses above another.
struct MLCData {
    int mapX = 0, mapY = 0, sizX = 0, sizY = 0;
    int height = 0;

    constexpr bool IsOn(int mx, int my) const {
        return mapX <= mx && mx < mapX + sizX && mapY <= my && my < mapY + sizY;
    }
};

/// A rail between two cells, on which the player slides back and forth.
struct RailMoveData {
    RailMoveData(int number, int from_x, int from_y, int to_x, int to_y);

    int num;
    int mapX, mapY, dstX, dstY;
    int64_t keyF = 0, keyB = 0;  ///< keys that move the player forward and back
    int vecF = -1, vecB = -1;    ///< directions of moving forward and back
    Vec2 src, dst;               ///< both ends, in pixels
    float dist;

    constexpr bool IsOn(int mx, int my) const { return mx == mapX && my == mapY; }
};

/// An entry of the version text: a label and its numbers.
struct VersionData {
    std::string label;
    std::array<int, 16> value{};
    int value_cnt = 0;

    /// Removes the label and resets the count. The old numbers stay in `value` until new ones are
    /// stored.
    void clear() {
        value_cnt = 0;
        label.clear();
    }
};

/// Offset of a group of keys on the screen.
struct KeyOfs {
    int16_t ofsX = 0, ofsY = 0;
};

/// How a map appears when the party enters it.
enum class EMapInEveTyp : int8_t { Null, FadeOut, FadeOutHideName, HidePlayer };

/// Phases of a floating character.
enum class PhaseGchrFloating : int8_t { Stop, Start, Active, End, Down, Pause };

}  // namespace seirinki

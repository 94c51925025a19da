#pragma once

#include <array>
#include <string>

#include "state/types.h"

// Small records of which the engine object holds many.

namespace seirinki {

/// A character waiting to be drawn on a layer of the map.
struct ChrSpr {
    int x = 0, y = 0;  ///< in dots of the map
    int sprno = 0;     ///< picture
    int muki = 0;      ///< facing
    int alpha = 0;
    int type = 0;  ///< kind 3 also blocks its cell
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

/// A rail between two cells, on which the player slides to and fro.
struct RailMoveData {
    RailMoveData(int number, int from_x, int from_y, int to_x, int to_y);

    int num;
    int mapX, mapY, dstX, dstY;
    int64_t keyF = 0, keyB = 0;  ///< keys that move forward and back
    int vecF = -1, vecB = -1;    ///< facings forward and back
    Vec2 src, dst;               ///< the ends in dots
    float dist;

    constexpr bool IsOn(int mx, int my) const { return mx == mapX && my == mapY; }
};

/// An entry of the version text: a label and its numbers.
struct VersionData {
    std::string label;
    std::array<int, 16> value{};
    int value_cnt = 0;

    /// Removes the label and the count. The old numbers stay until new ones are stored.
    void clear() {
        value_cnt = 0;
        label.clear();
    }
};

/// Moves a group of keys on the screen.
struct KeyOfs {
    int16_t ofsX = 0, ofsY = 0;
};

/// How a map appears when the player comes in.
enum class EMapInEveTyp : int8_t { Null, FadeOut, FadeOutHideName, HidePlayer };

/// Steps of a character that floats.
enum class PhaseGchrFloating : int8_t { Stop, Start, Active, End, Down, Pause };

}  // namespace seirinki

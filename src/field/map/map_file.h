#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "common/number_types.h"
#include "field/actors/directions.h"

namespace seirinki {
struct GameLib;

inline constexpr int kMaxMapSize = 300;  ///< the largest width and height of a map, in cells

/// Kinds of map files.
enum MapFileKind : int {
    kBaseLayer,
    kExtraLayer,
    kUpperLayer,
    kScrollStops,
    kWarps,
    kEncounters,
    kHeights,
    kExtraLayer2 = 8,
    kCrossings,
    kCrossingLayer,
    kCrossingLayer2,
    kBasePatterns = 13,
    kExtraPatterns,
    kUpperPatterns,
    kExtraPatterns2,
    kCrossingPatterns,
    kCrossingPatterns2,
    kBoxCells,
    kMapEffects,  ///< lights, rails, travelling floors and falls
};

/// Reads a map file value by value, little-endian. Past its end every value is 0.
class MapFile {
  public:
    MapFile() = default;
    explicit MapFile(std::vector<std::int8_t> bytes) : bytes_(std::move(bytes)) {}

    /// Whether the file exists and isn't empty.
    bool exists() const { return bytes_.size() >= 2; }
    std::size_t bytes_left() const { return bytes_.size() - at_; }
    std::span<const std::int8_t> remaining_bytes() const { return std::span(bytes_).subspan(at_); }

    int u8() { return bytes_left() ? static_cast<std::uint8_t>(bytes_[at_++]) : 0; }
    int u16() {
        const int low = u8();
        return low | u8() << 8;
    }
    int i16() { return static_cast<std::int16_t>(u16()); }

  private:
    std::vector<std::int8_t> bytes_;
    std::size_t at_ = 0;
};

/// Returns the map's file of this kind. If the map has none, `exists()` is false for the result.
MapFile map_data_read(const GameLib& app, MapFileKind kind, MapId map);
/// Returns the kind of terrain of each of the map's tiles (see field/actors/terrain.h).
MapFile read_terrain_kinds(const GameLib& app, MapId map);

/// Returns the number of the map whose files are loaded for `map`. Some maps are replaced by others
/// later in the story.
int MapFileIdxChgChk(const GameLib& app, MapId map);

}  // namespace seirinki

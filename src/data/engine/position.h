#pragma once

namespace seirinki {

/// A position in whole cells or pixels.
struct Position {
    int x;
    int y;
    bool operator==(const Position&) const = default;
};

}  // namespace seirinki

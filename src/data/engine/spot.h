#pragma once

namespace seirinki {

/// A position in whole cells or pixels.
struct Spot {
    int x;
    int y;
    bool operator==(const Spot&) const = default;
};

}  // namespace seirinki

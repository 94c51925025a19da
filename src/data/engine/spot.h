#pragma once

namespace seirinki {

/// A place in whole cells or dots.
struct Spot {
    int x;
    int y;
};

}  // namespace seirinki

#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "state/types.h"

namespace seirinki {
struct GameLib;

// Named elements that move, grow, fade and change colour over time. They draw nothing themselves:
// the code that requested an element reads its values in every frame and draws with them.

struct ImgCtrl {
    std::string name;  ///< empty while the element is unused
    Vec2 pos{0};
    Vec2 sca{100};  ///< percent, or a size
    Colour color{1, 1, 1, 1};
    int alpDst = 100;  ///< opacity in percent at the end of the movement

    std::uint32_t GetRGBA() const;  ///< 0xAARRGGBB
};

/// The values at which an element shall arrive: `alp` is percent, `rgb` 0xRRGGBB.
struct ImgGoal {
    Vec2 pos{0};
    Vec2 sca{100};
    int alp = 100;
    int rgb = 0xffffff;
};

/// Moves the element `name` to `goal` within `time` seconds, first fast and then slower. A new
/// element has the goal's values at once. Sixteen elements can be in use; requests for more are
/// ignored.
void reqImgCtrl(GameLib& app, std::string_view name, const ImgGoal& goal, float time);

/// Returns the element of this name, or null when there is none.
const ImgCtrl* getClassImgCtrl(const GameLib& app, std::string_view name);
void offImgCtrl(GameLib& app, std::string_view name);

/// Moves all elements on; called once a frame.
void execImgCtrl(GameLib& app);

// Nobody calls these yet; each says what it is for.

void initImgCtrl(GameLib& app);  ///< frees all elements

}  // namespace seirinki

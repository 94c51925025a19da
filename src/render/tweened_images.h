#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "state/types.h"

namespace seirinki {
struct GameLib;

// Named elements that move, grow, fade and change colour over time. They draw nothing: whoever
// asked for one reads it in every frame and draws with what it finds.

struct ImgCtrl {
    std::string name;  ///< empty while it is free
    Vec2 pos{0};
    Vec2 sca{100};  ///< percent, or a size
    Colour color{1, 1, 1, 1};
    int alpDst = 100;  ///< opacity in percent at the end of its way

    std::uint32_t GetRGBA() const;  ///< 0xAARRGGBB
};

/// Where an element shall go: `alp` is percent, `rgb` 0xRRGGBB.
struct ImgGoal {
    Vec2 pos{0};
    Vec2 sca{100};
    int alp = 100;
    int rgb = 0xffffff;
};

/// Sends the element `name` there within `time` seconds, first fast and then slower. A new element
/// is there at once. Sixteen can be in use; further ones are ignored.
void reqImgCtrl(GameLib& app, std::string_view name, const ImgGoal& goal, float time);

/// None when there is no element of this name.
const ImgCtrl* getClassImgCtrl(const GameLib& app, std::string_view name);
void offImgCtrl(GameLib& app, std::string_view name);

/// Moves all elements on; once a frame.
void execImgCtrl(GameLib& app);

// Nobody calls these yet; each says what it is for.

void initImgCtrl(GameLib& app);  ///< frees all

}  // namespace seirinki

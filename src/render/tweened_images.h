#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "state/types.h"

namespace seirinki {
struct GameLib;

// Named sets of animated values (position, size, opacity and colour). They don't draw anything: the
// code that requested an element reads its values in every frame and uses them for drawing.

struct ImgCtrl {
    std::string name;  ///< empty while the element is unused
    Vec2 pos{0};
    Vec2 sca{100};  ///< scale, usually in percent
    Colour color{1, 1, 1, 1};
    int alpDst = 100;  ///< opacity in percent at the end of the movement

    std::uint32_t GetRGBA() const;  ///< 0xAARRGGBB
};

/// The target values of an element. `alp` is in percent, `rgb` is 0xRRGGBB.
struct ImgTarget {
    Vec2 pos{0};
    Vec2 sca{100};
    int alp = 100;
    int rgb = 0xffffff;
};

/// Animates the element `name` to `target` within `time` seconds, slowing down towards the end. A
/// new element gets the values of `target` immediately. Sixteen elements can be in use; requests
/// for more are ignored.
void reqImgCtrl(GameLib& app, std::string_view name, const ImgTarget& target, float time);

/// Returns the element with this name, or null if there is none.
const ImgCtrl* getClassImgCtrl(const GameLib& app, std::string_view name);
void offImgCtrl(GameLib& app, std::string_view name);

/// Advances all elements. Call once per frame.
void execImgCtrl(GameLib& app);

// Not called yet: the function below.

void initImgCtrl(GameLib& app);  ///< frees all elements

}  // namespace seirinki

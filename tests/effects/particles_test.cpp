/*
 * Places one particle object for each look in a grid and compares the picture after thirteen
 * frames with a kept one.
 */
#include "effects/particles.h"

#include <gtest/gtest.h>

#include "render/shapes.h"
#include "runtime/texture.h"
#include "support/kept_picture.h"
#include "support/screen.h"

using namespace seirinki;

/// Every look a moment after it has begun.
TEST(Particles, LookTheirParts) {
    Screen screen;
    const auto grains = std::make_shared<rt::Texture>(draw_grains(), rt::Filter::smooth);
    int i = 0;
    for (const EffectLook& look : all_looks()) {
        rt::Object& object = screen.machine.scene.create(look.name);
        object.set_layer(1);
        // Eight looks share a row: the one with i = 9 stands at x = 70 + 142 = 212 and y = 90 +
        // 160 = 250.
        object.set_position({70 + i % 8 * 142, 90 + i / 8 * 160, 100});
        object.set_scale({55, -55, 55});  // y runs downwards here
        object.add<Particles>(look, grains);
        ++i;
    }
    rt::Image seen;
    for (int frame = 0; frame < 13; ++frame) {
        fillRectRGB(screen.app, 0, 0, 1136, 640, 0xff304868u);
        seen = screen.show();
    }
    expect_picture("effects", "looks", seen);
}

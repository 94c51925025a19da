/*
 * Renders small scenes without a window and checks single pixels of the result. The `Drawing`
 * fixture gives each test a new machine; a test adds cameras and quads by layer number, changes
 * their materials, meshes or order, and calls `render_frame`, which runs one frame and reads the
 * picture back. World units equal pixels, so a quad's rectangle tells which pixels it covers.
 * Several tests render more than once, to find state that wrongly survives a change or gets lost
 * between frames.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <utility>
#include <vector>

#include "runtime/camera.h"
#include "runtime/machine.h"
#include "runtime/renderer.h"
#include "support/paths.h"

using rt::Colour;
using rt::Image;
using rt::Rgba8;

namespace {

constexpr Rgba8 kRed{255, 0, 0, 255}, kGreen{0, 255, 0, 255}, kBlue{0, 0, 255, 255},
    kBlack{0, 0, 0, 255};

/// A machine of 40 × 40 pixels whose camera shows x and y from 0 to 40, y down.
struct Drawing : testing::Test {
    rt::Machine machine{{.width = 40, .height = 40, .headless = true}};

    // The layer number is also the camera's depth and mask bit, so a higher layer is painted
    // later. The camera for layer 1 clears the colours; the others clear depth alone and so keep
    // what is already painted.
    rt::Camera& add_camera(int layer) {
        rt::Object& object = machine.scene.create("camera");
        object.set_position({20, 20, 100});
        // A half turn about the x axis, so that the camera looks from z 100 towards lower z with y
        // down. Objects with a higher z are therefore nearer.
        object.set_rotation(rt::Quat(0, 1, 0, 0));
        rt::Camera& camera = object.add<rt::Camera>();
        camera.orthographic = true;
        camera.size = 20;
        camera.depth = static_cast<float>(layer);
        camera.mask = 1u << layer;
        camera.clear = layer == 1 ? rt::Camera::Clear::colour : rt::Camera::Clear::depth;
        return camera;
    }

    rt::MeshRenderer& add_quad(int layer, const rt::Rect& r, const char* shader,
                               Colour colour = {}) {
        rt::Object& object = machine.scene.create("quad");
        object.set_layer(layer);
        rt::MeshRenderer& renderer = object.add<rt::MeshRenderer>();
        renderer.mesh = std::make_shared<rt::Mesh>();
        // The corners run from the upper left through the upper right to the lower left. The
        // texture's v is 1 at the upper edge, because v increases upwards while y increases
        // downwards; otherwise pictures would stand on their heads.
        renderer.mesh->vertices = {{{r.x, r.y, 0}, {0, 1}, colour},
                                   {{r.x + r.w, r.y, 0}, {1, 1}, colour},
                                   {{r.x + r.w, r.y + r.h, 0}, {1, 0}, colour},
                                   {{r.x, r.y + r.h, 0}, {0, 0}, colour}};
        renderer.mesh->add_quad_indices(0);
        renderer.mesh->submeshes = {{0, 6}};
        renderer.materials = {std::make_shared<rt::Material>(shader)};
        return renderer;
    }

    Image render_frame() {
        machine.run_frame();
        return machine.capture();
    }
};

}  // namespace

TEST_F(Drawing, LaterCamerasPaintOverEarlierOnes) {
    // The cameras are added in reverse, so that the result can't come from the order of creation;
    // their depth has to decide.
    add_camera(2);
    add_camera(1);
    add_quad(2, {10, 0, 10, 10}, "db0bi0", {0, 1, 0, 1});
    add_quad(1, {0, 0, 20, 20}, "db0bi0", {1, 0, 0, 1});
    add_quad(3, {0, 0, 40, 40}, "db0bi0");
    const Image seen = render_frame();
    EXPECT_EQ(seen.at(5, 5), kRed);
    EXPECT_EQ(seen.at(15, 5), kGreen);
    EXPECT_EQ(seen.at(15, 15), kRed);
    EXPECT_EQ(seen.at(30, 30), kBlack) << "no camera shows layer 3, so it shouldn't be drawn";
}

TEST_F(Drawing, TexturesStandUprightAndCanBeRead) {
    add_camera(1);
    Image image(2, 2);
    image.pixels = {kRed, kGreen, kBlue, {255, 255, 255, 128}};
    auto texture = std::make_shared<rt::Texture>(image, rt::Filter::nearest);
    add_quad(1, {0, 0, 40, 40}, "db0bi1co0").materials[0]->set_texture(texture);
    Image seen = render_frame();
    EXPECT_EQ(seen.at(5, 5), kRed);
    EXPECT_EQ(seen.at(35, 5), kGreen);
    EXPECT_EQ(seen.at(5, 35), kBlue);
    // White with opacity 128 over the black background gives 255 × 128 / 255 = 128 in each
    // channel. Reading the texture back must still return the original pixel, not this blended
    // one.
    EXPECT_EQ(seen.at(35, 35), (Rgba8{128, 128, 128, 255}));
    EXPECT_EQ(texture->read().pixels, image.pixels);
}

TEST_F(Drawing, MeshPartsAreBlendedInOrder) {
    add_camera(1);
    rt::MeshRenderer& renderer = add_quad(1, {0, 0, 40, 40}, "db0bi0", {0.5f, 0, 0, 1});
    // All three parts use the same six indices and so cover the same pixels. The first paints red
    // 0.5, the second adds another 0.5, and the third has no material and must be skipped. Full
    // red proves that both visible parts were drawn.
    renderer.mesh->submeshes = {{0, 6}, {0, 6}, {0, 6}};
    renderer.materials.push_back(std::make_shared<rt::Material>("db1bi0"));
    renderer.materials.push_back(nullptr);
    EXPECT_EQ(render_frame().at(1, 1), (Rgba8{255, 0, 0, 255}));
}

TEST_F(Drawing, ImageEffectsApplyToEarlierCameras) {
    struct Dim : rt::ImageEffect {
        bool on_image(const std::shared_ptr<rt::Texture>& source,
                      const std::shared_ptr<rt::Texture>& target) override {
            rt::Material half("copy");
            half.parameters.set("_Color", Colour{0.5f, 0.5f, 0.5f, 1});
            blit(source, target, half);
            return true;
        }
    };
    add_camera(1).object().add<Dim>();
    add_camera(2);
    add_quad(1, {0, 0, 40, 20}, "db0bi0", {1, 0, 0, 1});
    add_quad(2, {20, 0, 20, 40}, "db0bi0", {0, 0, 1, 1});
    const Image seen = render_frame();
    // Half of 255 is 127.5, so rounding in either direction is accepted.
    EXPECT_NEAR(seen.at(5, 5).r, 128, 1);
    // The red quad ends at y 20. If the effect's copy turned the picture upside down, red would
    // appear here.
    EXPECT_EQ(seen.at(5, 35), kBlack);
    EXPECT_EQ(seen.at(35, 5), kBlue);
}

TEST_F(Drawing, CamerasDrawIntoTexturesAndViewports) {
    rt::Camera& first = add_camera(1);
    // Nothing lies on layer 1, so this texture ends up plain green. The first camera has the lower
    // depth and is drawn before the second one shows the texture, so a single frame is enough.
    first.target = rt::Texture::create_render_target(8, 8);
    first.background = {0, 1, 0, 1};
    rt::Camera& second = add_camera(2);
    second.viewport = {0, 0, 0.5f, 0.5f};
    add_quad(2, {0, 0, 40, 40}, "db0bi1co0").materials[0]->set_texture(first.target);
    const Image seen = render_frame();
    // Viewports are measured from the lower left corner, so the quarter {0, 0, 0.5, 0.5} covers
    // pixels with x below 20 and y from 20 in the captured picture, whose y runs down.
    EXPECT_EQ(seen.at(5, 35), kGreen);
    EXPECT_EQ(seen.at(5, 5).g, 0);
    EXPECT_EQ(seen.at(35, 35).g, 0);
}

TEST_F(Drawing, CamerasConvertPositionsBothWays) {
    rt::Camera& flat = add_camera(1);
    rt::Object& object = machine.scene.create("eye");
    object.set_position({0, 2, -10});
    rt::Camera& eye = object.add<rt::Camera>();
    // Screen positions have y upwards, so world y 0, the upper edge for this camera, becomes 40.
    // The third value is the distance from the camera, here 100.
    EXPECT_LT(glm::distance(flat.to_screen({10, 0, 0}), rt::Vec3(10, 40, 100)), 1e-3f);
    EXPECT_GT(eye.to_viewport({1, 2, 0}).x, 0.5f) << "x should increase to the right";
    EXPECT_GT(eye.to_viewport({0, 3, 0}).y, 0.5f) << "y should increase upwards";
    for (const rt::Camera* camera : {&flat, &eye}) {
        const rt::Vec3 point(3, 4, 5);
        EXPECT_LT(glm::distance(camera->screen_to_world(camera->to_screen(point)), point), 1e-3f);
    }
}

TEST_F(Drawing, MasksAreWhiteWithOpacity) {
    add_camera(1).background = {0, 0, 1, 1};
    auto texture = std::make_shared<rt::Texture>(rt::OpacityImage{2, 2, {0, 255, 128, 0}},
                                                 rt::Filter::nearest);
    add_quad(1, {0, 0, 40, 40}, "db0bi1co0", {1, 0, 0, 1}).materials[0]->set_texture(texture);
    const Image seen = render_frame();
    EXPECT_EQ(seen.at(5, 5), kBlue);
    EXPECT_EQ(seen.at(35, 5), kRed);
    // The mask's 128 lets through 128 of the red and leaves 255 - 128 = 127 of the blue
    // background.
    EXPECT_EQ(seen.at(5, 35), (Rgba8{128, 0, 127, 255}));
}

TEST_F(Drawing, OpacityTexturesCanGrow) {
    // The height of the texture. Graphics memory only contains the rows needed so far.
    constexpr int kHigh = 1000;
    std::vector<rt::OpacityPart> all, new_parts;
    const auto add_part = [&](int y, std::uint8_t upper, std::uint8_t lower) {
        all.emplace_back(0, y, 1, 2, std::vector{upper, lower});
        new_parts.push_back(all.back());
    };
    // The texture asks this function for its parts. With `again` it needs all of them, as when its
    // memory has to be filled anew; otherwise the ones added since the last call are enough.
    // `new_parts` is emptied in both cases, so that no part is delivered twice.
    const auto texture = std::make_shared<rt::Texture>(1, kHigh, [&](bool again) {
        const auto news = std::exchange(new_parts, {});
        return again ? all : news;
    });
    texture->set_filter(rt::Filter::nearest);
    add_camera(1).background = {0, 0, 1, 1};
    rt::MeshRenderer& seen = add_quad(1, {0, 0, 40, 40}, "db0bi1co1", {1, 0, 0, 1});
    seen.materials[0]->set_texture(texture);
    const auto look_at = [&](int y) {  // shows two rows of the picture
        // Vertices 0 and 1 form the upper edge. For y 998 they get v = 1 - 0.998 = 0.002 and the
        // lower ones 0, so two rows fill the 40 pixels, 20 each.
        for (int i = 0; i < 4; ++i)
            seen.mesh->vertices[i].uv.y = 1 - static_cast<float>(i < 2 ? y : y + 2) / kHigh;
        // The mesh has been drawn before, so the renderer must be told that its vertices differ
        // now.
        seen.mesh->mark_changed();
        const Image image = render_frame();
        return std::vector{image.at(20, 5), image.at(20, 35)};
    };
    add_part(0, 255, 0);
    EXPECT_EQ(look_at(0), (std::vector{kRed, kBlue}));
    // The last two rows lie far below the first part, so the memory in use has to grow, and the
    // first part must survive that.
    add_part(998, 0, 255);
    EXPECT_EQ(look_at(998), (std::vector{kBlue, kRed}));
    EXPECT_EQ(look_at(0), (std::vector{kRed, kBlue}))
        << "the earlier part of the picture should still be there";
}

TEST_F(Drawing, TexturesCanBeAssembledFromParts) {
    Image whole(4, 4, kBlack);
    for (const int i : {0, 1}) whole.at(2 + i, 0) = whole.at(2 + i, 1) = kRed;
    for (const int i : {0, 1}) whole.at(i, 2) = whole.at(i, 3) = kGreen;
    const std::vector<std::byte> file = rt::encode_png(whole);
    // Each piece gives x, y, width and height in the file, then its place in the texture. The
    // green square at (0, 2) moves to the left half and the red one at (2, 0) to the right half;
    // the black rest of the file is left out.
    const auto texture = std::make_shared<rt::Texture>(
        [&](std::size_t) { return file; }, 4, 2,
        std::vector<rt::ImagePiece>{{0, 2, 2, 2, 0, 0}, {2, 0, 2, 2, 2, 0}});
    texture->set_filter(rt::Filter::nearest);
    EXPECT_EQ(texture->read().at(0, 0), kGreen);
    add_camera(1);
    add_quad(1, {0, 0, 40, 40}, "db0bi1co0").materials[0]->set_texture(texture);
    // The second round draws after the memory was freed, so it passes only if the texture loads
    // and assembles its pieces again.
    for (int time = 0; time < 2; ++time) {
        const Image seen = render_frame();
        EXPECT_EQ(seen.at(5, 5), kGreen);
        EXPECT_EQ(seen.at(35, 35), kRed);
        EXPECT_TRUE(texture->release_memory())
            << "the texture should be able to free its memory and be loaded again";
    }
}

TEST_F(Drawing, AreaWithoutCameraIsCleared) {
    rt::Camera& only = add_camera(1);
    only.background = {1, 0, 0, 1};
    EXPECT_EQ(render_frame().at(35, 35), kRed);
    // The frame before has painted everything red. The right half now belongs to no camera, so old
    // red would remain there if the area weren't cleared.
    only.viewport = {0, 0, 0.5f, 1};
    const Image seen = render_frame();
    EXPECT_EQ(seen.at(5, 35), kRed);
    EXPECT_EQ(seen.at(35, 35), (Rgba8{0, 0, 0, 255}));
}

TEST_F(Drawing, SolidObjectsHideThoseBehind) {
    rt::Camera& eye = add_camera(1);
    eye.far = 1000;
    const auto solid = [&](float depth, Colour colour) {
        rt::MeshRenderer& renderer = add_quad(1, {0, 0, 40, 40}, "model", colour);
        renderer.object().set_position({0, 0, depth});  // the camera stands at 100
        return &renderer;
    };
    // The red square is nearer, so it hides the blue one, although the blue one's higher order
    // alone would draw it later.
    solid(50, {1, 0, 0, 1});
    solid(10, {0, 0, 1, 1})->sort_order = 1;
    EXPECT_EQ(render_frame().at(5, 5), kRed);
    EXPECT_EQ(render_frame().at(5, 5), kRed) << "the second frame should look the same";
}

TEST_F(Drawing, GroupsAreDrawnAsOneObject) {
    add_camera(1);
    // Blue belongs to the group behind, so red hides it, though blue's own order is the highest.
    rt::Object& behind = machine.scene.create("behind");
    // Seen from outside, the whole group counts with its own order, which is below red's 1. The
    // orders of its members matter only among themselves: there blue's 9 puts it over green, as
    // the right half shows.
    behind.add<rt::SortGroup>();
    rt::MeshRenderer& blue = add_quad(1, {0, 0, 40, 40}, "db0bi0", {0, 0, 1, 1});
    blue.sort_order = 9;
    blue.object().set_parent(&behind);
    rt::MeshRenderer& green = add_quad(1, {0, 0, 40, 40}, "db0bi0", {0, 1, 0, 1});
    green.object().set_parent(&behind);
    rt::MeshRenderer& red = add_quad(1, {0, 0, 20, 40}, "db0bi0", {1, 0, 0, 1});
    red.sort_order = 1;
    const Image seen = render_frame();
    EXPECT_EQ(seen.at(5, 5), kRed);
    EXPECT_EQ(seen.at(35, 5), kBlue);
}

TEST_F(Drawing, LampsLightNearbyModels) {
    add_camera(1);
    machine.scene.ambient = {0.2f, 0.2f, 0.2f, 1};
    add_quad(1, {0, 0, 10, 10}, "model");
    add_quad(1, {0, 0, 10, 10}, "model").object().set_position({30, 0, 0});
    rt::Light& lamp = machine.scene.create("lamp").add<rt::Light>();
    lamp.colour = {1, 0, 0, 1};
    lamp.range = 20;
    const Image seen = render_frame();
    // Ambient light alone gives 0.2 × 255 = 51. The lamp stands at the origin and adds red to the
    // first quad, but no green. The second quad starts 30 units away, beyond the range of 20, so
    // it keeps 51.
    EXPECT_EQ(seen.at(5, 5).r, 255);
    EXPECT_EQ(seen.at(5, 5).g, 51);
    EXPECT_EQ(seen.at(35, 5).r, 51);
}

TEST_F(Drawing, PartOfATextureCanBeDrawn) {
    add_camera(1);
    Image image(2, 1);
    image.pixels = {kRed, kGreen};
    rt::MeshRenderer& renderer = add_quad(1, {0, 0, 40, 40}, "db0bi1co0");
    renderer.materials[0]->set_texture(std::make_shared<rt::Texture>(image, rt::Filter::nearest));
    // The first two values scale the texture coordinates and the last two shift them. u from 0 to
    // 1 becomes 0.5 to 1, which is the green half; without the override, pixel (5, 5) would be
    // red.
    renderer.overrides.set("_MainTex_ST", rt::Vec4(0.5f, 1, 0.5f, 0));
    EXPECT_EQ(render_frame().at(5, 5), kGreen);
}

TEST_F(Drawing, SmallerTextureCopiesLookTheSame) {
    add_camera(1);
    const rt::Resources resources(assets_folder());
    const rt::PngSource file = [&](std::size_t) {
        return resources.bytes("pictures/set_009", ".png");
    };
    const auto [width, height] = rt::png_size(rt::half_size_png(file(0)));
    // The quad has the size of the halved picture, so the small copy is drawn pixel for pixel and
    // the full one is reduced to half. Both should then look nearly alike.
    rt::MeshRenderer& renderer = add_quad(1, {0, 0, width / 1.0f, height / 1.0f}, "db0bi1co0");
    const auto render_with = [&](bool fine) {
        machine.set_full_size_images(fine);
        // A new texture is made each time, so that it is loaded under the setting just chosen.
        renderer.materials[0]->set_texture(std::make_shared<rt::Texture>(file));
        return render_frame();
    };
    const Image fine = render_with(true), coarse = render_with(false);
    int colourful = 0;
    for (std::size_t i = 0; i < fine.pixels.size(); ++i) {
        const Rgba8 &a = fine.pixels[i], &b = coarse.pixels[i];
        // Counts the pixels that aren't black. Without this, two empty pictures would pass as
        // equal.
        colourful += a != kBlack;
        EXPECT_NEAR(a.r, b.r, 3);
        EXPECT_NEAR(a.b, b.b, 3);
    }
    EXPECT_GT(colourful, 200);
    machine.set_full_size_images(true);  // as when the window grows
    // The material still holds the texture loaded at the small size, so that texture has to
    // replace its own content with the full picture.
    EXPECT_EQ(render_frame().pixels, fine.pixels);
}

TEST_F(Drawing, DimmedGroundFollowsEveryChange) {
    const auto plain = [](Rgba8 colour) {
        Image image(40, 40);
        std::ranges::fill(image.pixels, colour);
        return std::make_shared<rt::Texture>(
            [bytes = rt::encode_png(image)](std::size_t) { return bytes; });
    };
    add_camera(1);
    machine.scene.ambient = {0.2f, 0.2f, 0.2f, 1};
    rt::MeshRenderer& ground = add_quad(1, {0, 0, 40, 40}, "fighter");
    ground.materials[0]->set_texture(plain(kRed));
    rt::Object& walker = add_quad(1, {5, 5, 10, 10}, "db0bi0", {0, 0, 1, 1}).object();
    walker.set_position({0, 0, 1});
    const Rgba8 dark_red{51, 0, 0, 255}, dark_green{0, 51, 0, 255};
    // Several equal frames give anything the renderer keeps of the ground time to come into use.
    // Each change below must then show in the very next frame.
    for (int frame = 0; frame < 4; ++frame) {
        const Image seen = render_frame();
        EXPECT_EQ(seen.at(8, 8), kBlue) << frame;
        EXPECT_EQ(seen.at(30, 30), dark_red) << frame;
    }
    walker.set_position({20, 0, 1});
    // The walker now covers x from 25 to 35, so its old place has to show the ground again.
    EXPECT_EQ(render_frame().at(8, 8), dark_red);
    ground.materials[0]->set_texture(plain(kGreen));
    EXPECT_EQ(render_frame().at(30, 30), dark_green);
    EXPECT_EQ(render_frame().at(30, 30), dark_green);
    machine.scene.ambient = {1, 1, 1, 1};
    EXPECT_EQ(render_frame().at(30, 30), kGreen);
}

/*
 * Draws one night scene from meshes, an animated model, a screen template and a particle effect,
 * and compares two captured frames with stored pictures. `Demonstration` builds the scene in its
 * constructor and gives each layer a camera with the same number as mask bit and depth, so layers
 * 1 to 4 are painted from back to front. The test then runs frames, taps the button, whose
 * callback clones the stars into layer 3, and finally raises `darkness`. The pictures depend on
 * the order and number of these frames.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

#include "runtime/animator.h"
#include "runtime/effect.h"
#include "runtime/model.h"
#include "runtime/particles.h"
#include "runtime/tween.h"
#include "runtime/ui/button.h"
#include "runtime_ui/stage.h"
#include "support/reference_picture.h"

namespace {

constexpr float kWidth = 1136, kHeight = 640;

// The five rows need 5 × 34 + 4 × 4 = 186 units even without padding, more than the list's height
// of 150, so they don't all fit in view. The tap in the test relies on the button's place and
// size.
constexpr const char* kScreen = R"(
    <text name="title" top="28" h="64" size="52" text="星輪の夜" align="centre midline"
          colour="#ffe9b0" outline="0.09 #141a3c" shadow="0.05 -0.06 #00000090"/>
    <scroll name="list" right="40" top="130" w="260" h="150" content="rows">
        <image colour="#101838c0" target="yes"/>
        <column name="rows" spacing="4" padding="12 8 8 8" fits="yes">
            <text w="230" h="34" size="26" text="月の丘"/><text w="230" h="34" size="26" text="風の谷"/>
            <text w="230" h="34" size="26" text="雪の塔"/><text w="230" h="34" size="26" text="砂の海"/>
            <text w="230" h="34" size="26" text="星の泉"/></column></scroll>
    <button name="start" left="60" bottom="40" w="220" h="56">
        <image colour="#c89b3c"/>
        <text size="28" text="星をよぶ" align="centre midline" colour="#141a3c"/></button>)";

constexpr const char* kStars = R"(
particles
  burst 60
  life 0.5 1.2
  speed 60 260
  spread 180
  drag 1.2
  size 14 34
  spin -180 180
  grow 0.6 1 0
  colours ffffffff ffe08aff ff9a4a00
  additive
  sound sounds/se_27 0.1
)";

/// A soft four-pointed star.
std::shared_ptr<rt::Texture> make_star() {
    constexpr int kSize = 64;
    rt::Image image(kSize, kSize);
    for (int y = 0; y < kSize; ++y) {
        for (int x = 0; x < kSize; ++x) {
            const float u = std::abs(x - 31.5f) / 32, v = std::abs(y - 31.5f) / 32;
            // The product u * v stays small along both axes, which forms the four points, while
            // the subtracted sum fades them outwards. At pixel (63, 31) this gives 0.06 / 0.045 -
            // 0.9, about 0.42; halfway along a diagonal the value is negative and is cut to 0.
            const float light = std::clamp(0.06f / (u * v + 0.03f) - (u + v) * 0.9f, 0.0f, 1.0f);
            image.at(x, y) = {255, 255, 255, static_cast<std::uint8_t>(light * 255)};
        }
    }
    return std::make_shared<rt::Texture>(image);
}

/// Darkens the frame, so that it looks like night.
struct Nightfall : rt::ImageEffect {
    float darkness = 0;
    bool on_image(const std::shared_ptr<rt::Texture>& source,
                  const std::shared_ptr<rt::Texture>& target) override {
        rt::Material dim("copy");
        // A default colour is white, so darkness 0 leaves the picture as it is. At 0.7 the factor
        // for red is 1 - 0.7 × 0.75 = 0.475, while blue keeps 0.72.
        dim.parameters.set("_Color", rt::mix({}, {0.25f, 0.3f, 0.6f, 1}, darkness));
        blit(source, target, dim);
        return true;
    }
};

struct Demonstration : TemplateStage {
    rt::Scene& scene = machine.scene;
    rt::Handle<rt::Object> walker;
    rt::ui::Mapper screen;
    Nightfall* night = nullptr;

    Demonstration() {
        flat_camera(1);
        flat_camera(3);
        add_hills(1, 0, 0, {0.05f, 0.07f, 0.2f, 1}, {0.5f, 0.34f, 0.5f, 1});
        add_hills(1, 430, 60, {0.24f, 0.22f, 0.46f, 1}, {0.16f, 0.16f, 0.36f, 1});
        add_hills(3, 540, 30, {0.1f, 0.13f, 0.3f, 1}, {0.04f, 0.05f, 0.14f, 1});
        add_walker();
        screen = open_template(kScreen);
        screen.root()->set_layer_recursively(4);
        screen.root()->get<rt::Camera>()->mask = 1u << 4;
        screen.root()->get<rt::Camera>()->depth = 4;
        screen.get<rt::ui::Button>("start")->on_click.add([this] { spawn_stars(); });
        // The effect sits on camera 3, so it changes what cameras 1 to 3 have drawn, but not the
        // screen, whose camera comes later. `find` relies on the name given by `flat_camera`.
        night = &scene.find("camera 3")->add<Nightfall>();
    }

    /// Adds a flat camera for a layer; all of them show the same 1136 × 640 area, y down.
    void flat_camera(int layer) {
        rt::Object& object = scene.create("camera " + std::to_string(layer));
        object.set_position({kWidth / 2, kHeight / 2, 1000});
        // A half turn about the x axis: the camera looks towards lower z and y points down, while
        // x still increases to the right.
        object.set_rotation(rt::Quat(0, 1, 0, 0));
        rt::Camera& camera = object.add<rt::Camera>();
        camera.orthographic = true;
        camera.size = kHeight / 2;
        camera.far = 2000;
        camera.depth = static_cast<float>(layer);
        camera.mask = 1u << layer;
        if (layer > 1) camera.clear = rt::Camera::Clear::depth;
    }

    /// Adds hills whose outline varies by `height` around `top`, filled down to the lower edge.
    void add_hills(int layer, float top, float height, rt::Colour high, rt::Colour low) {
        rt::Object& object = scene.create("hills");
        object.set_layer(layer);
        rt::MeshRenderer& renderer = object.add<rt::MeshRenderer>();
        renderer.mesh = std::make_shared<rt::Mesh>();
        constexpr int kSteps = 48;
        for (std::uint32_t i = 0; i <= kSteps; ++i) {
            const float x = kWidth * static_cast<float>(i) / kSteps;
            // The product of the sines stays from -1 to 1, so top 430 and height 60 keep the
            // outline between 370 and 490. Height 0 gives a straight edge.
            const float y = top + height * std::sin(x / 170) * std::sin(x / 420 + 1);
            renderer.mesh->vertices.push_back({{x, y, 0}, {}, high});
            renderer.mesh->vertices.push_back({{x, kHeight, 0}, {}, low});
            // Each step adds an upper vertex with an even index and a lower one with an odd index.
            // Two triangles join this pair to the next, so the last of the 49 pairs adds none.
            const std::uint32_t at = i * 2;
            if (i < kSteps)
                renderer.mesh->indices.insert(renderer.mesh->indices.end(),
                                              {at, at + 2, at + 3, at + 3, at + 1, at});
        }
        renderer.mesh->submeshes = {{0, kSteps * 6}};
        renderer.materials = {std::make_shared<rt::Material>("db0bi0")};
    }

    /// Adds a walking figure with a camera of its own, between the two flat layers. The front layer
    /// hides its feet.
    void add_walker() {
        rt::Object& eye = scene.create("lens");
        eye.set_position({0, 0, 10});
        // Facing back along z, this camera sees x increase to the left, so the move from 0.6 to
        // -0.3 below goes rightwards in the picture.
        eye.set_rotation(rt::quat_of_euler({0, 180, 0}));
        rt::Camera& camera = eye.add<rt::Camera>();
        camera.field_of_view = 10;
        camera.depth = 2;
        camera.mask = 1u << 2;
        camera.clear = rt::Camera::Clear::depth;

        const auto model = game_resources.model("models/chr/cha000");
        rt::Object& figure = scene.clone(model->root());
        const auto picture = game_resources.texture("models/chr/texture/cha00");
        for (rt::MeshRenderer* piece : figure.all<rt::MeshRenderer>()) {
            piece->overrides.set("_MainTex", picture);
        }
        figure.set_layer_recursively(2);
        figure.set_position({0.6f, -0.62f, 0});
        figure.set_scale(rt::Vec3(2));
        figure.get<rt::Animator>()->fire("Run_On");
        rt::tweens(figure).move({-0.3f, -0.62f, 0}, 1.5f);
        walker = figure;
    }

    void spawn_stars() {
        rt::Effect effect(kStars, "stars.effect", game_resources);
        rt::Object& stars = scene.clone(effect.root());
        stars.first<rt::Particles>()->material->set_texture(make_star());
        stars.set_layer(3);
        stars.set_position({330, 300, 0});
    }

    void run_frames(int count) {
        for (int i = 0; i < count; ++i) machine.run_frame();
    }
};

float peak_volume(const std::vector<float>& samples) {
    float peak = 0;
    for (const float sample : samples) peak = std::max(peak, std::abs(sample));
    return peak;
}

}  // namespace

/// Everything the runtime offers in one scene.
TEST(Demonstration, MatchesItsReferenceImages) {
    Demonstration show;
    // Recording must start before the first frame, so that the silence check covers the time
    // before the tap.
    show.machine.mixer.record();
    show.run_frames(30);
    EXPECT_EQ(peak_volume(show.machine.mixer.recording()), 0);
    // The middle of the button: 60 + 220 / 2 = 170 from the left and 40 + 56 / 2 = 68 from the
    // bottom.
    show.tap(170, 68);
    show.run_frames(22);
    EXPECT_GT(peak_volume(show.machine.mixer.recording()), 0.01f)
        << "the button should make a sound";
    expect_reference_image("runtime", "demonstration", show.capture_frame());

    show.night->darkness = 0.7f;
    show.run_frames(60);
    expect_reference_image("runtime", "demonstration_faded", show.capture_frame());
}

/*
 * Checks the way of a model from its file to the picture, together with the animators and
 * materials that are read from text beside it. A fixture writes a sample model and its animator
 * into a temporary folder, and the tests load them through the resources, clone them into a scene
 * and step it. Two further tests change the same samples at random and accept either a
 * `std::runtime_error` or a result that can be used without a crash.
 */
#include "runtime/model.h"

#include <gtest/gtest.h>

#include <fstream>
#include <random>
#include <stdexcept>

#include "glb.h"
#include "runtime/animator.h"
#include "runtime/camera.h"
#include "runtime/machine.h"
#include "runtime/renderer.h"
#include "support/temporary_folder.h"

namespace {

// `folder` has to be declared before `resources`, which is built from its path and is destroyed
// before the folder.
struct Models : testing::Test {
    TemporaryFolder folder;
    rt::Resources resources{folder.path()};

    // The folder must exist first, because an `ofstream` creates none. The file's name is the one
    // that the model's extras give as "animator", and the clip `wave` is the name of the model's
    // animation.
    Models() {
        std::filesystem::create_directory(folder / "mon");
        std::ofstream(folder / "mon/waver.animator") << "parameter Wave trigger\n"
                                                        "parameter Still bool 1\n"
                                                        "parameter weapon int\n"
                                                        "state Idle\n"
                                                        "state Wave clip wave note spark arm\n"
                                                        "go Idle Wave when Wave weapon=3\n"
                                                        "go Wave Idle at end fade 0.5\n";
        save("mon/waver.glb", waving_glb());
    }

    // The stream is a temporary, so the file is closed when the statement ends and can be read at
    // once.
    void save(const char* name, const std::vector<std::byte>& bytes) {
        std::ofstream(folder / name, std::ios::binary)
            .write(reinterpret_cast<const char*>(bytes.data()),
                   static_cast<std::streamsize>(bytes.size()));
    }
};

}  // namespace

// The picture shows 6 units on 60 pixels, 10 pixels per unit with the origin at (30, 30). The body
// covers x from -1 to 1, which is pixel 20 to 40, and the arm -2.5 to -1.5, mirrored by nothing
// but the view from the front: pixel 5 to 15.
TEST_F(Models, AreDrawnUprightAndInOrder) {
    rt::Machine machine({.width = 60, .height = 60, .headless = true, .assets = folder.path()});
    rt::Object& eye = machine.scene.create("eye");
    eye.set_position({0, 0, 10});
    // The camera stands at z = 10 and is turned by half a circle to look back at the model.
    eye.set_rotation(rt::quat_of_euler({0, 180, 0}));
    rt::Camera& camera = eye.add<rt::Camera>();
    camera.orthographic = true;
    camera.size = 3;
    const auto model = machine.resources.model("mon/waver");
    ASSERT_TRUE(model);
    EXPECT_EQ(machine.resources.model("mon/waver"), model);
    // Moving the root down by 1 cancels the body's own height of 1, so the body is centred in the
    // picture.
    machine.scene.clone(model->root()).set_position({0, -1, 0});
    machine.run_frame();
    const rt::Image seen = machine.capture();
    // The camera sees the model's front: its right hand, at -x in the file, is on the left of the
    // picture.
    EXPECT_EQ(seen.at(35, 30), (rt::Rgba8{255, 0, 0, 255}));
    // The probes are the middle of the arm, then a point 2 units to the right of the centre and
    // one 2.5 units above it, both beside the model. A mirrored picture would swap the first two.
    EXPECT_EQ(seen.at(10, 30), (rt::Rgba8{0, 255, 0, 255}));
    EXPECT_EQ(seen.at(50, 30), (rt::Rgba8{0, 0, 0, 255}));
    EXPECT_EQ(seen.at(30, 5), (rt::Rgba8{0, 0, 0, 255}));
}

// Walks through both transitions of the sample with hand-picked time steps. The heights are local
// to the body, so the full lift is 0.5 here and not 1.
TEST_F(Models, AnimatorFollowsItsStates) {
    struct Listener : rt::Component, rt::StateListener {
        std::string heard;
        void on_state_entered(rt::Animator&, const rt::AnimatorPlan::State& state) override {
            // `notes[1]` is the second word of the state's note, "arm" for `Wave`. A state with
            // notes needs at least two of them here.
            heard += state.name + (state.notes.empty() ? " " : "(" + state.notes[1] + ") ");
        }
    };
    rt::Scene scene;
    rt::Object& waver = scene.clone(resources.model("mon/waver")->root());
    Listener& listener = waver.add<Listener>();
    rt::Animator& animator = *waver.get<rt::Animator>();
    const rt::Object& arm = *waver.find("arm");
    const auto height = [&] { return arm.position().y; };

    // The trigger outlasts the step in which the weapon is still wrong: it isn't fired again
    // below, yet the transition happens as soon as the weapon is 3.
    animator.fire("Wave");
    scene.step(0.1f);
    EXPECT_EQ(animator.state().name, "Idle")
        << "the state shouldn't change, because the weapon is wrong";
    animator.set("weapon", 3);
    scene.step(0.1f);
    EXPECT_EQ(animator.state().name, "Wave");
    EXPECT_EQ(animator.value("Wave"), 0) << "the trigger should be used up";
    EXPECT_FLOAT_EQ(height(), 0);
    // At double speed, 0.25 s move the clip by 0.5 s, which is half of its length and half of the
    // lift. The scale is still 0.5, since its STEP track holds the first key until the end.
    animator.speed = 2;
    scene.step(0.25f);
    EXPECT_FLOAT_EQ(height(), 0.25f);
    EXPECT_FLOAT_EQ(animator.progress(), 0.5f);
    EXPECT_FLOAT_EQ(arm.scale().x, 0.5f);
    animator.speed = 1;
    // The remaining half second reaches the end of the clip, where the animator goes to `Idle` and
    // begins the fade of 0.5 s. The next two steps of 0.25 s take the arm from 0.5 through 0.25 to
    // 0.
    scene.step(0.5f);
    EXPECT_EQ(animator.state().name, "Idle");
    scene.step(0.25f);
    EXPECT_FLOAT_EQ(height(), 0.25f) << "the arm should be half way back";
    scene.step(0.25f);
    EXPECT_FLOAT_EQ(height(), 0);
    // `play` enters the state without a step or a condition. The start state isn't in the expected
    // text, since only later changes are heard.
    animator.play("Wave", 0.5f);
    EXPECT_EQ(listener.heard, "Wave(arm) Idle Wave(arm) ");
}

// A comment may follow the values on a line. An unknown shader gives no material, and the message
// names the file and the line.
TEST_F(Models, MaterialsAreReadFromText) {
    std::ofstream(folder / "mon/a.material")
        << "shader fighter\n_OverColor 0 0.5 1 1  # blue\n_LineAlpha 1\n";
    std::ofstream(folder / "mon/b.material") << "shader nonsense\n";
    const auto material = resources.material("mon/a");
    ASSERT_TRUE(material);
    EXPECT_EQ(material->shader(), "fighter");
    EXPECT_EQ(material->parameters.colour("_OverColor"), (rt::Colour{0, 0.5f, 1, 1}));
    testing::internal::CaptureStderr();
    EXPECT_FALSE(resources.material("mon/b"));
    EXPECT_EQ(testing::internal::GetCapturedStderr(),
              (folder / "mon/b.material").string() + ":1: unknown shader\n");
}

TEST_F(Models, AnimatorErrorsNameTheirLine) {
    // Returns the message of the exception, or an empty text if nothing was thrown, so that a
    // missing error shows up as a failed comparison.
    const auto failure = [](const char* text) {
        try {
            rt::AnimatorPlan::read(text, "x.animator");
        } catch (const std::runtime_error& error) {
            return std::string(error.what());
        }
        return std::string();
    };
    EXPECT_EQ(failure("state A\n\ngo A B"), "x.animator:3: there is no state \"B\"");
    EXPECT_EQ(failure("state A\ngo A A when Run"), "x.animator:2: there is no parameter \"Run\"");
    EXPECT_EQ(failure("state A speed fast"), "x.animator:1: \"fast\" is no number");
    EXPECT_EQ(failure("# empty"), "x.animator: the file has no state");
}

TEST_F(Models, DamagedFilesAreRefusedOrHarmless) {
    const std::vector<std::byte> sound = waving_glb();
    // The fixed seed gives the same damage in each run, so a failure can be repeated.
    std::mt19937 chance(1);
    rt::Scene scene;
    for (int i = 0; i < 3000; ++i) {
        std::vector<std::byte> bytes = sound;
        // One file in four is cut to a random length, possibly 0. The loop below then changes one
        // to four bytes, unless nothing is left.
        if (i % 4 == 0) bytes.resize(chance() % bytes.size());
        for (int k = chance() % 4; k >= 0 && !bytes.empty(); --k) {
            // Changed digits in the text do the most harm.
            std::byte& victim = bytes[chance() % bytes.size()];
            // A digit is replaced by a digit, so the JSON usually still parses and the wrong
            // index, count or offset gets as far as the code that uses it.
            const char c = static_cast<char>(victim);
            victim = c >= '0' && c <= '9' ? std::byte('0' + chance() % 10)
                                          : static_cast<std::byte>(chance() % 256);
        }
        try {
            const rt::Model model(bytes, "damaged", resources);
            // The step removes the destroyed clone while the model still exists. An exception of
            // another type than `std::runtime_error` would fail the test.
            scene.clone(model.root()).destroy();
            scene.step();
        } catch (const std::runtime_error&) {
        }
    }
}

TEST_F(Models, DamagedAnimatorsAreRefusedOrHarmless) {
    const std::string sound = resources.text("mon/waver", ".animator");
    // With an empty list of motions, the clips that the plan names can't be found either.
    const auto motions = std::make_shared<const std::vector<rt::Motion>>();
    std::mt19937 chance(1);
    for (int i = 0; i < 2000; ++i) {
        std::string text = sound;
        // The new characters are printable, 32 to 126. Line ends can be lost, which joins two
        // lines, but none are added.
        for (int k = 0; k < 3; ++k)
            text[chance() % text.size()] = static_cast<char>(32 + chance() % 95);
        try {
            rt::Scene scene;
            rt::Animator& animator =
                scene.create("a").add<rt::Animator>(rt::AnimatorPlan::read(text, "x"), motions);
            // The damage may have renamed or removed this parameter, so the call also covers an
            // unknown name.
            animator.fire("Wave");
            scene.step();
            scene.step();
        } catch (const std::runtime_error&) {
        }
    }
}

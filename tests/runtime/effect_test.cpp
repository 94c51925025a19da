/*
 * Checks how effect texts are turned into objects and how particles and tweens behave over time.
 * An `Effect` parses the text once; its root is then cloned into a scene, and the scene's steps
 * move the clones. Damaged text must end in a `std::runtime_error` that names the line, or in an
 * effect that can still run.
 */
#include "runtime/effect.h"

#include <gtest/gtest.h>

#include <fstream>
#include <random>
#include <stdexcept>

#include "runtime/particles.h"
#include "runtime/resources.h"
#include "runtime/tween.h"

namespace {

rt::Resources no_files{"/nowhere"};

constexpr const char* kSparks = R"(
part sparks            # flies up and falls
  at 0 1 0
  particles
  emits 0.5
  burst 10
  rate 20
  life 1 1
  speed 2 2
  fall 4
part inner in sparks
  trail
  seconds 0.3
)";

}  // namespace

TEST(Effect, EmitsParticlesThatExpire) {
    const rt::Effect effect(kSparks, "sparks.effect", no_files);
    rt::Scene scene;
    rt::Object& shown = scene.clone(effect.root());
    EXPECT_EQ(shown.name, "sparks");
    EXPECT_EQ(shown.find("inner")->parent()->position().y, 1);
    rt::Particles& particles = *shown.first<rt::Particles>();
    scene.step();
    // With steps of a sixtieth of a second, the burst gives 10 particles at once. After 36 steps,
    // 0.5 seconds at a rate of 20 have added 10 more, and none has reached its life of 1 second.
    // After 96 steps, or 1.6 seconds, even the last ones, emitted at 0.5, are gone.
    EXPECT_EQ(particles.count(), 10u);
    for (int i = 0; i < 35; ++i) scene.step();
    EXPECT_EQ(particles.count(), 20u);
    EXPECT_TRUE(particles.is_alive());
    for (int i = 0; i < 60; ++i) scene.step();
    EXPECT_FALSE(particles.is_alive());
    particles.play();
    scene.step();
    EXPECT_EQ(particles.count(), 10u) << "the effect should start again from its beginning";
    particles.pause();
    const float time = particles.time();
    scene.step();
    EXPECT_EQ(particles.time(), time);
}

TEST(Effect, ErrorsNameTheirLine) {
    const auto failure = [](const char* text) {
        try {
            rt::Effect(text, "x.effect", no_files);
        } catch (const std::runtime_error& error) {
            return std::string(error.what());
        }
        return std::string();
    };
    EXPECT_EQ(failure("particles\nlife long"), "x.effect:2: \"long\" is no number");
    EXPECT_EQ(failure("life 1"),
              "x.effect:1: \"life\" isn't a command, or can't be used in this part");
    EXPECT_EQ(failure("particles\ncolours ffcc"),
              "x.effect:2: \"ffcc\" is no colour; expected a value like ffcc80 or ffcc8080");
    EXPECT_EQ(failure("part a in b"), "x.effect:1: there is no part \"b\" above this line");
    EXPECT_EQ(failure("particles\ncells 0 1"),
              "x.effect:2: the number of columns or rows must be from 1 to 64");
}

TEST(Effect, GamesCanAddCommands) {
    // The command is registered for the whole program, not for one effect, so it also exists in
    // tests that run later.
    rt::Effect::add_command(
        "rename", [](rt::Object& part, rt::Words words) { part.name = rt::word_at(words, 1); });
    const rt::Effect effect("part a\nrename b", "x.effect", no_files);
    EXPECT_EQ(effect.root().children()[0]->name, "b");
}

TEST(Effect, DamagedTextIsRefusedOrHarmless) {
    // The fixed seed makes each run damage the text in the same way, so a failure can be repeated.
    std::mt19937 chance(1);
    for (int i = 0; i < 2000; ++i) {
        std::string text = kSparks;
        // Replaces three characters by printable ones with codes from 32 to 126. Any exception
        // other than the one caught below fails the test.
        for (int k = 0; k < 3; ++k)
            text[chance() % text.size()] = static_cast<char>(32 + chance() % 95);
        try {
            const rt::Effect effect(text, "x.effect", no_files);
            rt::Scene scene;
            scene.clone(effect.root());
            for (int frame = 0; frame < 3; ++frame) scene.step(0.1f);
        } catch (const std::runtime_error&) {
        }
    }
}

TEST(Tweens, ReachTheirEndExactly) {
    rt::Scene scene;
    rt::Object& object = scene.create("a");
    int ends = 0;
    rt::tweens(object).move(
        {4, 0, 0}, 1, [](float t) { return t * t; }, [&] { ++ends; });
    scene.step(0.5f);
    // The easing squares the time: 0.5 × 0.5 × 4 = 1. The long step during the pause must not add
    // to it.
    EXPECT_FLOAT_EQ(object.position().x, 1);
    rt::tweens(object).set_paused(true);
    scene.step(5);
    rt::tweens(object).set_paused(false);
    EXPECT_FLOAT_EQ(object.position().x, 1);
    // The time reaches 0.5 + 0.7 = 1.2, past the end of 1, yet the object must stop at exactly 4
    // and report its end once.
    scene.step(0.7f);
    EXPECT_FLOAT_EQ(object.position().x, 4);
    EXPECT_EQ(ends, 1);
    EXPECT_FALSE(rt::tweens(object).is_moving());

    // The first tween stops all tweens of the object from inside its own callback, while they are
    // being stepped. Neither its end function nor the second tween may run after that.
    rt::tweens(object).run(
        1, [&](float) { rt::tweens(object).stop(); }, {}, [&] { ++ends; });
    rt::tweens(object).run(1, [&](float) { ends = 100; });
    scene.step(2);
    EXPECT_EQ(ends, 1)
        << "`stop` should have cancelled both tweens before one of them changed `ends`";
}

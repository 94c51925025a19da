#include "runtime/routine.h"

#include <gtest/gtest.h>

#include <stdexcept>
#include <string>

#include "runtime/clock.h"

namespace {

rt::Routine inner(std::string& story) {
    story += "[";
    co_await rt::next_frame();
    story += "]";
}

rt::Routine outer(std::string& story) {
    story += "a";
    co_await inner(story);
    story += "b";
    co_await rt::seconds(1.0f);
    story += "c";
    co_await rt::after_present();
    story += "d";
}

rt::Routine failing() {
    co_await rt::next_frame();
    throw std::runtime_error("no such screen");
}

}  // namespace

TEST(Routine, GoesOnWhenItsWaitIsOver) {
    rt::Clock clock;
    rt::Routines routines(clock);
    std::string story;
    const rt::RoutineHandle handle = routines.start(outer(story));
    EXPECT_EQ(story, "a[");
    const auto frame = [&] {
        clock.advance(0.5f);
        routines.run_frame();
        routines.run_after_present();
    };
    frame();
    EXPECT_EQ(story, "a[]b")
        << "the outer routine should continue in the frame in which the inner one ends";
    frame();
    EXPECT_EQ(story, "a[]b");
    EXPECT_TRUE(handle.running());
    frame();
    EXPECT_EQ(story, "a[]bcd");
    EXPECT_FALSE(handle.running());
}

TEST(Routine, StopsWhereItWaits) {
    rt::Clock clock;
    rt::Routines routines(clock);
    std::string story;
    rt::RoutineHandle handle = routines.start(outer(story));
    routines.run_frame();
    EXPECT_EQ(story, "a[")
        << "the first step should run in the frame in which the routine was started";
    handle.stop();
    clock.advance(1);
    routines.run_frame();
    EXPECT_EQ(story, "a[");
}

TEST(Routine, FailureReachesWhoeverRunsTheFrame) {
    rt::Clock clock;
    rt::Routines routines(clock);
    routines.start(failing());
    clock.advance(1);
    EXPECT_THROW(routines.run_frame(), std::runtime_error);
    EXPECT_NO_THROW(routines.run_frame());
}

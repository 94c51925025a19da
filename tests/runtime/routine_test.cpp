/*
 * Runs coroutines under a scheduler with a clock that the tests advance by hand. The routines
 * append letters to a log at each stage, so the text shows how far they have come. A frame
 * consists of advancing the clock, running the frame and then running what waits for the presented
 * picture.
 */
#include "runtime/routine.h"

#include <gtest/gtest.h>

#include <stdexcept>
#include <string>

#include "runtime/clock.h"

namespace {

rt::Routine inner(std::string& log) {
    log += "[";
    co_await rt::next_frame();
    log += "]";
}

rt::Routine outer(std::string& log) {
    log += "a";
    co_await inner(log);
    log += "b";
    co_await rt::seconds(1.0f);
    log += "c";
    co_await rt::after_present();
    log += "d";
}

rt::Routine failing() {
    co_await rt::next_frame();
    throw std::runtime_error("no such screen");
}

}  // namespace

TEST(Routine, ContinuesAfterItsWait) {
    rt::Clock clock;
    rt::RoutineScheduler routines(clock);
    std::string log;
    // `start` already runs the routine up to its first wait, which lies in the nested one.
    const rt::RoutineHandle handle = routines.start(outer(log));
    EXPECT_EQ(log, "a[");
    const auto frame = [&] {
        clock.advance(0.5f);
        routines.run_frame();
        routines.run_after_present();
    };
    frame();
    EXPECT_EQ(log, "a[]b")
        << "the outer routine should continue in the frame in which the inner one ends";
    // The wait of 1 s began at 0.5 s and ends at 1.5 s, so the second frame, at 1.0 s, is too
    // early. The third one adds "c", and "d" follows in its part after presenting.
    frame();
    EXPECT_EQ(log, "a[]b");
    EXPECT_TRUE(handle.running());
    frame();
    EXPECT_EQ(log, "a[]bcd");
    EXPECT_FALSE(handle.running());
}

TEST(Routine, CanBeStoppedWhileWaiting) {
    rt::Clock clock;
    rt::RoutineScheduler routines(clock);
    std::string log;
    rt::RoutineHandle handle = routines.start(outer(log));
    routines.run_frame();
    EXPECT_EQ(log, "a[")
        << "the first step should run in the frame in which the routine was started";
    handle.stop();
    // Without the stop, this would let the wait for the next frame end.
    clock.advance(1);
    routines.run_frame();
    EXPECT_EQ(log, "a[");
}

TEST(Routine, ExceptionIsThrownByRunFrame) {
    rt::Clock clock;
    rt::RoutineScheduler routines(clock);
    // The routine lives on although its handle is dropped. It throws only after its wait, thus in
    // `run_frame`, and is gone by the next call.
    routines.start(failing());
    clock.advance(1);
    EXPECT_THROW(routines.run_frame(), std::runtime_error);
    EXPECT_NO_THROW(routines.run_frame());
}

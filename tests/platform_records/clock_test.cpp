/*
 * Tests play time, plant growth and the counting of clock changes with clocks that the tests set
 * by hand and a local web server that reports the date. A typical test plants something, calls
 * `suspendTimeSave`, moves the clocks and then starts a date request, after which it checks the
 * remaining time and the number of violations. The fixture's web server answers with whatever
 * `response` holds when the request arrives.
 */
#include "platform/clock.h"

#include <gtest/gtest.h>

#include <chrono>
#include <thread>

#include "state/save_layout.h"
#include "support/temporary_folder.h"
#include "support/test_game.h"
#include "support/web_server.h"

using namespace seirinki;

namespace {

constexpr std::int64_t kMinute = 60'000;
constexpr std::int64_t kNoon = 1'704'110'400'000;  // 2024-01-01 12:00 UTC

// The order of the members matters: `app` and `clock` refer into `game`, and the server's callback
// uses `requested_path` and `response`, which therefore have to exist before the server starts and
// until it is destroyed.
struct ClockTest : testing::Test {
    TemporaryFolder folder;
    TestGame game;
    GameLib& app = game.app;
    EngineClock& clock = game.sys;
    std::string requested_path;
    WebResponse response;
    WebServer server{[this](const std::string& path) {
        requested_path = path;
        return response;
    }};

    ClockTest() {
        game.sys.mem_path = folder.path().string() + "/";
        clock.device_time = kNoon;
        clock.uptime = 5'000'000;
        clock.date_host = server.address().substr(0, server.address().size() - 1);
    }
    /// Requests the time from the server and runs frames until it has answered.
    void request_time(WebResponse new_response) {
        // Seconds; good answers take time on a busy machine.
        clock.date_timeout_seconds = new_response.hangs ? 0.2 : 10;
        // Has to be set before the request starts, or the server could still give the previous
        // answer.
        response = std::move(new_response);
        keepUtcTimeReset(app);
        while (clock.date_request) {
            update_date_request(app);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }
    /// Simulates that `minutes` pass, and changes the device's clock by another `clock_change`
    /// minutes.
    void advance_time(int minutes, int clock_change = 0) {
        // `clock_change` goes only into the device's clock, so the other two show how much time
        // really passed. For example, `advance_time(10, 49)` moves them by 10 minutes and the
        // device's clock by 59.
        clock.running_time += minutes * kMinute;
        clock.uptime += minutes * kMinute;
        clock.device_time += (minutes + clock_change) * kMinute;
    }
    // Time that passes after this call is taken off `minutes`: a plant with 90 minutes has one
    // hour left after 30.
    void plant(int timer, int minutes) {
        set(app, saved::plant_timer_on[timer], 1);
        set(app, saved::plant_growing_minutes[timer], minutes);
        set_ueki_time(app, timer);
    }
};

}  // namespace

// 3'599'998'500 + 2'900 would be more than 1000 hours. The result stops at 3'599'999'000 ms, which
// is 999:59:59.
TEST_F(ClockTest, PlayTimeEndsAt999Hours) {
    set(app, saved::play_time_ms, 3'599'998'500);
    EXPECT_EQ(now_get_game_time(app), 3'599'998'500);
    clock.running_time = 2'900;
    EXPECT_EQ(now_get_game_time(app), 3'599'999'000);
}

TEST_F(ClockTest, PausedTimeIsNotCounted) {
    app.startGameTime = 10'000;
    clock.running_time = 70'000;
    app.suspendTime = currentTimeMillis(app);
    advance_time(60);
    // This is 70'000 - 10'000. The hour that passed after `suspendTime` was set is missing from
    // it.
    EXPECT_EQ(now_get_game_time(app), 60'000);
}

TEST_F(ClockTest, OnlyLargeClockChangesAreViolations) {
    // The limits differ by direction: 50 minutes forward already count, but 50 minutes back don't.
    const int cases[][2] = {{49, 0}, {50, 1}, {-50, 0}, {-51, 1}};
    for (const auto& [turned, violations] : cases) {
        set(app, saved::clock_violations, 0);
        suspendTimeSave(app);
        advance_time(10, turned);
        // An empty answer contains no date, so the change has to be found with the device's own
        // clocks.
        request_time({""});
        EXPECT_EQ(get(app, saved::clock_violations), violations) << turned;
        // The time must come out as if nobody had turned the clock, even for changes too small to
        // count.
        EXPECT_EQ(getUtcTime(app), clock.device_time - turned * kMinute);
        // Turns the clock back to the right time, so that the changes of several cases don't add
        // up.
        clock.device_time -= turned * kMinute;
        clock.keepSuspendUtcTimeSaveFlg = false;
    }
}

TEST_F(ClockTest, ServerTimeOverridesDeviceTime) {
    game.sys.model_name = "PC 1";
    game.sys.ver_str2 = "100";
    request_time({"2024-01-02 03:04"});
    EXPECT_EQ(requested_path, "link/get_date.php?pname=rpg1&lang=ja&device=PC%201&dbg=0&ver=100");
    // The server reports Japan's time, nine hours ahead of UTC. 03:04 on January 2 is 18:04 UTC on
    // January 1, which is 6 hours and 4 minutes after `kNoon`.
    EXPECT_EQ(getUtcTime(app), kNoon + (6 * 60 + 4) * kMinute);
    EXPECT_EQ(get(app, saved::clock_violations), 0);
}

TEST_F(ClockTest, PlantsGrowDespiteServerErrors) {
    plant(1, 90);
    advance_time(30);
    suspendTimeSave(app);
    const auto expect_left = [&](int hours, int minutes, const char* when) {
        EXPECT_EQ(ueki_time_get(app, 1, time_unit::hours), hours) << when;
        EXPECT_EQ(ueki_time_get(app, 1, time_unit::minutes), minutes) << when;
    };
    expect_left(1, 0, "before");
    // None of these may count as an answer. The last two contain a valid date, but one comes with
    // an error status and the other breaks off after four bytes. That date is more than five hours
    // ahead of the clock here, so accepting it would use up the plant's last hour.
    const WebResponse answers[] = {
        {.body = ""},
        {.body = "<html>error</html>"},
        {.body = "2024-13-41 99:99"},
        {.body = "2024"},
        {.body = "2024-01-02 03:04", .status = 500},
        {.body = "2024-01-02 03:04", .body_limit = 4, .hangs = true},
    };
    for (const WebResponse& says : answers) {
        request_time(says);
        expect_left(1, 0, says.body.c_str());
    }
    EXPECT_EQ(get(app, saved::clock_violations), 0);

    // One minute more than is left: the remaining time stops at zero.
    advance_time(61);
    expect_left(0, 0, "grown");
}

TEST_F(ClockTest, ChangedClockDoesNotSpeedUpPlantsWithoutAnAnswer) {
    // The server reports noon UTC in Japan's time, or doesn't answer.
    for (const char* known : {"2024-01-01 21:00", ""}) {
        clock.keepUtcTime = clock.keepUtcLocalTime = 0;
        if (*known) request_time({known});
        plant(3, 90);
        suspendTimeSave(app);
        advance_time(30, 120);
        // The answer starts but never ends, so the request is still open when the plant is
        // checked.
        response = {.body = "late", .body_limit = 1, .hangs = true};
        keepUtcTimeReset(app);
        ASSERT_TRUE(clock.date_request);
        // The device's clock moved by 150 minutes, which would finish the plant. Only 30 really
        // passed, so 60 of the 90 are left.
        EXPECT_EQ(ueki_time_get(app, 3, time_unit::hours), 1) << known;
        // Drops the open request and restores the clock, so that the second round starts like the
        // first.
        clock.date_request.reset();
        clock.keepSuspendUtcTimeSaveFlg = false;
        clock.device_time = kNoon;
    }
}

/// If no server is configured, as after the installation, the device's uptime shows whether the
/// clock was changed.
TEST_F(ClockTest, ChangedClockIsDetectedWithoutAServer) {
    clock.date_host.clear();
    keepUtcTimeReset(app);
    EXPECT_TRUE(is_time_verified(app));
    plant(0, 720);
    suspendTimeSave(app);
    // The device's clock moves by 721 minutes, enough to finish the plant if it were believed.
    advance_time(1, 720);
    keepUtcTimeReset(app);
    EXPECT_EQ(ueki_time_get(app, 0, time_unit::hours), 12);
    EXPECT_EQ(get(app, saved::clock_violations), 1);
    // Players who leave the clock as it is now aren't warned again, and their plants grow at the
    // normal speed.
    for (int i = 0; i < 3; ++i) {
        suspendTimeSave(app);
        advance_time(60);
        keepUtcTimeReset(app);
    }
    EXPECT_EQ(ueki_time_get(app, 0, time_unit::hours), 9);
    EXPECT_EQ(get(app, saved::clock_violations), 1);
}

TEST_F(ClockTest, PlantWithAFutureStartTimeRestarts) {
    plant(2, 60);
    clock.device_time -= 200 * kMinute;
    // The plant now starts 200 minutes in the future. Without a restart, it would need 260 minutes
    // instead of 60.
    ueki_time_reset_chk(app);
    EXPECT_EQ(ueki_time_get(app, 2, time_unit::hours), 1);
}

TEST_F(ClockTest, FutureHarvestTimeIsAViolation) {
    syuukaku_time_keep(app);
    clock.device_time -= 60 * kMinute;
    set(app, saved::clock_violation_counted, 1);
    syuukaku_time_err_chk(app);
    EXPECT_EQ(get(app, saved::clock_violations), 0);
    EXPECT_EQ(get(app, saved::clock_violation_counted), 0);

    clock.device_time -= 60 * kMinute;
    syuukaku_time_err_chk(app);
    EXPECT_EQ(get(app, saved::clock_violations), 1);
    // The clock hasn't moved since the last check, so the same change must not count twice.
    syuukaku_time_err_chk(app);
    EXPECT_EQ(get(app, saved::clock_violations), 1);
}

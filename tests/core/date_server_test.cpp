#include <gtest/gtest.h>

#include <atomic>
#include <chrono>
#include <ctime>
#include <memory>
#include <thread>
#include <utility>

#include "platform/clock.h"
#include "state/save_layout.h"
#include "support/web_server.h"
#include "support/whole_game.h"

namespace seirinki {
namespace {

/// Returns the current time in Japan, in the format of the date server.
std::string current_time_text(const GameLib& app) {
    const std::time_t there = getUtcTime(app) / 1000 + 9 * 3600;
    char text[32];
    std::strftime(text, sizeof text, "%Y-%m-%d %H:%M", std::gmtime(&there));
    return text;
}

/// The game keeps running while the date server hasn't answered. The test counts frames instead of
/// measuring time, because a busy machine may be slow.
TEST(DateServer, DoesNotDelayFramesOrPlants) {
    Game game;
    game.go_to_title();
    GameLib& app = game.app;
    const std::pair<const char*, WebResponse> cases[] = {
        {"late", {current_time_text(app)}},
        {"wrong", {"<html>busy</html>"}},
        {"silent", {current_time_text(app), 200, 4, true}},
    };
    EngineClock& clock = *app.sys;
    // Seconds. They only run out if a frame waits for the server.
    clock.date_timeout_seconds = 60;
    for (const auto& [what, answer] : cases) {
        std::atomic<bool> may_answer = answer.hangs;
        auto server = std::make_unique<WebServer>([&](const std::string&) {
            may_answer.wait(false);
            return answer;
        });
        clock.date_host = server->address();
        set(app, saved::plant_timer_on[0], 1);
        set(app, saved::plant_growing_minutes[0], 150);
        set_ueki_time(app, 0);

        game.machine.host.on_focus(false);
        game.run_frames(1);
        game.machine.host.on_focus(true);
        game.run_frames(12);
        EXPECT_TRUE(clock.date_request) << what << ": no frame should wait for the date server";
        may_answer = true;
        may_answer.notify_all();
        if (answer.hangs) server.reset();
        while (clock.date_request) {
            game.run_frames(1);
            // Without a window, frames would otherwise race through hours of game time.
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        EXPECT_EQ(ueki_time_get(app, 0, 0), 2) << what;
    }
}

}  // namespace
}  // namespace seirinki

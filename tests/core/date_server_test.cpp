#include <gtest/gtest.h>

#include <atomic>
#include <chrono>
#include <ctime>
#include <memory>
#include <thread>
#include <utility>

#include "platform/clock.h"
#include "state/save_map.h"
#include "support/web_server.h"
#include "support/whole_game.h"

namespace seirinki {
namespace {

/// The time in Japan, as the server tells it.
std::string true_time(const GameLib& app) {
    const std::time_t there = getUtcTime(app) / 1000 + 9 * 3600;
    char text[32];
    std::strftime(text, sizeof text, "%Y-%m-%d %H:%M", std::gmtime(&there));
    return text;
}

/// Frames go on while the server keeps the question. A busy machine's may take long, so they are
/// counted and not timed.
TEST(DateServer, HoldsUpNeitherFramesNorPlants) {
    Game game;
    game.go_to_title();
    GameLib& app = game.app;
    const std::pair<const char*, WebAnswer> cases[] = {
        {"late", {true_time(app)}},
        {"wrong", {"<html>busy</html>"}},
        {"silent", {true_time(app), 200, 4, true}},
    };
    EngineClock& clock = *app.sys;
    clock.date_patience = 60;  // only a game that waits for the server comes to its end
    for (const auto& [what, answer] : cases) {
        std::atomic<bool> answers = answer.hang;
        auto server = std::make_unique<WebServer>([&](const std::string&) {
            answers.wait(false);
            return answer;
        });
        clock.date_host = server->address();
        set(app, place::plant_timer_on[0], 1);
        set(app, place::plant_growing_minutes[0], 150);
        set_ueki_time(app, 0);

        game.machine.host.focus(false);
        game.frames(1);
        game.machine.host.focus(true);
        game.frames(12);
        EXPECT_TRUE(clock.date_request) << what << ": a frame has waited for it";
        answers = true;
        answers.notify_all();
        if (answer.hang) server.reset();
        while (clock.date_request) {
            game.frames(1);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));  // unseen, hours would pass
        }
        EXPECT_EQ(ueki_time_get(app, 0, 0), 2) << what;
    }
}

}  // namespace
}  // namespace seirinki

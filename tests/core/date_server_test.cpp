#include <gtest/gtest.h>

#include <algorithm>
#include <chrono>
#include <ctime>
#include <thread>
#include <vector>

#include "platform/clock.h"
#include "state/save_map.h"
#include "support/web_server.h"
#include "support/whole_game.h"

namespace seirinki {
namespace {

using Seconds = std::chrono::duration<double>;

/// The time in Japan, as the server tells it.
std::string true_time(const GameLib& app) {
    const std::time_t there = getUtcTime(app) / 1000 + 9 * 3600;
    char text[32];
    std::strftime(text, sizeof text, "%Y-%m-%d %H:%M", std::gmtime(&there));
    return text;
}

/// What the server does, and for how long it keeps the question.
struct Case {
    const char* what;
    WebAnswer answer;
    Seconds delay;
};

TEST(DateServer, HoldsUpNeitherFramesNorPlants) {
    constexpr Seconds kPatience{2}, kUsualFrame{0.3};
    Game game;
    game.go_to_title();
    game.frames(60);  // the first ones load its pictures
    GameLib& app = game.app;
    const Case cases[] = {
        {"late", {true_time(app)}, Seconds{1.5}},
        {"wrong", {"<html>busy</html>"}, Seconds{1.5}},
        {"silent", {true_time(app), 200, 4, true}, Seconds{0}},
    };
    EngineClock& clock = *app.sys;
    for (const Case& c : cases) {
        WebServer server([&](const std::string&) {
            std::this_thread::sleep_for(c.delay);
            return c.answer;
        });
        clock.date_host = server.address();
        clock.date_patience = kPatience.count();
        set(app, place::plant_timer_on[0], 1);
        set(app, place::plant_growing_minutes[0], 150);
        set_ueki_time(app, 0);

        game.machine.host.focus(false);
        game.frames(1);
        game.machine.host.focus(true);
        ASSERT_TRUE(clock.date_request) << c.what;
        std::vector<Seconds> frames;
        while (clock.date_request) {
            const auto start = std::chrono::steady_clock::now();
            game.frames(1);
            frames.push_back(std::chrono::steady_clock::now() - start);
            std::this_thread::sleep_for(Seconds{0.001});  // unseen, hours of the game would pass
        }
        ASSERT_GT(frames.size(), 5u) << c.what;
        std::ranges::sort(frames);
        EXPECT_LT(frames[frames.size() / 2], kUsualFrame) << c.what;
        EXPECT_EQ(ueki_time_get(app, 0, 0), 2) << c.what;
    }
}

}  // namespace
}  // namespace seirinki

/*
 * Checks what the game asks of the device, without a real one. `FakeDevice` notes each request in
 * a `DeviceRequests` that the test reads afterwards, and it can also be told to fail. Most tests
 * set up a `TestGame` with `device_init` and call a single service, while the last one runs a
 * whole game twice on the same storage.
 */
#include "platform/device_services.h"

#include "platform/device_state.h"
#include "platform/purse.h"
#include "support/fake_device.h"
#include "support/test_game.h"
#include "support/whole_game.h"

using namespace seirinki;

namespace {

TEST(Services, SupportMailNamesGameAndVersion) {
    TestGame game;
    DeviceRequests requests;
    device_init(game.app, {.support_mail = "help@example.org"},
                std::make_unique<FakeDevice>(requests));
    otoiawase_req(game.app);
    ASSERT_EQ(requests.opened_addresses.size(), 1u);
    EXPECT_TRUE(requests.opened_addresses[0].starts_with("mailto:help@example.org?subject="));
    // The space in the subject has to arrive as `%20`, because it is part of an address.
    EXPECT_TRUE(requests.opened_addresses[0].find("RPG0000001%20Ver.1.0.0") != std::string::npos)
        << requests.opened_addresses[0];
    EXPECT_FALSE(is_device_window_open(game.app));
}

TEST(Services, FailedDeviceRequestsShowAMessage) {
    for (void (*ask)(GameLib&) : {otoiawase_req, jump_web_page2, open_store_page}) {
        // Each request gets a new game. A window left open by the one before would hide a missing
        // message.
        TestGame game;
        DeviceRequests requests;
        device_init(game.app, {}, std::make_unique<FakeDevice>(requests, false));
        ask(game.app);
        EXPECT_TRUE(is_device_window_open(game.app));
    }
}

TEST(Services, ASharedTextEndsWithTheLink) {
    TestGame game;
    DeviceRequests requests;
    device_init(game.app, {.share_link = "https://example.org"},
                std::make_unique<FakeDevice>(requests));
    // The link is added as it is, so the space between text and link comes from the text.
    share_text(game.app, "星輪記 ");
    EXPECT_EQ(requests.copied_texts, std::vector<std::string>{"星輪記 https://example.org"});
}

TEST(Services, RemindersAreScheduledOnlyIfEnabled) {
    for (const char* wanted : {"", "yes"}) {
        // The requests live outside the inner block, because the reminders are scheduled when the
        // game ends and are read after that.
        DeviceRequests requests;
        {
            TestGame game;
            device_init(game.app, {.reminders = wanted}, std::make_unique<FakeDevice>(requests));
            EXPECT_TRUE(requests.reminders.empty());
        }
        std::vector<long> days;
        for (const auto& reminder : requests.reminders) {
            // Dividing by 24 hours gives whole days, and a remainder would be dropped.
            days.push_back(reminder.delay / std::chrono::hours(24));
            EXPECT_EQ(reminder.title + reminder.text, "星輪記冒険が君を待っている！");
        }
        // An empty setting begins with the zero character, which counts as false, so no reminders
        // are expected.
        EXPECT_EQ(days, *wanted ? (std::vector<long>{3, 7, 31}) : std::vector<long>());
    }
}

TEST(Services, DailyBagIsNotAvailableAgainAfterARestart) {
    const TemporaryFolder storage;
    for (const bool again : {false, true}) {
        Game game({.storage = storage.path()});
        game.go_to_title();
        // In the first pass the bag is there and can be taken. In the second pass both are
        // refused, yet the stones still amount to one bag, because they were loaded from the
        // storage.
        EXPECT_EQ(is_daily_bag_available(game.app), !again);
        EXPECT_EQ(take_daily_bag(game.app), !again);
        EXPECT_EQ(kakin_dat_get(game.app), kStonesPerDailyBag);
    }
}

}  // namespace

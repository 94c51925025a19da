#include "platform/adverts.h"

#include "platform/device_work.h"
#include "state/save_map.h"
#include "support/whole_game.h"

using namespace seirinki;

namespace {

/// A device that shows advertisements, as a desktop never does.
struct Advertiser : Device {
    void vibrate() override {}
    bool open(const std::string&) override { return false; }
    void copy(const std::string&) override {}
    void remind(std::chrono::seconds, const std::string&, const std::string&) override {}
    void forget_reminders() override {}
    bool may_save_pictures() override { return false; }

    bool has_adverts() override { return true; }
    void show_advert() override {
        ++shown;
        on_screen = true;
    }
    bool advert_on_screen() override { return on_screen; }
    void close_advert() override { on_screen = false; }

    int shown = 0;
    bool on_screen = false;
};

struct Adverts : testing::Test, Game {
    Adverts() {
        play([] {});
        frames(20);
    }
    Advertiser& advertiser() {
        auto made = std::make_unique<Advertiser>();
        Advertiser& device = *made;
        app.sys->device->device = std::move(made);
        return device;
    }
};

TEST_F(Adverts, ADesktopHasNoneAndCountsNothing) {
    CreateGameAds(app);
    EXPECT_FALSE(RequestShowGameAds(app, TypeGameAds::MapWarp));
    EXPECT_EQ(get(app, place::advert_counts[2]), 0);
}

TEST_F(Adverts, ComeAfterSoManyMomentsOfTheirKind) {
    Advertiser& device = advertiser();
    EXPECT_FALSE(RequestShowGameAds(app, TypeGameAds::Save)) << "before the title";
    CreateGameAds(app);
    struct Case {
        TypeGameAds type;
        int moments;
    };
    for (const Case& c : {Case{TypeGameAds::Save, 1}, Case{TypeGameAds::BattleResult, 4},
                          Case{TypeGameAds::MapWarp, 8}, Case{TypeGameAds::TitleRet, 1}}) {
        device.shown = 0;
        for (int i = 0; i < 8; ++i) {
            EXPECT_TRUE(RequestShowGameAds(app, c.type));
            frames();
            device.on_screen = false;
        }
        EXPECT_EQ(device.shown, 8 / c.moments);
    }
}

TEST_F(Adverts, TakeAllKeysAndTheBackKeyClosesThemOnly) {
    Advertiser& device = advertiser();
    CreateGameAds(app);
    app.sys->back_enable_flg = 1;
    RequestShowGameAds(app, TypeGameAds::Save);
    frames();
    key(rt::Key::down, true);
    frames(2);
    EXPECT_EQ(app.joy, 0);
    press(rt::Key::escape);
    EXPECT_FALSE(device.on_screen);
    EXPECT_EQ(app.game_end_flg, kNotQuitting);
}

}  // namespace

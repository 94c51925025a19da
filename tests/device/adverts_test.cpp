#include "platform/adverts.h"

#include "platform/device_state.h"
#include "state/save_layout.h"
#include "support/fake_device.h"
#include "support/whole_game.h"

using namespace seirinki;

namespace {

struct Adverts : testing::Test, Game {
    Adverts() {
        override_phase([] {});
        run_frames(20);
    }
    FakeDevice& install_fake_device() {
        auto made = std::make_unique<FakeDevice>(requests);
        FakeDevice& device = *made;
        app.sys->device->device = std::move(made);
        return device;
    }
    DeviceRequests requests;
};

TEST_F(Adverts, AreNotShownOnDesktops) {
    CreateGameAds(app);
    EXPECT_FALSE(RequestShowGameAds(app, TypeGameAds::MapWarp));
    EXPECT_EQ(get(app, saved::advert_counts[2]), 0);
}

TEST_F(Adverts, AppearAfterTheConfiguredNumberOfOccasions) {
    FakeDevice& device = install_fake_device();
    EXPECT_FALSE(RequestShowGameAds(app, TypeGameAds::Save))
        << "there should be no adverts before the title";
    CreateGameAds(app);
    struct Case {
        TypeGameAds type;
        int occasions;
    };
    for (const Case& c : {Case{TypeGameAds::Save, 1}, Case{TypeGameAds::BattleResult, 4},
                          Case{TypeGameAds::MapWarp, 8}, Case{TypeGameAds::TitleRet, 1}}) {
        requests.advert_count = 0;
        for (int i = 0; i < 8; ++i) {
            EXPECT_TRUE(RequestShowGameAds(app, c.type));
            run_frames();
            device.is_advert_open = false;
        }
        EXPECT_EQ(requests.advert_count, 8 / c.occasions);
    }
}

TEST_F(Adverts, BlockInputAndAreClosedByTheBackKey) {
    FakeDevice& device = install_fake_device();
    CreateGameAds(app);
    app.sys->back_enable_flg = 1;
    RequestShowGameAds(app, TypeGameAds::Save);
    run_frames();
    send_key(rt::Key::down, true);
    run_frames(2);
    EXPECT_EQ(app.joy, 0);
    press(rt::Key::escape);
    EXPECT_FALSE(device.is_advert_open);
    EXPECT_EQ(app.game_end_flg, kNotQuitting);
}

}  // namespace

#include "platform/adverts.h"

#include "platform/device_state.h"
#include "state/save_layout.h"
#include "support/fake_device.h"
#include "support/whole_game.h"

using namespace seirinki;

namespace {

struct Adverts : testing::Test, Game {
    Adverts() {
        play([] {});
        frames(20);
    }
    FakeDevice& advertiser() {
        auto made = std::make_unique<FakeDevice>(asked);
        FakeDevice& device = *made;
        app.sys->device->device = std::move(made);
        return device;
    }
    Asked asked;
};

TEST_F(Adverts, ADesktopHasNoneAndCountsNothing) {
    CreateGameAds(app);
    EXPECT_FALSE(RequestShowGameAds(app, TypeGameAds::MapWarp));
    EXPECT_EQ(get(app, saved::advert_counts[2]), 0);
}

TEST_F(Adverts, ComeAfterSoManyMomentsOfTheirKind) {
    FakeDevice& device = advertiser();
    EXPECT_FALSE(RequestShowGameAds(app, TypeGameAds::Save))
        << "there should be no adverts before the title";
    CreateGameAds(app);
    struct Case {
        TypeGameAds type;
        int moments;
    };
    for (const Case& c : {Case{TypeGameAds::Save, 1}, Case{TypeGameAds::BattleResult, 4},
                          Case{TypeGameAds::MapWarp, 8}, Case{TypeGameAds::TitleRet, 1}}) {
        asked.adverts = 0;
        for (int i = 0; i < 8; ++i) {
            EXPECT_TRUE(RequestShowGameAds(app, c.type));
            frames();
            device.advert = false;
        }
        EXPECT_EQ(asked.adverts, 8 / c.moments);
    }
}

TEST_F(Adverts, TakeAllKeysAndTheBackKeyClosesThemOnly) {
    FakeDevice& device = advertiser();
    CreateGameAds(app);
    app.sys->back_enable_flg = 1;
    RequestShowGameAds(app, TypeGameAds::Save);
    frames();
    key(rt::Key::down, true);
    frames(2);
    EXPECT_EQ(app.joy, 0);
    press(rt::Key::escape);
    EXPECT_FALSE(device.advert);
    EXPECT_EQ(app.game_end_flg, kNotQuitting);
}

}  // namespace

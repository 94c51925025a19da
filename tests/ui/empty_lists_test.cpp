// What the bag and a shop show once the party has no weapons or armour left.

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "activities/shop.h"
#include "party/equip.h"
#include "party/gear.h"
#include "runtime/ui/text.h"
#include "state/save_layout.h"
#include "ui/framework/driver.h"
#include "ui/framework/tabs.h"
#include "ui/screen_stage.h"
#include "ui/screens/screens.h"
#include "ui/screens/shop/shop.h"

namespace {

using namespace seirinki;
using namespace XdGUI;

// Each test starts with a fresh game. The constructor takes piece 0 of each kind off before
// discarding it, so that both kinds of list are empty when the test body begins.
struct EmptyLists : testing::Test {
    ScreenStage stage;
    GameLib& app = stage.game.start_game().app;

    EmptyLists() {
        add_game_screens(app);
        for (const GearKind kind : {GearKind::weapon, GearKind::armour}) {
            item_soubi_sub(app, static_cast<int>(kind), kUnequip, 0);
            discard_gear(app, kind, std::array{0});
        }
    }
    // The widget is looked up by its path on each call, so the result is the text as it stands
    // after the latest frames. The layer has to be open.
    std::string text(int layer, const char* path) {
        return Mapper(*Driver::layer(app, layer)->Obj).get<rt::ui::Text>(path)->text;
    }
};

TEST_F(EmptyLists, BagExplainsEmptyLists) {
    constexpr std::pair<ETabType, const char*> kTabs[] = {{ETabType::Weapon, "武器を入手すると"},
                                                          {ETabType::Armor, "防具を入手すると"}};
    for (const auto& [tab, missing] : kTabs) {
        Bridge::XdGUIBegin(
            app,
            {.screen = EPrefab::Menu01_ItemBugu, .layer = 0, .param = {static_cast<int>(tab)}});
        // The screen gets 20 frames to open before its text is read, and 20 more to close before
        // the next tab opens on the same layer 0.
        stage.run_frames(20);
        EXPECT_EQ(text(0, "empty_item_tex/TEXT1"), missing);
        Bridge::XdGUIEnd(app);
        stage.run_frames(20);
    }
}

// The numbers beside the basket describe the selected piece. After the last piece has been sold, no
// piece is selected.
TEST_F(EmptyLists, ShopClearsDetailsAfterTheLastSale) {
    constexpr int kArms = 1, kSellsGear = 1;
    // Exactly one weapon is added, so a single sale empties the list.
    add_new_gear(app, GearKind::weapon, kFirstWeapon);
    set(app, saved::shop_kind, kArms);
    set(app, saved::shop_variant, kSellsGear);
    shop_req(app, Trade::sell, 1, 0);
    open_shop(app);
    stage.run_frames(60);
    // This shows that the details were filled in at first. Otherwise the empty text at the end
    // would prove nothing.
    EXPECT_THAT(text(2, "sum/held"), testing::HasSubstr("1/"));
    Bridge::SendCommand(app, ECommand::ShopBuyNumSet, EPrefab::Menu01_ItemBuguShop, 1);
    stage.press(rt::Key::c);
    stage.run_frames(60);
    stage.press(rt::Key::left);
    stage.run_frames(20);
    stage.press(rt::Key::enter);
    stage.run_frames(60);
    // An assertion rather than an expectation: if the keys had not completed the sale, a check of
    // the cleared details would be meaningless.
    ASSERT_EQ(get_have_gear_num(app, GearKind::weapon), 0);
    EXPECT_EQ(text(2, "sum/held"), "");
}

}  // namespace

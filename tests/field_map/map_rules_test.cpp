#include <gtest/gtest.h>

#include "state/save_map.h"
#include "support/whole_game.h"

using namespace seirinki;

namespace {

void travel(Game& game, int map, int place) {
    constexpr int kOtherMap = 6, kOnFoot = 2, kArrives = 60;
    GameLib& app = game.app;
    set(app, place::place_name, place);
    app.worpMap = 4 * map;
    app.worpPosX = 20 * 60;
    app.worpPosY = 17 * 60;
    app.worpMuki = 3;
    app.worpFlg = kOnFoot;
    set(app, place::map_change_request, kOtherMap);
    game.frames(kArrives);
}

}  // namespace

TEST(MapRules, ABareStageHasNobodyAndLeadsBackToTheVillage) {
    constexpr int kNobodyThere = 999, kVillage = 1;
    Game game;
    game.go_to_village();
    GameLib& app = game.app;
    travel(game, kVillage, kNobodyThere);
    EXPECT_EQ(app.gamPha, kPhaseField);
    EXPECT_EQ(app.eveChrCnt, 0);
    EXPECT_LT(game.light(), 0.01) << "the stage is dark";
    travel(game, kVillage, kVillage);
    EXPECT_GT(app.eveChrCnt, 5);
    EXPECT_GT(game.light(), 0.5);
}

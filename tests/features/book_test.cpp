/*
 * Checks the monster book against the game: its rows change as monsters are beaten and read about,
 * and its figures match those of a real battle. The rows are a list built on request, so it is
 * fetched again after each change.
 */
#include "features/book.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "battle/flow/enemies.h"
#include "battle/flow/enemy_groups.h"
#include "party/counters.h"
#include "state/save_map.h"
#include "support/whole_game.h"

using namespace seirinki;

namespace {

TEST(Book, AHabitatIsNamedOnceSomebodyFromThereWasBeaten) {
    Game game;
    game.go_to_village();
    GameLib& app = game.app;
    std::vector<BookRow> rows = GetZukanList(app);
    ASSERT_TRUE(rows[0].heading());
    EXPECT_EQ(rows[0].name, "未発見のエリア");
    const int monster = rows[1].monster;
    mon_zukan_set(app, monster);
    rows = GetZukanList(app);
    EXPECT_TRUE(rows[0].met);
    EXPECT_TRUE(rows[1].fresh);
    read_page(app, monster);
    EXPECT_FALSE(GetZukanList(app)[1].fresh);
}

TEST(Book, ItsFiguresAreTheBattlesOwn) {
    constexpr int kGroup = 155;
    Game game;
    game.go_to_village();
    GameLib& app = game.app;
    BtlEmyDatainit(app);
    BtlEmyGroupSet(app, kGroup);
    BtlEmySet(app);
    const int monster = app.now_monster_group_tbl[0];
    ASSERT_GE(monster, 0);
    set(app, place::monster_group, kGroup);
    // The enemy gets the level from its own table row, as the comparison of hit points depends on
    // the level.
    app.btl_emy_lv[0] = app.monster_dat_tbl[0][enemy_row::level];
    PhaBtlInitEmyMake(app);
    // Enemies come after the party's places, so the first one is at btl_ply_max.
    EXPECT_EQ(book_page(app, monster).hp, app.btl_chr_hp_max[app.btl_ply_max]);
}

}  // namespace

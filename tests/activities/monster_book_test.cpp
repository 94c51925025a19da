/*
 * Checks that the monster book reveals a place and its monsters once one of them has been
 * recorded, and that its pages agree with real battles. For the second part it sets up an enemy
 * group, adds the enemy's rewards at a neutral level and compares hit points, experience and gold
 * with the page.
 */
#include "activities/monster_book.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "battle/flow/enemy_groups.h"
#include "battle/flow/enemy_rewards.h"
#include "party/gold_and_statistics.h"
#include "state/save_layout.h"
#include "support/whole_game.h"

using namespace seirinki;

namespace {

TEST(MonsterBook, HabitatNameAppearsAfterDefeatingAMonsterFromIt) {
    Game game;
    game.go_to_village();
    GameLib& app = game.app;
    std::vector<BookRow> rows = GetZukanList(app);
    ASSERT_TRUE(rows[0].is_heading());
    EXPECT_EQ(rows[0].name, "未発見のエリア");
    const int monster = rows[1].monster;
    mon_zukan_set(app, monster);
    // The rows are a copy, so the list has to be fetched again to show the change.
    rows = GetZukanList(app);
    EXPECT_TRUE(rows[0].is_met);
    EXPECT_TRUE(rows[1].is_unread);
    SetZukanNewFlag(app, monster, false);
    EXPECT_FALSE(GetZukanList(app)[1].is_unread);
}

TEST(MonsterBook, ListedStatsMatchTheBattle) {
    struct Fight {
        int group;
        bool arena;
    };
    constexpr int kArena = 2;
    constexpr Fight kFights[] = {{21, false}, {155, false}, {190, true}, {230, true}};
    Game game;
    game.go_to_village();
    GameLib& app = game.app;
    for (const auto& [group, arena] : kFights) {
        for (int difficulty = 0; difficulty < 4; ++difficulty) {
            SCOPED_TRACE(testing::Message() << group << " on difficulty " << difficulty);
            set(app, saved::difficulty, difficulty);
            set(app, saved::monster_group, group);
            set(app, saved::arena_battle, arena ? kArena : 0);
            // Drops the enemies of the previous pass. The new group then starts right behind the
            // party, which is why its first monster is found at btl_ply_max.
            app.btl_chr_max = app.btl_ply_max;
            PhaBtlInitEmyMake(app);
            const int monster = app.now_monster_group_tbl[0];
            ASSERT_GE(monster, 0);
            const int battler = app.btl_ply_max, hp = app.btl_chr_hp_max[battler];
            // Against a party of its own level, a monster gives exactly its listed experience and
            // gold.
            app.btl_chr_flg2[battler] = 0;
            app.btl_get_exp = app.btl_get_gold = 0;
            // Starts at the monster's own level and raises the party's average until the
            // experience rate is no longer above 0. The loop only goes upwards, so the assertion
            // after it catches a rate that was below 0.
            app.btl_chr_lv_ave = app.btl_chr_lv[battler];
            while (BtlEmyExpRateGet(app, battler) > 0) ++app.btl_chr_lv_ave;
            ASSERT_EQ(BtlEmyExpRateGet(app, battler), 0);
            add_enemy_rewards(app, battler);
            const int exp = app.btl_get_exp, gold = app.btl_get_gold;
            set(app, saved::arena_battle, 0);
            // The arena mark is cleared before the page is made, so even the arena fights are
            // compared with what the book shows outside the arena.
            const BookPage page = book_page(app, monster);
            EXPECT_EQ(page.hp, hp);
            EXPECT_EQ(page.exp, exp);
            EXPECT_EQ(page.gold, gold);
        }
    }
}

}  // namespace

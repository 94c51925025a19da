#include "field/map/encounters.h"

#include <gtest/gtest.h>

#include "common/random.h"
#include "state/game_system.h"
#include "state/save_layout.h"
#include "support/test_game.h"

using namespace seirinki;

namespace {

/// A field of the first cave, where enemies live everywhere, and a party that walks up and down.
struct EncounterWalk {
    static constexpr int kCave = 13, kArea = 40, kCellFrames = 10;

    EncounterWalk() {
        game.start_game(1);
        seed_random_streams(app, 1, 2, 3);
        set(app, saved::map, kCave);
        app.map_emy_flg = 1;
        app.map_emy_data_x_ed = app.map_emy_data_y_ed = 20;
        for (auto& column : app.map_emy_data) column.fill(kArea);
        game.sys.cel_move_cnt = kCellFrames;
        app.gchr_x[0] = 600;
        encounter_init(app);
    }

    /// Walks in steps of a tenth of a cell until enemies come and returns the number of steps;
    /// `max_frames` if none come.
    int walk_to_battle(int max_frames = 20000) {
        for (int frame = 1; frame <= max_frames; ++frame) {
            app.ply_old_x = app.gchr_x[0];
            app.gchr_x[0] = static_cast<std::int16_t>(600 + 6 * (frame % 2));
            app.encounter_transition_mode = 0;
            encounter_chk(app);
            if (app.encounter_transition_mode == 1) return frame;
        }
        return max_frames;
    }
    int count_battles(int frames) {
        int count = 0;
        for (int walked = 0; walked < frames; ++count) walked += walk_to_battle(frames - walked);
        return count - 1;
    }

    TestGame game;
    GameLib& app = game.app;
};

TEST(Encounters, ComeOncePerPeriodAfterAMinimumDistance) {
    EncounterWalk walk;
    // On this map, the distance between battles is a random number from 50 to 68 cells. Enemies can
    // come after 40 cells at the earliest.
    for (int i = 0; i < 100; ++i) {
        encounter_init(walk.app);
        const int period = get(walk.app, saved::encounter_period);
        EXPECT_GE(period, 50 * 80);
        EXPECT_LT(period, 69 * 80);
        const int frames = walk.walk_to_battle();
        EXPECT_GE(frames, 40 * EncounterWalk::kCellFrames);
        EXPECT_LE(frames, 69 * EncounterWalk::kCellFrames);
        EXPECT_GE(get(walk.app, saved::monster_group), 0);
        EXPECT_EQ(get(walk.app, saved::encounter_countdown), -1);
    }
}

TEST(Encounters, FollowOptionsAndLures) {
    const auto count = [](auto&& change) {
        EncounterWalk walk;
        change(walk.app);
        return walk.count_battles(60000);
    };
    const auto lure = [](int setting) {
        return [=](GameLib& app) {
            for (int i = 0; i < saved::lure_encounter_rate.count; ++i)
                set(app, saved::lure_encounter_rate[i], setting);
        };
    };
    const int usual = count([](GameLib&) {});
    EXPECT_NEAR(usual, 100, 10);
    EXPECT_NEAR(count([](GameLib& app) { set(app, saved::option_encounter_rate, 1); }), usual / 2,
                6);
    EXPECT_NEAR(count([](GameLib& app) { set(app, saved::option_encounter_rate, 3); }), 2 * usual,
                20);
    EXPECT_EQ(count(lure(0)), 0);
    EXPECT_NEAR(count(lure(1)), usual / 2, 6);
    EXPECT_NEAR(count(lure(4)), 3 * usual, 30);
    EXPECT_EQ(count([](GameLib& app) { set(app, saved::encounters_off, 1); }), 0);
    EXPECT_EQ(count([](GameLib& app) { app.map_emy_data_x_ed = 0; }), 0);
}

TEST(Encounters, RepellentKeepsWeakerEnemiesAway) {
    EncounterWalk walk;
    set(walk.app, saved::level_index[get(walk.app, saved::line_up[0])], 500);
    ASSERT_FALSE(monster_lv_chk(walk.app, EncounterWalk::kArea));
    set(walk.app, saved::repel_steps, 30000);
    EXPECT_EQ(walk.count_battles(20000), 0);

    // Without the item, enemies come. But because the party is much stronger than they are, it can
    // walk twice as far before the first battle.
    set(walk.app, saved::repel_steps, 0);
    encounter_init(walk.app);
    EXPECT_GE(walk.walk_to_battle(), 80 * EncounterWalk::kCellFrames);
}

TEST(Encounters, ReportExpiredItemEffects) {
    EncounterWalk walk;
    set(walk.app, saved::passage_steps, 3);
    set(walk.app, saved::treasure_sight_steps, 3);
    walk.walk_to_battle(2);
    EXPECT_EQ(get(walk.app, saved::passage_steps), 1);
    EXPECT_EQ(walk.game.sys.expired_effect.item, -1);
    walk.walk_to_battle(1);
    EXPECT_EQ(get(walk.app, saved::passage_steps), 0);
    EXPECT_EQ(walk.game.sys.expired_effect.item, 999);
    EXPECT_EQ(walk.game.sys.expired_effect.previous_steps, 1);
    // The effect of the second item lasts one step longer, so that its message comes after that of
    // the first item.
    EXPECT_EQ(get(walk.app, saved::treasure_sight_steps), 1);
}

TEST(Encounters, HaveNoGroupsOutsideTheMap) {
    EncounterWalk walk;
    EXPECT_EQ(monster_group_get(walk.app, -1, 0), -1);
    EXPECT_EQ(monster_group_get(walk.app, 20, 0), -1);
    EXPECT_EQ(monster_group_get(walk.app, 299, 300), -1);
    EXPECT_EQ(GetMapMonsterGroup(walk.app, 5000), -1);
}

}  // namespace

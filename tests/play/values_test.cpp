/*
 * Starts the game at quest 46 and checks that the party's stats don't depend on how or when they
 * are read. They are compared before and after a full recalculation, between menu and battle, and
 * with and without leftover battle data. The tests change the game's state by direct calls instead
 * of playing through input.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <iterator>
#include <vector>

#include "battle/actions/skill_power.h"
#include "battle/actions/skill_properties.h"
#include "battle/flow/start.h"
#include "battle/result/result_steps.h"
#include "devtools/start_point.h"
#include "party/elements.h"
#include "party/equip.h"
#include "party/items.h"
#include "party/roster.h"
#include "party/skills.h"
#include "party/stats.h"
#include "state/save_layout.h"
#include "support/paths.h"
#include "support/whole_game.h"

using namespace seirinki;

/// Skills, ranks and items change the party's stats immediately, not only after the next change of
/// equipment.
TEST(Values, AreUpdatedImmediately) {
    constexpr int kLate = 46, kRingSlot = 2, kWaterRing = 283;
    // The changes are applied to one game in this order and add up: the ring has to be put on
    // before the last entry can take it off.
    constexpr struct {
        const char* after;
        void (*change)(GameLib& app);
    } kChanges[] = {
        {"a start in the story", [](GameLib&) {}},
        {"a ring", [](GameLib& app) { item_soubi_sub(app, kRingSlot, kWaterRing, 0); }},
        {"a battle that taught skills",
         [](GameLib& app) {
             app.btl_get_skill_point = 9'999;
             apply_result(app);
         }},
        {"a drink", [](GameLib& app) { AllCharaStatusAddSub(app, 0, Stat::strength, 50); }},
        {"the ring taken off", [](GameLib& app) { item_soubi_sub(app, kRingSlot, kUnequip, 0); }},
    };
    Game game;
    GameLib& app = game.app;
    start_in_story(game.machine, app, {.quest = kLate}, assets_folder() + "/story/quests.txt");
    AddItem(app, kWaterRing, 1);
    for (const auto& [after, change] : kChanges) {
        change(app);
        for (int character = 0; character < 6; ++character) {
            // Read before the two calls below recalculate the stats. If a change had left a stat
            // out of date, the second reading would differ.
            const auto now = GetCharaStatus(app, character);
            AceEquSkillPassiveSet(app, character);
            all_stat_add(app, character);
            EXPECT_EQ(GetCharaStatus(app, character), now) << after << ", character " << character;
        }
    }
    // If this were zero, the loop would have compared the stats of character 0 without any passive
    // strength.
    EXPECT_GT(get(app, saved::passive_strength[0]), 0);
}

/// The defence against energy in the menu is the one with which a battle begins.
TEST(Values, AreTheSameInMenuAndBattle) {
    // Positions in the menu's list of stats; the battle data has named members for the same two
    // values.
    constexpr std::size_t kMind = 6, kAgainstEnergy = 7;
    Game game;
    GameLib& app = game.app;
    start_in_story(game.machine, app, {.quest = 46}, assets_folder() + "/story/quests.txt");
    for (int slot = 0; slot < 6; ++slot) {
        // The menu stats are looked up by character ID, but the battle stats by party slot, so the
        // slot has to be translated here only.
        const auto menu_stats = GetCharaStatus(app, GetCharaID(app, slot));
        const ChrParamData battle_stats = GetBtlChrParamData(app, slot, 0);
        EXPECT_EQ(menu_stats[kMind], battle_stats.mnd);
        EXPECT_EQ(menu_stats[kAgainstEnergy], battle_stats.mvit) << "member " << slot;
    }
}

namespace {

/// Returns the stats that the menu shows for the party and its skills.
std::vector<int> displayed_stats(GameLib& app) {
    // One flat list in a fixed order, so that two calls can be compared value by value.
    std::vector<int> all;
    for (int slot = 0; slot < 6; ++slot) {
        std::ranges::copy(GetCharaStatus(app, GetCharaID(app, slot)), std::back_inserter(all));
        for (int skill = 0; skill < kPartySkills; ++skill) {
            const int power = SkillPowerGet(app, slot, skill, skill_row(skill).power, slot);
            // max_hits takes the skill before the slot, the other calls the slot first. All are
            // plain integers, so the compiler wouldn't notice a swap.
            for (const int value :
                 {skill_cost(app, slot, skill), displayed_turn_delay(app, slot, skill), power,
                  max_hits(app, skill, slot)})
                all.push_back(value);
        }
    }
    return all;
}

}  // namespace

/// When the party flees, the flags of that battle are kept until the next one. They must not change
/// the stats in the menu.
TEST(Values, IgnoreFlagsOfTheLastBattle) {
    constexpr int kFormations = 21;
    Game game;
    GameLib& app = game.app;
    start_in_story(game.machine, app, {.quest = 46}, assets_folder() + "/story/quests.txt");
    for (int formation = 0; formation < kFormations; ++formation) {
        set(app, saved::formation, formation);
        // Clears only the BattlerStats part of the game and leaves the party as it is. This must
        // come before the first reading, which is the reference for this formation.
        static_cast<BattlerStats&>(app) = {};
        const std::vector<int> before = displayed_stats(app);
        // -1 has all bits set, so every flag is on at once, whatever its meaning. The list needs
        // arrays of one type.
        for (auto* marks : {&app.btl_chr_flg, &app.btl_chr_flg2, &app.btl_chr_flg3,
                            &app.btl_chr_stat, &app.btl_chr_hp, &app.btl_chr_sp_max})
            marks->fill(-1);
        EXPECT_EQ(displayed_stats(app), before) << "formation " << formation;
    }
}

/*
 * Checks how stats, skill ranks, skill costs and gold follow from levels, equipment, formations
 * and use. The tests write a saved value such as the level index, call the function that derives
 * stats from it, and compare the result. Bonuses are added to the stored stats and taken off
 * again, so a cap must not make a stat drift. In a battle, marked by its own flag, the number of
 * active members decides whose gear and passive skills count.
 */
#include "party/stats.h"

#include <gtest/gtest.h>

#include "party/elements.h"
#include "party/equip.h"
#include "party/equipped_gear.h"
#include "party/formations.h"
#include "party/gold_and_statistics.h"
#include "party/items.h"
#include "party/roster.h"
#include "party/skills.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"
#include "state/save_layout.h"
#include "support/test_game.h"

using namespace seirinki;

namespace {
constexpr int kWisdomRing = 283, kPowerRing = 284;
constexpr int kFireBomb = 5, kStrengthBonus = 6, kGreatStrengthBonus = 12;  // skills
}  // namespace

struct PartyStats : testing::Test {
    TestGame game;
    GameLib& app = game.start_game(kCharacters).app;
};

TEST_F(PartyStats, NoStatFallsWithTheLevelOrPassesItsCap) {
    for (int c = 0; c < kCharacters; ++c) {
        auto before = GetCharaStatus(app, c);
        // The index starts at 0, so index 998 is level 999. Stats aren't derived from it on the
        // fly: lvup_dat_set has to run after each change.
        for (int level = 1; level < 999; ++level) {
            set(app, saved::level_index[c], level);
            lvup_dat_set(app, c, NextExp::keep);
            const auto now = GetCharaStatus(app, c);
            for (std::size_t i = 0; i < now.size(); ++i) {
                ASSERT_GE(now[i], before[i])
                    << "character " << c << ", level " << level + 1 << ", stat " << i;
                // Stat 0 is the maximum HP, the only one with the higher cap.
                ASSERT_LE(now[i], i == 0 ? 99'999 : 9'999);
            }
            before = now;
        }
    }
    EXPECT_EQ(lv_base_data_get(Stat::max_hp, 0, 0), 56);
    EXPECT_EQ(lv_base_data_get(Stat::max_hp, 0, 120), 5078);
    // There is no level after the last, so nothing is left to earn.
    EXPECT_EQ(GetNextExp(998), 0);
}

TEST_F(PartyStats, UnequippingRestoresStats) {
    // Takes everything off first, so that later differences can come only from the accessories
    // under test.
    for (int slot = 0; slot < kUsedEquipmentSlots; ++slot) item_soubi_sub(app, slot, kUnequip, 0);
    const auto bare = GetCharaStatus(app, 0);
    // At high levels a bonus can be cut off at the cap. If the full bonus were subtracted
    // afterwards, the stat would end up too low.
    for (const int level : {9, 98, 998}) {
        set(app, saved::level_index[0], level);
        lvup_dat_set(app, 0, NextExp::keep);
        const auto before = GetCharaStatus(app, 0);
        for (int item = kFirstAccessory; item < kFirstKeyItem; ++item) {
            // Two copies, so that both accessory slots can be tried with the same item. They are
            // taken off in the order they were put on, not in reverse.
            AddItem(app, item, 2);
            item_soubi_sub(app, equip_slot::accessory1, item, 0);
            item_soubi_sub(app, equip_slot::accessory2, item, 0);
            item_soubi_sub(app, equip_slot::accessory1, kUnequip, 0);
            item_soubi_sub(app, equip_slot::accessory2, kUnequip, 0);
            ASSERT_EQ(GetCharaStatus(app, 0), before) << "item " << item;
        }
    }
    set(app, saved::level_index[0], 0);
    lvup_dat_set(app, 0, NextExp::keep);
    // Going back to the first level must also give the first stats, with nothing left over from
    // all those changes.
    EXPECT_EQ(GetCharaStatus(app, 0), bare);
}

TEST_F(PartyStats, ABonusStopsAtTheCap) {
    // Brings strength to exactly 9,998, one below the cap, so that only 1 of the following 5 can
    // be added.
    stat_add_set(app, 0, Stat::strength, 9'998 - chr_para_get(app, 0, StatValue::strength));
    AllCharaStatusAddSub(app, 0, Stat::strength, 5);
    EXPECT_EQ(chr_para_get(app, 0, StatValue::strength), 9'999);
    const int hp = chr_para_get(app, 0, StatValue::hp);
    set(app, saved::hp[0], hp - 10);
    AllCharaStatusAddSub(app, 0, Stat::max_hp, 100);
    // Current HP rise together with the maximum: 10 were missing, 100 are added, which leaves 90
    // more than at first.
    EXPECT_EQ(chr_para_get(app, 0, StatValue::hp), hp + 90);
}

TEST_F(PartyStats, GearEffectsAddUpOverTheParty) {
    AddItem(app, kPowerRing, 1);
    AddItem(app, kWisdomRing, 1);
    item_soubi_sub(app, equip_slot::accessory2, kPowerRing, 4);
    EXPECT_EQ(soubi_kouka_chk(app, 4, GearEffect::energy_damage), 20);
    EXPECT_EQ(soubi_kouka_chk(app, 3, GearEffect::energy_damage), 0);
    // -1 asks for the sum over the whole party.
    EXPECT_EQ(soubi_kouka_chk(app, -1, GearEffect::energy_damage), 20);
    EXPECT_EQ(find_equipped_item(app, 4, GearEffect::energy_damage), kPowerRing);
    app.battle_flg = true;
    // Only characters 0 to 3 take part in the battle, so the ring of character 4 stops counting
    // unless absent members are included.
    app.btl_ply_max = 4;
    EXPECT_EQ(soubi_kouka_chk(app, 4, GearEffect::energy_damage), 0);
    EXPECT_EQ(soubi_kouka_chk(app, 4, GearEffect::energy_damage, gear_sum::include_absent), 20);
}

TEST_F(PartyStats, InvalidEquipmentIsReverted) {
    constexpr int kSword = 70, kBangle = 300;
    const int weapon = GetCharaWeaponItemID(app, 2);
    // Remembers the present equipment. The check below falls back on it when it finds a bangle in
    // the weapon slot and a sword in an accessory slot.
    chr_soubi_keep(app);
    set(app, saved::equipped_weapon[2], kBangle);
    set(app, saved::equipped_accessory1[2], kSword);
    ijyou_soubi_chk(app);
    EXPECT_EQ(GetCharaWeaponItemID(app, 2), weapon);
    EXPECT_EQ(GetCharaAce(app, 2), -1);
}

TEST_F(PartyStats, ElementRingUnlocksSkills) {
    constexpr int kFire = 0, kWater = 1;
    SetCharaSkillLv(app, 0, kWater, 60);
    const int skill = GetCharaSkillListStart(0, kWater) + 3;
    SetCharaSkill(app, 0, skill, true);
    // The skill is learned and the rank is high enough, so only the missing ring keeps it locked.
    EXPECT_FALSE(IsSkillMasterZoku(app, 0, skill));
    AddItem(app, kWisdomRing, 1);
    item_soubi_sub(app, equip_slot::accessory1, kWisdomRing, 0);
    EXPECT_TRUE(IsSkillMasterZoku(app, 0, skill));
    EXPECT_EQ(GetChrUseZokuseiLimit(app, 0, kFire), 99);
    item_soubi_sub(app, equip_slot::accessory1, kUnequip, 0);
    // Taking the ring off locks the skill again, although it stays learned.
    EXPECT_FALSE(IsSkillMasterZoku(app, 0, skill));
}

TEST_F(PartyStats, OnlyTheBestPassiveSkillOfAnElementCounts) {
    SetCharaSkill(app, 0, kStrengthBonus, true);       // STR +4 from rank 33
    SetCharaSkill(app, 0, kGreatStrengthBonus, true);  // STR +10 from rank 62
    // Ranks are stored counting from 0, so 32 stands for rank 33 and 61 for rank 62. With both
    // skills active the bonus is 10, not 4 + 10.
    for (const auto& [rank, bonus] : {std::pair{10, 0}, {32, 4}, {60, 4}, {61, 10}}) {
        SetCharaSkillLv(app, 0, 0, rank);
        all_stat_add(app, 0);
        EXPECT_EQ(get(app, saved::passive_strength[0]), bonus) << rank;
    }
}

TEST_F(PartyStats, SkillsGrowWithUse) {
    // Five uses make a level: 489 / 5 = 97, plus 1 gives level 98, with 4 left on the gauge and a
    // power of 97 * 10. Level 99 is the last. There the gauge stays full and the power is 1,000,
    // not 980, however many uses follow.
    const struct {
        int uses, level, gauge, power;
    } cases[] = {{0, 1, 0, 0}, {489, 98, 4, 970}, {490, 99, 5, 1'000}, {9'999, 99, 5, 1'000}};
    for (const auto& c : cases) {
        set(app, saved::skill_uses(2, kFireBomb), c.uses);
        EXPECT_EQ(GetSkillLv(app, 2, kFireBomb), c.level) << c.uses;
        EXPECT_EQ(GetSkillGauge(app, 2, kFireBomb), c.gauge) << c.uses;
        EXPECT_EQ(GetSkillLvAddIryoku(app, 2, kFireBomb), c.power) << c.uses;
    }
}

TEST_F(PartyStats, PassiveSkillsApplyOnlyToActiveMembers) {
    EXPECT_EQ(PassiveParamGet2(app, 5, kStrengthBonus), 0);
    SetCharaSkill(app, 5, kStrengthBonus, true);
    EXPECT_EQ(PassiveParamGet2(app, 5, kStrengthBonus), 4);
    app.battle_flg = true;
    // Characters 0 to 4 fight, so 5 is left out and the bonus disappears although the skill is
    // still learned.
    app.btl_ply_max = 5;
    EXPECT_EQ(PassiveParamGet2(app, 5, kStrengthBonus), 0);
}

TEST_F(PartyStats, SkillsAreFoundByEffect) {
    // Skills 4 and 8 have this effect, with a strength of 40 and 50.
    constexpr SkillCode kFireWeapon = SkillCode::atk_scaling;
    app.have_item_list = {0, 4, 8, 18};
    app.have_item_list_max = 4;
    // The result is an index into the list, not a skill. The optional last argument is the least
    // strength wanted: without it skill 4 at index 1 is found, with 50 only skill 8 fits, and 70
    // is more than either has.
    EXPECT_EQ(HaveSkillListFlgChk(app, kFireWeapon), 1);
    EXPECT_EQ(HaveSkillListFlgChk(app, kFireWeapon, 50), 2);
    EXPECT_EQ(HaveSkillListFlgChk(app, kFireWeapon, 70), -1);
    EXPECT_EQ(have_item_list_idx_get(app, 18), 3);
    EXPECT_EQ(have_item_list_idx_get(app, 17), -1);
}

TEST_F(PartyStats, AFormationMakesSkillsCheaper) {
    constexpr int kCheapSkills = static_cast<int>(Formation::energy_ecology);
    app.player_max = app.btl_ply_max = kCharacters;
    const int cost = GetSkillShouhi(app, 0, kFireBomb);
    set(app, saved::formation, kCheapSkills);
    // The discount is rounded down, not the price. A cost of 7 would lose 3 and become 4.
    EXPECT_EQ(GetSkillShouhi(app, 0, kFireBomb), cost - cost * 50 / 100);
    set(app, saved::formation, 0);
    EXPECT_EQ(GetSkillShouhi(app, 0, kFireBomb), cost)
        << "the skill should have its full price without the formation";
    app.battle_flg = true;
    // In battle the formation is read from this variable. The saved one is 0 here, so the larger
    // discount of 66 percent can't come from it.
    app.btl_jinkei_type = kCheapSkills;
    app.btl_chr_flg3[0] = battler_flag3::formation_bonus_up;
    EXPECT_EQ(GetSkillShouhi(app, 0, kFireBomb), cost - cost * 66 / 100);
}

TEST_F(PartyStats, TheFirstSkillCanBeFree) {
    app.player_max = app.btl_ply_max = kCharacters;
    app.battle_flg = app.first_turn_shadow_flg = true;
    EXPECT_EQ(skill_cost(app, 0, kFireBomb), 0);
    // This call still gets the free skill but uses the bonus up, as the next line shows. Showing a
    // price therefore has to go through skill_cost.
    EXPECT_EQ(GetSkillShouhi(app, 0, kFireBomb), 0)
        << "reading the price shouldn't use up the bonus that makes the first skill free";
    EXPECT_GT(skill_cost(app, 0, kFireBomb), 0);
}

TEST_F(PartyStats, GoldStaysWithinItsLimits) {
    set(app, saved::gold, 500);
    hen_gold_add(app, -800);
    EXPECT_EQ(get(app, saved::gold), 0);
    // Only the 500 that were really there count as spent, not the 800 asked for.
    EXPECT_EQ(get(app, saved::gold_spent), 500);
    set(app, saved::gold, kMaxGold - 1);
    hen_gold_add(app, 5);
    EXPECT_EQ(get(app, saved::gold), kMaxGold);
}

#include "party/stats.h"

#include <gtest/gtest.h>

#include "party/elements.h"
#include "party/equip.h"
#include "party/equipped_gear.h"
#include "party/gold_and_statistics.h"
#include "party/items.h"
#include "party/skills.h"
#include "state/game_lib.h"
#include "state/save_layout.h"
#include "support/test_game.h"

using namespace seirinki;

struct PartyStats : testing::Test {
    TestGame game;
    GameLib& app = game.start_game(6).app;
};

TEST_F(PartyStats, NoStatFallsWithTheLevelOrPassesItsCap) {
    for (int c = 0; c < 6; ++c) {
        auto before = GetCharaStatus(app, c);
        for (int level = 1; level < 999; ++level) {
            set(app, saved::level_index[c], level);
            lvup_dat_set(app, c, NextExp::keep);
            const auto now = GetCharaStatus(app, c);
            for (std::size_t i = 0; i < now.size(); ++i) {
                ASSERT_GE(now[i], before[i])
                    << "character " << c << ", level " << level + 1 << ", stat " << i;
                ASSERT_LE(now[i], i == 0 ? 99'999 : 9'999);
            }
            before = now;
        }
    }
    EXPECT_EQ(lv_base_data_get(Stat::max_hp, 0, 0), 56);
    EXPECT_EQ(lv_base_data_get(Stat::max_hp, 0, 120), 5078);
    EXPECT_EQ(GetNextExp(998), 0);
}

TEST_F(PartyStats, UnequippingRestoresStats) {
    for (int slot = 0; slot < 4; ++slot) item_soubi_sub(app, slot, kUnequip, 0);
    const auto bare = GetCharaStatus(app, 0);
    for (const int level : {9, 98, 998}) {
        set(app, saved::level_index[0], level);
        lvup_dat_set(app, 0, NextExp::keep);
        const auto before = GetCharaStatus(app, 0);
        for (int item = 256; item <= 320; ++item) {
            AddItem(app, item, 2);
            item_soubi_sub(app, 2, item, 0);
            item_soubi_sub(app, 3, item, 0);
            item_soubi_sub(app, 2, kUnequip, 0);
            item_soubi_sub(app, 3, kUnequip, 0);
            ASSERT_EQ(GetCharaStatus(app, 0), before) << "item " << item;
        }
    }
    set(app, saved::level_index[0], 0);
    lvup_dat_set(app, 0, NextExp::keep);
    EXPECT_EQ(GetCharaStatus(app, 0), bare);
}

TEST_F(PartyStats, ABonusStopsAtTheCap) {
    stat_add_set(app, 0, Stat::strength, 9'998 - chr_para_get(app, 0, StatValue::strength));
    AllCharaStatusAddSub(app, 0, Stat::strength, 5);
    EXPECT_EQ(chr_para_get(app, 0, StatValue::strength), 9'999);
    const int hp = chr_para_get(app, 0, StatValue::hp);
    set(app, saved::hp[0], hp - 10);
    AllCharaStatusAddSub(app, 0, Stat::max_hp, 100);
    EXPECT_EQ(chr_para_get(app, 0, StatValue::hp), hp + 90);
}

TEST_F(PartyStats, GearEffectsAddUpOverTheParty) {
    AddItem(app, 284, 1);
    AddItem(app, 283, 1);
    item_soubi_sub(app, 3, 284, 4);
    EXPECT_EQ(soubi_kouka_chk(app, 4, GearEffect::energy_damage), 20);
    EXPECT_EQ(soubi_kouka_chk(app, 3, GearEffect::energy_damage), 0);
    EXPECT_EQ(soubi_kouka_chk(app, -1, GearEffect::energy_damage), 20);
    EXPECT_EQ(find_equipped_item(app, 4, GearEffect::energy_damage), 284);
    app.battle_flg = true;
    app.btl_ply_max = 4;
    EXPECT_EQ(soubi_kouka_chk(app, 4, GearEffect::energy_damage), 0);
    EXPECT_EQ(soubi_kouka_chk(app, 4, GearEffect::energy_damage, gear_sum::include_absent), 20);
}

TEST_F(PartyStats, InvalidEquipmentIsReverted) {
    const int weapon = GetCharaWeaponItemID(app, 2);
    chr_soubi_keep(app);
    set(app, saved::equipped_weapon[2], 300);
    set(app, saved::equipped_accessory1[2], 70);
    ijyou_soubi_chk(app);
    EXPECT_EQ(GetCharaWeaponItemID(app, 2), weapon);
    EXPECT_EQ(GetCharaAce(app, 2), -1);
}

TEST_F(PartyStats, ElementRingUnlocksSkills) {
    SetCharaSkillLv(app, 0, 1, 60);
    const int skill = GetCharaSkillListStart(0, 1) + 3;
    SetCharaSkill(app, 0, skill, true);
    EXPECT_FALSE(IsSkillMasterZoku(app, 0, skill));
    AddItem(app, 283, 1);
    item_soubi_sub(app, 2, 283, 0);
    EXPECT_TRUE(IsSkillMasterZoku(app, 0, skill));
    EXPECT_EQ(GetChrUseZokuseiLimit(app, 0, 0), 99);
    item_soubi_sub(app, 2, kUnequip, 0);
    EXPECT_FALSE(IsSkillMasterZoku(app, 0, skill));
}

TEST_F(PartyStats, OnlyTheBestPassiveSkillOfAnElementCounts) {
    SetCharaSkill(app, 0, 6, true);   // STR +4 from rank 33
    SetCharaSkill(app, 0, 12, true);  // STR +10 from rank 62
    for (const auto& [rank, bonus] : {std::pair{10, 0}, {32, 4}, {60, 4}, {61, 10}}) {
        SetCharaSkillLv(app, 0, 0, rank);
        all_stat_add(app, 0);
        EXPECT_EQ(get(app, saved::passive_strength[0]), bonus) << rank;
    }
}

TEST_F(PartyStats, SkillsGrowWithUse) {
    const struct {
        int uses, level, gauge, power;
    } cases[] = {{0, 1, 0, 0}, {489, 98, 4, 970}, {490, 99, 5, 1'000}, {9'999, 99, 5, 1'000}};
    for (const auto& c : cases) {
        set(app, saved::skill_uses(2, 5), c.uses);
        EXPECT_EQ(GetSkillLv(app, 2, 5), c.level) << c.uses;
        EXPECT_EQ(GetSkillGauge(app, 2, 5), c.gauge) << c.uses;
        EXPECT_EQ(GetSkillLvAddIryoku(app, 2, 5), c.power) << c.uses;
    }
}

TEST_F(PartyStats, PassiveSkillsApplyOnlyToActiveMembers) {
    constexpr int kStrength = 6;
    EXPECT_EQ(PassiveParamGet2(app, 5, kStrength), 0);
    SetCharaSkill(app, 5, kStrength, true);
    EXPECT_EQ(PassiveParamGet2(app, 5, kStrength), 4);
    app.battle_flg = true;
    app.btl_ply_max = 5;
    EXPECT_EQ(PassiveParamGet2(app, 5, kStrength), 0);
}

TEST_F(PartyStats, SkillsAreFoundByEffect) {
    // Skills 4 and 8 have this effect, with a strength of 40 and 50.
    constexpr SkillCode kFireWeapon = SkillCode::atk_scaling;
    app.have_item_list = {0, 4, 8, 18};
    app.have_item_list_max = 4;
    EXPECT_EQ(HaveSkillListFlgChk(app, kFireWeapon), 1);
    EXPECT_EQ(HaveSkillListFlgChk(app, kFireWeapon, 50), 2);
    EXPECT_EQ(HaveSkillListFlgChk(app, kFireWeapon, 70), -1);
    EXPECT_EQ(have_item_list_idx_get(app, 18), 3);
    EXPECT_EQ(have_item_list_idx_get(app, 17), -1);
}

TEST_F(PartyStats, AFormationMakesSkillsCheaper) {
    app.player_max = 6;
    app.btl_ply_max = 6;
    const int cost = GetSkillShouhi(app, 0, 5);
    set(app, saved::formation, 5);
    EXPECT_EQ(GetSkillShouhi(app, 0, 5), cost - cost * 50 / 100);
    set(app, saved::formation, 0);
    EXPECT_EQ(GetSkillShouhi(app, 0, 5), cost)
        << "the skill should have its full price without the formation";
    app.battle_flg = true;
    app.btl_jinkei_type = 5;
    app.btl_chr_flg3[0] = 0x200;
    EXPECT_EQ(GetSkillShouhi(app, 0, 5), cost - cost * 66 / 100);

    app.first_turn_shadow_flg = true;
    EXPECT_EQ(skill_cost(app, 0, 5), 0);
    EXPECT_EQ(GetSkillShouhi(app, 0, 5), 0)
        << "reading the price shouldn't use up the bonus that makes the first skill free";
    EXPECT_GT(skill_cost(app, 0, 5), 0);
}

TEST_F(PartyStats, GoldStaysWithinItsLimits) {
    set(app, saved::gold, 500);
    hen_gold_add(app, -800);
    EXPECT_EQ(get(app, saved::gold), 0);
    EXPECT_EQ(get(app, saved::gold_spent), 500);
    set(app, saved::gold, 99'999'998);
    hen_gold_add(app, 5);
    EXPECT_EQ(get(app, saved::gold), 99'999'999);
}

#include "battle/result/levels.h"

#include "battle/actions/fight.h"
#include "battle/result/formation_experience.h"
#include "data/tables/growth.h"
#include "party/elements.h"
#include "party/equipped_gear.h"
#include "party/formations.h"
#include "party/skills.h"
#include "party/stats.h"

using namespace seirinki;

namespace {

struct Levels : Fight {
    static constexpr CharacterId kFirst{0};
    static constexpr int kFire = 0, kEarth = 2;

    int known(int first, int count) const {
        int skills = 0;
        for (int i = 0; i < count; ++i) skills += IsSkillMaster(app, kFirst, first + i);
        return skills;
    }
};

TEST_F(Levels, SeveralRisesCostWhatEachCosts) {
    const int level = get(app, saved::level_index[kFirst]);
    set(app, saved::experience_needed[kFirst], GetNextExp(level));
    app.lvup_cnt = {};
    const int two = GetNextExp(level) + GetNextExp(level + 1);
    EXPECT_EQ(exp_dat_set(app, kFirst, two - 1), 1);
    EXPECT_EQ(exp_dat_set(app, kFirst, 1), 1);
    EXPECT_EQ(get(app, saved::experience_needed[kFirst]), GetNextExp(level + 2));
}

TEST_F(Levels, ARiseHealsButRefillsEPOnlyWhereItIsntHard) {
    for (const int difficulty : {0, 3}) {
        set(app, saved::difficulty, difficulty);
        const int level = get(app, saved::level_index[kFirst]), most = app.btl_chr_sp_max[0];
        app.btl_chr_hp[0] = app.btl_chr_sp[0] = 1;
        ResultLvUp(app, kFirst);
        EXPECT_EQ(get(app, saved::level_index[kFirst]), level + 1);
        EXPECT_EQ(app.btl_chr_hp[0], chr_para_get(app, kFirst, StatValue::max_hp));
        const int now = chr_para_get(app, kFirst, StatValue::max_ep);
        EXPECT_GT(now, most);
        EXPECT_EQ(app.btl_chr_sp[0], difficulty ? 1 + now - most : now);
    }
}

TEST_F(Levels, SeveralRanksCostWhatEachCosts) {
    SetCharaSkillLv(app, kFirst, kFire, 0);
    set(app, saved::element_experience(kFire, kFirst), 0);
    app.role_lvup_cnt = {};
    constexpr int kToSecond = 6, kToThird = 9, kToFourth = 18;
    EXPECT_EQ(skill_point_set(app, kFirst, kFire, kToSecond + kToThird + kToFourth - 1, 0), 2);
    EXPECT_EQ(skill_point_set(app, kFirst, kFire, 1, 0), 1);
    EXPECT_EQ(get(app, saved::element_experience(kFire, kFirst)), 0);
}

TEST_F(Levels, EverySkillIsLearnedAtItsRank) {
    for (int element = 0; element < kElements; ++element) {
        const int first = GDAT::skl_start_tbl[element], end = first + GDAT::skl_max_tbl[element];
        for (int skill = first; skill < end; ++skill) SetCharaSkill(app, kFirst, skill, false);
        SetCharaSkillLv(app, kFirst, element, 0);
        for (int rank = 2; rank <= 99; ++rank) {  // ranks as players see them, from 1
            ResultSkillLvUp(app, kFirst, element);
            for (int skill = first; skill < end; ++skill) {
                const int needed = skill_row(skill).learn_rank;
                ASSERT_EQ(IsSkillMaster(app, kFirst, skill), needed >= 0 && needed <= rank)
                    << GetSkillName(skill) << " at rank " << rank;
            }
        }
    }
}

TEST_F(Levels, ACompoundSkillNeedsAllItsElements) {
    for (int element = 0; element < kElements; ++element) SetCharaSkillLv(app, kFirst, element, 0);
    const auto known_with = [&](int fire, int earth) {
        SetCharaSkillLv(app, kFirst, kFire, fire - 1);
        SetCharaSkillLv(app, kFirst, kEarth, earth - 1);
        fukugou_skill_set(app, kFirst);
        return known(kFirstCompoundSkill, kFirstBreakSkill - kFirstCompoundSkill);
    };
    EXPECT_EQ(known_with(14, 99), 0);
    EXPECT_EQ(known_with(99, 14), 0);
    EXPECT_EQ(known_with(15, 15), 1);
}

TEST_F(Levels, BreakSkillsComeByUseAndOpenTheNextTier) {
    const auto known_after = [&](int uses) {
        set(app, saved::break_skill_experience(0, kFirst), uses);
        break_skill_set(app, kFirst);
        return known(kFirstBreakSkill, kBreakSkillsPerCharacter);
    };
    set(app, saved::break_skill_experience(1, kFirst), 0);
    const int before = known_after(4);
    EXPECT_EQ(known_after(5), before + 1);
    EXPECT_EQ(known_after(14), before + 1);
    EXPECT_EQ(now_break_skl_lv(app, kFirst, 1), 0);
    EXPECT_EQ(known_after(15), before + 2);
    EXPECT_EQ(now_break_skl_lv(app, kFirst, 1), 1);
}

TEST_F(Levels, ABookTeachesAFormationInTwentyBattlesButNotInTheArena) {
    constexpr int kBook = 311, kAccessory = 2, kLearned = 11;
    set(app, GetSoubiIdxHensu(kFirst, kAccessory), kBook);
    const auto learns = [&](bool arena) {
        set(app, saved::formation_experience[kFirst], 18);
        set(app, saved::arena_battle, arena);
        SetJinkeiExp(app);
        jinkei_master_chk(app, kFirst);
        EXPECT_FALSE(IsJinkeiMaster(app, kLearned));
        SetJinkeiExp(app);
        jinkei_master_chk(app, kFirst);
        return IsJinkeiMaster(app, kLearned);
    };
    EXPECT_FALSE(learns(true));
    EXPECT_TRUE(learns(false));
}

}  // namespace

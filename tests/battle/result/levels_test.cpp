/*
 * Checks what a character gains after battle: levels, element ranks, and the skills and formations
 * that come with them. Each test writes the saved state of one character directly, calls the
 * function that grants the gain, and reads the saved state back. Nothing is reset between calls
 * within a test, so leftover experience and learned skills carry over, and the order of the calls
 * is part of what is checked.
 */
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

struct Levels : BattleTest {
    static constexpr CharacterId kFirstCharacter{0};
    static constexpr int kFire = 0, kEarth = 2;

    // Adds one for each mastered skill from first up to, but not including, first + count.
    int learned_count(int first, int count) const {
        int skills = 0;
        for (int i = 0; i < count; ++i) skills += IsSkillMaster(app, kFirstCharacter, first + i);
        return skills;
    }
};

TEST_F(Levels, SeveralLevelUpsCostTheirSum) {
    const int level = get(app, saved::level_index[kFirstCharacter]);
    set(app, saved::experience_needed[kFirstCharacter], GetNextExp(level));
    app.lvup_cnt = {};
    // The price of two levels. One point less gives only the first level-up, so the single point
    // added afterwards must complete the second, which works only if the surplus was kept.
    const int two = GetNextExp(level) + GetNextExp(level + 1);
    EXPECT_EQ(exp_dat_set(app, kFirstCharacter, two - 1), 1);
    EXPECT_EQ(exp_dat_set(app, kFirstCharacter, 1), 1);
    // The saved value counts down. Landing exactly on a level leaves the full price of the next
    // one.
    EXPECT_EQ(get(app, saved::experience_needed[kFirstCharacter]), GetNextExp(level + 2));
}

TEST_F(Levels, LevelUpRestoresAllEpOnlyOnEasyDifficulty) {
    for (const int difficulty : {0, 3}) {
        set(app, saved::difficulty, difficulty);
        // The old maximum has to be read before the level-up. The second pass goes on from the
        // level that the first one reached.
        const int level = get(app, saved::level_index[kFirstCharacter]),
                  most = app.btl_chr_sp_max[0];
        // Starting from 1 makes a full restore distinguishable from merely adding the growth.
        app.btl_chr_hp[0] = app.btl_chr_sp[0] = 1;
        ResultLvUp(app, kFirstCharacter);
        EXPECT_EQ(get(app, saved::level_index[kFirstCharacter]), level + 1);
        EXPECT_EQ(app.btl_chr_hp[0], chr_para_get(app, kFirstCharacter, StatValue::max_hp));
        const int now = chr_para_get(app, kFirstCharacter, StatValue::max_ep);
        EXPECT_GT(now, most);
        // If the maximum grew from 50 to 53, difficulty 0 would give 53 EP, while difficulty 3
        // would give 1 + 53 - 50 = 4.
        EXPECT_EQ(app.btl_chr_sp[0], difficulty ? 1 + now - most : now);
    }
}

TEST_F(Levels, SeveralRankUpsCostTheirSum) {
    SetCharaSkillLv(app, kFirstCharacter, kFire, 0);
    set(app, saved::element_experience(kFire, kFirstCharacter), 0);
    app.role_lvup_cnt = {};
    // The three prices add up to 33. A gain of 32 pays for two ranks (15) and leaves 17 of the 18
    // points for the next, so one more point completes it and leaves 0.
    constexpr int kToSecond = 6, kToThird = 9, kToFourth = 18;
    EXPECT_EQ(skill_point_set(app, kFirstCharacter, kFire, kToSecond + kToThird + kToFourth - 1, 0),
              2);
    EXPECT_EQ(skill_point_set(app, kFirstCharacter, kFire, 1, 0), 1);
    EXPECT_EQ(get(app, saved::element_experience(kFire, kFirstCharacter)), 0);
}

TEST_F(Levels, EverySkillIsLearnedAtItsRank) {
    for (int element = 0; element < kElements; ++element) {
        // The skills of an element are numbered in one run, and end is one past the last.
        const int first = GDAT::skl_start_tbl[element], end = first + GDAT::skl_max_tbl[element];
        for (int skill = first; skill < end; ++skill)
            SetCharaSkill(app, kFirstCharacter, skill, false);
        // Ranks are stored from 0, so the first rank-up below reaches what players see as rank 2.
        SetCharaSkillLv(app, kFirstCharacter, element, 0);
        for (int rank = 2; rank <= 99; ++rank) {  // ranks as players see them, from 1
            ResultSkillLvUp(app, kFirstCharacter, element);
            for (int skill = first; skill < end; ++skill) {
                const int needed = skill_row(skill).learn_rank;
                // Checking the whole element after every rank catches skills learned too early as
                // well as too late. A negative learn_rank marks a skill that ranks never teach.
                ASSERT_EQ(IsSkillMaster(app, kFirstCharacter, skill), needed >= 0 && needed <= rank)
                    << GetSkillName(skill) << " at rank " << rank;
            }
        }
    }
}

TEST_F(Levels, ACompoundSkillNeedsAllItsElements) {
    for (int element = 0; element < kElements; ++element)
        SetCharaSkillLv(app, kFirstCharacter, element, 0);
    // Takes ranks as players see them and stores them one lower. Learned skills aren't removed
    // between calls, so the pairs that should teach nothing have to come first.
    const auto learned_with = [&](int fire, int earth) {
        SetCharaSkillLv(app, kFirstCharacter, kFire, fire - 1);
        SetCharaSkillLv(app, kFirstCharacter, kEarth, earth - 1);
        fukugou_skill_set(app, kFirstCharacter);
        return learned_count(kFirstCompoundSkill, kFirstBreakSkill - kFirstCompoundSkill);
    };
    EXPECT_EQ(learned_with(14, 99), 0);
    EXPECT_EQ(learned_with(99, 14), 0);
    EXPECT_EQ(learned_with(15, 15), 1);
}

TEST_F(Levels, BreakSkillsAreLearnedByUse) {
    const auto learned_after = [&](int uses) {
        set(app, saved::break_skill_experience(0, kFirstCharacter), uses);
        break_skill_set(app, kFirstCharacter);
        return learned_count(kFirstBreakSkill, kBreakSkillsPerCharacter);
    };
    set(app, saved::break_skill_experience(1, kFirstCharacter), 0);
    // Some break skills may be known already, so only the difference from this count matters.
    const int before = learned_after(4);
    EXPECT_EQ(learned_after(5), before + 1);
    EXPECT_EQ(learned_after(14), before + 1);
    EXPECT_EQ(now_break_skl_lv(app, kFirstCharacter, 1), 0);
    EXPECT_EQ(learned_after(15), before + 2);
    // The second skill's own experience was set to 0, so its level rises because of the uses of
    // the first.
    EXPECT_EQ(now_break_skl_lv(app, kFirstCharacter, 1), 1);
}

TEST_F(Levels, FormationBookTeachesInTwentyBattlesOutsideTheArena) {
    constexpr int kBook = 311, kAccessory = 2, kLearned = 11;
    set(app, GetSoubiIdxHensu(kFirstCharacter, kAccessory), kBook);
    // Starts at 18 battles and counts two more: the formation must still be unknown after the 19th
    // and known after the 20th.
    const auto learns = [&](bool arena) {
        set(app, saved::formation_battles[kFirstCharacter], 18);
        set(app, saved::arena_battle, arena);
        SetJinkeiExp(app);
        jinkei_master_chk(app, kFirstCharacter);
        EXPECT_FALSE(IsJinkeiMaster(app, kLearned));
        SetJinkeiExp(app);
        jinkei_master_chk(app, kFirstCharacter);
        return IsJinkeiMaster(app, kLearned);
    };
    // The arena goes first because nothing here unlearns the formation, and the check after the
    // first battle expects it to be unknown.
    EXPECT_FALSE(learns(true));
    EXPECT_TRUE(learns(false));
}

}  // namespace

/*
 * Turns experience and skill points into levels, ranks, skills and stats. `exp_dat_set` and
 * `skill_point_set` store the remaining experience and count the gains in `lvup_cnt` and
 * `role_lvup_cnt`. `ResultLvUp` and `ResultSkillLvUp` then apply one gain per call, but the caller
 * has to lower those counts. The functions that teach skills compare ranks or break levels with
 * tables and skip known skills, so they can be called repeatedly. What they teach goes into lists
 * that `InitGetSkillTable` has to empty before the next results are added.
 */
#include "battle/result/levels.h"

#include <algorithm>

#include "battle/flow/battlers.h"
#include "common/counted_actions.h"
#include "data/engine/battle.h"
#include "data/tables/difficulty.h"
#include "data/tables/growth.h"
#include "data/tables/skill_lists.h"
#include "data/tables/skills.h"
#include "party/elements.h"
#include "party/roster.h"
#include "party/skills.h"
#include "party/stats.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kBreakTiers = 3, kSkillsPerBreakTier = 2;  ///< the last tier has only one skill
constexpr int kMaxLevelIndex = 998, kMaxRankIndex = 98;  // counted from 0

// The rank, counted from 0, that the character will have once the counted ranks are applied. A
// loop that is still counting has to use this, because the saved rank doesn't change until
// `ResultSkillLvUp`.
int pending_rank(const GameLib& app, CharacterId character, int element) {
    return GetCharaSkillLv(app, character, element) + app.role_lvup_cnt[character][element];
}

enum class ResultLine { new_skill, increased_break_tier };

// `get_skill_list` and `get_skill_lvup` are parallel lists, and `get_skill_max` is their length,
// so all three have to change together.
void add_result_line(GameLib& app, CharacterId character, int skill, ResultLine line) {
    gameSystem& sys = *app.sys;
    sys.get_skill_list[character].push_back(skill);
    sys.get_skill_lvup[character].push_back(line == ResultLine::increased_break_tier);
    ++sys.get_skill_max[character];
}

void learn_skill(GameLib& app, CharacterId character, int skill) {
    SetCharaSkill(app, character, skill, true);
    add_result_line(app, character, skill, ResultLine::new_skill);
}

/// When a new rank in an element has raised a character's maximum HP and EP, raises the current HP
/// and EP by the same amounts.
void raise_current_hp_and_ep(GameLib& app, CharacterId character, int old_hp, int old_ep) {
    // The old maximums must have been read before the rank was raised. With 80 of 100 HP and a new
    // maximum of 110, the character ends up with 90. The battle copies are updated only for
    // characters with a slot.
    const int slot = GetCharaIdx(app, character);
    const int hp_limit = chr_para_get(app, character, StatValue::max_hp);
    const int ep_limit = chr_para_get(app, character, StatValue::max_ep);
    const SavedValue hp = saved::hp[character], ep = saved::ep[character];
    set(app, hp, get(app, hp) + hp_limit - old_hp);
    set(app, ep, get(app, ep) + ep_limit - old_ep);
    if (slot < 0) return;
    app.btl_chr_hp_max[slot] = hp_limit;
    app.btl_chr_sp_max[slot] = ep_limit;
    app.btl_chr_hp[slot] = app.btl_chr_hp_write[slot] = get(app, hp);
    app.btl_chr_sp[slot] = app.btl_chr_sp_write[slot] = get(app, ep);
}

// The table counts ranks from 1 and starts at the first compound skill, so lower skill numbers
// must not be passed.
bool has_required_ranks(const GameLib& app, CharacterId character, int skill) {
    const auto needed = GDAT::sp_skill_master_lv_tbl[skill - kFirstCompoundSkill];
    for (int element = 0; element < kElements; ++element) {
        if (GetCharaSkillLv(app, character, element) + 1 < needed[element]) return false;
    }
    return true;
}

/// Unlocks the next tier of break skills. Call when a character knows both skills of a tier.
void unlock_next_break_tier(GameLib& app, CharacterId character, int tier) {
    set(app, saved::break_skill_experience(tier + 1, character), 1);
    set(app, saved::break_skill_level(tier + 1, character), 1);
}

void update_break_tier(GameLib& app, CharacterId character, int tier) {
    const SavedValue rewarded_level = saved::break_skill_level(tier, character);
    const int level = now_break_skl_lv(app, character, tier);
    // The saved level is the last one rewarded, so each increase is reported once, even if no
    // skill is learned with it.
    if (level <= get(app, rewarded_level)) return;
    const bool is_last_tier = tier == kBreakTiers - 1;
    const int skill_count = is_last_tier ? 1 : kSkillsPerBreakTier;
    // The skills of a character are numbered tier by tier. Before them comes one without a tier.
    const int first_index = 1 + kSkillsPerBreakTier * tier;
    // For tier 1, `first_index` is 1 + 2 * 1 = 3, which skips the skill without a tier and the two
    // of tier 0. The tier is listed under its first skill.
    const int first_skill = kFirstBreakSkill + kBreakSkillsPerCharacter * character + first_index;
    add_result_line(app, character, first_skill, ResultLine::increased_break_tier);
    for (int i = 0; i < skill_count; ++i) {
        const int skill = first_skill + i;
        if (level + 1 < GDAT::break_skill_learning_lv[first_index + i]) continue;
        if (IsSkillMaster(app, character, skill)) continue;
        learn_skill(app, character, skill);
        // `i` never reaches 1 in the last tier, which has a single skill, so no tier beyond it is
        // unlocked.
        const bool is_tier_complete = i == kSkillsPerBreakTier - 1;
        if (is_tier_complete) unlock_next_break_tier(app, character, tier);
    }
    set(app, rewarded_level, level);
}

}  // namespace

int& pending_levels(GameLib& app, CharacterId character) {
    constexpr int kNewLevels = 0;  // the other rows aren't used
    return app.lvup_cnt[kNewLevels][character];
}

// The saved value counts down to the next level. If 50 are needed and 80 are given, -30 remains;
// one level is counted, and a next requirement of 100 leaves 70. Reaching exactly 0 is enough for
// a level.
int exp_dat_set(GameLib& app, CharacterId character, int amount) {
    if (character < 0 || character >= kCharacters) return 0;
    int& level_ups = pending_levels(app, character);
    const int previous = level_ups;
    int needed = get(app, saved::experience_needed[character]) - amount;
    while (needed < 1) {
        // Includes levels counted earlier but not yet applied, so that the requirement and the
        // maximum fit the level really reached. At the maximum, surplus experience is dropped.
        const int level = get(app, saved::level_index[character]) + level_ups;
        if (level >= kMaxLevelIndex) {
            needed = 0;
            break;
        }
        ++level_ups;
        needed += GetNextExp(level + 1);
    }
    set(app, saved::experience_needed[character], needed);
    return level_ups - previous;
}

void ResultLvUp(GameLib& app, CharacterId character) {
    const int slot = GetCharaIdx(app, character);
    add(app, saved::level_index[character], 1);
    // `exp_dat_set` has already stored what is needed for the next level, including the surplus,
    // so it has to be kept here.
    lvup_dat_set(app, character, NextExp::keep);
    const int ep_limit = chr_para_get(app, character, StatValue::max_ep);
    if (slot < 0) return set(app, saved::ep[character], ep_limit);
    // Has to be calculated before the old maximum is overwritten below.
    const int gained_ep = ep_limit - app.btl_chr_sp_max[slot];
    // If maximum EP rises from 40 to 44 and 10 are left, the character gets 44 below `kHard`, but
    // 14 from there on. HP in battle is refilled either way.
    const bool is_refilled = get(app, saved::difficulty) < kHard;
    app.btl_chr_hp_max[slot] = app.btl_chr_hp[slot] = app.btl_chr_hp_write[slot] =
        chr_para_get(app, character, StatValue::max_hp);
    app.btl_chr_sp_max[slot] = ep_limit;
    app.btl_chr_sp[slot] = is_refilled ? ep_limit : app.btl_chr_sp[slot] + gained_ep;
    app.btl_chr_sp_write[slot] = app.btl_chr_sp[slot];
    set(app, saved::ep[character], app.btl_chr_sp[slot]);
}

void give_skill_points(GameLib& app, int points) {
    constexpr int kNoLimit = 0;
    for (int character = 0; character < kCharacters; ++character) {
        for (int i = 0; i < app.chrUseZokuNum[character]; ++i) {
            const bool is_own_element = i == 0;
            const int element = app.chrUseZokuTbl[character][i];
            // The limits count ranks from 1, all other functions from 0.
            const int rank = GetCharaSkillLv(app, character, element) + 1;
            const int ring_limit = GetChrRingLimit(app, character, element);
            // A ring with the character's own element gives the same points once more.
            if (is_own_element && rank < ring_limit)
                skill_point_set(app, character, element, points, ring_limit);
            const int limit = app.chrUseZokuLimitTbl[character][i];
            // Read again because the ring's points may just have added ranks. From the limit on,
            // the element gets no more points here.
            const int new_rank = pending_rank(app, character, element) + 1;
            if (new_rank >= limit) continue;
            skill_point_set(app, character, element, points, is_own_element ? kNoLimit : limit);
        }
    }
}

int skill_point_set(GameLib& app, CharacterId character, int element, int points, int max_rank) {
    if (character < 0 || character >= kCharacters) return 0;
    // Returns before anything is saved, so points for an element at the highest rank are dropped.
    if (pending_rank(app, character, element) >= kMaxRankIndex) return 0;
    const SavedValue saved_experience = saved::element_experience(element, character);
    int experience = get(app, saved_experience) + points, rank_ups = 0;
    for (;;) {
        const int rank = pending_rank(app, character, element);
        const int needed = GDAT::ply_next_skill_lv[std::min(rank, kMaxRankIndex)];
        // Checked only after a rank was gained in this call, so callers have to test beforehand
        // whether the limit is already reached. With `max_rank` 5, a rise from index 3 to 4 is
        // rank 5 and ends the loop.
        const bool has_just_reached_limit = rank_ups > 0 && max_rank && rank + 1 >= max_rank;
        if (rank >= kMaxRankIndex || has_just_reached_limit) {
            experience = 0;  // points beyond the limit are lost
            break;
        }
        if (experience < needed) break;
        experience -= needed;
        ++app.role_lvup_cnt[character][element];
        ++rank_ups;
    }
    set(app, saved_experience, experience);
    return rank_ups;
}

void ResultSkillLvUp(GameLib& app, CharacterId character, int element) {
    // Both maximums are read first, since the new rank can raise them and
    // `raise_current_hp_and_ep` needs the difference.
    const int hp = chr_para_get(app, character, StatValue::max_hp);
    const int ep = chr_para_get(app, character, StatValue::max_ep);
    const int rank = std::min(GetCharaSkillLv(app, character, element) + 1, kMaxRankIndex);
    SetCharaSkillLv(app, character, element, rank);
    // Must follow `SetCharaSkillLv`, because it reads the saved rank.
    magic_master_chk(app, character, element);
    // `rank` counts from 0 here, so the stat rises at ranks 3, 5, 7 and so on when counted from 1.
    const bool raises_stat = rank % 2 == 0;
    if (raises_stat) {
        const StatGain gain = SYSDAT::skill_add_stat_tbl[element];
        stat_add_set(app, character, static_cast<Stat>(gain.stat), gain.amount);
    }
    raise_current_hp_and_ep(app, character, hp, ep);
}

// `get_skill_cnt` is the position reached while showing the list. It is reset along with the
// lengths, or the next result would start in the middle.
void InitGetSkillTable(GameLib& app) {
    gameSystem& sys = *app.sys;
    sys.get_skill_list = {};
    sys.get_skill_lvup = {};
    sys.get_skill_cnt = {};
    sys.get_skill_max = {};
}

void magic_master_chk(GameLib& app, CharacterId character, int element) {
    const int first = GDAT::skl_start_tbl[element], count = GDAT::skl_max_tbl[element];
    const int rank = GetCharaSkillLv(app, character, element) + 1;
    for (int skill = first; skill < first + count; ++skill) {
        // A negative value marks a skill that isn't learned through ranks.
        const int needed = skill_row(skill).learn_rank;
        if (needed < 0 || rank < needed || IsSkillMaster(app, character, skill)) continue;
        learn_skill(app, character, skill);
    }
}

void fukugou_skill_set(GameLib& app, CharacterId character) {
    constexpr int kCompound = 6;  // row of the compound skills, after those of the six elements
    const int first = GDAT::skl_start_tbl[kCompound], count = GDAT::skl_max_tbl[kCompound];
    for (int skill = first; skill < first + count; ++skill) {
        if (IsSkillMaster(app, character, skill) || !has_required_ranks(app, character, skill))
            continue;
        // Asked before `learn_skill`, so that the action is counted only if the party flag wasn't
        // set before this character learned the skill.
        if (!GetPartySkillFlag(app, skill))
            count_action(app, CountedAction::learned_compound_skill);
        learn_skill(app, character, skill);
    }
}

void break_skill_set(GameLib& app, CharacterId character) {
    // A character without HP learns nothing now. The rewarded level stays unchanged too, so the
    // increase can still be rewarded by a later call.
    if (chr_para_get(app, character, StatValue::hp) < 1) return;
    for (int tier = 0; tier < kBreakTiers; ++tier) update_break_tier(app, character, tier);
}

}  // namespace seirinki

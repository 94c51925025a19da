#include "battle/result/levels.h"

#include <algorithm>

#include "battle/flow/battlers.h"
#include "common/deeds.h"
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
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kLastLevel = 998, kLastRank = 98;  // counted from 0

int rank_with_rises(const GameLib& app, CharacterNo character, int element) {
    return GetCharaSkillLv(app, character, element) + app.role_lvup_cnt[character][element];
}

/// Adds a line to the result screen: a new skill, or an increased tier of break skills.
void tell(GameLib& app, CharacterNo character, int skill, bool rises) {
    gameSystem& sys = *app.sys;
    sys.get_skill_list[character].push_back(skill);
    sys.get_skill_lvup[character].push_back(rises);
    ++sys.get_skill_max[character];
}

void learn(GameLib& app, CharacterNo character, int skill) {
    SetCharaSkill(app, character, skill, true);
    tell(app, character, skill, false);
}

/// When a new rank in an element has raised a character's maximum HP and EP, raises the current HP
/// and EP by the same amounts.
void follow_limit(GameLib& app, CharacterNo character, int old_hp, int old_ep) {
    const int slot = GetCharaIdx(app, character);
    const int most_hp = chr_para_get(app, character, StatValue::max_hp);
    const int most_ep = chr_para_get(app, character, StatValue::max_ep);
    const Place hp = place::hp[character], ep = place::ep[character];
    set(app, hp, get(app, hp) + most_hp - old_hp);
    set(app, ep, get(app, ep) + most_ep - old_ep);
    if (slot < 0) return;
    app.btl_chr_hp_max[slot] = most_hp;
    app.btl_chr_sp_max[slot] = most_ep;
    app.btl_chr_hp[slot] = app.btl_chr_hp_write[slot] = get(app, hp);
    app.btl_chr_sp[slot] = app.btl_chr_sp_write[slot] = get(app, ep);
}

bool meets_ranks(const GameLib& app, CharacterNo character, int skill) {
    const auto needed = GDAT::sp_skill_master_lv_tbl[skill - kFirstCompoundSkill];
    for (int element = 0; element < kElements; ++element) {
        if (GetCharaSkillLv(app, character, element) + 1 < needed[element]) return false;
    }
    return true;
}

/// Unlocks the next tier of break skills. Call when a character knows both skills of a tier.
void open_next_tier(GameLib& app, CharacterNo character, int tier) {
    set(app, place::break_skill_experience(tier + 1, character), 1);
    set(app, place::break_skill_level(tier + 1, character), 1);
}

void check_tier(GameLib& app, CharacterNo character, int tier) {
    constexpr int kTiers = 3;
    const Place rewarded = place::break_skill_level(tier, character);
    const int level = now_break_skl_lv(app, character, tier);
    if (level <= get(app, rewarded)) return;
    const int skills = tier == kTiers - 1 ? 1 : 2;
    for (int i = 0; i < skills; ++i) {
        const int place = 1 + 2 * tier + i;
        const int skill = kFirstBreakSkill + kOwnBreakSkills * character + place;
        if (i == 0) tell(app, character, skill, true);
        if (level + 1 < GDAT::break_skill_learning_lv[place]) continue;
        if (IsSkillMaster(app, character, skill)) continue;
        learn(app, character, skill);
        if (i == 1) open_next_tier(app, character, tier);
    }
    set(app, rewarded, level);
}

}  // namespace

int exp_dat_set(GameLib& app, CharacterNo character, int amount) {
    if (character < 0 || character >= kCharacters) return 0;
    int& rises = app.lvup_cnt[0][character];
    const int before = rises;
    int needed = get(app, place::experience_needed[character]) - amount;
    while (needed < 1) {
        const int level = get(app, place::level_index[character]) + rises;
        if (level >= kLastLevel) {
            needed = 0;
            break;
        }
        ++rises;
        needed += GetNextExp(level + 1);
    }
    set(app, place::experience_needed[character], needed);
    return rises - before;
}

void ResultLvUp(GameLib& app, CharacterNo character) {
    const int slot = GetCharaIdx(app, character);
    add(app, place::level_index[character], 1);
    lvup_dat_set(app, character, NextExp::keep);
    const int most_ep = chr_para_get(app, character, StatValue::max_ep);
    if (slot < 0) return set(app, place::ep[character], most_ep);
    const int gained = most_ep - app.btl_chr_sp_max[slot];
    const bool refilled = get(app, place::difficulty) < kHard;
    app.btl_chr_hp_max[slot] = app.btl_chr_hp[slot] = app.btl_chr_hp_write[slot] =
        chr_para_get(app, character, StatValue::max_hp);
    app.btl_chr_sp_max[slot] = most_ep;
    app.btl_chr_sp[slot] = refilled ? most_ep : app.btl_chr_sp[slot] + gained;
    app.btl_chr_sp_write[slot] = app.btl_chr_sp[slot];
    set(app, place::ep[character], app.btl_chr_sp[slot]);
}

void give_skill_points(GameLib& app, int points) {
    for (int character = 0; character < kCharacters; ++character) {
        for (int i = 0; i < app.chrUseZokuNum[character]; ++i) {
            const int element = app.chrUseZokuTbl[character][i];
            const int rank = GetCharaSkillLv(app, character, element) + 1;
            const int ring = GetChrRingLimit(app, character, element);
            if (i == 0 && rank < ring) skill_point_set(app, character, element, points, ring);
            const int limit = app.chrUseZokuLimitTbl[character][i];
            if (rank_with_rises(app, character, element) + 1 >= limit) continue;
            skill_point_set(app, character, element, points, i ? limit : 0);
        }
    }
}

int skill_point_set(GameLib& app, CharacterNo character, int element, int points, int limit) {
    if (character < 0 || character >= kCharacters) return 0;
    if (rank_with_rises(app, character, element) >= kLastRank) return 0;
    const Place stored = place::element_experience(element, character);
    int experience = get(app, stored) + points, rises = 0;
    for (;;) {
        const int rank = rank_with_rises(app, character, element);
        const int needed = GDAT::ply_next_skill_lv[std::min(rank, kLastRank)];
        if (rank >= kLastRank || (limit && rank + 1 >= limit && rises)) {
            experience = 0;
            break;
        }
        if (experience < needed) break;
        experience -= needed;
        ++app.role_lvup_cnt[character][element];
        ++rises;
    }
    set(app, stored, experience);
    return rises;
}

void ResultSkillLvUp(GameLib& app, CharacterNo character, int element) {
    const int hp = chr_para_get(app, character, StatValue::max_hp);
    const int ep = chr_para_get(app, character, StatValue::max_ep);
    const int rank = std::min(GetCharaSkillLv(app, character, element) + 1, kLastRank);
    SetCharaSkillLv(app, character, element, rank);
    magic_master_chk(app, character, element);
    if (rank % 2 == 0) {
        const StatGain gain = SYSDAT::skill_add_stat_tbl[element];
        stat_add_set(app, character, static_cast<Stat>(gain.stat), gain.amount);
    }
    follow_limit(app, character, hp, ep);
}

void InitGetSkillTable(GameLib& app) {
    gameSystem& sys = *app.sys;
    sys.get_skill_list = {};
    sys.get_skill_lvup = {};
    sys.get_skill_cnt = {};
    sys.get_skill_max = {};
}

void magic_master_chk(GameLib& app, CharacterNo character, int element) {
    const int first = GDAT::skl_start_tbl[element], count = GDAT::skl_max_tbl[element];
    const int rank = GetCharaSkillLv(app, character, element) + 1;
    for (int skill = first; skill < first + count; ++skill) {
        const int needed = skill_row(skill).learn_rank;
        if (needed < 0 || rank < needed || IsSkillMaster(app, character, skill)) continue;
        learn(app, character, skill);
    }
}

void fukugou_skill_set(GameLib& app, CharacterNo character) {
    constexpr int kCompound = 6;
    const int first = GDAT::skl_start_tbl[kCompound], count = GDAT::skl_max_tbl[kCompound];
    for (int skill = first; skill < first + count; ++skill) {
        if (IsSkillMaster(app, character, skill) || !meets_ranks(app, character, skill)) continue;
        if (!GetPartySkillFlag(app, skill)) did(app, Deed::learned_compound);
        learn(app, character, skill);
    }
}

void break_skill_set(GameLib& app, CharacterNo character) {
    if (chr_para_get(app, character, StatValue::hp) < 1) return;
    for (int tier = 0; tier < 3; ++tier) check_tier(app, character, tier);
}

}  // namespace seirinki

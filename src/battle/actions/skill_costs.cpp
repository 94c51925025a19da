#include "battle/actions/skill_costs.h"

#include <algorithm>

#include "battle/actions/changes.h"
#include "battle/actions/skill_rows.h"
#include "battle/actions/skill_use.h"
#include "battle/flow/battlers.h"
#include "common/deeds.h"
#include "party/counters.h"
#include "party/roster.h"
#include "party/skills.h"
#include "party/story.h"
#include "party/worn.h"
#include "state/game_lib.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

/// Whether the story allows the character to reach the next level in the second tier of break
/// skills.
bool second_tier_is_open(const GameLib& app, CharacterNo character) {
    const int next = now_break_skl_lv(app, character, 1) + 1;
    if (next >= 3 && !has_passed(app, Gate::break_skills_3)) return false;
    return next < 6 || has_passed(app, Gate::break_skills_6);
}

/// Whether using a break skill gives the character experience in this tier of break skills.
bool tier_learns(const GameLib& app, CharacterNo character, int tier) {
    constexpr int kTeachesLast = 310, kLastTier = 2;
    const int first = kFirstBreakSkill + character * kOwnBreakSkills + 2 * tier;
    const bool worn =
        GetCharaAce(app, character) == kTeachesLast || GetCharaAce2(app, character) == kTeachesLast;
    if (tier == kLastTier) return worn && IsSkillMaster(app, character, first);
    if (!IsSkillMaster(app, character, first) && !IsSkillMaster(app, character, first + 1)) {
        return false;
    }
    return tier == 0 || second_tier_is_open(app, character);
}

/// Adds experience for using a break skill. Skills of higher tiers give more.
void learn_break_skills(GameLib& app, CharacterNo character, int skill) {
    constexpr int kMost = 9999, kTiers = 3;
    if (get(app, place::arena_battle)) return;
    const int lessons = (skill - kFirstBreakSkill) % kOwnBreakSkills / 2 + 1;
    for (int i = 0; i < lessons * kTiers; ++i) {
        const int tier = i % kTiers;
        if (!tier_learns(app, character, tier)) continue;
        const Place uses = place::break_skill_experience(tier, character);
        set(app, uses, std::min(kMost, get(app, uses) + 1));
    }
}

void count_break_skill(GameLib& app, CharacterNo character, int skill) {
    learn_break_skills(app, character, skill);
    Update_Counter(app, place::break_skill_count, 1);
    did(app, Deed::used_break_skill);
}

}  // namespace

void BtlMpBpShouhiSet(GameLib& app, int actor, int skill) {
    const int cost = GetSkillShouhi(app, actor, skill);
    if (cost == 0) return;
    app.btl_shouhi_ep_keep = cost;
    if (IsBreakSkill(skill)) return BtlBpAdd(app, actor, -kBreakBar * cost);
    const int left = std::max(0, app.btl_chr_sp_write[actor] - cost);
    app.btl_chr_sp[actor] = app.btl_chr_sp_write[actor] = left;
    set(app, place::ep[GetCharaID(app, actor)], left);
}

void BtlSkillUseCountAdd(GameLib& app) {
    const int actor = acting_battler(app), skill = app.selectSkillIdx;
    const int character = GetCharaID(app, actor);
    const bool counts = IsBtlSkillUse(app) && IsBtlPlayer(app, actor) && !app.repeat_flg;
    if (!counts || character < 0 || skill < 0 || skill >= kPartySkills) return;
    if (IsBreakSkill(skill)) {
        count_break_skill(app, character, skill);
    } else {
        Update_Counter(app, place::skill_count, 1);
        did(app, Deed::used_energy_skill);
    }
    UseSkillCountAdd(app, actor, skill, 1);
}

}  // namespace seirinki

#include "battle/actions/skill_costs.h"

#include <algorithm>

#include "battle/actions/skill_properties.h"
#include "battle/actions/skill_use.h"
#include "battle/actions/status_reset.h"
#include "battle/flow/battlers.h"
#include "common/counted_actions.h"
#include "party/equipped_gear.h"
#include "party/gold_and_statistics.h"
#include "party/roster.h"
#include "party/skills.h"
#include "party/story_points.h"
#include "state/game_lib.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kSkillsPerTier = 2;

/// Whether the story allows the character to reach the next level in the second tier of break
/// skills.
bool can_raise_second_tier(const GameLib& app, CharacterId character) {
    constexpr int kSecondTier = 1;
    const int next_level = now_break_skl_lv(app, character, kSecondTier) + 1;
    if (next_level >= 3 && !has_reached(app, StoryPoint::break_skills_3)) return false;
    return next_level < 6 || has_reached(app, StoryPoint::break_skills_6);
}

/// Whether using a break skill gives the character experience in this tier of break skills.
bool tier_gains_experience(const GameLib& app, CharacterId character, int tier) {
    constexpr int kLastTierGear = 310, kLastTier = 2;
    const int first =
        kFirstBreakSkill + character * kBreakSkillsPerCharacter + kSkillsPerTier * tier;
    const bool wears_last_tier_gear = GetCharaAce(app, character) == kLastTierGear ||
                                      GetCharaAce2(app, character) == kLastTierGear;
    if (tier == kLastTier) return wears_last_tier_gear && IsSkillMaster(app, character, first);
    if (!IsSkillMaster(app, character, first) && !IsSkillMaster(app, character, first + 1)) {
        return false;
    }
    return tier == 0 || can_raise_second_tier(app, character);
}

/// Adds experience for using a break skill. Skills of higher tiers give more.
void add_break_skill_experience(GameLib& app, CharacterId character, int skill) {
    constexpr int kMaxExperience = 9999, kTiers = 3;
    if (get(app, saved::arena_battle)) return;
    const int used_tier = (skill - kFirstBreakSkill) % kBreakSkillsPerCharacter / kSkillsPerTier;
    const int points = used_tier + 1;
    for (int tier = 0; tier < kTiers; ++tier) {
        // Check this for each point, because the point before may have led to the highest level
        // that the story allows.
        for (int i = 0; i < points && tier_gains_experience(app, character, tier); ++i) {
            const SavedValue experience = saved::break_skill_experience(tier, character);
            set(app, experience, std::min(kMaxExperience, get(app, experience) + 1));
        }
    }
}

void count_break_skill(GameLib& app, CharacterId character, int skill) {
    add_break_skill_experience(app, character, skill);
    Update_Counter(app, saved::break_skill_count, 1);
    count_action(app, CountedAction::used_break_skill);
}

}  // namespace

void BtlMpBpShouhiSet(GameLib& app, int actor, int skill) {
    const int cost = GetSkillShouhi(app, actor, skill);
    if (cost == 0) return;
    app.btl_shouhi_ep_keep = cost;  // some skills refund it if they defeat an enemy
    if (IsBreakSkill(skill)) return BtlBpAdd(app, actor, -kBreakBarValue * cost);
    const int remaining_ep = std::max(0, app.btl_chr_sp_write[actor] - cost);
    app.btl_chr_sp[actor] = app.btl_chr_sp_write[actor] = remaining_ep;
    set(app, saved::ep[GetCharaID(app, actor)], remaining_ep);
}

void BtlSkillUseCountAdd(GameLib& app) {
    const int actor = acting_battler(app), skill = app.selectSkillIdx;
    const int character = GetCharaID(app, actor);
    const bool is_counted = IsBtlSkillUse(app) && IsBtlPlayer(app, actor) && !app.repeat_flg;
    if (!is_counted || character < 0 || skill < 0 || skill >= kPartySkills) return;
    if (IsBreakSkill(skill)) {
        count_break_skill(app, character, skill);
    } else {
        Update_Counter(app, saved::skill_count, 1);
        count_action(app, CountedAction::used_energy_skill);
    }
    UseSkillCountAdd(app, actor, skill, 1);
}

}  // namespace seirinki

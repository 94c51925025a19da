#pragma once

#include <optional>
#include <string>
#include <vector>

#include "common/number_types.h"
#include "data/tables/skills.h"

// The characters' skills: which ones they have learned, their costs, and how often they were used.

namespace seirinki {
struct GameLib;

/// The ids of the party's skills are in this order: element skills, compound skills, and the six
/// break skills of each character.
inline constexpr int kFirstCompoundSkill = 102, kFirstBreakSkill = 125,
                     kBreakSkillsPerCharacter = 6, kPartySkills = 161;

/// Break skills are paid from a gauge with three bars. `kBreakBarValue` is the value of one bar.
inline constexpr int kBreakBarValue = 14, kFullBreakGauge = 3 * kBreakBarValue;

bool IsSkillMaster(const GameLib& app, CharacterId character, int skill);
void SetCharaSkill(GameLib& app, CharacterId character, int skill, bool learned);
/// Returns the skills that a character has learned out of the `count` skills starting at `first`,
/// without passive ones.
std::vector<int> learned_active_skills(const GameLib& app, CharacterId character, int first,
                                       int count);
/// Returns all skills of a tab in the order of their ids, whether learned or not. If `only_usable`,
/// returns only the active skills that the character can use now.
std::vector<int> GetHaveSkillList(const GameLib& app, CharacterId character, int tab,
                                  bool only_usable);
/// Whether any party member has learned a skill.
bool GetPartySkillFlag(const GameLib& app, int skill);
/// Whether a character has learned an element skill and has a high enough rank to use it now.
bool IsSkillMasterZoku(const GameLib& app, CharacterId character, int skill);
/// Whether a character can use a skill now. The character has to have learned it; element skills
/// also need a high enough rank, which rings may limit.
bool meets_skill_requirements(const GameLib& app, CharacterId character, int skill);

bool IsPassiveSkill(int skill);
/// Whether a skill is passive and raises a stat.
bool IsPassiveStatusSkill(int skill);

/// First skill and number of skills of a tab: 0-5 = one element each, 6 = compound skills, 7 = the
/// character's own break skills.
int GetCharaSkillListStart(CharacterId character, int tab);
int GetCharaSkillListLength(CharacterId character, int tab);

/// Returns the cost of a skill in EP, or in bars of the gauge for a break skill. `slot` is a party
/// slot, or in battle the number of the battler.
int skill_cost(GameLib& app, PartySlot slot, int skill);
/// Returns the cost of a skill that is being used now. Unlike `skill_cost`, it also clears the
/// flag that makes one action free.
int GetSkillShouhi(GameLib& app, PartySlot slot, int skill);
/// Whether a skill costs more than usual because the character is confused.
bool is_cost_raised_by_confusion(const GameLib& app, PartySlot slot, int skill);

/// Returns how often a character has used a skill, up to 9,999. Break skills have a single count,
/// whichever character uses them.
int SkillUseCountGetChr(const GameLib& app, CharacterId character, int skill);
void UseSkillCountAdd(GameLib& app, int party_slot, int skill, int times);

/// Returns the index of the first skill with an effect in `GameLib::have_item_list`, or -1 if there
/// is none. If `strength` is given, the effect must have that strength. Only valid while the list
/// contains skills. Not called yet.
int HaveSkillListFlgChk(const GameLib& app, SkillCode effect, std::optional<int> strength = {});

/// Returns the level (0 to 9) that a character has reached in a tier (0 to 2) of break skills.
int now_break_skl_lv(const GameLib& app, CharacterId character, int tier);

/// Returns a skill's name, followed by "+" and `plus` if that is above 0.
std::string GetSkillName(int skill, int plus = 0);

// Not called yet: all functions below.

/// Returns the strength of a passive skill for the character in a party slot, or 0 if the character
/// hasn't learned it.
int PassiveParamGet2(const GameLib& app, int party_slot, int skill);
/// Returns the level of a skill. It rises by one for every five uses, up to 99.
int GetSkillLv(const GameLib& app, CharacterId character, int skill);
/// Returns the number of uses since the last level of a skill, or 5 at the highest level.
int GetSkillGauge(const GameLib& app, CharacterId character, int skill);
/// Returns the strength that a skill gains from its level: 10 for each level above the first, and
/// 1,000 at level 99.
int GetSkillLvAddIryoku(const GameLib& app, int party_slot, int skill);

}  // namespace seirinki

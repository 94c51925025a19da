#pragma once

#include <optional>
#include <string>
#include <vector>

#include "common/numbers.h"
#include "data/tables/skills.h"

// What the characters have learned, what it costs and how often they used it.

namespace seirinki {
struct GameLib;

/// Skills of the party: elements and compound ones, then the six break skills of each character.
inline constexpr int kFirstCompoundSkill = 102, kFirstBreakSkill = 125, kOwnBreakSkills = 6,
                     kPartySkills = 161;

/// Break skills cost bars of a gauge; there are three.
inline constexpr int kBreakBar = 14, kFullGauge = 3 * kBreakBar;

bool IsSkillMaster(const GameLib& app, CharacterNo character, int skill);
void SetCharaSkill(GameLib& app, CharacterNo character, int skill, bool learned);
/// What a character has learned of `count` skills from `first` on, passive ones left out.
std::vector<int> learned_active_skills(const GameLib& app, CharacterNo character, int first,
                                       int count);
/// The skills of a tab by rank, also those that are still to be learned. For a `battle` only what
/// the character can use now.
std::vector<int> GetHaveSkillList(const GameLib& app, CharacterNo character, int tab, bool battle);
/// Whether somebody in the party has learned it.
bool GetPartySkillFlag(const GameLib& app, int skill);
/// Whether an element skill is learned and the character's rank is enough to use it now.
bool IsSkillMasterZoku(const GameLib& app, CharacterNo character, int skill);
/// Any skill of the party: learned, and the character's ranks and rings allow it now.
bool skill_usable(const GameLib& app, CharacterNo character, int skill);

bool IsPassiveSkill(int skill);
/// Passive, and it raises a stat.
bool IsPassiveStatusSkill(int skill);

/// First skill and number of skills of a tab: 0-5 the elements, 6 compound skills, 7 the
/// character's own break skills.
int GetCharaSkillListStart(CharacterNo character, int tab);
int GetCharaSkillListLength(CharacterNo character, int tab);

/// What a skill costs whoever stands in this battler or party slot: EP, or bars of the break gauge.
int skill_price(GameLib& app, SlotNo slot, int skill);
/// The same for an action that is really done: a mark that made it free is used up.
int GetSkillShouhi(GameLib& app, SlotNo slot, int skill);
/// Whether a skill costs more than usual, because its owner is confused.
bool is_dearer_now(const GameLib& app, SlotNo slot, int skill);

/// How often a character used a skill, up to 9,999. Break skills are counted for all together.
int SkillUseCountGetChr(const GameLib& app, CharacterNo character, int skill);
void UseSkillCountAdd(GameLib& app, int party_slot, int skill, int times);

/// Where the shared list `have_item_list`, filled with skills, has the first one with an effect
/// (and with that strength, when one is given); -1 for nowhere. Nobody calls it yet.
int HaveSkillListFlgChk(const GameLib& app, SkillCode effect, std::optional<int> strength = {});

/// Level 0 to 9 of a break skill tier (0 to 2).
int now_break_skl_lv(const GameLib& app, CharacterNo character, int tier);

/// A skill's name, with "+" and a number when that is above 0.
std::string GetSkillName(int skill, int plus = 0);

// Nobody calls these yet; each says what it is for.

/// What a passive skill gives whoever stands in this party slot; nothing while it isn't learned.
int PassiveParamGet2(const GameLib& app, int party_slot, int skill);
/// The level that using a skill gives it: five uses make one, up to 99.
int GetSkillLv(const GameLib& app, CharacterNo character, int skill);
/// Uses towards the next level, 5 when there is none.
int GetSkillGauge(const GameLib& app, CharacterNo character, int skill);
/// How much stronger that makes it for whoever stands in this party slot: 10 a level, 1,000 at the
/// top.
int GetSkillLvAddIryoku(const GameLib& app, int party_slot, int skill);

}  // namespace seirinki

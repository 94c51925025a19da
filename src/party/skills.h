#pragma once

#include <optional>
#include <string>
#include <vector>

#include "common/numbers.h"
#include "data/tables/skills.h"

// The characters' skills: what they have learned, what it costs and how often they used it.

namespace seirinki {
struct GameLib;

/// Skill ids of the party: first the element skills, then the compound skills, then the six break
/// skills of each character.
inline constexpr int kFirstCompoundSkill = 102, kFirstBreakSkill = 125, kOwnBreakSkills = 6,
                     kPartySkills = 161;

/// Break skills cost bars of a gauge, which has three.
inline constexpr int kBreakBar = 14, kFullGauge = 3 * kBreakBar;

bool IsSkillMaster(const GameLib& app, CharacterNo character, int skill);
void SetCharaSkill(GameLib& app, CharacterNo character, int skill, bool learned);
/// The skills that a character has learned among `count` skills from `first` on, without passive
/// ones.
std::vector<int> learned_active_skills(const GameLib& app, CharacterNo character, int first,
                                       int count);
/// All skills of a tab by rank, learned or not; for a `battle` only those that the character can
/// use now.
std::vector<int> GetHaveSkillList(const GameLib& app, CharacterNo character, int tab, bool battle);
/// Whether a member of the party has learned a skill.
bool GetPartySkillFlag(const GameLib& app, int skill);
/// Whether an element skill is learned and the character's rank is enough to use it now.
bool IsSkillMasterZoku(const GameLib& app, CharacterNo character, int skill);
/// Whether a character can use a skill of any kind now: it is learned, and an element skill is also
/// allowed by the character's ranks and rings.
bool skill_usable(const GameLib& app, CharacterNo character, int skill);

bool IsPassiveSkill(int skill);
/// Whether a skill is passive and raises a stat.
bool IsPassiveStatusSkill(int skill);

/// First skill and number of skills of a tab: 0-5 the elements, 6 compound skills, 7 the
/// character's own break skills.
int GetCharaSkillListStart(CharacterNo character, int tab);
int GetCharaSkillListLength(CharacterNo character, int tab);

/// The cost of a skill for the character in a party slot, or in battle for the battler of that
/// number: EP, or bars of the break gauge.
int skill_price(GameLib& app, SlotNo slot, int skill);
/// Returns the cost for an action that is carried out now. Unlike `skill_price`, it also clears a
/// mark that made this action free.
int GetSkillShouhi(GameLib& app, SlotNo slot, int skill);
/// Whether a skill costs more than usual, because its owner is confused.
bool is_dearer_now(const GameLib& app, SlotNo slot, int skill);

/// How often a character used a skill, up to 9,999. A break skill has one count for all characters.
int SkillUseCountGetChr(const GameLib& app, CharacterNo character, int skill);
void UseSkillCountAdd(GameLib& app, int party_slot, int skill, int times);

/// The place of the first skill with an effect (and with that strength, when one is given) in the
/// shared list `have_item_list`, while the list is filled with skills; -1 for none.
/// Nobody calls it yet.
int HaveSkillListFlgChk(const GameLib& app, SkillCode effect, std::optional<int> strength = {});

/// Level 0 to 9 of a break skill tier (0 to 2).
int now_break_skl_lv(const GameLib& app, CharacterNo character, int tier);

/// A skill's name, with "+" and a number when that is above 0.
std::string GetSkillName(int skill, int plus = 0);

// Nobody calls these yet; each says what it is for.

/// What a passive skill gives the character in a party slot; 0 while it isn't learned.
int PassiveParamGet2(const GameLib& app, int party_slot, int skill);
/// The level of a skill, which grows by use: one level for every five uses, up to 99.
int GetSkillLv(const GameLib& app, CharacterNo character, int skill);
/// How many uses count towards the next level of a skill; 5 when there is no next level.
int GetSkillGauge(const GameLib& app, CharacterNo character, int skill);
/// How much stronger its level makes a skill for the character in a party slot: 10 a level, 1,000
/// at the top.
int GetSkillLvAddIryoku(const GameLib& app, int party_slot, int skill);

}  // namespace seirinki

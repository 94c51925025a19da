#pragma once

#include <vector>

namespace seirinki {
struct GameLib;

/// The skills that automatic battle chooses from: those of the elements that the member can use, or
/// break skills.
enum class SkillPool { element_skills, break_skills };
enum class SkillPurpose { attack, support };
/// Returns the learned skills that a member may choose from in automatic battle.
std::vector<int> BtlAutoUseSkillListSet(const GameLib& app, int idx, SkillPool pool,
                                        SkillPurpose purpose);
/// Returns the power of a skill in percent, summed over all hits. Includes bonuses that depend on
/// the user, such as those for low HP, but none that depend on the target. If the number of hits is
/// random, assumes the minimum.
int expected_power(const GameLib& app, int skill, int idx);
/// Returns the attacks among `skills`, strongest first.
std::vector<int> bh_item_list_sort(GameLib& app, const std::vector<int>& skills, int idx);
/// Whether automatic battle may use a skill now.
bool koudou_ply_chk(GameLib& app, int skill);

/// A skill and the battler it is aimed at. -1 means none.
struct AimedSkill {
    int skill = -1, target = -1;
};
/// Returns the first of `skills` that would benefit a member, for example by raising a stat that
/// isn't raised yet.
AimedSkill skill_all_up_kouka_tag_chk(GameLib& app, const std::vector<int>& skills);
/// Whether any of `skills` is one that automatic battle uses to weaken enemies.
bool has_weakening_skill(const std::vector<int>& skills);
/// Picks at random one of the skills that weaken enemies, and an enemy that isn't affected by it
/// yet.
AimedSkill skill_all_up_kouka_tag_chk2(GameLib& app, const std::vector<int>& skills);

}  // namespace seirinki

#pragma once

#include <vector>

namespace seirinki {
struct GameLib;

/// Skills that a member has learned and can choose by itself: element skills or break skills, to
/// help or to hurt.
std::vector<int> BtlAutoUseSkillListSet(const GameLib& app, int idx, bool break_skills,
                                        bool support);
/// How hard a skill will hit, all hits together, as far as its user can tell: in percent.
int expected_power(const GameLib& app, int skill, int idx);
/// The attacks among them, the strongest first.
std::vector<int> bh_item_list_sort(GameLib& app, const std::vector<int>& skills, int idx);
/// Whether the skill may be used by itself now.
bool koudou_ply_chk(GameLib& app, int skill);

/// A skill, and whom it is for.
struct Aimed {
    int skill = -1, target = -1;
};
/// The first known raise that some member lacks.
Aimed skill_all_up_kouka_tag_chk(GameLib& app, const std::vector<int>& skills);
/// Whether any of them weakens enemies, and auto-battle may cast it.
bool knows_to_weaken(const std::vector<int>& skills);
/// One of those, by lot, that some enemy isn't under yet.
Aimed skill_all_up_kouka_tag_chk2(GameLib& app, const std::vector<int>& skills);

}  // namespace seirinki

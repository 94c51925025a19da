#pragma once

#include <vector>

namespace seirinki {
struct GameLib;

/// Skills that a member has learned and can choose by itself: element skills or break skills, to
/// help or to hurt.
std::vector<int> BtlAutoUseSkillListSet(const GameLib& app, int idx, bool break_skills,
                                        bool support);
/// How hard a skill will hit, all hits together, as far as its user can tell: in percent.
int expected_power(GameLib& app, int skill, int idx);
/// The attacks among them, the strongest first.
std::vector<int> bh_item_list_sort(GameLib& app, const std::vector<int>& skills, int idx);
/// Whether the skill may be used by itself now.
bool koudou_ply_chk(GameLib& app, int skill);

/// A skill that raises somebody, and whom.
struct Raise {
    int skill = -1;
    int target = -1;
};
/// The first known raise that some member lacks.
Raise skill_all_up_kouka_tag_chk(const GameLib& app, const std::vector<int>& skills);

}  // namespace seirinki

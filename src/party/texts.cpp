#include "party/texts.h"

#include <algorithm>

#include "common/text.h"
#include "data/tables/skill_lists.h"
#include "party/counters.h"
#include "party/items.h"
#include "party/skills.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kLastItem = 65, kFirstGem = 59, kLastGem = 61, kFirstKeyItem = 321;
constexpr int kFirstBreakSkill = 125, kBreakSkills = 6, kLastPartySkill = 160;

/// The tier that a character's own break skills belong to, by their place in the list.
constexpr int kTiers[kBreakSkills] = {0, 0, 0, 1, 1, 2};

int place_in_list(int skill, int character) {
    return skill - kFirstBreakSkill - kBreakSkills * character;
}
std::string tier_name(int at) { return "SP" + std::to_string(kTiers[at] + 1) + "スキルレベル："; }

}  // namespace

std::string GetItemPriceText(int item) {
    const int price = GetItemPrice(item);
    if (price == -2) return "";
    return price < 0 ? "価格：非売品" : "価格：" + full_width(price) + "ＧＯＬＤ";
}

std::string GetItemUseCountText(const GameLib& app, int item) {
    const std::string count = full_width(GetItemUseCount(app, item));
    if (item >= kFirstKeyItem) return count;
    const bool gem = item >= kFirstGem && item <= kLastGem;
    return gem || item > kLastItem ? "" : "使用回数：" + count + "回";
}

std::string GetSkillLevelTextChr(int skill) {
    constexpr int kByStory = 999;
    const int rank = GDAT::skill_data_tbl[skill].learn_rank;
    if (rank == kByStory) return "ストーリーが進行すると習得";
    return "習得ランク：" + full_width(std::max(1, rank));
}

std::string GetSPSkillLevelTextChr(int skill, int character) {
    const int at = place_in_list(skill, character);
    if (at < 0 || at >= kBreakSkills) return "";
    return "習得" + tier_name(at) + full_width(std::max(1, GDAT::break_skill_learning_lv[at] - 1));
}

std::string GetSPSkillLevelText(const GameLib& app, int skill, int character) {
    const int at = place_in_list(skill, character);
    if (at < 0 || at >= kBreakSkills) return "";
    return tier_name(at) +
           full_width(std::max(1, get(app, place::break_skill_level(kTiers[at], character))));
}

std::string GetSkillUseCountText(const GameLib& app, int skill, int character, bool label) {
    if (label && IsPassiveSkill(skill)) return "使用回数：---";
    if (skill > kLastPartySkill) return "";
    const int count = SkillUseCountGetChr(app, character, skill);
    return label ? "使用回数：" + full_width(count) + "回" : std::to_string(count) + "回";
}

}  // namespace seirinki

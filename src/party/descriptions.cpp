/*
 * Builds the short texts that menus show about items and skills. Descriptions and flavour texts
 * come from tables, with names inserted line by line; the other texts join a label with a number
 * from the data tables or the save. Functions for break skills first turn the skill id into an
 * index from 0 to 5 within the character's own block, from which the tier follows. Where a text
 * doesn't apply, the result is usually an empty string, so callers have to cope with that.
 */
#include "party/descriptions.h"

#include <algorithm>

#include "common/text.h"
#include "data/tables/skill_lists.h"
#include "data/texts/items.h"
#include "data/texts/skills.h"
#include "party/gold_and_statistics.h"
#include "party/items.h"
#include "party/names.h"
#include "party/skills.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

// A character has six break skills. Their index in these lists is their number, 0 to 5.

/// The tier of each break skill.
constexpr int kBreakSkillTiers[kBreakSkillsPerCharacter] = {0, 0, 0, 1, 1, 2};

// Each character owns a block of six ids in a row. For character 2, the id 15 above the first
// break skill gives 15 - 12 = 3. A skill from another block gives an index outside 0 to 5, which
// callers have to check before using it.
int break_skill_index(int skill, CharacterId character) {
    return skill - kFirstBreakSkill - kBreakSkillsPerCharacter * character;
}
// Tiers count from 0 but are shown from 1: index 4 has tier 1 and is labelled "SP2".
std::string tier_name(int index) {
    return "SP" + std::to_string(kBreakSkillTiers[index] + 1) + "スキルレベル：";
}

// `N` comes from the table's row, so a row whose number of lines differs from the caller's return
// type doesn't compile.
template <std::size_t N>
std::array<std::string, N> insert_names_in_lines(const GameLib& app, const Lines<N>& lines) {
    std::array<std::string, N> texts;
    std::ranges::transform(lines, texts.begin(),
                           [&](FixedText line) { return get_pname_chg(app, line); });
    return texts;
}

}  // namespace

Description GetItemDescription(const GameLib& app, int item) {
    return insert_names_in_lines(app, ISTR::item_setumei_tbl[item]);
}
Flavour GetItemFlavorText(const GameLib& app, int item) {
    return insert_names_in_lines(app, ISTR::item_flavor_tbl[item]);
}
Description GetSkillDescription(const GameLib& app, int skill) {
    return insert_names_in_lines(app, ISTR::skill_setumei_tbl[skill]);
}

Description GetSkillFlaver(const GameLib& app, int skill) {
    return insert_names_in_lines(app, ISTR::skill_flavor_tbl[skill]);
}

std::string GetItemPriceText(int item) {
    constexpr int kNotShown = -2;  // all other negative prices stand for "not for sale"
    const int price = GetItemPrice(item);
    // Has to come before the test for negative prices, which would otherwise catch -2 as well.
    if (price == kNotShown) return "";
    return price < 0 ? "価格：非売品" : "価格：" + full_width(price) + "ＧＯＬＤ";
}

std::string GetItemUseCountText(const GameLib& app, int item) {
    const std::string count = full_width(GetItemUseCount(app, item));
    // Key items get the bare number. Of the others, only consumables that aren't gems get a text.
    if (is_key_item(item)) return count;
    return IsShouhiItem(item) && !is_gem(item) ? "使用回数：" + count + "回" : "";
}

std::string GetSkillMasterLvText(int skill, bool with_label) {
    const int rank = GDAT::skill_data_tbl[skill].learn_rank;
    if (!with_label) return std::to_string(rank);
    return (skill < kFirstBreakSkill ? "習得ランク：" : "習得レベル：") + full_width(rank);
}

std::string GetSkillLockText(int skill) {
    // Break skills are handled first because their ids are also above `kFirstCompoundSkill`, and
    // the tables below are indexed from there.
    if (skill >= kFirstBreakSkill) return "？？？？？？？？";
    int rank = GDAT::skill_data_tbl[skill].learn_rank;
    std::string elements;
    if (skill >= kFirstCompoundSkill) {
        const int compound_skill = skill - kFirstCompoundSkill;
        const auto ranks = GDAT::sp_skill_master_lv_tbl[compound_skill];  // 0 = not required
        // Takes the first required rank, not the highest: 0, 12, 20 gives 12. If none is required,
        // the skill's own `learn_rank` stays.
        const auto first = std::ranges::find_if(ranks, [](int r) { return r > 0; });
        if (first != ranks.end()) rank = *first;
        elements = std::string(GDAT::sp_skill_lock_text_tbl[compound_skill]) + "属性の";
    }
    return elements + "ランク" + full_width(rank) + "で習得";
}

std::string GetSkillLevelTextChr(int skill) {
    constexpr int kLearnedByStory = 999;
    const int rank = GDAT::skill_data_tbl[skill].learn_rank;
    // 999 is a marker, not a rank, so it must be caught before the number is printed.
    if (rank == kLearnedByStory) return "ストーリーが進行すると習得";
    return "習得ランク：" + full_width(std::max(1, rank));
}

std::string GetSPSkillLevelTextChr(int skill, CharacterId character) {
    const int index = break_skill_index(skill, character);
    if (index < 0 || index >= kBreakSkillsPerCharacter) return "";
    // The table holds the level after the one shown: an entry of 11 gives 10. Results below 1 are
    // raised to 1.
    const int next_level = GDAT::break_skill_learning_lv[index];  // after learning the skill
    const int learning_level = next_level - 1;
    return "習得" + tier_name(index) + full_width(std::max(1, learning_level));
}

std::string GetSPSkillLevelText(const GameLib& app, int skill, CharacterId character) {
    const int index = break_skill_index(skill, character);
    if (index < 0 || index >= kBreakSkillsPerCharacter) return "";
    // The level belongs to the tier, so the skills with index 0, 1 and 2 all show the same one. A
    // saved 0 is shown as 1.
    const int level = get(app, saved::break_skill_level(kBreakSkillTiers[index], character));
    return tier_name(index) + full_width(std::max(1, level));
}

std::string GetSkillUseCountText(const GameLib& app, int skill, CharacterId character,
                                 bool with_label) {
    // This test comes before the id limit, so with a label a passive skill gets dashes whatever
    // its id. Without one, it is treated like any other skill.
    if (with_label && IsPassiveSkill(skill)) return "使用回数：---";
    if (skill >= kPartySkills) return "";
    const int count = SkillUseCountGetChr(app, character, skill);
    return with_label ? "使用回数：" + full_width(count) + "回" : std::to_string(count) + "回";
}

}  // namespace seirinki

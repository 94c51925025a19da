#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <string>

#include "common/text.h"
#include "data/tables/battle_items.h"
#include "data/tables/equipment.h"
#include "data/tables/shops.h"
#include "data/tables/skills.h"
#include "data/texts/items.h"
#include "data/texts/skills.h"
#include "data_texts/all_texts.h"
#include "party/item_ids.h"
#include "party/skills.h"

namespace seirinki {
namespace {

template <std::size_t N>
std::string joined(const Lines<N>& lines) {
    std::string text;
    for (const FixedText line : lines) text += std::string_view(line);
    return text;
}

void expect_number_in(const std::string& text, int number, std::string_view name) {
    EXPECT_NE(text.find(full_width(number)), text.npos)
        << "the description of " << name << " must contain " << number << ": " << text;
}

TEST(Descriptions, ConsumablesTellWhatTheyHeal) {
    for (int item = 0; item < 15; ++item) {
        const BattleItem use = GDAT::btlItemDataTbl[item];
        const std::string text = joined(ISTR::item_setumei_tbl[item]);
        expect_number_in(text, use.amount, ISTR::item_nam_tbl[item]);
        if (use.amount2 > 0) expect_number_in(text, use.amount2, ISTR::item_nam_tbl[item]);
    }
    for (int gem = 0; gem < kFirstWeapon; ++gem) {
        if (!is_gem(gem)) continue;
        expect_number_in(joined(ISTR::item_setumei_tbl[gem]), GDAT::item_price_tbl[gem] / 2,
                         ISTR::item_nam_tbl[gem]);
    }
}

TEST(Descriptions, GearListsItsBonuses) {
    for (int item = kFirstWeapon; item < kFirstKeyItem; ++item) {
        const std::string text = joined(ISTR::item_setumei_tbl[item]);
        bool special = GDAT::soubi_kouka_tbl[item - kFirstWeapon].size() > 0;
        for (const int percent : GDAT::equ_up_stat_tbl[item - kFirstWeapon]) {
            if (percent == 0) continue;
            special = true;
            expect_number_in(text, percent, ISTR::item_nam_tbl[item]);
        }
        EXPECT_FALSE(special && text.find("特に無し") != text.npos) << ISTR::item_nam_tbl[item];
    }
}

/// Whether an effect has its own probability: ailments, flinching and instant defeat.
bool has_chance(SkillCode effect) {
    using enum SkillCode;
    constexpr std::array kEffects{poison, paralysis, sleep, blindness, instant_death, flinch};
    return std::ranges::find(kEffects, effect) != kEffects.end();
}

TEST(Descriptions, SkillsTellTheirChancesAndBonuses) {
    for (int id = 0; id < ISTR::skill_tbl.size(); ++id) {
        const SkillRow skill = GDAT::skill_data_tbl[id];
        const std::string text = joined(ISTR::skill_setumei_tbl[id]);
        const bool bonus = skill.type == skill_type::passive && skill.param3 > 0;
        if (bonus || has_chance(skill.effect1)) {
            expect_number_in(text, skill.param1, ISTR::skill_name_tbl[id]);
        }
    }
}

TEST(Descriptions, CompoundSkillsNameTheirElements) {
    constexpr std::array<std::string_view, 6> kElements{"火", "水", "土", "風", "光", "闇"};
    constexpr int kPassiveSkill = 111;  // its description names no elements
    for (int id = kFirstCompoundSkill; id < kFirstBreakSkill; ++id) {
        if (id == kPassiveSkill) continue;
        std::string elements;
        for (int element = 0; element < 6; ++element) {
            if (GDAT::skill_data_tbl[id].elements >> element & 1) elements += kElements[element];
        }
        const std::string_view kind = ISTR::skill_flavor_tbl[id][0];
        EXPECT_NE(kind.find("エナジ・" + elements), kind.npos)
            << kind << " must name the elements " << elements;
    }
}

}  // namespace
}  // namespace seirinki

/*
 * Chooses which effects a skill or item shows, and when and how large, from its row in the data
 * tables. Skills of a supporting kind get one fixed effect, passive ones get none, and the rest
 * get blows built from their elements, hits and power. Items are chosen by their effect bits.
 * Blows and damage share one interval between hits, so changing it moves both.
 */
#include "effects/work_table.h"

#include <algorithm>

#include "data/tables/battle_items.h"
#include "data/tables/skills.h"

namespace seirinki {
namespace {

constexpr int kFirstEnemySkill = 161;
constexpr int kBeforeDamage = 24, kBetweenHits = 10;  // frames

// Effects of skills and items; 2000 to 2005 are the elements.
enum : int {
    kElement = 2000,
    kBlade = 2006,
    kHealing,
    kRaise,
    kLowering,
    kAilment,
    kStance,
    kRevival,
    kExplosion,
    kJudgement,
    kClaws,
};

std::vector<int> elements_of(const SkillRow& skill) {
    std::vector<int> effects;
    for (int element = 0; element < 6; ++element) {
        // Bit n of the mask stands for effect 2000 + n, so a mask of 5 gives 2000 and 2002.
        if (skill.elements >> element & 1) effects.push_back(kElement + element);
    }
    // More than two elements are replaced by a single effect, so a hit never has more than two
    // blows.
    if (effects.size() > 2) return {kJudgement};
    return effects;
}

/// What hits the target: one effect, or one for each of two elements.
std::vector<int> blows_of(int index, const SkillRow& skill) {
    const std::vector<int> elements = elements_of(skill);
    if (!elements.empty()) return elements;
    return {index < kFirstEnemySkill ? kBlade : kClaws};
}

std::vector<WorkEffect> skill_effects(int index) {
    const SkillRow skill = skill_row(index);
    switch (skill.type) {
        case skill_type::heal:
        case skill_type::heal_strike:
            return {{kHealing}};
        case skill_type::strengthen:
            return {{kRaise}};
        case skill_type::weaken:
        case skill_type::weaken_strike:
            return {{kAilment}};
        case skill_type::special:
            return {{kStance}};
        case skill_type::passive:
            return {};
        default:
            break;
    }
    // Grows with power: 0 gives 0.8, 250 gives 1.3, and from 500 on it stays at 1.8.
    const float size = std::clamp(0.8f + static_cast<float>(skill.power) / 500, 0.8f, 1.8f);
    std::vector<WorkEffect> effects;
    // A skill with 0 hits in its row still shows one blow.
    for (int hit = 0; hit < std::max(skill.hits, 1); ++hit) {
        for (const int blow : blows_of(index, skill)) {
            effects.push_back({blow, hit * kBetweenHits + (effects.empty() ? 0 : 4), size});
        }
    }
    return effects;
}

std::vector<WorkEffect> item_effects(int item) {
    constexpr int kHeals = 0x3, kRevives = 0x200, kAttacks = 0x400;
    const int effects = GDAT::btlItemDataTbl[item].effects;
    // The order decides for items with several of these bits: reviving wins over attacking, and
    // attacking over healing.
    if (effects & kRevives) return {{kRevival}};
    if (effects & kAttacks) return {{kExplosion}};
    if (effects & kHeals) return {{kHealing}};
    return {{kRaise}};
}

}  // namespace

std::vector<WorkEffect> work_effects(int index) {
    // Items follow directly after the skills: with 300 skill numbers, 299 is still a skill and 300
    // is item 0.
    return index < kSkillWorks ? skill_effects(index) : item_effects(index - kSkillWorks);
}

int work_damage_wait(int, int hit) { return kBeforeDamage + hit * kBetweenHits; }

}  // namespace seirinki

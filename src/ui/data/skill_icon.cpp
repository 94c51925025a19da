/*
 * Chooses an icon by the range a skill number falls in: single-element skills, compound skills,
 * then break skills, with a neutral icon for everything else.
 */
#include "ui/data/skill_icon.h"

#include "data/tables/elements.h"
#include "data/tables/skills.h"
#include "party/elements.h"
#include "party/skills.h"
#include "ui/framework/icons.h"

namespace seirinki::XdGUI {

int get_skill_icon(int skill) {
    constexpr int kNoElementIcon = 24;
    if (skill < 0 || skill >= kPartySkills) return kNoElementIcon;
    if (skill >= kFirstBreakSkill) {
        // Break skills are numbered in equal blocks, one per character, so the division gives the
        // owner.
        const int owner = (skill - kFirstBreakSkill) / kBreakSkillsPerCharacter;
        return GDAT::skillZokuIconTbl[owner][0];
    }
    const int elements = GDAT::skill_data_tbl[skill].elements;
    if (skill < kFirstCompoundSkill) {
        const int element = GetZokuIdx(elements);
        return element < 0 ? kNoElementIcon : GDAT::zokuIconTbl[element];
    }
    // The whole set must match; a partial overlap falls through to the neutral icon.
    for (const ElementSetIcon& set : GDAT::compMagicZokuIconTbl) {
        if (set.elements == elements) return set.icon;
    }
    return kNoElementIcon;
}

SpritePtr GetSkillSprite(GameLib& app, int skill) {
    return Bridge::Sprite::GetSys00(app, get_skill_icon(skill));
}

}  // namespace seirinki::XdGUI

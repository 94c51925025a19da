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
    const int elements = GDAT::skill_data_tbl[skill].elements, first_element = GetZokuIdx(elements);
    if (skill >= kFirstBreakSkill) {
        return GDAT::skillZokuIconTbl[(skill - kFirstBreakSkill) / kBreakSkillsPerCharacter][0];
    }
    if (skill < kFirstCompoundSkill)
        return first_element < 0 ? kNoElementIcon : GDAT::zokuIconTbl[first_element];
    for (const ElementSetIcon& set : GDAT::compMagicZokuIconTbl) {
        if (set.elements == elements) return set.icon;
    }
    return kNoElementIcon;
}

SpritePtr GetSkillSprite(GameLib& app, int skill) {
    return Bridge::Sprite::GetSys00(app, get_skill_icon(skill));
}

}  // namespace seirinki::XdGUI

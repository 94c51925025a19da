#include "ui/data/skill_icon.h"

#include "data/tables/elements.h"
#include "data/tables/skills.h"
#include "party/elements.h"
#include "party/skills.h"
#include "ui/framework/icons.h"

namespace seirinki::XdGUI {

int get_skill_icon(int skill) {
    constexpr int kPlain = 24;
    if (skill < 0 || skill >= kPartySkills) return kPlain;
    const int elements = GDAT::skill_data_tbl[skill].elements, first = GetZokuIdx(elements);
    if (skill >= kFirstBreakSkill) {
        return GDAT::skillZokuIconTbl[(skill - kFirstBreakSkill) / kOwnBreakSkills][0];
    }
    if (skill < kFirstCompoundSkill) return first < 0 ? kPlain : GDAT::zokuIconTbl[first];
    for (const ElementSetIcon& set : GDAT::compMagicZokuIconTbl) {
        if (set.elements == elements) return set.icon;
    }
    return kPlain;
}

SpritePtr GetSkillSprite(GameLib& app, int skill) {
    return Bridge::Sprite::GetSys00(app, get_skill_icon(skill));
}

}  // namespace seirinki::XdGUI

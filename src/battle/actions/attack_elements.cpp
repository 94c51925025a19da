#include "battle/actions/attack_elements.h"

#include "battle/actions/damage_requests.h"
#include "battle/actions/skill_rows.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemies.h"
#include "data/tables/elements.h"
#include "data/tables/skills.h"
#include "party/skills.h"
#include "party/worn.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

/// Equipment that gives break skills and normal attacks an element, the first one worn.
struct GivenElement {
    WornEffect for_skills, for_attacks;
    int element;
};
constexpr GivenElement kGiven[] = {
    {WornEffect::skills_of_fire, WornEffect::blows_of_fire, elements::fire},
    {WornEffect::skills_of_water, WornEffect::blows_of_water, elements::water},
    {WornEffect::skills_of_dark, WornEffect::blows_of_dark, elements::dark},
    {WornEffect::skills_of_light, WornEffect::blows_of_light, elements::light}};

int given_element(const GameLib& app, int idx, WornEffect GivenElement::*effect) {
    if (!IsBtlChr(app, idx)) return 0;
    for (const GivenElement& given : kGiven) {
        if (soubi_kouka_chk(app, idx, given.*effect)) return given.element;
    }
    return 0;
}

}  // namespace

int BtlChrZokuGet(const GameLib& app, int idx) {
    return IsBtlChr(app, idx) ? 0 : app.btl_emy_zoku[idx - app.btl_ply_max];
}

int BtlSkillZokuGet(GameLib& app, int idx, int skill) {
    const int elements = skill_row(skill).elements & 0xff;
    if (elements || !IsBreakSkill(skill)) return elements;
    return given_element(app, idx, &GivenElement::for_skills);
}

int BtlNormalAttackZokuGet(GameLib& app, int idx) {
    return given_element(app, idx, &GivenElement::for_attacks);
}

bool IsBtlSkillJakuten(const GameLib& app, int target, int elements) {
    const int skill = app.selectSkillIdx, element = BtlChrZokuGet(app, target);
    if (IsSkillFlgSame(skill, SkillCode::weakness_of_all)) return true;
    if (element) {
        return IsSkillFlgSame(skill, SkillCode::weakness_of_any_element) ||
               (elements & GDAT::zokuJakutenTbl[element - 1].weak_to);
    }
    if (elements) return false;
    return skill_row(skill).effect1 == SkillCode::weakness_of_plain ||
           soubi_kouka_chk(app, acting_battler(app), WornEffect::finds_weakness_of_plain);
}

bool IsBtlSkillKeigen(const GameLib& app, int target, int elements) {
    const int element = BtlChrZokuGet(app, target);
    return element && (elements & GDAT::zokuJakutenTbl[element - 1].resists);
}

int BtlZokuseiDamageChangeChk(GameLib& app, int user, int target, int elements) {
    constexpr int kMore = 50, kLess = -50;
    app.isJakutenTuigeki = false;
    if (IsBtlSkillJakuten(app, target, elements)) {
        const int more = kMore + soubi_kouka_chk(app, user, WornEffect::damage_to_weakness);
        if (app.isJakutenTuigekiEnd || IsBtlSkillMultiAttackType(app.selectSkillIdx)) {
            app.isWeakAttack[target] = true;
        } else {
            BtlDamageReqCtrl(app, target,
                             {.kind = damage_kind::weakness_mark, .time = kMarkFrames});
        }
        return more;
    }
    if (IsBtlSkillKeigen(app, target, elements)) return kLess;
    const bool tough =
        IsBtlEnemy(app, target) &&
        (app.monster_dat_tbl[target - app.btl_ply_max][enemy_row::flags] & enemy_trait::hardy);
    return tough ? kLess : 0;
}

}  // namespace seirinki

#include "battle/actions/attack_elements.h"

#include <optional>

#include "battle/action.h"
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

/// Equipment effects that add an element to break skills and normal attacks. If several are active,
/// only the first one in this list applies.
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

/// Returns the elements of a hit. Returns no value for a normal attack without an element, because
/// weaknesses and resistances don't apply to it.
std::optional<int> elements_of(const GameLib& app, const Hit& hit) {
    const Action& action = hit.action;
    if (hit.energy || action.uses_skill()) return BtlSkillZokuGet(app, hit.user, action.skill);
    const int own = BtlNormalAttackZokuGet(app, hit.user);
    return own && action.command == command::attack ? std::optional(own) : std::nullopt;
}

bool meets_weakness(const GameLib& app, const Hit& hit) {
    const auto elements = elements_of(app, hit);
    return elements && IsBtlSkillJakuten(app, hit.action, hit.target, *elements);
}

}  // namespace

int BtlChrZokuGet(const GameLib& app, int idx) {
    return IsBtlChr(app, idx) ? 0 : app.btl_emy_zoku[idx - app.btl_ply_max];
}

int BtlSkillZokuGet(const GameLib& app, int idx, int skill) {
    const int elements = skill_row(skill).elements & 0xff;
    if (elements || !IsBreakSkill(skill)) return elements;
    return given_element(app, idx, &GivenElement::for_skills);
}

int BtlNormalAttackZokuGet(const GameLib& app, int idx) {
    return given_element(app, idx, &GivenElement::for_attacks);
}

bool IsBtlSkillJakuten(const GameLib& app, const Action& action, int target, int elements) {
    const int skill = action.skill, element = BtlChrZokuGet(app, target);
    if (IsSkillFlgSame(skill, SkillCode::weakness_of_all)) return true;
    if (element) {
        return IsSkillFlgSame(skill, SkillCode::weakness_of_any_element) ||
               (elements & GDAT::zokuJakutenTbl[element - 1].weak_to);
    }
    if (elements) return false;
    return skill_row(skill).effect1 == SkillCode::weakness_of_plain ||
           soubi_kouka_chk(app, action.actor, WornEffect::finds_weakness_of_plain);
}

bool IsBtlSkillKeigen(const GameLib& app, int target, int elements) {
    const int element = BtlChrZokuGet(app, target);
    return element && (elements & GDAT::zokuJakutenTbl[element - 1].resists);
}

int BtlZokuseiDamageChangeChk(const GameLib& app, const Hit& hit) {
    constexpr int kMore = 50, kLess = -50;
    const auto elements = elements_of(app, hit);
    if (!elements) return 0;
    if (meets_weakness(app, hit))
        return kMore + soubi_kouka_chk(app, hit.user, WornEffect::damage_to_weakness);
    if (IsBtlSkillKeigen(app, hit.target, *elements)) return kLess;
    const bool tough =
        IsBtlEnemy(app, hit.target) &&
        (app.monster_dat_tbl[hit.target - app.btl_ply_max][enemy_row::flags] & enemy_trait::hardy);
    return tough ? kLess : 0;
}

void show_weakness(GameLib& app, const Hit& hit) {
    if (elements_of(app, hit)) app.isJakutenTuigeki = false;
    if (!meets_weakness(app, hit)) return;
    if (app.isJakutenTuigekiEnd || IsBtlSkillMultiAttackType(hit.action.skill)) {
        app.isWeakAttack[hit.target] = true;
    } else {
        BtlDamageReqCtrl(app, hit.target,
                         {.kind = damage_kind::weakness_mark, .time = kMarkFrames});
    }
}

}  // namespace seirinki

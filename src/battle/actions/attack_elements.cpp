#include "battle/actions/attack_elements.h"

#include <optional>

#include "battle/action.h"
#include "battle/actions/damage_requests.h"
#include "battle/actions/skill_properties.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemies.h"
#include "data/tables/elements.h"
#include "data/tables/skills.h"
#include "party/equipped_gear.h"
#include "party/skills.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

/// Equipment effects that add an element to break skills and normal attacks. If several are active,
/// only the first one in this list applies.
struct GearElement {
    GearEffect skill_effect, attack_effect;
    int element;
};
constexpr GearElement kGearElements[] = {
    {GearEffect::fire_break_skill_element, GearEffect::fire_attack_element, elements::fire},
    {GearEffect::water_break_skill_element, GearEffect::water_attack_element, elements::water},
    {GearEffect::dark_break_skill_element, GearEffect::dark_attack_element, elements::dark},
    {GearEffect::light_break_skill_element, GearEffect::light_attack_element, elements::light}};

/// Returns the element that equipment adds, or 0 if there is none. `effect` selects the column of
/// the table: the effects for break skills or those for normal attacks.
int gear_element(const GameLib& app, int idx, GearEffect GearElement::*effect) {
    if (!IsBtlChr(app, idx)) return 0;
    for (const GearElement& entry : kGearElements) {
        if (soubi_kouka_chk(app, idx, entry.*effect)) return entry.element;
    }
    return 0;
}

/// Returns the elements of a hit. Returns no value for a normal attack without an element, because
/// weaknesses and resistances don't apply to it.
std::optional<int> hit_elements(const GameLib& app, const Hit& hit) {
    const Action& action = hit.action;
    if (hit.is_energy || action.uses_skill()) return BtlSkillZokuGet(app, hit.user, action.skill);
    const int attack_elements = BtlNormalAttackZokuGet(app, hit.user);
    return attack_elements && action.command == command::attack ? std::optional(attack_elements)
                                                                : std::nullopt;
}

bool hits_weakness(const GameLib& app, const Hit& hit) {
    const auto elements = hit_elements(app, hit);
    return elements && IsBtlSkillJakuten(app, hit.action, hit.target, *elements);
}

}  // namespace

int BtlChrZokuGet(const GameLib& app, int idx) {
    return IsBtlChr(app, idx) ? 0 : app.btl_emy_zoku[idx - app.btl_ply_max];
}

int BtlSkillZokuGet(const GameLib& app, int idx, int skill) {
    const int elements = skill_row(skill).elements;
    if (elements || !IsBreakSkill(skill)) return elements;
    return gear_element(app, idx, &GearElement::skill_effect);
}

int BtlNormalAttackZokuGet(const GameLib& app, int idx) {
    return gear_element(app, idx, &GearElement::attack_effect);
}

bool IsBtlSkillJakuten(const GameLib& app, const Action& action, int target, int elements) {
    const int skill = action.skill, target_element = BtlChrZokuGet(app, target);
    if (IsSkillFlgSame(skill, SkillCode::universal_weakness)) return true;
    if (target_element != element::none) {
        return IsSkillFlgSame(skill, SkillCode::any_element_weakness) ||
               (elements & GDAT::zokuJakutenTbl[target_element - 1].weak_to);
    }
    // Targets without an element are only weak against attacks without an element.
    if (elements) return false;
    return skill_row(skill).effect1 == SkillCode::non_elemental_weakness ||
           soubi_kouka_chk(app, action.actor, GearEffect::non_elemental_weakness);
}

bool IsBtlSkillKeigen(const GameLib& app, int target, int elements) {
    const int target_element = BtlChrZokuGet(app, target);
    return target_element != element::none &&
           (elements & GDAT::zokuJakutenTbl[target_element - 1].resists);
}

int BtlZokuseiDamageChangeChk(const GameLib& app, const Hit& hit) {
    constexpr int kWeaknessBonus = 50, kResistancePenalty = -50;
    const auto elements = hit_elements(app, hit);
    if (!elements) return 0;
    if (hits_weakness(app, hit))
        return kWeaknessBonus + soubi_kouka_chk(app, hit.user, GearEffect::weakness_damage);
    if (IsBtlSkillKeigen(app, hit.target, *elements)) return kResistancePenalty;
    const bool is_hardy = enemy_traits(app, hit.target) & enemy_trait::non_weakness_resistance;
    return is_hardy ? kResistancePenalty : 0;
}

void show_weakness_marker(GameLib& app, const Hit& hit) {
    if (hit_elements(app, hit)) app.isJakutenTuigeki = false;  // nothing sets this flag yet
    if (!hits_weakness(app, hit)) return;
    const bool is_follow_up = app.isJakutenTuigekiEnd;
    if (is_follow_up || IsBtlSkillMultiAttackType(hit.action.skill)) {
        app.isWeakAttack[hit.target] = true;
    } else {
        BtlDamageReqCtrl(app, hit.target,
                         {.kind = damage_kind::weakness_marker, .frames = kMarkerFrames});
    }
}

}  // namespace seirinki

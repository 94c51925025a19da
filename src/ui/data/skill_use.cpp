#include "ui/data/skill_use.h"

#include <algorithm>
#include <cstdint>

#include "battle/actions/skill_power.h"
#include "battle/actions/skill_rows.h"
#include "data/tables/skills.h"
#include "party/counters.h"
#include "party/names.h"
#include "party/roster.h"
#include "party/skills.h"
#include "party/stats.h"
#include "say/party.h"
#include "state/game_lib.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

int slot_of(const GameLib& app, CharacterNo character) {
    return std::max<int>(0, hen_tairetu_idx_get(app, character));
}

int healing(const GameLib& app, int skill, CharacterNo character, int target) {
    const int mind =
        chr_para_get(app, character, StatValue::mind) + get(app, place::gear_mind[character]);
    const int power =
        SkillPowerGet(app, slot_of(app, character), skill, skill_row(skill).power, target);
    return static_cast<int>(std::int64_t{mind} * power / 100);
}

/// Returns where the points for using a skill are stored: EP or, for break skills, the break gauge,
/// whose bars have 14 points each.
Place purse_of(int skill, CharacterNo character) {
    return IsBreakSkill(skill) ? place::break_gauge[character] : place::ep[character];
}
int price_of(GameLib& app, int skill, CharacterNo character) {
    const int price = skill_price(app, slot_of(app, character), skill);
    return IsBreakSkill(skill) ? kBreakBar * price : price;
}

/// Heals a party member. Returns whether there was anything to heal.
bool heal_member(GameLib& app, int slot, int amount) {
    const int who = GetCharaID(app, slot);
    if (who < 0) return false;
    const int hp = get(app, place::hp[who]), most = chr_para_get(app, who, StatValue::max_hp);
    if (hp <= 0 || hp >= most) return false;
    set(app, place::hp[who], std::min(hp + amount, most));
    return app.menuChrHealFlg[slot] = true;
}

}  // namespace

bool ChkHealSkill(int skill) {
    return skill < kPartySkills && skill_row(skill).type == skill_type::heal;
}
bool ChkAllRangeSkill(int skill) { return skill_row(skill).range != 0; }

const char* why_not_paid(int skill) {
    return IsBreakSkill(skill) ? say::too_little_sp : say::too_little_ep;
}

bool ChkHealSkillMP(GameLib& app, int skill, CharacterNo character) {
    return get(app, purse_of(skill, character)) >= price_of(app, skill, character);
}

std::string menuUseHealSkill(GameLib& app, int skill, CharacterNo character, int target) {
    app.menuChrHealFlg = {};
    if (!ChkHealSkillMP(app, skill, character)) return why_not_paid(skill);
    const SkillRow row = skill_row(skill);
    const bool all = ChkAllRangeSkill(skill);
    const bool heals = ChkHealSkill(skill) && row.effect1 != SkillCode::cures_worst_ailments &&
                       row.effect2 != SkillCode::cures_worst_ailments;
    const int amount = heals ? healing(app, skill, character, target) : 0;
    bool any = false;
    for (int slot = 0; slot < kCharacters && amount > 0; ++slot) {
        if (all || slot == target) any |= heal_member(app, slot, amount);
    }
    if (any) {
        Update_Counter(app, place::skill_count, 1);
        const Place purse = purse_of(skill, character);
        set(app, purse, get(app, purse) - price_of(app, skill, character));
        return "";
    }
    if (!all || player_num_get(app) == 1) {
        return say::does_not_help(get_chr_name(app, GetCharaID(app, target)));
    }
    return amount > 0 ? say::everybody_is_well : say::cannot_be_used;
}

}  // namespace seirinki

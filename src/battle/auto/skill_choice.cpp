#include "battle/auto/skill_choice.h"

#include <algorithm>
#include <ranges>

#include "battle/actions/skill_power.h"
#include "battle/actions/skill_rows.h"
#include "battle/actions/skill_use.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/targets.h"
#include "data/tables/auto_battle.h"
#include "data/tables/growth.h"
#include "data/tables/skills.h"
#include "party/elements.h"
#include "party/roster.h"
#include "party/skills.h"
#include "party/worn.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

int part(std::int64_t value, int now, int most) {
    return most > 0 ? static_cast<int>(value * now / most) : 0;
}

/// How badly a member needs a raise: the first one is tried first.
int need_of(const GameLib& app, int order, int idx) {
    switch (order) {
        case 0:
            return -app.btl_chr_atk[idx];
        case 1:
            return app.btl_chr_def[idx];
        case 2:
            return app.btl_chr_agl[idx];
        default:
            return app.btl_chr_mdef[idx];
    }
}

bool SupChkFlg(const GameLib& app, const SupportChoice& choice, int idx) {
    enum Word { marks, marks2, status, marks3 };
    switch (choice.word) {
        case marks:
            return !(app.btl_chr_flg[idx] & choice.bits);
        case marks2:
            return !(app.btl_chr_flg2[idx] & choice.bits);
        case status:
            return !(app.btl_chr_stat[idx] & choice.bits);
        case marks3:
            return !(app.btl_chr_flg3[idx] & choice.bits);
        default:
            return false;
    }
}

bool reaches(const GameLib& app, int range, int actor, int idx) {
    constexpr int kSelf[] = {1, 2, 17};
    if (std::ranges::count(kSelf, range)) return idx == actor;
    return range != range_code::neighbours ||
           IsBtlAreaRinsetu(app.btl_chr_area[actor], app.btl_chr_area[idx]);
}

}  // namespace

int expected_power(GameLib& app, int skill, int idx) {
    const SkillRow row = skill_row(skill);
    const int hits =
        IsBtlSkillMultiAttackType(skill) ? SklKougekiKaisuuGet(app, skill, Hits::fewest, idx) : 1;
    const int power = row.power * hits, hp = app.btl_chr_hp_write[idx];
    const int most = app.btl_chr_hp_max[idx];
    const int ep = app.btl_chr_sp_write[idx], most_ep = app.btl_chr_sp_max[idx];
    switch (row.effect1) {
        case SkillCode::power_by_hp:
            return part(power, hp, most);
        case SkillCode::power_by_lost_hp:
            return power + part(power, (most - hp) / 2, most);
        case SkillCode::power_by_all_lost_hp:
            return power + part(power, most - hp, most);
        case SkillCode::power_at_last_hp:
            return hp == 1 ? power * row.param3 : power;
        case SkillCode::power_by_gauge:
            return power + row.param1 * app.btl_keep_bp;
        case SkillCode::power_is_gauge:
            return 3 * app.btl_chr_bp_write[idx];
        case SkillCode::power_by_losses:
            return power + part(power, most_ep - ep, most_ep);
        case SkillCode::power_of_weapon:
            return power + get_equ_wep_atk(app, GetCharaID(app, idx), Worth::piece,
                                           app.btl_now_style_idx[idx]) *
                               row.param1 / 100;
        default:
            break;
    }
    if (row.effect2 == SkillCode::power_when_whole)
        return hp == most && ep == most_ep ? row.param3 : power;
    if (row.effect1 != SkillCode::power_by_level && row.effect2 != SkillCode::power_by_level)
        return power;
    const int levels = app.btl_chr_lv[idx] - row.learn_rank + 1;
    if (levels < 1 || row.param2 < 1) return power;
    const int more = IsBtlSkillMultiAttackType(skill) ? levels / row.param2 : levels * row.param2;
    return std::min(power + more, row.param3);
}

std::vector<int> BtlAutoUseSkillListSet(const GameLib& app, int idx, bool break_skills,
                                        bool support) {
    std::vector<int> found;
    const int character = IsBtlPlayer(app, idx) ? int{GetCharaID(app, idx)} : -1;
    if (character < 0) return found;
    const auto add = [&](int first, int count) {
        for (const int skill : learned_active_skills(app, character, first, count)) {
            if (IsSupportTypeSkill(skill) == support) found.push_back(skill);
        }
    };
    if (break_skills) {
        add(kFirstBreakSkill, kPartySkills - kFirstBreakSkill);
        return found;
    }
    for (int element = 0; element < kElements; ++element) {
        if (IsChrUseZokusei(app, character, element)) {
            add(GDAT::skl_start_tbl[element], GDAT::skl_max_tbl[element]);
        }
    }
    return found;
}

std::vector<int> bh_item_list_sort(GameLib& app, const std::vector<int>& skills, int idx) {
    // Of equally strong ones the last of the list comes first.
    std::vector<std::pair<int, int>> rated;
    for (const int skill : skills | std::views::reverse) {
        if (IsDamageTypeSkill(skill)) rated.emplace_back(expected_power(app, skill, idx), skill);
    }
    std::ranges::stable_sort(rated, std::greater{}, &std::pair<int, int>::first);
    std::vector<int> sorted;
    for (const auto& [power, skill] : rated) sorted.push_back(skill);
    return sorted;
}

bool koudou_ply_chk(GameLib& app, int skill) {
    const SkillRow row = skill_row(skill);
    const auto& unwanted = GDAT::jidou_non_use_skill_kouka_list;
    if (unwanted.contains(static_cast<int>(row.effect1)) ||
        unwanted.contains(static_cast<int>(row.effect2)))
        return false;
    return IsBtlSelectSkillUse(app, skill);
}

Raise skill_all_up_kouka_tag_chk(const GameLib& app, const std::vector<int>& skills) {
    const int actor = acting_battler(app);
    for (const SupportChoice& choice : GDAT::sup_skill_tbl) {
        if (!std::ranges::count(skills, choice.skill)) continue;
        const int range = GetSkillTargetType(app, choice.skill, actor);
        int found = -1;
        for (int idx = 0; idx < BtlPlayerMaxGet(app); ++idx) {
            if (app.btl_chr_hp_write[idx] < 1 || !SupChkFlg(app, choice, idx)) continue;
            if (!reaches(app, range, actor, idx)) continue;
            const bool first =
                found == -1 || need_of(app, choice.order, idx) < need_of(app, choice.order, found);
            if (first) found = idx;
        }
        if (found != -1) return {choice.skill, found};
    }
    return {};
}

}  // namespace seirinki

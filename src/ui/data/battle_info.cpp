#include "ui/data/battle_info.h"

#include <algorithm>

#include "battle/commands/menu.h"
#include "battle/flow/targets.h"
#include "battle/formations.h"
#include "common/text.h"
#include "party/roster.h"
#include "party/skills.h"
#include "say/battle.h"
#include "state/battler_marks.h"
#include "state/game_system.h"
#include "ui/data/turn_order.h"

namespace seirinki::XdGUI::Bridge::Battle {
namespace {

constexpr int kShowsSkills = 3, kShowsFormations = 5;  // steps of the result screen

template <class List>
auto at(const List& list, int i) {
    return list[i];
}

/// Calls `see(party slot, character)` for each party member who fought.
template <class See>
void for_each_fighter(const GameLib& app, See see) {
    for (int slot = 0; slot < app.btl_ply_max - app.btl_ply_kara_num; ++slot) {
        const int who = GetCharaID(app, slot);
        if (who >= 0) see(slot, who);
    }
}

std::string banner(CharacterNo character, int skill, bool level_up) {
    if (!level_up) return say::skill_learned(GetSkillName(skill));
    const int tier = (skill - kFirstBreakSkill - kOwnBreakSkills * character) / 2 + 1;
    return say::break_skill_rose(std::to_string(tier));
}

}  // namespace

void SetSelectCommand(GameLib& app, int button) {
    if (app.BtlComSel != -1) return;
    const auto& commands = command_buttons(app);
    app.BtlComSel = button >= 0 && button < commands.size() ? commands[button] : 0;
}

int GameSpeed(const GameLib& app) { return static_cast<int>(app.sys->old_ply_speed) - 1; }

std::vector<int> ActQueTblData(const GameLib& app) {
    std::vector<int> order, targets;
    for (int i = app.btl_chr_max - app.btl_chr_death - 1; i >= 0; --i) {
        const int battler = at(app.btl_act_que_tbl, i);
        if (at(app.btl_chr_hp, battler) <= 0) continue;
        const bool target = chooses_targets(app) && IsBtlTargetSetChr(app, battler);
        (target ? targets : order).push_back(target ? battler + kIsTarget : battler);
    }
    order.insert(order.end(), targets.rbegin(), targets.rend());
    return order;
}

std::vector<LearnedSkill> ResultSkills(const GameLib& app) {
    std::vector<LearnedSkill> skills;
    if (app.selPha != kShowsSkills) return skills;
    int first = 0;
    for_each_fighter(app, [&](int slot, int who) {
        const int shown = at(app.sys->get_skill_cnt, who), all = at(app.sys->get_skill_max, who);
        const auto& list = app.sys->get_skill_list[who];
        if (shown < all) {
            skills.push_back({slot, shown, first, app.ResultSkillWinMove, at(list, shown)});
        }
        first += all;
    });
    return skills;
}

std::vector<std::string> ResultSkillName(const GameLib& app) {
    std::vector<std::string> names;
    if (app.selPha != kShowsSkills) return names;
    for_each_fighter(app, [&](int, int who) {
        const auto& skills = app.sys->get_skill_list[who];
        for (std::size_t i = 0; i < skills.size(); ++i) {
            names.push_back(banner(who, skills[i], app.sys->get_skill_lvup[who][i]));
        }
    });
    return names;
}

void SetLvUpEfePos(GameLib& app, int index, int efe_x, int efe_y) {
    const auto row = static_cast<std::size_t>(index);
    if (row < app.BtlResultLvUpEfePos.size()) app.BtlResultLvUpEfePos[row] = {efe_x, efe_y};
}

std::vector<LearnedFormation> ResultJinkeiData(const GameLib& app) {
    std::vector<LearnedFormation> formations;
    if (app.selPha != kShowsFormations) return formations;
    for_each_fighter(app, [&](int, int who) {
        for (const int formation : app.sys->get_jinkei_list[who]) {
            formations.push_back({who, formation});
        }
    });
    return formations;
}

}  // namespace seirinki::XdGUI::Bridge::Battle

/*
 * Passes data between the battle and its screens: it stores a pressed command, converts the turn
 * order, and lists what the party learned for the result screen. The lists of results are filled
 * only while `selPha` is at their own step and are empty otherwise. They share one walk over the
 * fighters, so their entries come in the order of the party.
 */
#include "ui/data/battle_info.h"

#include <algorithm>

#include "battle/commands/menu.h"
#include "battle/flow/targets.h"
#include "battle/formations.h"
#include "battle/result/result_steps.h"
#include "common/text.h"
#include "messages/battle.h"
#include "party/roster.h"
#include "party/skills.h"
#include "state/battler_flags.h"
#include "state/game_system.h"
#include "ui/data/turn_order.h"

namespace seirinki::XdGUI::Bridge::Battle {
namespace {

/// Calls `visit(party slot, character)` for each party member who fought.
template <class Visit>
void for_each_fighter(const GameLib& app, Visit visit) {
    // Only the leading slots are visited: with `btl_ply_max` 6 and `btl_ply_kara_num` 2, slots 0
    // to 3.
    const int fighter_count = app.btl_ply_max - app.btl_ply_kara_num;
    for (int slot = 0; slot < fighter_count; ++slot) {
        const int character = GetCharaID(app, slot);
        // The callers use the character as an index, so a negative number must not reach them.
        if (character >= 0) visit(slot, character);
    }
}

std::string banner_text(CharacterId character, int skill, bool level_up) {
    if (!level_up) return message::skill_learned(GetSkillName(skill));
    constexpr int kSkillsPerTier = 2;
    const int first_skill = kFirstBreakSkill + kBreakSkillsPerCharacter * character;
    // Two successive skills form a tier: offsets 0 and 1 give tier 1, offsets 2 and 3 give tier 2.
    const int tier = (skill - first_skill) / kSkillsPerTier + 1;
    return message::break_skill_rose(std::to_string(tier));
}

}  // namespace

void SetSelectCommand(GameLib& app, int button) {
    constexpr int kNoCommand = -1;
    // Any other value is a command that was already chosen, which a later press must not replace.
    if (app.BtlComSel != kNoCommand) return;
    const auto& commands = command_buttons(app);
    const bool has_command = button >= 0 && button < commands.size();
    // A button outside the list counts as attack, so the first press always leads to a command.
    app.BtlComSel = has_command ? commands[button] : int{menu_command::attack};
}

int GameSpeed(const GameLib& app) {
    const int speed_factor = static_cast<int>(app.sys->old_ply_speed);
    return speed_factor - 1;
}

std::vector<int> ActQueTblData(const GameLib& app) {
    std::vector<int> order, targets;
    // Walks the queue from its end, so that its first entry, the next battler to act, comes last.
    for (int i = app.btl_chr_max - app.btl_chr_death - 1; i >= 0; --i) {
        const int battler = app.btl_act_que_tbl[i];
        if (app.btl_chr_hp[battler] <= 0) continue;
        if (are_targets_shown(app) && IsBtlTargetSetChr(app, battler)) {
            targets.push_back(battler + kTargetFlag);
        } else {
            order.push_back(battler);
        }
    }
    // The targets are in the opposite order, with the next one to act first.
    order.insert(order.end(), targets.rbegin(), targets.rend());
    // If 3, 1, 4, 2 are queued, all alive, and 1 and 4 are targets, the result is 2, 3, 0x101,
    // 0x104.
    return order;
}

std::vector<LearnedSkill> ResultSkills(const GameLib& app) {
    std::vector<LearnedSkill> skills;
    if (app.selPha != result_step::new_skills) return skills;
    int first_index = 0;
    for_each_fighter(app, [&](int slot, int character) {
        const int next_skill = app.sys->get_skill_cnt[character],
                  skill_count = app.sys->get_skill_max[character];
        const auto& skill_ids = app.sys->get_skill_list[character];
        // A member whose new skills have all had their turn gets no further entry.
        if (next_skill < skill_count) {
            skills.push_back({.party_slot = slot,
                              .index = next_skill,
                              .first_index = first_index,
                              .slide = app.ResultSkillWinMove,
                              .skill = skill_ids[next_skill]});
        }
        // Counts finished members too, so that the offsets don't move while banners advance: with
        // 2 and 3 new skills, the second member starts at 2 and the third at 5.
        first_index += skill_count;
    });
    return skills;
}

std::vector<std::string> ResultSkillName(const GameLib& app) {
    std::vector<std::string> names;
    if (app.selPha != result_step::new_skills) return names;
    for_each_fighter(app, [&](int, int character) {
        const auto& skills = app.sys->get_skill_list[character];
        // The list of skills and `get_skill_lvup` run in parallel, so the same index has to be
        // used for both.
        for (std::size_t i = 0; i < skills.size(); ++i) {
            names.push_back(
                banner_text(character, skills[i], app.sys->get_skill_lvup[character][i]));
        }
    });
    return names;
}

void SetLvUpEfePos(GameLib& app, int index, int efe_x, int efe_y) {
    // A negative index becomes a huge number, so the one comparison below rejects it as well.
    const auto row = static_cast<std::size_t>(index);
    if (row < app.BtlResultLvUpEfePos.size()) app.BtlResultLvUpEfePos[row] = {efe_x, efe_y};
}

std::vector<LearnedFormation> ResultJinkeiData(const GameLib& app) {
    std::vector<LearnedFormation> formations;
    if (app.selPha != result_step::new_formations) return formations;
    for_each_fighter(app, [&](int, int character) {
        for (const int formation : app.sys->get_jinkei_list[character]) {
            formations.push_back({character, formation});
        }
    });
    return formations;
}

}  // namespace seirinki::XdGUI::Bridge::Battle

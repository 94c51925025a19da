#include "ui/screens/parts/skill_row.h"

#include <string>

#include "battle/actions/skill_power.h"
#include "battle/actions/skill_properties.h"
#include "battle/flow/targets.h"
#include "data/tables/battle_areas.h"
#include "party/descriptions.h"
#include "party/skills.h"
#include "runtime/ui/image.h"
#include "ui/data/skill_icon.h"

namespace seirinki::XdGUI {
namespace {

std::string power_text(GameLib& app, int slot, int skill) {
    const int target = slot;  // the real target hasn't been chosen yet
    const int power = SkillPowerGet(app, slot, skill, skill_row(skill).power, target);
    if (power < 1) return "---";
    const int min_count = min_hits(app, skill, slot);
    const int max_count = max_hits(app, skill, slot);
    std::string text = std::to_string(power);
    if (max_count > 1) text += "×" + std::to_string(min_count);
    return max_count > min_count ? text + "~" + std::to_string(max_count) : text;
}

constexpr int kNoTargetCell = 99;

/// Returns the target cell in the shape of a skill's range, or `kNoTargetCell`.
int target_cell_of(int range) {
    // The table has no entry for the highest value of `range`, whose shape starts at cell 0.
    const auto& target_cells = GDAT::targetRangeKijyunAreaIdxTbl;
    return range < target_cells.size() ? target_cells[range] : 0;
}

/// Colours the small grid of the cells that a skill reaches: the target cell is the brightest, the
/// other reached cells are less bright, and the rest is dark. This way, players who can't
/// distinguish red can read the grid, too.
void show_range_grid(const ItemListRow& row, int skill) {
    struct ReachedColours {
        rt::Colour target, others;
    };
    constexpr rt::Colour kDark{0.26f, 0.3f, 0.5f, 1};
    constexpr ReachedColours kEnemyColours{.target = {1, 0.8f, 0.62f, 1},
                                           .others = {0.95f, 0.45f, 0.4f, 1}};
    constexpr ReachedColours kPartyColours{.target = {0.65f, 0.9f, 1, 1},
                                           .others = {0.25f, 0.5f, 0.95f, 1}};
    const bool targets_party = IsSupportTypeSkill(skill);
    const int range = skill_row(skill).range;
    const int target_cell = target_cell_of(range);
    const int start_cell = target_cell == kNoTargetCell ? 0 : target_cell;
    const auto reached_cells = SkillTargetAreaWhetherSet(range, start_cell, targets_party);
    const Mapper grids = row.GetMapper("reached");
    grids.object("enemies")->set_active(!targets_party);
    grids.object("party")->set_active(targets_party);
    const Mapper grid = grids.child(targets_party ? "party" : "enemies");
    constexpr int kPartyCells = 18, kEnemyCells = 9;
    const int cell_count = targets_party ? kPartyCells : kEnemyCells;
    const ReachedColours& colours = targets_party ? kPartyColours : kEnemyColours;
    for (int i = 0; i < cell_count; ++i) {
        const rt::Colour& reached_colour = i == target_cell ? colours.target : colours.others;
        grid.get<rt::ui::Image>("aria" + std::to_string(i + 1))->colour =
            reached_cells[i] ? reached_colour : kDark;
    }
}

}  // namespace

void fill_skill_row(GameLib& app, ItemListRow& row, int skill, PartySlot slot) {
    const bool is_passive = IsPassiveSkill(skill);
    const int turn_delay = displayed_turn_delay(app, slot, skill);
    row.SetIcon(GetSkillSprite(app, skill));
    row.SetName(GetSkillName(skill));
    row.GetObj("reached")->set_active(!is_passive);
    if (is_passive) {
        for (const char* value : {"figures/cost", "figures/power", "figures/wait"})
            row.GetText(value)->text = "---";
        return;
    }
    row.GetText("figures/cost")->text = std::to_string(skill_cost(app, slot, skill));
    row.GetText("figures/power")->text = power_text(app, slot, skill);
    row.GetText("figures/wait")->text =
        (turn_delay < 0 ? "" : "+") + std::to_string(turn_delay) + "%";
    show_range_grid(row, skill);
}

std::string skill_heading(const GameLib& app, int skill, CharacterId character) {
    const std::string name = GetSkillName(skill) + "　";
    if (skill >= kFirstBreakSkill) return name + GetSPSkillLevelText(app, skill, character);
    return name + GetSkillLevelTextChr(skill) + "　" + GetSkillUseCountText(app, skill, character);
}

}  // namespace seirinki::XdGUI

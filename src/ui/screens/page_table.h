#pragma once

#include <string_view>
#include <vector>

#include "party/gear_records.h"
#include "ui/framework/pages.h"

namespace seirinki::XdGUI {

/// The pages of the menus.
enum class Page {
    items,
    pot,
    missions,
    mission_card,
    shop_save,
    shop,
    saves,
    quests,
    rewards,
    reward_list,
    reward_details,
    battle_pass,
    battle_pass_unlock,
    battle_pass_level,
    system,
    status,
    portrait,
    gear,
    weapon_choice,
    armour_choice,
    ring_choice,
    ornament_choice,
    use_item,
    skills,
    break_skills,
    tactics,
    tactics_of_six,
    heal,
    formation,
    licences,
    pad_position,
    pad_settings,
    screenshot,
    help_topic,
    rename,
    dialogue_log,
    crafting_draw,
    crafting_draw_help,
    crafting_draw_prizes,
    crafting_draw_animation,
    roulette,
    secret_room,
    secret_room_help,
    pot_items,
    pot_bulk_selection,
    forge,
    synthesis,
};

/// The slots for a party member's gear. The pages `weapon_choice` to `ornament_choice` are in the
/// same order.
namespace gear_slot {
enum : int { weapon, armour, ring, ornament, count };
/// Whether the slot is for weapons or armour, which have a level and a value.
constexpr bool has_level(int slot) { return slot <= armour; }
/// Returns the kind of gear in a slot for weapons or armour.
constexpr GearKind kind_of(int slot) {
    return slot == weapon ? GearKind::weapon : GearKind::armour;
}
}  // namespace gear_slot

/// The screens that make up a page, their layers, and the pages that open it. A new page needs a
/// row in this table.
struct PageRow {
    Page page;
    std::string_view opened_by;
    ScreenRequest screen;
    std::vector<ScreenRequest> side_screens{};
    LowerScreens lower_screens = LowerScreens::hidden;
};
const PageRow& page_row(Page page);

/// Whether the game has the screen of a page. Buttons that lead to a missing page are greyed out.
bool has_page(GameLib& app, Page page);
/// Opens a page. `phase` and `param` tell its screen what to show.
void open_page(GameLib& app, Page page, int phase, std::vector<int> param = {});
void open_page(GameLib& app, Page page);
/// Opens a page whose screen only needs `param`.
void open_page_with(GameLib& app, Page page, std::vector<int> param);

}  // namespace seirinki::XdGUI

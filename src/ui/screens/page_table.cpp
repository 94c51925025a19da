#include "ui/screens/page_table.h"

#include <algorithm>

#include "ui/framework/bridge.h"
#include "ui/framework/item_phase.h"
#include "ui/framework/tabs.h"
#include "ui/screens/activities/premium_shop.h"
#include "ui/screens/records/missions.h"
#include "ui/screens/system/system_tab.h"

namespace seirinki::XdGUI {
namespace {

/// Returns a tab bar.
ScreenRequest tab_bar(int layer, EComTab set, std::string class_name = {}) {
    return {.screen = EPrefab::Menu_ComTab,
            .layer = layer,
            .phase = static_cast<int>(set),
            .cname = std::move(class_name)};
}
ScreenRequest party_panels(int layer) { return {.screen = EPrefab::Menu_Base, .layer = layer}; }

/// Returns the list from which a piece of gear is equipped. `gear_list_panels` adds the panel that
/// previews the changes.
ScreenRequest gear_list_screen(EPrefab screen, int slot) {
    return {.screen = screen, .layer = 5, .phase = slot, .cname = "GearChoice"};
}
std::vector<ScreenRequest> gear_list_panels(EComTab label, int slot) {
    return {tab_bar(6, label), {.screen = EPrefab::Menu03_Equip01, .layer = 7, .phase = slot}};
}

// clang-format off
const std::vector<PageRow>& page_table() {
    using enum EPrefab;
    static const std::vector<PageRow> rows{
        // Each row: the page, what opens it, its screen with layer and phase, the screens beside it.
        // Layer 0 is the main menu, Menu00_TOP.
        {Page::items, "メニュー", {Menu01_item, 2}, {tab_bar(3, EComTab::ItemMenu), party_panels(4)}},
        {Page::pot, "メニュー", {Menu06_Tubo_Top, 2}},
        {Page::missions, "メニュー", {Menu06_Trophy, 1, Menu06_Trophy_Controller::kFirstUnfinishedTab}, {tab_bar(2, EComTab::TrophyMenu, "Menu06_Trophy_Tab")}},
        {Page::mission_card, "missions", {MissionCard, 5}, {}, LowerScreens::visible},
        {Page::quests, "メニュー", {Menu08_Quest, 2}, {tab_bar(3, EComTab::Quest), party_panels(4)}},
        {Page::battle_pass, "missions", {Menu12_BtlPass00, 3}},
        {Page::battle_pass_unlock, "the pass", {Menu12_BtlPass01, 5}},
        {Page::battle_pass_level, "missions", {Menu12_BtlPass_LvUp, 5}, {}, LowerScreens::visible},
        {Page::rewards, "quests, missions, the pass, the thaw room", {Rewards, 5}, {}, LowerScreens::visible},
        {Page::reward_list, "the same, for many things", {Btl07_Result01, 5}, {}, LowerScreens::visible},
        {Page::reward_details, "reward list", {.screen = Menu01_item, .layer = 6, .cname = "FoundGoods"}, {tab_bar(7, EComTab::ItemMenu, "FoundGoodsTabs")}},
        // The tab bar of `MenuSystemTab` is on layer 4, the page of its open tab on layer 3. Before
        // the shop opens, the player chooses the slot in which purchases are saved.
        {Page::shop_save, "メニュー", {MenuSystemTab, 4, SystemTabPha::SaveKakin}},
        {Page::shop, "メニュー, shop save", {Menu11_Shop, 1}},
        {Page::saves, "メニュー", {MenuSystemTab, 4, SystemTabPha::SaveMenu}},
        {Page::system, "メニュー", {MenuSystemTab, 4, SystemTabPha::MenuSystem}},
        {Page::status, "メニュー: a member", {Menu04_Status_00, 1}},

        {Page::portrait, "status", {Menu04_Figure, 3}},
        {Page::gear, "status", {Menu03_Equip, 3}, {tab_bar(4, EComTab::StatusChar)}},
        {Page::skills, "status", {Menu02_skill, 3}, {tab_bar(4, EComTab::TabSkill, "Menu02_skill_Tab")}},
        {Page::break_skills, "status", {Menu02_skill, 3, 0, {}, ETransition::None, "BreakSkills"}, {tab_bar(4, EComTab::None, "BreakSkills_Tab")}},
        {Page::heal, "skills", {Menu02_skillUse_Heal, 5}, {}, LowerScreens::visible},
        // The second tab is the line-up or, for a party of six, the list of formations.
        {Page::tactics, "status", {Menu09_strategy02, 3}, {tab_bar(4, EComTab::StrategyMenu)}},
        {Page::tactics_of_six, "status", {Menu09_strategy02, 3}, {tab_bar(4, EComTab::JinkeiMenu)}},
        {Page::formation, "formations", {Menu09_Jinkei02, 5}},

        {Page::weapon_choice, "gear", gear_list_screen(Menu01_ItemBugu, gear_slot::weapon), gear_list_panels(EComTab::EquipWeapon, gear_slot::weapon)},
        {Page::armour_choice, "gear", gear_list_screen(Menu01_ItemBugu, gear_slot::armour), gear_list_panels(EComTab::EquipArmor, gear_slot::armour)},
        {Page::ring_choice, "gear", gear_list_screen(Menu01_item, gear_slot::ring), gear_list_panels(EComTab::EquipRing, gear_slot::ring)},
        {Page::ornament_choice, "gear", gear_list_screen(Menu01_item, gear_slot::ornament), gear_list_panels(EComTab::EquipAce, gear_slot::ornament)},
        {Page::use_item, "items", {Menu01_ItemUse_Stat, 5, 0, {}, ETransition::FadeLayer}, {}, LowerScreens::visible},

        // These pages cover the tabs of the menu or of the title.
        {Page::licences, "options", {Kenri, 5}},
        {Page::pad_position, "options", {Menu00_Option02_Pad, 5}},
        {Page::pad_settings, "options", {PadSettings, 5}},
        {Page::screenshot, "photos", {PhotoView, 5}},
        {Page::help_topic, "help", {HelpInfo, 5}},
        {Page::rename, "status", {Dialog_Status_Name02, 3}},
        {Page::dialogue_log, "quests", {Menu08_Rireki, 5}, {}, LowerScreens::visible},
        {Page::crafting_draw, "ショップ, くじ引き所", {Menu11_ShopGatya_Top, 2}},
        {Page::crafting_draw_help, "draw", {Menu11_ShopGatya_Help, 3, Menu11_ShopGatya_Help_Controller::crafting_draw}},
        {Page::crafting_draw_prizes, "draw", {Menu11_ShopGatya_Res, 3}},
        {Page::crafting_draw_animation, "draw", {Menu11_ShopGatya_Efe, 3}},
        {Page::roulette, "ショップ", {Menu11_ShopRoulette, 2}},
        {Page::secret_room, "ショップ", {Menu11_ShopHimitu, 2}},
        {Page::secret_room_help, "secret room", {Menu11_ShopGatya_Help, 3, Menu11_ShopGatya_Help_Controller::secret_room}},

        // The pot sets the tabs of this bar itself, before it opens the page.
        {Page::pot_items, "pot", {Menu06_Tubo_ItemSelect, 3}, {tab_bar(4, EComTab::ItemComposter)}},
        {Page::pot_bulk_selection, "pot: its goods", {Dialog_EnaziTubo, 5}, {}, LowerScreens::visible},
        {Page::forge, "items: weapons, armour", {Menu01_ItemBuguKyouka, 5}, {tab_bar(6, EComTab::CustomMain)}},
        {Page::synthesis, "forge", {Menu02_CustomBugu, 7}},
    };
    return rows;
}
// clang-format on

}  // namespace

const PageRow& page_row(Page page) {
    return *std::ranges::find(page_table(), page, &PageRow::page);
}

bool has_page(GameLib& app, Page page) {
    const ScreenRequest& screen = page_row(page).screen;
    if (screen.screen == EPrefab::MenuSystemTab) return has_system_page(app, screen.phase);
    return Bridge::has_screen(app, screen.screen);
}

void open_page(GameLib& app, Page page, int phase, std::vector<int> param) {
    const PageRow& row = page_row(page);
    ScreenRequest screen = row.screen;
    screen.phase = phase;
    screen.param = std::move(param);
    Bridge::open_page(app, std::move(screen), row.side_screens, row.lower_screens);
}

void open_page(GameLib& app, Page page) { open_page_with(app, page, {}); }

void open_page_with(GameLib& app, Page page, std::vector<int> param) {
    open_page(app, page, page_row(page).screen.phase, std::move(param));
}

}  // namespace seirinki::XdGUI

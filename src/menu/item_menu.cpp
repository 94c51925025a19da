/*
 * Shows the party's things in tabs and lets the player use supplies or throw away weapons and
 * armour. selTab holds the open tab; set_item_list changes it and builds the rows, and control,
 * draw and the button handlers all read it from there. Each row carries what later steps need: the
 * gear position for discarding, and the wearer and price for CanDeleteItem. A refusal fills the
 * shared dialog, which then takes all input until it is closed. Using an item only prepares the
 * choice of a target, through fields that continue_item_use reads later.
 */
#include "menu/item_menu.h"

#include <array>

#include "common/text.h"
#include "data/engine/layout.h"
#include "data/tables/items.h"
#include "data/texts/interface.h"
#include "input/keys.h"
#include "menu/item_drawing.h"
#include "menu/menu_work.h"
#include "party/items.h"
#include "party/lists.h"
#include "party/roster.h"
#include "party/worn.h"
#include "platform/sound.h"
#include "render/buttons.h"
#include "render/colours.h"
#include "render/patterns.h"
#include "render/text.h"
#include "render/windows.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

// Tab i answers to key kFirstTabKey + i. draw_tabs and change_tab both count on the keys following
// one another in tab order.
constexpr int kFirstTabKey = KEY_DIR_0 + 10;

bool has_pieces(ItemTab tab) { return tab == ItemTab::weapons || tab == ItemTab::armour; }
ItemTab open_tab(const GameLib& app) { return static_cast<ItemTab>(app.selTab); }

// For weapons and armour, the index also tells who wears the piece: from kWornFrom up, the rest is
// the character, so kWornFrom + 2 sets charaID to 2. Below that, the piece is only carried and
// charaID keeps its default.
void add_rows(ListData& rows, const HaveItems& items) {
    for (const HaveItem& item : items) {
        ListItemData row{.itemID = item.ItemId, .amount = item.Amount, .price = item.Price};
        if (IsWeapon(item.ItemId) || IsArmor(item.ItemId)) {
            row.index = item.WepId();
            if (row.index >= kWornFrom) row.charaID = row.index - kWornFrom;
        }
        rows.push_back(row);
    }
}

// Accessories have no gear index from which a wearer could be read, so both places of each member
// are looked up and the wearer is written into the row.
void add_worn_accessories(const GameLib& app, ListData& rows) {
    for (int slot = 0; slot < place::party_slots.count; ++slot) {
        const int character = GetCharaID(app, slot);
        // A negative number means that nobody stands at this party position.
        if (character < 0) continue;
        for (const int item : {GetCharaAce(app, character), GetCharaAce2(app, character)})
            if (item >= 0)
                rows.push_back({.itemID = item, .price = GetItemPrice(item), .charaID = character});
    }
}

void set_item_list(GameLib& app, int tab) {
    // Has to be set first, because open_tab reads it for both the rows and the layout below.
    app.selTab = tab;
    const auto& layout = SYSDAT::layout.item;
    menu_list_open(app, GetItemMenuListData(app, open_tab(app)),
                   has_pieces(open_tab(app)) ? layout.wepListData : layout.listData);
}

/// Left and right, or a finger, open another tab.
bool change_tab(GameLib& app) {
    const bool left = app.joyNowTrg & kLeft, right = app.joyNowTrg & kRight;
    // Adding kItemTabs keeps the sum from going negative: left from tab 0 gives (0 - 1 + 5) % 5 =
    // 4. Left and right together leave the tab as it is.
    int tab = (app.selTab + right - left + kItemTabs) % kItemTabs;
    // A tab's own key wins over left and right, because it replaces the number worked out above.
    for (int i = 0; i < kItemTabs; ++i)
        if (app.joyTrg & key_bits(kFirstTabKey + i)) tab = i;
    // False tells control that nothing changed, so the same input may still go to the list.
    if (tab == app.selTab) return false;
    snd_req_sub(app, sound::cursor, kChannelEffect);
    set_item_list(app, tab);
    return true;
}

// The text itself is the switch: as long as str_tbl isn't empty, control handles only the dialog
// and draw_dialog shows it.
void refuse(GameLib& app, std::string why) { menu_work(app).dialog.str_tbl = {std::move(why)}; }

/// Uses an item, or marks a weapon or armour for being thrown away.
void OnItemMenuButton(GameLib& app) {
    // A reference, not a copy, so that the mark set below lands in the list itself. control calls
    // this only after the list has answered `chosen`, so there is a selected row.
    ListItemData& row = *menu_list_selected(app);
    snd_req_sub(app, sound::confirm, kChannelEffect);
    if (has_pieces(open_tab(app))) {
        if (!CanDeleteItem(row)) return refuse(app, "この装備は捨てることができません。");
        // A second press takes the mark off again. Nothing is thrown away until
        // OnItemMenuSoftButton runs.
        row.marked = !row.marked;
    } else if (open_tab(app) == ItemTab::supplies) {
        if (!IsUseItem(row.itemID)) return refuse(app, "メニューでは使用することができません。");
        menu_use_item(app, row.itemID);
    }
}

/// Throws away what is marked.
void OnItemMenuSoftButton(GameLib& app) {
    std::vector<int> positions;
    for (const ListItemData& row : menu_work(app).list.rows)
        if (row.marked) positions.push_back(row.index);
    // OnItemMenuButton marks rows only on the weapon and armour tabs. On the others this returns
    // here, so below, anything but the weapon tab means armour.
    if (positions.empty()) return;
    snd_req_sub(app, sound::confirm, kChannelEffect);
    discard_gear(app, open_tab(app) == ItemTab::weapons ? Gear::weapon : Gear::armour, positions);
    // The rows still show the discarded pieces and their old positions, so the list is built again
    // before the next input.
    set_item_list(app, app.selTab);
}

// The order sets what wins: an open dialog, then going back, throwing away, changing the tab, and
// last the list.
void control(GameLib& app) {
    DialogData& dialog = menu_work(app).dialog;
    const bool back = app.joyTrg & (kSoft1 | kCancel);
    if (!dialog.str_tbl.empty()) {
        if (back || app.joyTrg & kSelect) dialog = {};
        // Returns even when the dialog was just closed, so that the same press doesn't also leave
        // the menu or choose a row.
        return;
    }
    if (back) return menu_exec(app, &Menu::go_back);
    if (app.joyTrg & kSoft2) return OnItemMenuSoftButton(app);
    // After a change of tab the list gets no input in this frame, so a press can't act on rows the
    // player hasn't seen yet.
    if (!change_tab(app) && menu_list_ctrl(app) == ListAnswer::chosen) OnItemMenuButton(app);
}

void draw_tabs(GameLib& app) {
    constexpr int kX = 14, kY = 74, kStep = 184;
    for (int i = 0; i < kItemTabs; ++i)
        draw_ptn_key_sub(app, GDAT::item_tab_str2[i],
                         {.x = kX + i * kStep,
                          .y = kY,
                          .key = kFirstTabKey + i,
                          .idx = i,
                          .dimmed = i != app.selTab,
                          .in_menu = false});
}

void draw_dialog(GameLib& app) {
    const DialogData& dialog = menu_work(app).dialog;
    if (dialog.str_tbl.empty()) return;
    // Centres the box on a width of 1136: (1136 - 620) / 2 = 258.
    constexpr int kWidth = 620, kHeight = 120, kX = (1136 - kWidth) / 2, kY = 260;
    window_draw(app, kX, kY, kWidth, kHeight, kWindowPanel, 2);
    setFont(app, 18);
    drawStringList(app, dialog.str_tbl, kX + kWidth / 2, kY + 50, 30, kCentred);
}

void draw(GameLib& app) {
    draw_header(app, GetItemMenuHeaderData(app, open_tab(app)));
    draw_tabs(app);
    menu_list_draw(app);
    const ListItemData* row = menu_list_selected(app);
    // An empty tab has no selected row, so the window shows a short notice instead of a
    // description.
    row ? ItemDescriptionDraw(app, row->itemID) : NoneDescriptionDraw(app, "何もありません。");
    draw_ptn_key_sub(app, "戻る", {.x = 932, .y = 580, .key = KEY_DIR_SOFT1, .in_menu = false});
    if (has_pieces(open_tab(app))) {
        const Gear gear = open_tab(app) == ItemTab::weapons ? Gear::weapon : Gear::armour;
        menu_have_num_draw(app, get_have_gear_num(app, gear), get_now_gear_max(app, gear), 560,
                           580);
        draw_ptn_key_sub(app, "捨てる",
                         {.x = 740, .y = 580, .key = KEY_DIR_SOFT2, .in_menu = false});
    }
    // Drawn last, so that the message lies above the list and the description window.
    draw_dialog(app);
}

void go_back(GameLib& app) {
    snd_req_sub(app, sound::confirm, kChannelEffect);
    kill_menu(app);
}

}  // namespace

void menu_item_init(GameLib& app) {
    app.sftKeyChg = 2;
    app.sftKeyChg2 = 0;
    // Clears any message left from before, which would otherwise hold back all input when the menu
    // opens.
    menu_work(app).dialog = {};
    set_item_list(app, 0);
    if (!app.battle_flg) add_menu(app, {control, draw, go_back});
}

ListData GetItemMenuListData(const GameLib& app, ItemTab tab) {
    ListData rows;
    switch (tab) {
        case ItemTab::supplies:
            add_rows(rows, GetItemUseList(app, ListMode::held));
            add_rows(rows, GetItemKyoukaList(app, true, ListMode::held));
            break;
        case ItemTab::weapons:
            add_rows(rows, GetItemWepList(app, ListMode::held));
            break;
        case ItemTab::armour:
            add_rows(rows, GetItemAmrList(app, ListMode::held));
            break;
        case ItemTab::accessories:
            // Only this tab adds worn things in a separate step. For weapons and armour, add_rows
            // recognises them by their index.
            add_worn_accessories(app, rows);
            add_rows(rows, GetItemAceList(app, ListMode::held));
            break;
        case ItemTab::valuables:
            add_rows(rows, GetItemEveList(app, ListMode::held));
            break;
    }
    return rows;
}

// In a battle the tab is ignored and the header is always that for supplies. Otherwise the tab's
// title is also put in place of {0} in the text.
HeaderData GetItemMenuHeaderData(const GameLib& app, ItemTab tab) {
    if (app.battle_flg)
        return {get_item_icon(0), "消耗品", "使用したい消費アイテムを選択して下さい。"};
    // Must keep the order of ItemTab, since the tab is the index: armour, tab 2, takes the icon of
    // kFirstArmour.
    constexpr std::array kFirstItems{0, kFirstWeapon, kFirstArmour, kFirstAccessory, kFirstKeyItem};
    const auto i = static_cast<std::size_t>(tab);
    const std::string title(GDAT::item_tab_str2[static_cast<int>(tab)]);
    const std::string_view text =
        tab == ItemTab::supplies ? "所持している{0}の使用、確認ができます。"
        : has_pieces(tab) ? "所持している{0}の確認ができます。選択して捨てることもできます。"
                          : "所持している{0}の確認ができます。";
    return {get_item_icon(kFirstItems[i]), title, Format(text, {title})};
}

// Character 0 is a real wearer, so only a negative charaID means that nobody wears the thing. A
// price of -1 marks what can't be sold.
bool CanDeleteItem(const ListItemData& item) { return item.price != -1 && item.charaID < 0; }

// Uses nothing up itself: it checks the item and sets the fields for choosing a target. `item`
// must be a valid index of the item table, because its row is read before any check.
void menu_use_item(GameLib& app, int item) {
    constexpr int kWholeParty = 1, kAskTarget = 0x80;
    const ItemRow row = GDAT::item_dat_tbl[item];
    if (item_get(app, item) == 0 || !(row.traits & item_trait::field_use)) return;
    const bool one_member = row.kind != kWholeParty;
    // Mode 1 is for one member and 2 for the whole party, the same values as kItem and kItemOnAll
    // in item_use.cpp. With 3 players, mode 1 offers 3 entries; mode 2 always offers 2.
    app.item_use_mode = one_member ? 1 : 2;
    app.selMax = one_member ? player_num_get(app) : 2;
    app.selNum = app.selUse = app.selPha = app.selLoopMode = 0;
    app.selVec = app.selXlen = 1;
    // One of the bits that end_item_use clears when the use of the item is over.
    app.mnuFlg |= kAskTarget;
    app.isMenuKyouka = false;
    app.dialogAniTime = 0;
    app.max_use_mode = 0;
    app.max_use_flg = static_cast<std::int8_t>(row.spare);
    // Kept after the first use, so that continue_item_use can check whether more of the item is
    // left.
    app.use_item_num = static_cast<std::int16_t>(item);
    app.use_item_wait_cnt = 0;
}

}  // namespace seirinki

/*
 * Runs two menus, one above the other: the member's four slots, and the things that fit the chosen
 * slot. menu_soubi_init opens the first; choosing a row there stores the slot in selEqu, fills the
 * list from soubi_list_set and puts the second menu on the stack. A choice goes through
 * SetCharaSoubi, then leave_list removes the second menu and rebuilds the slot rows. Both screens
 * are drawn by draw_member and depend on show_chr, the party position of the member shown, and on
 * the rows opened last.
 */
#include "menu/equip_menu.h"

#include <array>
#include <string_view>

#include "data/engine/layout.h"
#include "input/keys.h"
#include "menu/item_drawing.h"
#include "menu/menu_work.h"
#include "party/equip.h"
#include "party/gear.h"
#include "party/items.h"
#include "party/lists.h"
#include "party/names.h"
#include "party/roster.h"
#include "party/stats.h"
#include "party/worn.h"
#include "platform/sound.h"
#include "render/buttons.h"
#include "render/colours.h"
#include "render/images.h"
#include "render/patterns.h"
#include "render/text.h"
#include "render/windows.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

// The two pattern numbers are bases to which a character's number is added: character 5 has card
// 1075 and face 1093.
constexpr int kSlots = 4, kFirstCard = 1070, kFirstFace = 1088;
constexpr int kWhite = 0xffffff, kGold = 0xf3d98a, kBetter = 0x8fe388, kWorse = 0xff8a70;

// show_chr is a position in the party, while gear, status and pictures go by character number, so
// it has to be translated first.
int shown_character(const GameLib& app) { return GetCharaID(app, app.show_chr); }

// Turns a row into the single number that item_soubi_sub and status_with take. removeFlag is
// tested first because soubi_list_set fills in an index for such rows too. A negative index means
// a thing without a gear record, for which the item number is enough.
int packed(const GameLib& app, const ListItemData& item) {
    if (item.removeFlag) return kTakeOff;
    if (item.index < 0) return item.itemID;
    const Gear gear = gear_of(item.itemID);
    return packed_gear(item.itemID, piece_at(app, gear, item.index).record);
}

/// What the member wears, one row a slot.
void show_slots(GameLib& app, int cursor = 0) {
    const int character = shown_character(app);
    ListData rows;
    for (int slot = 0; slot < kSlots; ++slot) {
        const int item = GetNowUseSoubiID(app, character, slot);
        const bool piece = IsWeapon(item) || IsArmor(item);
        // A worn weapon or armour is addressed by kWornFrom plus its wearer, so character 3 gives
        // kWornFrom + 3. Other rows get -1, which means that there is no gear record to look up.
        rows.push_back({.itemID = item, .index = piece ? kWornFrom + character : -1});
    }
    menu_list_open(app, std::move(rows), SYSDAT::layout.item.wepListData);
    // Rows are pushed in slot order, so a row's number is also its slot number. That lets callers
    // pass selEqu or the old cursor here.
    menu_work(app).list.idx = cursor;
}

// The list from which something is chosen for the slot `selEqu`.

void leave_list(GameLib& app) {
    // The list still holds the things to choose from, so the slot rows are built again for the
    // menu underneath, with the cursor on the slot just handled.
    kill_menu(app);
    show_slots(app, app.selEqu);
}

void list_back(GameLib& app) {
    snd_req_sub(app, sound::confirm, kChannelEffect);
    leave_list(app);
}

void list_control(GameLib& app) {
    if (app.joyTrg & (kSoft1 | kCancel)) return list_back(app);
    if (menu_list_ctrl(app) != ListAnswer::chosen) return;
    const ListItemData chosen = *menu_list_selected(app);
    // When the change is refused, the list stays open and no confirm sound is played here, so the
    // player can choose something else.
    if (!SetCharaSoubi(app, shown_character(app), app.selEqu, chosen)) return;
    snd_req_sub(app, sound::confirm, kChannelEffect);
    leave_list(app);
}

// Draws the values of `then`, coloured by comparison with `now`: an attack of 100 that would
// become 120 appears as 120 in green, a lower one in red, an equal one in white. The names must
// stay in the order of the status array. Row 2 lies at 170 + 2 * 36 = 242.
void draw_status(GameLib& app, const std::array<int, 9>& now, const std::array<int, 9>& then) {
    constexpr std::array<std::string_view, 9> kNames{"最大ＨＰ", "最大ＥＰ", "攻撃力",
                                                     "防御力",   "ＳＴＲ",   "ＶＩＴ",
                                                     "ＭＮＤ",   "ＭＤＥＦ", "ＡＧＬ"};
    constexpr int kX = 850, kRight = 1086, kY = 170, kPitch = 36;
    for (std::size_t i = 0; i < now.size(); ++i) {
        const int y = kY + static_cast<int>(i) * kPitch;
        setColor(app, kGold);
        drawString(app, kNames[i], kX, y);
        setColor(app, then[i] > now[i] ? kBetter : then[i] < now[i] ? kWorse : kWhite);
        drawStringRight(app, std::to_string(then[i]), kRight, y);
    }
}

/// The list, and the member as the selected thing would change them.
void draw_member(GameLib& app, bool choosing) {
    const int character = shown_character(app);
    draw_header(app,
                {kFirstFace + character, get_chr_name(app, character),
                 choosing ? "装備するものを選択して下さい。"
                          : "変更する装備を選択して下さい。左右でキャラクターを切り替えます。"});
    menu_list_draw(app);
    window_draw(app, 600, kPanelY, 512, kPanelHeight, kWindowPanel);
    draw_ptn_sub2(app, kFirstCard + character, 622, kPanelY + 24, 100, 100, 0, 100, 100);
    setFont(app, 18);
    const auto now = GetCharaStatus(app, character);
    const ListItemData* item = choosing ? menu_list_selected(app) : nullptr;
    // Only the choosing menu previews a change. In the slot menu, or when no row is selected, both
    // arrays are the same and all values are white.
    draw_status(app, now, item ? status_with(app, app.selEqu, packed(app, *item), character) : now);
    draw_ptn_key_sub(app, "戻る", {.x = 932, .y = 580, .key = KEY_DIR_SOFT1, .in_menu = false});
}

void draw_list(GameLib& app) { draw_member(app, true); }

// The member and the slots.

void back(GameLib& app) {
    snd_req_sub(app, sound::confirm, kChannelEffect);
    kill_menu(app);
}

void control(GameLib& app) {
    if (app.joyTrg & (kSoft1 | kCancel)) return back(app);
    const bool left = app.joyNowTrg & kLeft, right = app.joyNowTrg & kRight;
    if (const int members = leader_num_get(app); left != right && members > 1) {
        // Adding `members` keeps the sum from going negative: with 4 members, left from position 0
        // gives (0 - 1 + 4) % 4 = 3. Left and right together cancel out and don't get here.
        app.show_chr = static_cast<std::int8_t>((app.show_chr + right - left + members) % members);
        snd_req_sub(app, sound::cursor, kChannelEffect);
        // Builds the rows for the new member but keeps the cursor on the same slot, so one slot
        // can be compared across the party.
        return show_slots(app, menu_work(app).list.idx);
    }
    if (menu_list_ctrl(app) != ListAnswer::chosen) return;
    snd_req_sub(app, sound::confirm, kChannelEffect);
    // Read before menu_list_open replaces the rows, since the cursor then belongs to another list.
    // list_control, leave_list and the preview all use this value later.
    app.selEqu = menu_work(app).list.idx;
    menu_list_open(app, soubi_list_set(app, shown_character(app), app.selEqu),
                   SYSDAT::layout.item.listData);
    add_menu(app, {list_control, draw_list, list_back});
}

void draw(GameLib& app) { draw_member(app, false); }

}  // namespace

void menu_soubi_init(GameLib& app) {
    app.sftKeyChg = 2;
    app.sftKeyChg2 = 0;
    // Must come before show_slots, which finds the character through show_chr.
    app.show_chr = static_cast<std::int8_t>(app.selTab);
    menu_stat_img_set(app);
    show_slots(app);
    add_menu(app, {control, draw, back});
}

// Slots 0 and 1 are weapon and armour; slots 2 and 3 become accessory places 0 and 1. Only the
// first two get a gear index, because packed takes any index from 0 up as a piece with a record.
// The entry that stands for what is worn now gets removeFlag, so choosing it takes the thing off.
ListData soubi_list_set(const GameLib& app, int character, int slot) {
    const HaveItems items = slot == 0   ? GetEquipWeaList(app, character)
                            : slot == 1 ? GetEquipArmList(app, character)
                                        : GetEquipAceList(app, character, slot - 2);
    ListData rows;
    for (const HaveItem& item : items) {
        rows.push_back({.itemID = item.ItemId,
                        .index = slot < 2 ? item.WepId() : -1,
                        .amount = item.Amount,
                        .price = item.Price,
                        .removeFlag = item.ItemIndex == kWornNow});
    }
    return rows;
}

bool SetCharaSoubi(GameLib& app, int character, int slot, const ListItemData& item) {
    // A refused change returns before CharaResetHPMP, so it leaves HP and EP as they were.
    if (!item_soubi_sub(app, slot, packed(app, item), character)) return false;
    CharaResetHPMP(app, character);
    return true;
}

// Empties the image slot before loading into it, so it can be called each time the menu opens.
// draw_member then finds a character's card at kFirstCard plus the character's number.
void menu_stat_img_set(GameLib& app) {
    constexpr int kImage = 5, kPartySheet = 13;
    image_delete(app, kImage);
    image_ptn_set_name_png(app, "set", kImage, "st_bup_p_ptn", kFirstCard, kPartySheet);
}

}  // namespace seirinki

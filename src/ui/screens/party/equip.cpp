/*
 * Shows what a party member wears in each slot and lets the player change it. The view keeps the
 * member and the slot, and its `SelectChar` refreshes everything; it also stores the character in
 * `app.show_chr`, which `SelectSlot` and the controller's actions read. The controller turns
 * presses, buttons and tabs into changes and calls `SelectChar` again to show them. The lists of
 * pieces are separate pages, and `WakeupEnd` refreshes the view afterwards.
 */
#include "ui/screens/party/equip.h"

#include <array>
#include <utility>

#include "common/text.h"
#include "messages/party.h"
#include "party/equip.h"
#include "party/equipped_gear.h"
#include "party/gear_names.h"
#include "party/items.h"
#include "party/outfits.h"
#include "party/roster.h"
#include "party/stats.h"
#include "state/game_lib.h"
#include "state/save_layout.h"
#include "ui/data/char_info.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/common_elements.h"
#include "ui/framework/driver.h"
#include "ui/framework/focus_links.h"
#include "ui/framework/icons.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/soft_button.h"
#include "ui/framework/sound.h"
#include "ui/screens/page_table.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {
namespace {

/// The pages on which the pieces for the slots are chosen.
constexpr Page kChoicePages[gear_slot::count] = {Page::weapon_choice, Page::armour_choice,
                                                 Page::ring_choice, Page::ornament_choice};

constexpr SavedValue kOutfitHelpShown = saved::save_byte(6506);

}  // namespace

void Menu03_Equip_View::Initialize(const Mapper& screen) {
    UtilityUI::SetTitleText(screen, "装　備");
    stats_ = std::make_unique<UiCockpitStatus>(screen.child("cockpit_status"));
    info_ = std::make_unique<ItemInfo>(app, screen.child("item_waku_base"));
    info_->SetEmptyText(message::wears_nothing);
    for (int i = 0; i < gear_slot::count; ++i) {
        ItemListRow& row = *slots.emplace_back(std::make_unique<ItemListRow>(app));
        row.Initialize(screen.child("slot" + std::to_string(i)));
        // The `Id` is the slot number. `fill_slot`, `SetCursorActive` and the handler for presses
        // all rely on it.
        row.Id = i;
        row.SetHaveValueActive(false);
    }
    // This comes last because it writes into the stats, the item panel and the rows created above.
    SelectChar(requested_index());
}

void Menu03_Equip_View::SelectChar(int index) {
    member = index;
    // `index` is a position in the party, while the functions for stats and gear expect the
    // character's number.
    const int character = GetPartyMemberInfo(app, index).ChrNo;
    // The lists that are opened from this page use this character.
    app.show_chr = static_cast<std::int8_t>(character);
    stats_->SetParam(GetCharaStatus(app, character));
    for (const auto& row : slots) fill_slot(*row, character);
    // `SelectSlot` looks up the worn piece through `app.show_chr`, so it must follow the
    // assignment above. The slot number is kept, so switching members stays on the same kind of
    // gear.
    SelectSlot(slot);
}

/// Shows the piece that a character wears in the slot `row.Id`.
void Menu03_Equip_View::fill_slot(ItemListRow& row, int character) {
    const int item = GetNowUseSoubiID(app, character, row.Id);
    row.SetEquipIcon(item >= 0);
    // This removes the value of the previous piece. Slots without a level return below without
    // setting a new one.
    row.HideParam();
    // A negative ID means that the slot is empty. An empty weapon or armour slot still shows its
    // caption with dashes.
    if (item < 0) {
        row.SetIcon(nullptr);
        if (gear_slot::has_level(row.Id))
            row.SetParam(row.Id == gear_slot::weapon ? "ATK" : "DEF", "----");
        return row.SetName("未装備");
    }
    row.SetIcon(Bridge::Sprite::GetSys00(app, get_item_icon(item)));
    if (!gear_slot::has_level(row.Id)) return row.SetName(GetItemName(item));
    const GearKind kind = gear_slot::kind_of(row.Id);
    // Worn pieces have one position per character after `kFirstEquippedPosition`: character 3 is
    // found at `kFirstEquippedPosition + 3`.
    const int position = kFirstEquippedPosition + character;  // of the piece that is worn
    row.SetName(gear_name(app, kind, position, NameMarkup::plain));
    row.SetParam(kind == GearKind::weapon ? "ATK" : "DEF",
                 gear_value(app, kind, item, gear_piece_at(app, kind, position).data_id));
}

void Menu03_Equip_View::SelectSlot(int index) {
    slot = index;
    const bool in_tabs = Bridge::IsKeyInput(app) && InputFocus::GetIsTabMode(app, Layer);
    SetCursorActive(!in_tabs);  // with keys there is only one cursor, which is now in the tabs
    const int item = GetNowUseSoubiID(app, app.show_chr, slot);
    if (item < 0) {
        info_->SetNone();
    } else {
        info_->SetItem(item);
    }
}

void Menu03_Equip_View::SetCursorActive(bool active) {
    // At most one row is selected. Hiding the cursor doesn't change `slot`, so showing it again
    // marks the same row.
    for (const auto& row : slots) row->SetSelected(active && row->Id == slot);
}

void Menu03_Equip_Controller::Setup() {
    // The tabs are in a layer of their own, which has to be told which member the page starts
    // with.
    Bridge::SendCommand(app, ECommand::TabSelect, tab_layer(Layer), view().member);
    for (const auto& row : view().slots) {
        row->SetOnClickAction([this](int id) { on_slot_pressed(id); });
        row->Activate();
    }
    add_button("soft_L_sc_button", "最強装備", InputFocus::SPECIAL_KEY_X,
               [this] { confirm_best_gear(); });
    // The caption depends on the current outfit, so the button starts without one and
    // `update_outfit_button` fills it in. The pointer is kept for later updates.
    outfit_button_ =
        &add_button("outfit_sc_button", "", InputFocus::SPECIAL_KEY_Y, [this] { change_outfit(); });
    update_outfit_button();
    const auto slots = InputFocus::widgets_of(view().slots);
    // The widgets are in the order of the slots, so the index of the focused widget can be passed
    // on as the slot number.
    InputFocus::SetFocusAdd(app, Layer, slots, [this](int index) { view().SelectSlot(index); });
    InputFocus::SetReturnFocusForced(app, Layer);  // the slot stays selected after its list closes
    InputFocus::ButtonKeyConnectUD(slots);
    InputFocus::FocusSet(app, slots[view().slot], Driver::state(app).KeyInputFlag);
    // The callback shows or hides the cursor in the rows as the keys change between the tabs and
    // the slots.
    InputFocus::SetTabChageData(
        app, Layer, Bridge::GetLayerTabMax(app, tab_layer(Layer)),
        while_alive(&view(), [this](bool active) { view().SetCursorActive(active); }));
}

void Menu03_Equip_Controller::Run() {
    for (const auto& row : view().slots) row->Run();
}

/// Handles a press on a slot. The first press selects the slot, the next one opens its list.
void Menu03_Equip_Controller::on_slot_pressed(int slot) {
    // This is compared before the focus moves. The focus callback from `Setup` calls `SelectSlot`,
    // after which even a first press would look like a second one.
    const bool was_selected = slot == view().slot;
    InputFocus::FocusSet(app, view().slots[slot].get(), Driver::state(app).KeyInputFlag);
    if (was_selected) return open_list();
    Bridge::Sound::PlaySe(app, ESound::Select);
    view().SelectSlot(slot);
}

void Menu03_Equip_Controller::open_list() {
    const int slot = view().slot;
    Bridge::Sound::PlaySe(app, ESound::OK);
    // When the list closes, the focus returns to this slot.
    InputFocus::ISelectableListSet(app, Layer, view().slots[slot].get());
    // The slot number picks the page, so `kChoicePages` must stay in the order of the slots.
    open_page(app, kChoicePages[slot], slot);
}

void Menu03_Equip_Controller::confirm_best_gear() {
    Bridge::Sound::PlaySe(app, ESound::OK);
    Bridge::open_modal_dialog(app, EDialog::Dialog_Select3,
                              {.text = message::who_wears_the_best,
                               .sub = message::accessories_stay_as_they_are,
                               .select = {GetCharName(app, app.show_chr), "全員", "やめておく"}},
                              while_alive(this, [this](int choice) { equip_best_gear(choice); }));
}

void Menu03_Equip_Controller::equip_best_gear(int choice) {
    constexpr int kOneMember = 0, kAllMembers = 1;
    // The constants follow the order of the dialog's options: 0 is the shown member and 1 is
    // everyone. The third option, 2, ends here without a change, as does any other value.
    if (choice != kOneMember && choice != kAllMembers) return;
    std::vector<int> characters;
    if (choice == kOneMember) {
        characters = {app.show_chr};
    } else {
        // The positions in the party are translated into character numbers, which
        // `saikyou_soubi_set` receives in both cases.
        for (int i = 0; i < player_num_get(app); ++i) characters.push_back(GetCharaID(app, i));
    }
    const bool changed = saikyou_soubi_set(app, characters);
    view().SelectChar(view().member);
    const std::string name = choice == kAllMembers ? "全員" : GetCharName(app, characters.front());
    show_message(changed ? message::now_wears_the_best(name)
                         : message::wore_the_best_already(name));
}

// The stored index starts at 0 and the caption at 1, so index 0 is shown as "装備１", followed by the
// number of outfits. It reads `app.show_chr` and must therefore run after `SelectChar`.
void Menu03_Equip_Controller::update_outfit_button() {
    // A single button switches to the next outfit, instead of one button for each outfit.
    outfit_button_->SetText("装備" + full_width(current_outfit_index(app, app.show_chr) + 1) +
                            "／" + full_width(kOutfitStyles));
}

void Menu03_Equip_Controller::change_outfit() {
    Bridge::Sound::PlaySe(app, ESound::OK);
    const std::vector<int> missing_items = equip_next_outfit(app, app.show_chr);
    view().SelectChar(view().member);
    update_outfit_button();
    // The explanation is shown once per save. On that occasion it takes the place of the list of
    // missing items.
    if (!get(app, kOutfitHelpShown)) {
        set(app, kOutfitHelpShown, 1);
        return show_message(message::how_outfits_work);
    }
    if (missing_items.empty()) return;
    std::string text = message::some_gear_is_missing;
    for (const int item : missing_items) text += "\n「" + std::string(GetItemName(item)) + "」";
    show_message(text);
}

void Menu03_Equip_Controller::TabSelected(int index) {
    // Selecting the current member's tab again changes nothing, so the refresh is skipped.
    if (index == view().member) return;
    view().SelectChar(index);
    update_outfit_button();
}

namespace {

const Screen<Menu03_Equip_View, Menu03_Equip_Controller> kMenu03Equip{"Menu03_Equip"};

}  // namespace

}  // namespace seirinki::XdGUI

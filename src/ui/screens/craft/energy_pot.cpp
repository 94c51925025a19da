/*
 * Runs the three pages of a pot that turns items into points, and points into energy elements: a
 * start page, a tabbed item list and a dialog for bulk selection. The controllers keep no counts
 * of their own. Chosen quantities, checkbox flags and points are read and written through `app`,
 * so a page has to redraw its figures whenever another page may have changed them. The start page
 * must prepare the item list and the tabs before it opens the item page, which reads both at once.
 * From there a choice passes through `set_count` to `show_total`, and a fill through
 * `confirm_fill` to `fill_pot`.
 */
#include "ui/screens/craft/energy_pot.h"

#include <string>

#include "activities/energy_pot.h"
#include "common/text.h"
#include "messages/activities.h"
#include "messages/shops.h"
#include "state/save_layout.h"
#include "ui/data/help_charts.h"
#include "ui/data/item_lists.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_data.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/colours.h"
#include "ui/framework/common_elements.h"
#include "ui/framework/focus_links.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/item_phase.h"
#include "ui/framework/layout.h"
#include "ui/framework/soft_button.h"
#include "ui/framework/sound.h"
#include "ui/screens/page_table.h"
#include "ui/screens/parts/gauge.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {
namespace {

constexpr std::string_view kPotTitle = "エナジ壺";

/// Shows how many energy elements the party has, and the panel with the points. Values that the
/// chosen items would increase are yellow.
void show_pot_points(GameLib& app, const Mapper& screen, int points) {
    // The division drops the remainder, so points short of a further element don't count here. If
    // an element cost 100 points, 250 points would show as 2 elements.
    const int elements = points / kPointsPerElement;
    const auto write = [&](const char* path, std::string text, bool is_increase) {
        auto& label = *screen.get<rt::ui::Text>(path);
        label.text = std::move(text);
        label.colour =
            is_increase ? Layout::Int2Color(Bridge::kGainColour) : Layout::GetFontColor(false);
    };
    write("COIN/TEXT1", std::to_string(get(app, saved::energy_elements)), false);
    // The points turn yellow only if they exceed what is stored in the pot. The start page passes
    // the stored points themselves, so they keep the normal colour there.
    write("pot_panel/points", std::to_string(points) + " / " + std::to_string(kPointsPerElement),
          points > GetEnaziTuboPoint(app));
    write("pot_panel/elements", "+" + std::to_string(elements) + "個", elements > 0);
    // The gauge stops at full, although the text beside it shows the uncapped points.
    UiStatusGauge(screen.get<rt::ui::Image>("pot_panel/gauge_fill"))
        .SetGauge(std::min(points, kPointsPerElement), kPointsPerElement);
}

}  // namespace

void Menu06_Tubo_Top_Controller::Initialize() {
    UtilityUI::SetTitleText(screen(), kPotTitle);
    button_.add(app, screen().child("kettei_sc_button"), "アイテムを選ぶ", [this] {
        using enum ETabType;
        // The list and the tabs must be ready before the page opens, because its `Initialize` asks
        // for the current tab and its rows come from this list.
        SetEnaziTuboItemList(app);
        Tab::GeneratePrefabTab(
            app, {ComposterSupplies, ComposterWeapon, ComposterArmor, ComposterOrnament});
        Tab::SetTabNo(app, 0);
        open_page(app, Page::pot_items);
    });
    show_pot_points(app, screen(), GetEnaziTuboPoint(app));
}

void Menu06_Tubo_Top_Controller::Setup() {
    button_.take_focus(app);
    Info::Chart::ChartDrawChk(app, Layer, Info::Chart::CHART_TUBO);
}

// Filling the pot on the item page changes the stored points, so they are written again when this
// page comes back.
void Menu06_Tubo_Top_Controller::WakeupEnd() {
    Tab::InitPrefabTab(app);
    show_pot_points(app, screen(), GetEnaziTuboPoint(app));
}

void Menu06_Tubo_ItemSelect_Controller::Initialize() {
    // `tab_` is set only here. `TabSelected` relies on that: it still finds the tab that is being
    // left in `tab_`.
    tab_ = Tab::Int2TabType(app, Tab::GetTabNo(app));
    list_.empty_text = std::string(Tab::GetText(tab_).first) + "を入手すると";
    list_.empty_hint = message::what_stays_out_of_the_pot;
    shows_price_ = false;
    // The stored pair starts with the first visible row, but `set_up_list` takes the selected row
    // first. Both are ints, so the compiler wouldn't notice a swap.
    const auto [first, selected] = Tab::GetStoredInfo(app, tab_);
    set_up_list(kPotTitle, selected, first);
    // The pointer has to be set before `show_total` runs at the end of this method, because that
    // greys the button. `Setup` needs it too.
    fill_button_ = &add_button("fill/soft_L_sc_button", "変換する", InputFocus::SPECIAL_KEY_Y,
                               [this] { confirm_fill(); });
    add_button("bulk/soft_L_sc_button", "一括設定", InputFocus::SPECIAL_KEY_X, [this] {
        Bridge::Sound::PlaySe(app, ESound::OK);
        open_page(app, Page::pot_bulk_selection);
    });
    show_total();
}

void Menu06_Tubo_ItemSelect_Controller::Setup() {
    ItemListScreen::Setup();
    list_.link_to_button(*fill_button_);
}

// The bulk dialog may have changed the chosen counts while it was open, so the total is worked out
// again.
void Menu06_Tubo_ItemSelect_Controller::WakeupEnd() {
    ItemListScreen::WakeupEnd();
    show_total();
}

// Both quantity commands carry the new count in `param` and are handled the same way, so the total
// already follows while the dialog sends them. They don't reach the base class.
void Menu06_Tubo_ItemSelect_Controller::RecieveCommand(ECommand command, int param) {
    if (command == ECommand::SetSelectAmount || command == ECommand::SetSelectAmountEnd)
        return set_count(param);
    ItemListScreen::RecieveCommand(command, param);
}

HaveItems Menu06_Tubo_ItemSelect_Controller::entries() const {
    return GetEnaziTuboList(app, Tab::ChangeItemType(tab_));
}

void Menu06_Tubo_ItemSelect_Controller::fill_row(ItemListRow& row, const HaveItem& entry) {
    // Counts are looked up by `ListIndex`, not by `ItemId`, so a count belongs to an entry of the
    // list and not to a kind of item.
    const int item = entry.ItemId, chosen_count = GetItemSellNum(app, entry.ListIndex);
    const bool is_gear = IsWeapon(item) || IsArmor(item);
    if (is_gear) {
        fill_gear_row(app, row, gear_kind(item), entry);
    } else {
        fill_item_row(app, row, entry);
    }
    const Mapper parts(*row.Root());
    parts.get<rt::ui::Text>("points")->text = "変換ポイント：" + std::to_string(entry.Price);
    // A piece of gear is either chosen or not, so its row gets a tick and is finished here. The
    // number below is written only for the other items.
    if (is_gear) return parts.object("tick")->set_active(chosen_count > 0);
    auto& count_text = *parts.get<rt::ui::Text>("chosen");
    count_text.text = std::to_string(chosen_count);
    count_text.colour =
        chosen_count > 0 ? Layout::Int2Color(Bridge::kGainColour) : Layout::GetFontColor(false);
}

void Menu06_Tubo_ItemSelect_Controller::on_chosen(const HaveItem& entry) {
    Bridge::Sound::PlaySe(app, ESound::OK);
    const int count = GetItemSellNum(app, entry.ListIndex);
    // Gear needs no quantity dialog: choosing it switches between 0 and 1.
    if (IsWeapon(entry.ItemId) || IsArmor(entry.ItemId)) return set_count(count == 0 ? 1 : 0);
    const auto do_nothing = [] {};  // the dialog sends the quantity to `RecieveCommand`
    // The dialog opens with the count chosen earlier and is limited to the amount owned. With 3 of
    // 7 chosen, it starts at 3 and allows up to 7.
    DialogSelectQuantity(
        app, do_nothing,
        std::string(Bridge::GetGuideText(Bridge::QuantityPurpose::turn_into_points)),
        {.receiver = QuantityReceiver::pot, .max_count = entry.Amount, .initial_count = count});
}

// Applies the count to the row that is selected now, because a command from the quantity dialog
// doesn't say which entry it is for. Without a selected entry, nothing happens.
void Menu06_Tubo_ItemSelect_Controller::set_count(int count) {
    const HaveItem* entry = selected_entry();
    if (!entry) return;
    SetItemSellNum(app, entry->ListIndex, count);
    list_.refresh();
    show_total();
}

// Must run after each change of the chosen counts. The button is bright only in the state `ready`.
// `confirm_fill` checks the same state again, and tells the player what is wrong in the other two.
void Menu06_Tubo_ItemSelect_Controller::show_total() {
    show_pot_points(app, screen(), GetTotalCompoint(app));
    fill_button_->SetGrayDown(pot_state(app) != PotState::ready);
}

void Menu06_Tubo_ItemSelect_Controller::confirm_fill() {
    Bridge::Sound::PlaySe(app, ESound::OK);
    switch (pot_state(app)) {
        case PotState::nothing_selected:
            list_.return_from_button();  // so that the player can choose something
            return show_message(message::nothing_chosen);
        case PotState::too_many_elements:
            return show_message(message::no_room_for_elements);
        case PotState::ready:
            break;
    }
    const std::string item_text = full_width(selected_pot_item_count(app));
    // This is 0 while the total is below the price of one element. The question then speaks of
    // points only.
    const int elements = GetTotalCompoint(app) / kPointsPerElement;
    std::string question = elements
                               ? message::turn_into_elements(item_text, std::to_string(elements))
                               : message::turn_into_points(item_text);
    Bridge::ask_question(app, this,
                         {.text = std::move(question), .answers = {"変換する", "やめておく"}},
                         [this] { fill_pot(); });
}

void Menu06_Tubo_ItemSelect_Controller::fill_pot() {
    constexpr int kPointsEffect = 754, kElementsEffect = 755;
    // The new energy elements are saved immediately, so the player keeps them even if the game is
    // closed now.
    const int elements = ItemComposterProc(app);
    // The conversion changes what the party has, so the entries are fetched again before the total
    // is shown. `elements` was kept from the conversion for the message below.
    reload();
    show_total();
    std::string text = elements > 0 ? message::elements_made(Common::GetLargeNumber(elements))
                                    : message::points_made;
    Bridge::DialogBeginTypeMessage(
        app, EDialog::Dialog_Text,
        {.text = std::move(text),
         .Layer = Layer,
         .effect = {
             .id = elements > 0 ? kElementsEffect : kPointsEffect, .x = kCentreX, .y = kCentreY}});
}

void Menu06_Tubo_ItemSelect_Controller::TabSelected(int index) {
    // The position must be saved first and under `tab_`, which is still the old tab. `index` is
    // the new one.
    list_.save_position(tab_);
    Tab::SetTabNo(app, index);
    Tab::SelectTab(app, Layer, Tab::Int2TabType(app, index));
}

// The dialog for choosing all items of a kind

void Dialog_EnaziTubo_Controller::Initialize() {
    for (int box = 0; box < kPotCheckboxes; ++box) {
        // A negative number means that nothing is held back, and the label is then "全選択".
        // Otherwise the label names the number to keep: 5 gives "5個残す".
        const int kept_count = GetComposterAllSelectNum(box);
        const bool keeps_none = kept_count < 0;
        // The boxes count from 0 but the objects on the screen from 1, so box 0 belongs to
        // "checkbox1_button".
        checkboxes_.add(app, screen().child("checkbox" + std::to_string(box + 1) + "_button"),
                        keeps_none ? "全選択" : std::to_string(kept_count) + "個残す", [this, box] {
                            SetKeepCheckBox(app, box, !GetKeepCheckBox(app, box));
                            show_check_marks();
                        });
    }
    add_button("kettei_sc_button", "設定を反映する", InputFocus::SPECIAL_KEY_Y, [this] {
        Bridge::Sound::PlaySe(app, ESound::OK);
        // Ticking a box only changes its flag. This call applies the flags to the selection, and
        // has to come before the page is left so that the item page finds the new counts when it
        // wakes up.
        SetComposterAllSelect(app);
        Bridge::leave_page(app);
    });
    show_check_marks();
}

void Dialog_EnaziTubo_Controller::Setup() {
    constexpr int kColumns = 3;
    checkboxes_.take_focus(app, kColumns);
    InputFocus::Widgets boxes;
    // The order matters, because the table below refers to the boxes by index. Its first row, {5,
    // 3, 2, 1}, belongs to box 0: up wraps round to 5, down leads to 3, left wraps round to 2, and
    // right leads to 1.
    for (int box = 0; box < kPotCheckboxes; ++box) boxes.push_back(&checkboxes_[box]);
    // The checkboxes are arranged like this:
    //   0 1 2   supplies
    //   3       ornaments
    //   4
    //   5 6     weapons, armour
    // The table contains the next checkboxes for the keys up, down, left and right.
    InputFocus::ButtonKeyConnect(boxes, {{5, 3, 2, 1},
                                         {6, 3, 0, 2},
                                         {6, 3, 1, 0},
                                         {0, 4, 3, 3},
                                         {3, 5, 4, 4},
                                         {4, 0, 6, 6},
                                         {4, 1, 5, 5}});
}

void Dialog_EnaziTubo_Controller::show_check_marks() {
    for (int box = 0; box < kPotCheckboxes; ++box) {
        screen()
            .object("checkbox" + std::to_string(box + 1) + "_button/tick")
            ->set_active(GetKeepCheckBox(app, box));
    }
}

namespace {

const Screen<Menu06_Tubo_Top_Controller> kMenu06TuboTop{"Menu06_Tubo_Top"};
const Screen<Menu06_Tubo_ItemSelect_Controller> kMenu06TuboItemSelect{"Menu06_Tubo_ItemSelect"};
// Shares its controller with the screen above. `fill_row` decides by the entry, not by the screen,
// whether a row needs a tick or a number.
const Screen<Menu06_Tubo_ItemSelect_Controller> kMenu06TuboBuguSelect{"Menu06_Tubo_BuguSelect"};
const Screen<Dialog_EnaziTubo_Controller> kDialogEnaziTubo{"Dialog_EnaziTubo"};

}  // namespace

}  // namespace seirinki::XdGUI

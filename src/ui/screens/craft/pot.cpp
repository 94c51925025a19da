/*
 * Lets the player turn items into points for energy elements, in a start page, an item list with
 * tabs and a dialog that selects many items at once. The selection lives behind `app` and not in
 * the controllers: `choose` and the dialog write it, and `write_pot` shows what it is worth. The
 * start page builds the list and the tabs before it opens the item list. Pages that lay beneath
 * another one refresh their figures in `WakeupEnd`. The conversion itself happens only in `fill`,
 * after `ask` has checked the state of the pot and the player has agreed.
 */
#include "ui/screens/craft/pot.h"

#include <string>

#include "common/text.h"
#include "features/pot.h"
#include "say/pastimes.h"
#include "say/shops.h"
#include "state/save_map.h"
#include "ui/data/help_charts.h"
#include "ui/data/item_lists.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_data.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/focus_links.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/item_phase.h"
#include "ui/framework/layout.h"
#include "ui/framework/soft_button.h"
#include "ui/framework/sound.h"
#include "ui/framework/titles.h"
#include "ui/screens/page_table.h"
#include "ui/screens/parts/gauge.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {
namespace {

constexpr std::string_view kPotTitle = "エナジ壺";

/// Shows how many energy elements the party has, and the panel with the points. Values that the
/// chosen items would increase are yellow.
void write_pot(GameLib& app, const Mapper& screen, int points) {
    // Only whole elements count, because the integer division drops the rest. At an assumed price
    // of 100 points, 99 points would give 0 and 100 would give 1.
    const int elements = points / kPointsOfAnElement;
    const auto write = [&](const char* path, std::string words, bool grows) {
        auto& text = *screen.get<rt::ui::Text>(path);
        text.text = std::move(words);
        text.colour = grows ? Layout::Int2Color(0xffe6a0) : Layout::GetFontColor(false);
    };
    write("COIN/TEXT1", std::to_string(get(app, place::guild_points)), false);
    // The comparison with the stored points decides the colour, so callers that pass exactly the
    // stored points get the normal one.
    write("pot_panel/points", std::to_string(points) + " / " + std::to_string(kPointsOfAnElement),
          points > GetEnaziTuboPoint(app));
    write("pot_panel/elements", "+" + std::to_string(elements) + "個", elements > 0);
    // The points can exceed the price of one element, so they are capped for the gauge. The text
    // above keeps the real number.
    UiStatusGauge(screen.get<rt::ui::Image>("pot_panel/gauge_fill"))
        .SetGauge(std::min(points, kPointsOfAnElement), kPointsOfAnElement);
}

}  // namespace

void Menu06_Tubo_Top_Controller::Initialize() {
    UtilityUI::SetTitleText(screen(), kPotTitle);
    button_.add(app, screen().child("kettei_sc_button"), "アイテムを選ぶ", [this] {
        using enum ETabType;
        // The order matters: the item page reads the current tab and the list as it starts, so
        // both are prepared before `open_page`.
        SetEnaziTuboItemList(app);
        Tab::GeneratePrefabTab(
            app, {ComposterSupplies, ComposterWeapon, ComposterArmor, ComposterOrnament});
        Tab::SetTabNo(app, 0);
        open_page(app, Page::pot_goods);
    });
    write_pot(app, screen(), GetEnaziTuboPoint(app));
}

void Menu06_Tubo_Top_Controller::Setup() {
    button_.take_focus(app, 1);
    Info::Chart::ChartDrawChk(app, Layer, Info::Chart::CHART_TUBO);
}

// The pot may have been filled since this page was last visible, so the stored points are read
// again.
void Menu06_Tubo_Top_Controller::WakeupEnd() {
    Tab::InitPrefabTab(app);
    write_pot(app, screen(), GetEnaziTuboPoint(app));
}

void Menu06_Tubo_ItemSelect_Controller::Initialize() {
    // The tab is read once, and `tab_` then stays the same for the life of the controller.
    // `TabSelected` depends on this to know which tab is being left.
    tab_ = Tab::Int2TabType(app, Tab::GetTabNo(app));
    list_.empty_text = std::string(Tab::GetText(tab_).first) + "を入手すると";
    list_.how_to_fill = say::what_stays_out_of_the_pot;
    tells_price_ = false;
    // The first visible row comes first in this pair, but second among the row arguments of
    // `begin`.
    const auto [first, selected] = Tab::GetStoredInfo(app, tab_);
    begin(kPotTitle, selected, first);
    // Keep this before `show_sum`, which dereferences `fill_` to grey the button.
    fill_ = &add_button("fill/soft_L_sc_button", "変換する", InputFocus::SPECIAL_KEY_Y,
                        [this] { ask(); });
    add_button("bulk/soft_L_sc_button", "一括設定", InputFocus::SPECIAL_KEY_X, [this] {
        Bridge::Sound::PlaySe(app, ESound::OK);
        open_page(app, Page::pot_bulk);
    });
    show_sum();
}

// `fill_` is dereferenced here, so `Initialize` must have run before.
void Menu06_Tubo_ItemSelect_Controller::Setup() {
    GoodsScreen::Setup();
    list_.lead_to(*fill_);
}

// Coming back from the bulk dialog can mean a different selection, so the sum is calculated anew.
void Menu06_Tubo_ItemSelect_Controller::WakeupEnd() {
    GoodsScreen::WakeupEnd();
    show_sum();
}

void Menu06_Tubo_ItemSelect_Controller::RecieveCommand(ECommand command, int param) {
    // The quantity dialog reports through these two commands, with the count in `param`. Other
    // commands go on to the base class.
    if (command == ECommand::SetSelectAmount || command == ECommand::SetSelectAmountEnd)
        return choose(param);
    GoodsScreen::RecieveCommand(command, param);
}

HaveItems Menu06_Tubo_ItemSelect_Controller::things() const {
    return GetEnaziTuboList(app, Tab::ChangeItemType(tab_));
}

void Menu06_Tubo_ItemSelect_Controller::write(GoodsRow& row, const HaveItem& thing) {
    const int item = thing.ItemId, count = GetItemSellNum(app, thing.ListIndex);
    const bool piece = IsWeapon(item) || IsArmor(item);
    // Weapons and armour are written as single pieces with their gear data, and other things as
    // items with an amount.
    piece ? write_piece(app, row, gear_of(item), thing) : write_item(app, row, thing);
    const Mapper parts(*row.Root());
    parts.get<rt::ui::Text>("points")->text = "変換ポイント：" + std::to_string(thing.Price);
    // The early return keeps the number below for things chosen by quantity. A piece has just the
    // tick.
    if (piece) return parts.object("tick")->set_active(count > 0);
    auto& chosen = *parts.get<rt::ui::Text>("chosen");
    chosen.text = std::to_string(count);
    chosen.colour = count > 0 ? Layout::Int2Color(0xffe6a0) : Layout::GetFontColor(false);
}

void Menu06_Tubo_ItemSelect_Controller::chosen(const HaveItem& thing) {
    Bridge::Sound::PlaySe(app, ESound::OK);
    const int count = GetItemSellNum(app, thing.ListIndex);
    // The comparison becomes the new count: a piece that isn't chosen gets 1, and a chosen one
    // gets 0.
    if (IsWeapon(thing.ItemId) || IsArmor(thing.ItemId)) return choose(count == 0);
    constexpr int kPot = 4, kGuide = 3;
    // The callback is empty because the result arrives in `RecieveCommand`. The braces hold the
    // amount owned and the count chosen so far, so a second visit to the dialog starts from the
    // earlier choice.
    DialogSelectQuantity(app, [] {}, std::string(Bridge::GetGuideText(kGuide)),
                         {kPot, thing.Amount, count});
}

// Changes the entry under the cursor, since neither the dialog's command nor the toggle for pieces
// passes one. It does nothing if there is no such entry.
void Menu06_Tubo_ItemSelect_Controller::choose(int count) {
    const HaveItem* now = thing();
    if (!now) return;
    SetItemSellNum(app, now->ListIndex, count);
    list_.refresh();
    show_sum();
}

// Needed after each change of the selection, so that the points and the button agree with it.
void Menu06_Tubo_ItemSelect_Controller::show_sum() {
    write_pot(app, screen(), GetTotalCompoint(app));
    fill_->SetGrayDown(pot_state(app) != PotState::ready);
}

void Menu06_Tubo_ItemSelect_Controller::ask() {
    Bridge::Sound::PlaySe(app, ESound::OK);
    // The button is grey in the first two states, but the check is repeated here so that nothing
    // is converted unless the pot is ready. Both refusals return with a message before the
    // question is asked.
    switch (pot_state(app)) {
        case PotState::nothing_chosen:
            list_.come_back();
            return say(say::nothing_chosen);
        case PotState::too_many_elements:
            return say(say::no_room_for_elements);
        case PotState::ready:
            break;
    }
    const std::string things = full_width(chosen_for_pot(app));
    // Below the price of one element this is 0, which selects the question about points.
    const int elements = GetTotalCompoint(app) / kPointsOfAnElement;
    std::string question = elements ? say::turn_into_elements(things, std::to_string(elements))
                                    : say::turn_into_points(things);
    Bridge::ask(app, this, {.text = std::move(question), .answers = {"変換する", "やめておく"}},
                [this] { fill(); });
}

void Menu06_Tubo_ItemSelect_Controller::fill() {
    constexpr int kPoints = 754, kElements = 755;
    // The new energy elements are saved immediately, so the player keeps them even if the game is
    // closed now.
    const int elements = ItemComposterProc(app);
    // The rows have to be fetched again, because the conversion uses up things that they show. The
    // sum follows for the same reason.
    reload();
    show_sum();
    std::string text =
        elements > 0 ? say::elements_made(Common::GetLargeNumber(elements)) : say::points_made;
    Bridge::DialogBeginTypeMessage(
        app, EDialog::Dialog_Text,
        {.text = std::move(text),
         .Layer = Layer,
         .effect = {.number = elements > 0 ? kElements : kPoints, .x = kMiddleX, .y = kMiddleY}});
}

void Menu06_Tubo_ItemSelect_Controller::TabSelected(int index) {
    // The place is stored under the old tab, so this comes before the switch to `index`.
    list_.keep_place(tab_);
    Tab::SetTabNo(app, index);
    Tab::SelectTab(app, Layer, Tab::Int2TabType(app, index), 0, {});
}

// The dialog for choosing all items of a kind

void Dialog_EnaziTubo_Controller::Initialize() {
    for (int box = 0; box < kPotBoxes; ++box) {
        // Below zero, the box selects everything. From zero up, it leaves that many: 10 is shown
        // as "10個残す".
        const int kept = GetComposterAllSelectNum(box);
        boxes_.add(app, screen().child("checkbox" + std::to_string(box + 1) + "_button"),
                   kept < 0 ? "全選択" : std::to_string(kept) + "個残す", [this, box] {
                       // Only the flag changes here. The selection itself stays as it is until the
                       // button below applies the flags.
                       SetKeepCheckBox(app, box, !GetKeepCheckBox(app, box));
                       show_ticks();
                   });
    }
    add_button("kettei_sc_button", "設定を反映する", InputFocus::SPECIAL_KEY_Y, [this] {
        Bridge::Sound::PlaySe(app, ESound::OK);
        // Applying the flags before leaving lets the item page count the new selection in its
        // `WakeupEnd`.
        SetComposterAllSelect(app);
        Bridge::leave_page(app);
    });
    show_ticks();
}

void Dialog_EnaziTubo_Controller::Setup() {
    boxes_.take_focus(app, 3);
    // The dialog has three checkboxes for supplies, two for ornaments, and one each for weapons and
    // armour. For each checkbox, `kWays` contains the next checkboxes for the keys up, down, left
    // and right.
    using Dir = ESelectableDir;
    // A row belongs to the box with the same index. From box 3, {0, 4, 3, 3} leads up to 0 and
    // down to 4, while left and right stay on 3, because it has no neighbour beside it.
    constexpr int kWays[kPotBoxes][4] = {{5, 3, 2, 1}, {6, 3, 0, 2}, {6, 3, 1, 0}, {0, 4, 3, 3},
                                         {3, 5, 4, 4}, {4, 0, 6, 6}, {4, 1, 5, 5}};
    for (int box = 0; box < kPotBoxes; ++box) {
        // The order of the directions must match the columns of `kWays`.
        constexpr Dir kDirs[] = {Dir::Up, Dir::Down, Dir::Left, Dir::Right};
        for (int i = 0; i < 4; ++i) boxes_[box].Move.link(kDirs[i], &boxes_[kWays[box][i]]);
    }
}

// Sets all ticks from the stored flags, so it serves both for the first display and after a
// change.
void Dialog_EnaziTubo_Controller::show_ticks() {
    for (int box = 0; box < kPotBoxes; ++box) {
        screen()
            .object("checkbox" + std::to_string(box + 1) + "_button/tick")
            ->set_active(GetKeepCheckBox(app, box));
    }
}

namespace {

const Screen<Menu06_Tubo_Top_Controller> kMenu06TuboTop{"Menu06_Tubo_Top"};
const Screen<Menu06_Tubo_ItemSelect_Controller> kMenu06TuboItemSelect{"Menu06_Tubo_ItemSelect"};
// The same controller runs this screen too, and `write` picks the parts of a row according to the
// kind of thing.
const Screen<Menu06_Tubo_ItemSelect_Controller> kMenu06TuboBuguSelect{"Menu06_Tubo_BuguSelect"};
const Screen<Dialog_EnaziTubo_Controller> kDialogEnaziTubo{"Dialog_EnaziTubo"};

}  // namespace

}  // namespace seirinki::XdGUI

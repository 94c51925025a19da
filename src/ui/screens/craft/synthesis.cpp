/*
 * Upgrades weapons and armour by using up other pieces. The first page lists the gear by tab and
 * passes the tab and the position of the chosen piece to the second page, which collects the
 * materials in `synthesis_`. Pieces are identified by their position, `SoubiIndex`, throughout.
 * The expected result is never stored but calculated from `synthesis_` when needed, so
 * `show_growth` has to run after each change of the materials. An upgrade goes from
 * `confirm_upgrade` through `upgrade` to `offer_to_equip_and_leave`, which closes the page.
 */
#include "ui/screens/craft/synthesis.h"

#include <algorithm>
#include <array>
#include <string>

#include "common/text.h"
#include "messages/activities.h"
#include "messages/party.h"
#include "party/equip.h"
#include "party/equipped_gear.h"
#include "party/gear_names.h"
#include "party/items.h"
#include "party/names.h"
#include "ui/data/help_charts.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/icons.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/layout.h"
#include "ui/framework/soft_button.h"
#include "ui/framework/sound.h"
#include "ui/framework/tabs.h"
#include "ui/screens/page_table.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {
namespace {

constexpr std::string_view kSynthesisTitle = "武具合成";
// Also the highest tab number. Both pages clamp the requested tab to the range from 0 to 6.
constexpr int kArmourTab = 6;  // after the weapon tabs of the six characters

GearKind gear_kind_of_tab(int tab) {
    return tab == kArmourTab ? GearKind::armour : GearKind::weapon;
}
std::string_view stat_name_of_tab(int tab) { return tab == kArmourTab ? "DEF" : "ATK"; }

// On the weapon tabs, the tab number is at the same time the number of the character whose weapons
// are listed.
HaveItems gear_of_tab(const GameLib& app, int tab) {
    return tab == kArmourTab ? GetCustomArmList(app) : GetCustomWepList(app, tab);
}

ListOptions list_options() { return {.row = "buki_ryaku_BTN"}; }

void fill_forge_row(GameLib& app, ItemListRow& row, int tab, const HaveItem& piece) {
    fill_gear_row(app, row, gear_kind_of_tab(tab), piece);
    // No materials are given here, so the text shows the progress of the piece as it is now,
    // whatever is chosen on the page.
    const Growth growth =
        expected_growth(app, {.gear = gear_kind_of_tab(tab), .base = piece.SoubiIndex});
    row.GetText("next/TEXT1")->text = progress_text(growth);
}

/// Returns the question before an upgrade. It warns the player if a piece that would be used up is
/// worn or is stronger than the upgraded piece.
std::string upgrade_question(const GameLib& app, const Synthesis& synthesis) {
    const std::string count = full_width(static_cast<int>(synthesis.materials.size()));
    const int value = gear_value_at(app, synthesis.gear, synthesis.base);
    // Positions from `kFirstEquippedPosition` upwards belong to pieces that somebody wears.
    const auto is_worn = [](int position) { return position >= kFirstEquippedPosition; };
    // A piece of equal value causes no warning. If the base has 40, a material with 40 passes and
    // one with 41 is reported.
    const auto is_stronger = [&](int position) {
        return gear_value_at(app, synthesis.gear, position) > value;
    };
    // This comes first, so if both warnings apply, the player sees the one about worn gear.
    if (std::ranges::any_of(synthesis.materials, is_worn))
        return message::strengthen_with_worn(count);
    if (std::ranges::any_of(synthesis.materials, is_stronger))
        return message::strengthen_with_stronger(count);
    return message::strengthen(count);
}

}  // namespace

// The counterpart of `gear_of_tab`: a weapon leads to the tab of its character, and anything that
// isn't a weapon to the armour tab.
int forge_tab_of(int item) { return IsWeapon(item) ? GetWeaponCharaID(item) : kArmourTab; }

std::string favourite_remark(const GameLib& app, GearKind kind, int position) {
    // The text ends with a line break because `remark` appends the text about the wearer directly
    // to it.
    return is_favourite(app, kind, position) ? "お気に入り：売却・素材不可\n" : "";
}

// Choosing the piece to upgrade

Menu01_ItemBuguKyouka_Controller::Menu01_ItemBuguKyouka_Controller(GameLib& app)
    : ItemListScreen(app, list_options()) {}

GearKind Menu01_ItemBuguKyouka_Controller::gear_kind() const { return gear_kind_of_tab(tab_); }

void Menu01_ItemBuguKyouka_Controller::Initialize() {
    // This has to come first, because `tab_type`, `initial_row` and `entries` all depend on
    // `tab_`. A request for tab 9 ends up on 6, and one for -1 on 0.
    tab_ = std::clamp(requested_index(), 0, kArmourTab);
    list_.empty_text = tab_ == kArmourTab ? "防具を入手すると" : "武器を入手すると";
    list_.empty_hint = message::things_come_from;
    constexpr int kFitSelectedRow = -1;  // the list scrolls so that the selected row is visible
    const auto [first, selected] =
        Tab::GetStoredInfo(app, tab_type(), {kFitSelectedRow, initial_row()});
    set_up_list(kSynthesisTitle, selected, first);
    // On an empty tab there is no piece to mark, so the button is hidden. The count is asked for
    // after `set_up_list`.
    add_button("okiniiri/soft_L_sc_button", "お気に入り", InputFocus::SPECIAL_KEY_X, [this] {
        toggle_favourite();
    }).Hide(list_.count() == 0);
}

ETabType Menu01_ItemBuguKyouka_Controller::tab_type() const {
    return Tab::GetType(app, EComTab::CustomMain, tab_);
}

// Finds the row of the piece whose position was passed to the page. If the list has the positions
// 4, 9 and 12, the parameter 9 gives row 1. Without a parameter, or if the piece isn't on this
// tab, the result is row 0.
int Menu01_ItemBuguKyouka_Controller::initial_row() const {
    const std::vector<int> param = Bridge::GetParamArray(app, Layer);
    const int position = param.empty() ? -1 : param[0];
    const HaveItems pieces = entries();
    const auto piece = std::ranges::find(pieces, position, &HaveItem::SoubiIndex);
    return piece == pieces.end() ? 0 : static_cast<int>(piece - pieces.begin());
}

void Menu01_ItemBuguKyouka_Controller::Setup() {
    ItemListScreen::Setup();
    // The tab bar is on a layer of its own, so it has to be told which tab this page shows.
    Bridge::SendCommand(app, ECommand::TabSelect, tab_layer(Layer), tab_);
    Info::Chart::ChartDrawChk(app, Layer, Info::Chart::CHART_MAKAIZOU);
}

HaveItems Menu01_ItemBuguKyouka_Controller::entries() const { return gear_of_tab(app, tab_); }

void Menu01_ItemBuguKyouka_Controller::fill_row(ItemListRow& row, const HaveItem& entry) {
    fill_forge_row(app, row, tab_, entry);
}

std::string Menu01_ItemBuguKyouka_Controller::remark(const HaveItem& entry) const {
    return favourite_remark(app, gear_kind(), entry.SoubiIndex) +
           wearer_text(app, gear_kind(), entry.SoubiIndex);
}

void Menu01_ItemBuguKyouka_Controller::on_chosen(const HaveItem& entry) {
    Bridge::Sound::PlaySe(app, ESound::OK);
    // A piece at the highest level can't gain anything, so the player doesn't get as far as
    // choosing materials.
    if (entry.Level >= GetSoubiLvMax()) return show_message(message::strongest_already);
    // The second page reads these values back in its `Initialize`: the tab as its requested index,
    // and the position as the first parameter.
    open_page(app, Page::synthesis, tab_, {entry.SoubiIndex});
}

void Menu01_ItemBuguKyouka_Controller::toggle_favourite() {
    const HaveItem* piece = selected_entry();
    // There is no selected piece on an empty tab.
    if (!piece) return;
    Bridge::Sound::PlaySe(app, ESound::OK);
    ChangeBuguLock(app, gear_kind(), piece->SoubiIndex);
    // Fetches the entries again so that the row and the remark show the changed mark.
    reload();
}

void Menu01_ItemBuguKyouka_Controller::TabSelected(int index) {
    // `tab_type()` still refers to the tab being left, because `tab_` isn't changed here. The type
    // of the new tab is therefore worked out from `index` below.
    list_.save_position(tab_type());
    Tab::SetTabNo(app, index);
    Tab::SelectTab(app, Layer, Tab::GetType(app, EComTab::CustomMain, index), index);
}

// Choosing the pieces to use up

Menu02_CustomBugu_Controller::Menu02_CustomBugu_Controller(GameLib& app)
    : ItemListScreen(app, list_options()) {}

void Menu02_CustomBugu_Controller::Initialize() {
    const std::vector<int> param = Bridge::GetParamArray(app, Layer);
    // Without a parameter, the piece at position 0 is the base.
    const int base_piece = param.empty() ? 0 : param[0];
    tab_ = std::clamp(requested_index(), 0, kArmourTab);
    // Must be set before the list is set up, because `entries` leaves out the base and `fill_row`
    // looks at the materials. The choice starts empty.
    synthesis_ = {.gear = gear_kind_of_tab(tab_), .base = base_piece};
    list_.empty_text = tab_ == kArmourTab ? "防具がもうひとつあると" : "武器がもうひとつあると";
    list_.empty_hint = message::things_come_from;
    set_up_list(kSynthesisTitle);

    const GearPiece piece = gear_piece_at(app, synthesis_.gear, synthesis_.base);
    const Mapper target = screen().child("bugu_gousei_BTN");
    target.get<rt::ui::Image>("item_icon")->sprite =
        Bridge::Sprite::GetSys00(app, get_item_icon(piece.item));
    target.get<rt::ui::Text>("name")->text = GetItemName(piece.item);
    // A negative character means that nobody wears the piece.
    target.object("equip_icon")->set_active(piece.character >= 0);
    screen().get<rt::ui::Text>("stat_name")->text = stat_name_of_tab(tab_);
    // The label stays empty here, because `update_buttons` chooses it. Both button pointers must
    // be set before `show_growth` at the end, which uses them through that method.
    choose_all_button_ = &add_button("all/soft_L_sc_button", "", InputFocus::SPECIAL_KEY_X,
                                     [this] { choose_all_or_none(); });
    upgrade_button_ = &add_button("do_it/soft_L_sc_button", "強化する", InputFocus::SPECIAL_KEY_Y,
                                  [this] { confirm_upgrade(); });
    show_growth();
}

void Menu02_CustomBugu_Controller::Setup() {
    ItemListScreen::Setup();
    list_.link_to_button(*upgrade_button_);
}

HaveItems Menu02_CustomBugu_Controller::entries() const {
    HaveItems pieces = gear_of_tab(app, tab_);
    // The base must not appear among its own materials. It is recognised by position, so another
    // piece of the same kind stays in the list.
    std::erase_if(pieces,
                  [&](const HaveItem& piece) { return piece.SoubiIndex == synthesis_.base; });
    return pieces;
}

bool Menu02_CustomBugu_Controller::is_chosen(int position) const {
    return std::ranges::find(synthesis_.materials, position) != synthesis_.materials.end();
}

void Menu02_CustomBugu_Controller::fill_row(ItemListRow& row, const HaveItem& entry) {
    fill_forge_row(app, row, tab_, entry);
    const bool is_material = is_chosen(entry.SoubiIndex);
    const Mapper parts(*row.Root());
    // Favourites can't be used up, so their rows have no checkbox.
    parts.object("check")->set_active(!is_favourite(app, synthesis_.gear, entry.SoubiIndex));
    parts.object("tick")->set_active(is_material);
    // Once the chosen materials suffice for the highest level, the remaining rows turn grey.
    // Chosen rows stay bright, because they can still be taken back.
    row.SetGrayDown(!is_material && expected_growth(app, synthesis_).is_max_level);
}

std::string Menu02_CustomBugu_Controller::remark(const HaveItem& entry) const {
    return wearer_text(app, synthesis_.gear, entry.SoubiIndex);
}

void Menu02_CustomBugu_Controller::on_chosen(const HaveItem& entry) {
    Bridge::Sound::PlaySe(app, ESound::OK);
    if (is_favourite(app, synthesis_.gear, entry.SoubiIndex))
        return show_message(message::favourite_is_no_material);
    // Taking a piece back is possible at any level. The check for the highest level applies only
    // to adding one.
    if (is_chosen(entry.SoubiIndex)) {
        std::erase(synthesis_.materials, entry.SoubiIndex);
    } else {
        if (expected_growth(app, synthesis_).is_max_level)
            return show_message(message::no_more_material_helps);
        synthesis_.materials.push_back(entry.SoubiIndex);
    }
    show_growth();
}

/// Whether the button for choosing all materials could choose any. It skips worn pieces and
/// favourites.
bool Menu02_CustomBugu_Controller::has_selectable_material() const {
    // Worn pieces are left out here, but the player can still choose them one by one, because
    // `on_chosen` refuses only favourites. `upgrade_question` then warns about them.
    return std::ranges::any_of(entries(), [&](const HaveItem& piece) {
        return piece.SoubiIndex < kFirstEquippedPosition &&
               !is_favourite(app, synthesis_.gear, piece.SoubiIndex);
    });
}

void Menu02_CustomBugu_Controller::choose_all_or_none() {
    Bridge::Sound::PlaySe(app, ESound::OK);
    // If worn pieces were chosen by hand, there is something to deselect even when nothing can be
    // added, so the message appears only if the choice is empty too.
    if (!has_selectable_material() && synthesis_.materials.empty())
        return show_message(message::no_material);
    // Whether the button selects or deselects depends on whether the count grows. If 2 chosen
    // pieces become 5, the new choice is kept. On the next press 5 stays 5, so everything is
    // deselected.
    const std::size_t previous_count = synthesis_.materials.size();
    select_materials(app, synthesis_, listed_positions());
    const bool has_added_some = synthesis_.materials.size() > previous_count;
    if (!has_added_some) synthesis_.materials.clear();
    show_growth();
}

// Brings the whole page in line with `synthesis_`: the three figures, both buttons and the rows.
void Menu02_CustomBugu_Controller::show_growth() {
    const Growth growth = expected_growth(app, synthesis_);
    const int level = gear_level(app, synthesis_.gear, synthesis_.base);
    const auto write = [&](const char* path, std::string text, bool is_increase) {
        auto& label = *screen().get<rt::ui::Text>(path);
        label.text = std::move(text);
        constexpr int kGreen = 0x8ce8a0;
        label.colour = is_increase ? Layout::Int2Color(kGreen) : Layout::GetFontColor(false);
    };
    // A value of 12 with an increase of 3 becomes "12 → 15". Without an increase, only "12" is
    // shown.
    const auto with_increase = [](int value, int increase) {
        return std::to_string(value) +
               (increase > 0 ? " → " + std::to_string(value + increase) : "");
    };
    write("grown_level", with_increase(level, growth.levels), growth.levels > 0);
    write("grown_value",
          with_increase(gear_value_at(app, synthesis_.gear, synthesis_.base), growth.value),
          growth.value > 0);
    // The progress turns green as soon as a material is chosen, even if it isn't enough for a new
    // level.
    write("grown_next", progress_text(growth), !synthesis_.materials.empty());
    update_buttons();
    // A change in one row can affect the others, because `fill_row` greys them by the expected
    // level of the whole choice.
    list_.refresh();
}

void Menu02_CustomBugu_Controller::update_buttons() {
    const bool is_empty = synthesis_.materials.empty();
    // The label has to announce what `choose_all_or_none` would do, so both use `select_materials`
    // to find out whether anything can be added.
    choose_all_button_->SetText(has_chosen_all() ? "全解除" : "全選択");
    // Grey in exactly the case in which pressing the button would only show the message about
    // missing materials.
    choose_all_button_->SetGrayDown(is_empty && !has_selectable_material());
    upgrade_button_->SetGrayDown(is_empty);
}

/// Whether the button for choosing all materials wouldn't choose any further ones.
bool Menu02_CustomBugu_Controller::has_chosen_all() const {
    // The attempt is made on a copy, so the player's choice stays as it is.
    Synthesis with_all_materials = synthesis_;
    select_materials(app, with_all_materials, listed_positions());
    // An empty choice never counts as complete. Otherwise, with nothing to select, 0 would equal 0
    // and the button would offer to deselect.
    return !synthesis_.materials.empty() &&
           with_all_materials.materials.size() == synthesis_.materials.size();
}

// The base is already left out by `entries`, but worn pieces and favourites are included.
std::vector<int> Menu02_CustomBugu_Controller::listed_positions() const {
    std::vector<int> positions;
    for (const HaveItem& piece : entries()) positions.push_back(piece.SoubiIndex);
    return positions;
}

void Menu02_CustomBugu_Controller::confirm_upgrade() {
    Bridge::Sound::PlaySe(app, ESound::OK);
    // The button is grey in this case, but the check here makes sure that no upgrade starts
    // without materials.
    if (synthesis_.materials.empty()) return show_message(message::no_material_chosen);
    Bridge::ask_question(
        app, this,
        {.text = upgrade_question(app, synthesis_), .answers = {"強化する", "やめておく"}},
        [this] { upgrade(); });
}

void Menu02_CustomBugu_Controller::upgrade() {
    // The number of the light effect for each tab.
    constexpr std::array kEffects{753, 750, 751, 752, 753, 750, 754};
    // The growth has to be calculated before `CustomAction` uses up the materials, because the
    // message below describes this upgrade.
    const Growth growth = expected_growth(app, synthesis_);
    // From here on, the position of the piece is taken from the result and not from
    // `synthesis_.base`.
    const SynthesisResult result = CustomAction(app, synthesis_);
    // The message names a new level if there is one, and otherwise the progress. `kEffects` has an
    // entry for each of the tabs 0 to 6, so the clamp in `Initialize` keeps the index in range.
    // The next step starts from the callback of this dialog.
    Bridge::DialogBeginTypeMessage(
        app, EDialog::Dialog_Text,
        {.text = growth.levels > 0 ? std::string(message::gear_strengthened)
                                   : message::gear_fed(progress_text(growth)),
         .Layer = Layer,
         .effect = {.id = kEffects[tab_], .x = kCentreX, .y = kCentreY}},
        while_alive(this, [this, result] { offer_to_equip_and_leave(result); }));
}

/// Offers the upgraded piece to the character who wore one of the pieces that were used up, if
/// there is one. Then leaves the page in any case.
void Menu02_CustomBugu_Controller::offer_to_equip_and_leave(const SynthesisResult& result) {
    // The page is left in three cases: at once if there is nobody to ask, after the piece is
    // equipped, and when the player declines.
    const auto leave = while_alive(this, [this] { Bridge::leave_page(app); });
    // A negative number means that none of the used pieces was worn.
    if (result.wearer < 0) return leave();
    const std::string name = get_chr_name(app, result.wearer);
    Bridge::ask_question(
        app, this,
        {.text = message::wear_strengthened(name),
         .answers = {"装備させる", "やめておく"},
         .is_harmless = true},  // the cursor starts on "yes", so no character is left without gear
        [this, result, leave] {
            // The piece is looked up only after the answer, by its position in the result, because
            // equipping needs its item and data numbers.
            const GearPiece piece = gear_piece_at(app, synthesis_.gear, result.base);
            item_soubi_sub(app, static_cast<int>(synthesis_.gear),
                           packed_gear(piece.item, piece.data_id), result.wearer);
            leave();
        },
        leave);
}

namespace {

const Screen<Menu01_ItemBuguKyouka_Controller> kMenu01ItemBuguKyouka{"Menu01_ItemBuguKyouka"};
const Screen<Menu02_CustomBugu_Controller> kMenu02CustomBugu{"Menu02_CustomBugu"};

}  // namespace

}  // namespace seirinki::XdGUI

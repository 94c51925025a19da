/*
 * Runs the page on which an item is used, in one of two forms chosen by the item's target. An item
 * for members gets a member row and mode tabs, while a field item gets a no and a yes button. The
 * view builds one of these sets in Initialize, and the controller's Setup connects the same set to
 * clicks and keys. Both paths end in use_item, which applies the item, refreshes what is shown and
 * reports the result.
 */
#include "ui/screens/party/item_use.h"

#include "common/text.h"
#include "messages/party.h"
#include "party/descriptions.h"
#include "party/items.h"
#include "party/names.h"
#include "party/roster.h"
#include "state/game_lib.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/driver.h"
#include "ui/framework/driver_services.h"
#include "ui/framework/effect.h"
#include "ui/framework/focus_links.h"
#include "ui/framework/icons.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/layout.h"
#include "ui/framework/pages.h"
#include "ui/framework/sound.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {
namespace {

constexpr int kItemCountDigits = 2;

}  // namespace

void Menu01_ItemUse_Stat_View::Initialize(const Mapper& screen) {
    const std::vector<int> param = Bridge::GetParamArray(app, Layer);
    // Without a parameter the item stays at -1.
    item = param.empty() ? -1 : param[0];
    needs_target = GetItemTarget(item) != ItemTarget::field;
    targets_all = GetItemTarget(item) == ItemTarget::party;
    Driver::SetRectTransformWindow(app, *screen.object("Shadow"));  // covers the whole screen
    // The template contains both forms, and exactly one of them is made visible.
    screen.object("select1")->set_active(needs_target);
    screen.object("select2")->set_active(!needs_target);
    show_item(screen);
    if (needs_target) {
        party = std::make_unique<MemberRow>(
            app, screen,
            raises_other_stats(item) ? UiCockpit::DrawMode::stats : UiCockpit::DrawMode::points);
        party->Select(0, targets_all);
        // Returning here leaves `answers` empty, just as `party` stays null for a field item. The
        // rest of the code tells the two forms apart by this.
        return make_mode_tabs(screen);
    }
    // The order has to match Answer, because `answers` is indexed with it: no is 0 and yes is 1.
    for (const char* name : {"w240_dialog_N_BTN", "w240_dialog_Y_BTN"}) {
        const int id = static_cast<int>(answers.size());
        answers.push_back(std::make_unique<UiButton>(app, *screen.object(name), id));
    }
    answers[no]->SetText("やめる");
    answers[yes]->SetText("使用する");
}

// ItemUseTabMax decides how many tabs appear. There are two names, so it must not be more than
// two.
void Menu01_ItemUse_Stat_View::make_mode_tabs(const Mapper& screen) {
    constexpr const char* kNames[] = {"１個使用", "全部使用"};
    mode_tabs = Layout::Make<ElementUseModeChangeTab>(
        app, screen, "select_dare_BTN", ItemUseTabMax(item),
        [&](ElementUseModeChangeTab& tab, int i) {
            UiButtonLock& button = *tab.GetUibutton();
            button.Id = i;
            button.SetText(kNames[i]);
            button.SetIconImg(Bridge::Sprite::GetMenuItemUseTabIcon(app, i));
            // This listener outlives the function, so it captures `this` alone and none of the
            // locals that the outer lambda refers to.
            button.SetOnClickListener([this](int id) {
                // Pressing the tab that is already active does nothing and makes no sound.
                if (id == mode) return;
                Bridge::Sound::PlaySe(app, ESound::OK);
                SelectMode(id);
            });
        });
    // This has to wait until Make has returned, because SelectMode goes through the finished
    // `mode_tabs`.
    SelectMode(use_one);
}

void Menu01_ItemUse_Stat_View::show_item(const Mapper& screen) {
    const Mapper panel = screen.child("item_dareni_waku");
    panel.get<rt::ui::Image>("icon")->sprite = Bridge::Sprite::GetSys00(app, get_item_icon(item));
    panel.get<rt::ui::Text>("category1/TEXT1")->text = GetItemName(item);
    const Description lines = GetItemDescription(app, item);
    for (std::size_t i = 0; i < lines.size(); ++i) {
        panel.get<rt::ui::Text>("category2/TEXT" + std::to_string(i + 1))->text = lines[i];
    }
    count_ = UiNumberUtility::Make(panel, "kosuu_number/number", kItemCountDigits,
                                   UiNumberResource::GetSprite(app));
    UpdateCount();
}

void Menu01_ItemUse_Stat_View::UpdateCount() {
    constexpr int kFirstPlace = 0;
    // Two digits filled with zeros, so 5 pieces appear as 05.
    count_.SetNumber(item_get(app, item), kFirstPlace, kItemCountDigits, UiNumber::ZERO_FILL_MODE);
}

void Menu01_ItemUse_Stat_View::SelectMode(int index) {
    mode = index;
    // Locks the tab of the current mode and unlocks the other. Without tabs only `mode` changes.
    for (const auto& tab : mode_tabs) tab->SetActiveLock(tab->GetUibutton()->Id == index);
}

void Menu01_ItemUse_Stat_View::Run() {
    if (party) party->Run();
    for (const auto& answer : answers) answer->Run();
}

void Menu01_ItemUse_Stat_Controller::Setup() {
    needs_reading_time = true;
    if (view().needs_target) {
        set_up_members();
    } else {
        set_up_answers();
    }
}

/// Lets the player answer whether to use a field item.
void Menu01_ItemUse_Stat_Controller::set_up_answers() {
    using View = Menu01_ItemUse_Stat_View;
    view().answers[View::no]->SetOnClickListener([this](int) { Bridge::go_back(app); });
    view().answers[View::yes]->SetOnClickListener([this](int) {
        constexpr int kNoMember = 0;  // a field item has no target, so this isn't used
        Bridge::Sound::PlaySe(app, ESound::OK);
        use_item(kNoMember);
    });
    // The focus starts on the first widget, which is the no button, so a hasty confirmation uses
    // nothing.
    take_focus(InputFocus::widgets_of(view().answers));
}

/// Lets the player choose the member on whom the item is used, and how many pieces are used.
void Menu01_ItemUse_Stat_Controller::set_up_members() {
    MemberRow& party = *view().party;
    const bool targets_all = view().targets_all;
    // This screen has its own party panels, so those of the menu are hidden.
    Bridge::XdGUISleepPrefab(app, EPrefab::Menu_Base);
    // Pressing a member starts the use of the item, whereas moving the focus, set up below, just
    // changes the selection.
    party.SetOnPress([this](int member) { on_member_pressed(member); });
    take_focus(party.Choices(targets_all),
               [&party, targets_all](int member) { party.Select(member, targets_all); });
    // When the item affects the whole party, there is no single member to switch to.
    if (!targets_all) party.BindSwitchKeys(Layer, [this](int member) { select_member(member); });
    // A key switches between using one piece and using all.
    if (view().mode_tabs.size() < 2) return;
    // With fewer than two tabs there is nothing to switch, so the key is left without an action.
    InputFocus::SetSpecialKeyActionSet(
        app,
        [this] {
            Bridge::Sound::PlaySe(app, ESound::Select);
            view().SelectMode(view().uses_one() ? view().use_all : view().use_one);
        },
        InputFocus::SPECIAL_KEY_X, Layer, view().mode_tabs.back()->Root());
}

// Registers the widgets in a row for the left and right keys and puts the focus on the first, so
// the list must not be empty. The yes and no buttons pass no callback.
void Menu01_ItemUse_Stat_Controller::take_focus(const InputFocus::Widgets& widgets,
                                                std::function<void(int)> on_selected) {
    InputFocus::SetFocusAdd(app, Layer, widgets, std::move(on_selected));
    InputFocus::ButtonKeyConnectLR(widgets);
    InputFocus::FocusSet(app, widgets.front(), Driver::state(app).KeyInputFlag);
}

void Menu01_ItemUse_Stat_Controller::select_member(int member) {
    Bridge::Sound::PlaySe(app, ESound::Select);
    // The key moves the focus as well as the selection, so that confirming afterwards hits the
    // member shown as selected.
    InputFocus::FocusSet(app, view().party->members[member].get(), Driver::state(app).KeyInputFlag);
    view().party->Select(member);
}

void Menu01_ItemUse_Stat_Controller::on_member_pressed(int member) {
    view().party->Select(member, view().targets_all);
    Bridge::Sound::PlaySe(app, ESound::OK);
    // Healing doesn't use more items than needed. Items that raise a stat are always used up, so
    // the player has to confirm first.
    if (!raises_stats(view().item)) return use_item(member);
    const int owned_count = item_get(app, view().item);
    const auto item = GetItemName(view().item);
    const auto name = get_chr_name(app, GetCharaID(app, member));
    // With a single piece left, using all is the same as using one, so the question for one is
    // asked. With 3 pieces in the mode for all, the question names the number 3.
    const bool is_single = view().uses_one() || owned_count < 2;
    Bridge::ask_question(
        app, this,
        {.text = is_single ? message::use_one_on(item, name)
                           : message::use_all_on(item, full_width(owned_count), name)},
        [this, member] { use_item(member); });
}

// Applies the item and sorts the outcome: the two errors show their message and return early, and
// other results refresh the party and the count first. The item's own message comes last, if it
// has one.
void Menu01_ItemUse_Stat_Controller::use_item(int member) {
    constexpr bool kStaysOpen = false;  // for `should_close`
    // A field item has no tabs, so its mode is still use_one and one piece is used.
    const ItemUse result = itemUse(app, member, view().item, view().uses_one() ? 1 : kUseAll);
    switch (result.command) {
        case EItemUseCommand::ErrFull:
            return show_result(message::value_is_highest, kStaysOpen);
        case EItemUseCommand::ErrNonUse:
            return show_result(message::cannot_be_used_yet, kStaysOpen);
        case EItemUseCommand::HealItem:
            // `party` is null for a field item.
            if (view().party) view().party->PlayHealingEffect();
            break;
        default:
            break;
    }
    if (view().party) view().party->Update();
    view().UpdateCount();
    // The page closes after the message if the pieces are used up or the item was a field item.
    // With pieces left for a member item it stays open for another use. Without a message it stays
    // open too.
    if (!result.message.empty())
        show_result(result.message, result.used_up || !view().needs_target);
}

void Menu01_ItemUse_Stat_Controller::show_result(std::string message, bool should_close) {
    // The callback uses the controller once the message is dismissed, so while_alive ties it to
    // the controller's life.
    show_message(std::move(message), while_alive(this, [this, should_close] {
                     if (should_close) Bridge::leave_page(app);
                 }));
}

namespace {

const Screen<Menu01_ItemUse_Stat_View, Menu01_ItemUse_Stat_Controller> kMenu01ItemUseStat{
    "Menu01_ItemUse_Stat"};

}  // namespace

}  // namespace seirinki::XdGUI

/*
 * Runs the page on which the player picks a slot to save, to load, or to save before entering the
 * shop. The view holds the slots, the selection and the action, which comes from the phase of the
 * layer. A slot that is chosen goes from `Selected` through `ActionDecided` to the controller,
 * which asks the player and then saves or loads. The result of saving is held back for some
 * frames; `Run` counts them down and blocks the list meanwhile. After that the slots are read
 * again, so the list and the panel show what was written.
 */
#include "ui/screens/system/save_load.h"

#include <algorithm>
#include <utility>

#include "data/texts/premium.h"
#include "messages/system.h"
#include "platform/records.h"
#include "state/game_system.h"
#include "state/save_layout.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/common_elements.h"
#include "ui/framework/dialogs/warning.h"
#include "ui/framework/icons.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/layers.h"
#include "ui/framework/soft_button.h"
#include "ui/framework/sound.h"
#include "ui/screens/page_table.h"
#include "ui/screens/party/menu_base.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {
namespace {

// A mode other than `SaveKakin` and `Load` counts as saving.
SaveLoadAction action_for(int mode) {
    if (mode == SaveLoadMode::SaveKakin) return SaveLoadAction::SaveKakin;
    return mode == SaveLoadMode::Load ? SaveLoadAction::Load : SaveLoadAction::Save;
}

/// Returns the layer of the party's panels. They are above the list of saves and its tabs.
int party_layer(int list_layer) { return tab_layer(list_layer) + 1; }

}  // namespace

void Menu_save_load_View::Initialize(const Mapper& screen) {
    // Comes first because the purchase flag, the title and the icon depend on it.
    action = action_for(Bridge::GetPhase(app, Layer));
    // Whether the slot of the next save is also used for purchases.
    app.kakin_shop_flg = action == SaveLoadAction::SaveKakin;
    const auto icons = Bridge::Sprite::GetSaveLodeSprite(app);
    UtilityUI::SetTitleText(screen, Bridge::SaveLoad::GetTitle(action));
    constexpr int kSaveIcon = 0, kLoadIcon = 1;
    UtilityUI::SetTitleIcon(screen, icons[action == SaveLoadAction::Load ? kLoadIcon : kSaveIcon]);
    panel_ = std::make_unique<SavePanel>(app, screen);
    list =
        std::make_unique<UiScrollListV<SavElements>>(app, screen, *screen.object("saveload_BTN"));
    list->m_FuncGetSelected = [this] { return selected_slot; };
    list->m_ActionSelected = [this](int slot) { Selected(slot); };
    // `slot()` uses this index without a check, so a stored value outside the list is moved to the
    // nearest slot: -1 becomes 0, and `kSaveSlots` becomes `kSaveSlots - 1`.
    selected_slot = std::clamp(get(app, saved::last_slot), 0, kSaveSlots - 1);
    // Needs the panel, the list and the selected slot, so it has to come after all three are set.
    Reload();
    Bridge::BackBtn::Init(app);
}

// Replaces `slots_`, so a reference obtained from `slot()` must not be used after this call. The
// selection stays as it is, and the panel is filled again for it.
void Menu_save_load_View::Reload() {
    slots_ = Bridge::SaveLoad::GetListInfo(app);
    list->Make(static_cast<int>(slots_.size()), [this](SavElements& row, int slot) {
        row.SetSlot(slot, slots_[slot]);
        row.SetSelected(slot == selected_slot);
        row.SetOnClickAction([this](int id) { Selected(id); });
    });
    show_selected_save();
}

void Menu_save_load_View::show_selected_save() {
    panel_->Show(slot());
    // Set before the phase below, because the party panels are to show this save.
    app.sys->select_save_no = selected_slot;
    const int layer = party_layer(Layer);
    // While the page is being initialized, the panels may not be open yet; `show_party` adds them
    // later. The check also keeps the phase of another screen in that layer unchanged.
    const bool has_party_panels = Bridge::GetPrefab(app, layer) == EPrefab::Menu_Base;
    // The panels notice that this phase is set again, and show the party of the selected save.
    if (has_party_panels) Bridge::SetPhase(app, layer, party_panels::saved_party);
}

// With slot 2 selected, a call with 4 only moves the selection, and a second call with 4 chooses
// the slot. `DisableButton` begins as true, so nothing can be selected or chosen before the first
// `Run` of the controller.
void Menu_save_load_View::Selected(int slot) {
    if (DisableButton || slot < 0 || slot >= static_cast<int>(slots_.size())) return;
    // Has to be read before the selection changes, or the first touch of a slot would already
    // choose it.
    const bool was_selected = selected_slot == slot;
    selected_slot = slot;
    InputFocus::FocusSet(app, list.get(), Bridge::IsKeyInput(app));
    if (was_selected) return ActionDecided();
    Bridge::Sound::PlaySe(app, ESound::Select);
    SetCursorActive(true);
    show_selected_save();
}

// With false, no row is marked, but `selected_slot` is kept, so a later call with true marks the
// same row again.
void Menu_save_load_View::SetCursorActive(bool active) {
    if (!list) return;  // the screen is being closed
    list->for_each_row(
        [&](SavElements& row) { row.SetSelected(active && row.Id == selected_slot); });
}

void Menu_save_load_View::Run() {
    if (list) list->for_each_row([](SavElements& row) { row.Run(); });
}

void Menu_save_load_Controller::Setup() {
    if (view().action == SaveLoadAction::SaveKakin) explain_why_shop_saves();
    // Until this is set, choosing a slot would call an empty function, which throws. It therefore
    // comes before the focus is set up.
    view().ActionDecided = [this] { on_slot_chosen(); };
    show_party();
    set_up_focus();
}

/// Explains why the player has to save before entering the shop: on the first visit, and whenever
/// the button for details is pressed.
void Menu_save_load_Controller::explain_why_shop_saves() {
    // The button below outlives this method, so it keeps its own copy of this function.
    const auto explain = [this] {
        std::string lines;
        for (const std::string_view line : GDAT::kakinShopMessageTable)
            lines.append(lines.empty() ? "" : "\n").append(line);
        Bridge::open_modal_dialog(app, EDialog::Dialog_Save_First,
                                  {.text = std::move(lines), .select = {"ＯＫ"}}, [](int) {});
    };
    rt::ui::Text& reason_text = *screen().get<rt::ui::Text>("why");
    reason_text.text = message::why_shop_saves;
    reason_text.object().set_active(true);
    add_button("details_button", "詳　細", InputFocus::SPECIAL_KEY_X, [this, explain] {
        Bridge::Sound::PlaySe(app, ESound::OK);
        explain();
    }).Hide(false);
    if (get(app, saved::premium_shop_seen)) return;
    set(app, saved::premium_shop_seen, 1);
    // Stores the flag now rather than with the game, since the player may still leave without
    // saving.
    store_system_record(app);
    explain();
}

/// Shows the party of the selected save. Its panels stay open while the player switches between
/// saving and loading.
void Menu_save_load_Controller::show_party() {
    const int layer = party_layer(Layer);
    // Panels that are still open from the other tab have already been given the new save by
    // `show_selected_save`.
    if (Bridge::IsLayerRunning(app, layer)) return;
    ScreenRequest party{
        .screen = EPrefab::Menu_Base, .layer = layer, .phase = party_panels::saved_party};
    // The panels get a fade of their own only if the top menu isn't open.
    if (!Bridge::IsContainPrefab(app, EPrefab::Menu00_TOP)) {
        party.trans = ETransition::FadeLayer;
        Bridge::SetFadeSpeed(app, Driver::FadeSpd);
    }
    Bridge::XdGUIAdd(app, party);
}

void Menu_save_load_Controller::set_up_focus() {
    const bool uses_keys = Bridge::IsKeyInput(app);
    // Confirming with a key passes the slot that is already selected, so `Selected` chooses it at
    // once, without the first step that a touch on another row needs.
    InputFocus::SetFocusAdd(
        app, Layer, *view().list, [this] { view().Selected(view().selected_slot); },
        InputFocus::kIsList);
    InputFocus::FocusSet(app, view().list.get(), uses_keys);
    InputFocus::SetTabChageData(
        app, Layer, Bridge::GetLayerTabMax(app, tab_layer(Layer)),
        while_alive(&view(), [this](bool on) { view().SetCursorActive(on); }));
}

void Menu_save_load_Controller::Run() {
    view().Run();
    // `on_slot_chosen` can run inside the click action of a row, and `Reload` sets those actions
    // anew. Waiting for `Run` keeps them from being replaced while one is running. If the slot
    // still can't be read, the player is told.
    if (is_reload_pending_) {
        is_reload_pending_ = false;
        view().Reload();
        if (view().slot().is_unreadable) show_text(load_error_message(SlotState::unreadable));
    }
    if (result_delay_ > 0) {
        --result_delay_;
        if (result_delay_ == 0) show_save_result();
    }
    // Comes after the countdown, so the list is released in the same frame in which the result
    // appears. In the first frame, this line is also what enables the list.
    view().DisableButton = result_delay_ > 0;
}

/// Shows whether the game was saved. If the player saved in order to enter the shop, opens the
/// shop.
void Menu_save_load_Controller::show_save_result() {
    view().Reload();
    // Decided now and copied into the callback, which runs once the message is done. If saving
    // failed, the page stays open, and the player can try again or pick another slot.
    const bool opens_shop = is_saved_ && view().action == SaveLoadAction::SaveKakin;
    Bridge::DialogBeginTypeMessage(
        app, EDialog::Dialog_Text,
        {.text = is_saved_ ? message::game_is_saved : message::game_not_saved},
        while_alive(this, [this, opens_shop] {
            if (opens_shop) Bridge::change_page(app, page_row(Page::shop).screen);
        }));
}

void Menu_save_load_Controller::on_slot_chosen() {
    Bridge::Sound::PlaySe(app, ESound::OK);
    // Checked before the action, so a slot that can't be read is neither loaded nor offered for
    // overwriting.
    if (view().slot().is_unreadable) {
        is_reload_pending_ = true;  // the slot may be readable by now
    } else if (view().action == SaveLoadAction::Load) {
        confirm_load();
    } else {
        confirm_save();
    }
}

// Asks before loading, with a text that depends on what would be lost. An empty slot gets no
// question at all.
void Menu_save_load_Controller::confirm_load() {
    const SaveLoadDat& slot = view().slot();
    const std::string name = slot_name(view().selected_slot);
    const auto on_load = [this] { load_slot(); };
    if (slot.is_damaged) {
        // A damaged save can still be loaded if its backup is intact. The question then says that
        // the earlier state will be loaded.
        if (!is_only_backup_intact(app, view().selected_slot))
            return show_text(load_error_message(SlotState::damaged));
        return Bridge::ask_question(app, this, {.text = message::load_what_was_before(name)},
                                    on_load);
    }
    if (!slot.save_ok) return;
    std::string loss_warning;
    // During a game, loading discards what wasn't saved. Over the title there is no such game, and
    // a warning appears only if the automatic save holds progress found nowhere else. Without a
    // warning, the question counts as harmless.
    const bool is_over_title = app.title_jump;
    if (!is_over_title)
        loss_warning = warning_line(message::unsaved_part_is_lost);
    else if (has_progress_only_in_autosave(app))
        loss_warning = warning_line(message::automatic_save_is_lost);
    Bridge::ask_question(
        app, this,
        {.text = message::load_game(name) + loss_warning, .is_harmless = loss_warning.empty()},
        on_load);
}

// An occupied slot needs consent to be overwritten, and declining simply returns to the list. An
// empty or damaged slot gets a plain question, and declining it is answered with a message that
// nothing was saved. Only an empty slot counts as harmless.
void Menu_save_load_Controller::confirm_save() {
    const SaveLoadDat& slot = view().slot();
    const std::string name = slot_name(view().selected_slot);
    const auto on_save = [this] { save_slot(); };
    if (slot.save_ok) {
        return Bridge::ask_question(app, this,
                                    {.text = message::overwrite_game(name),
                                     .answers = {"セーブデータ上書き", "キャンセル"}},
                                    on_save);
    }
    Bridge::ask_question(app, this,
                         {.text = message::save_game(name), .is_harmless = !slot.is_damaged},
                         on_save, [this] { show_text(message::nothing_was_saved); });
}

void Menu_save_load_Controller::show_text(std::string_view text) {
    Bridge::DialogBeginTypeMessage(app, EDialog::Dialog_Text, {.text = std::string(text)});
}

void Menu_save_load_Controller::save_slot() {
    constexpr int kResultDelay = 10;
    // The game is saved at once; only the message waits. Until `result_delay_` reaches 0 in the
    // tenth `Run`, going back is blocked too.
    is_saved_ = Bridge::SaveLoad::Save(app, view().selected_slot);
    result_delay_ = kResultDelay;
}

/// Loads the selected save and continues the game from there.
void Menu_save_load_Controller::load_slot() {
    const SlotState state = Bridge::SaveLoad::Load(app, view().selected_slot);
    // After a failure, the page stays open with a message. The interface is closed only when the
    // save was really loaded.
    if (state != SlotState::saved) return show_text(load_error_message(state));
    Bridge::XdGUIEnd(app);
}

namespace {

const Screen<Menu_save_load_View, Menu_save_load_Controller> kMenusaveload{"Menu_save_load"};

}  // namespace

}  // namespace seirinki::XdGUI

#include "ui/screens/system/save_load.h"

#include <algorithm>
#include <utility>

#include "data/texts/premium.h"
#include "platform/records.h"
#include "say/system.h"
#include "state/game_system.h"
#include "state/save_map.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/dialogs/warning.h"
#include "ui/framework/icons.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/layers.h"
#include "ui/framework/soft_button.h"
#include "ui/framework/sound.h"
#include "ui/framework/titles.h"
#include "ui/screens/page_table.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {
namespace {

/// In this phase, the panels below the list show the party of the selected save.
constexpr int kSavedParty = 1;

}  // namespace

void Menu_save_load_View::Initialize(const Mapper& screen) {
    const int mode = Bridge::GetPhase(app, Layer);
    const bool saves = mode != SaveLoadMode::Load;
    action = mode == SaveLoadMode::SaveKakin ? SaveLoadAction::SaveKakin
             : saves                         ? SaveLoadAction::Save
                                             : SaveLoadAction::Load;
    app.kakin_shop_flg = action == SaveLoadAction::SaveKakin;
    const auto icons = Bridge::Sprite::GetSaveLodeSprite(app);
    UtilityUI::SetTitleText(screen, Bridge::SaveLoad::GetTitle(static_cast<int>(action)));
    UtilityUI::SetTitleIcon(screen, icons[saves ? 0 : 1]);
    panel_ = std::make_unique<SavePanel>(app, screen);
    list =
        std::make_unique<UiScrollListV<SavElements>>(app, screen, *screen.object("saveload_BTN"));
    list->m_FuncGetSelected = [this] { return selected; };
    list->m_ActionSelected = [this](int slot) { Selected(slot); };
    selected = std::clamp(get(app, place::last_slot), 0, kSlots - 1);
    Reload();
    Bridge::BackBtn::Init(app, false);
}

void Menu_save_load_View::Reload() {
    slots_ = Bridge::SaveLoad::GetListInfo(app);
    list->Make(static_cast<int>(slots_.size()), [this](SavElements& row, int slot) {
        row.SetSlot(slot, slots_[slot]);
        row.SetSelected(slot == selected);
        row.SetOnClickAction([this](int id) { Selected(id); });
    });
    show_selected();
}

void Menu_save_load_View::show_selected() {
    panel_->Show(slot());
    app.sys->select_save_no = selected;
    const int party = Layer + 2;
    if (Bridge::GetPrefab(app, party) == EPrefab::Menu_Base) {
        Bridge::SetPhase(app, party, kSavedParty);
    }
}

void Menu_save_load_View::Selected(int slot) {
    if (DisableButton || slot < 0 || slot >= static_cast<int>(slots_.size())) return;
    const bool again = std::exchange(selected, slot) == slot;
    InputFocus::FocusSet(app, list.get(), Bridge::IsKeyInput(app));
    if (again) return ActionDecided();
    Bridge::Sound::PlaySe(app, ESound::Select);
    SetCursorActive(true);
    show_selected();
}

void Menu_save_load_View::SetCursorActive(bool active) {
    if (!list) return;  // the screen is being closed
    list->each([&](SavElements& row) { row.SetSelected(active && row.Id == selected); });
}

void Menu_save_load_View::Run() {
    if (list) list->each([](SavElements& row) { row.Run(); });
}

void Menu_save_load_Controller::Setup() {
    if (view().action == SaveLoadAction::SaveKakin) offer_details();
    view().ActionDecided = [this] { choose(); };
    show_party();
    focus();
}

/// Explains why the player has to save before entering the shop: on the first visit, and whenever
/// the button for details is pressed.
void Menu_save_load_Controller::offer_details() {
    const auto explain = [this] {
        std::string lines;
        for (const std::string_view line : GDAT::kakinShopMessageTable)
            lines.append(lines.empty() ? "" : "\n").append(line);
        Bridge::ask_locked(app, EDialog::Dialog_Save_First,
                           {.text = std::move(lines), .select = {"ＯＫ"}}, [](int) {});
    };
    rt::ui::Text& why = *screen().get<rt::ui::Text>("why");
    why.text = say::why_shop_saves;
    why.object().set_active(true);
    add_button("details_button", "詳　細", InputFocus::SPECIAL_KEY_X, [this, explain] {
        Bridge::Sound::PlaySe(app, ESound::OK);
        explain();
    }).Hide(false);
    if (get(app, place::premium_shop_seen)) return;
    set(app, place::premium_shop_seen, 1);
    store_system_record(app);
    explain();
}

/// Shows the party of the selected save. Its panels stay open while the player switches between
/// saving and loading.
void Menu_save_load_Controller::show_party() {
    const int layer = Layer + 2;
    if (Bridge::IsLayerRunning(app, layer)) return;
    Opening party{.screen = EPrefab::Menu_Base, .layer = layer, .phase = kSavedParty};
    if (!Bridge::IsContainPrefab(app, EPrefab::Menu00_TOP)) {
        party.trans = ETransition::FadeLayer;
        Bridge::SetFadeSpeed(app, Driver::FadeSpd);
    }
    Bridge::XdGUIAdd(app, party);
}

void Menu_save_load_Controller::focus() {
    const bool by_keys = Bridge::IsKeyInput(app);
    InputFocus::SetFocusAdd(
        app, Layer, *view().list, [this] { view().Selected(view().selected); }, true);
    InputFocus::FocusSet(app, view().list.get(), by_keys);
    InputFocus::SetTabChageData(
        app, Layer, Bridge::GetLayerTabMax(app, Layer + 1),
        while_alive(&view(), [this](bool on) { view().SetCursorActive(on); }));
}

void Menu_save_load_Controller::Run() {
    view().Run();
    if (std::exchange(looks_again_, false)) {
        view().Reload();
        if (view().slot().locked) tell(message_of(SlotState::unreadable));
    }
    if (answer_wait_ > 0 && --answer_wait_ == 0) {
        view().Reload();
        const bool to_shop = stored_ && view().action == SaveLoadAction::SaveKakin;
        Bridge::DialogBeginTypeMessage(app, EDialog::Dialog_Text,
                                       {.text = stored_ ? say::game_is_saved : say::game_not_saved},
                                       while_alive(this, [this, to_shop] {
                                           if (to_shop)
                                               Bridge::change_page(app, row_of(Page::shop).screen);
                                       }));
    }
    view().DisableButton = answer_wait_ > 0;
}

void Menu_save_load_Controller::choose() {
    const SaveLoadDat& slot = view().slot();
    const std::string name = slot_name(view().selected);
    const auto loads = [this] { load(); };
    const auto saves = [this] { save(); };
    const auto unsaved = [this] { tell(say::nothing_was_saved); };
    Bridge::Sound::PlaySe(app, ESound::OK);
    if (slot.locked) {
        looks_again_ = true;
        return;
    }
    if (view().action == SaveLoadAction::Load) {
        if (slot.damaged && only_previous_whole(app, view().selected)) {
            return Bridge::ask(app, this, {.text = say::load_what_was_before(name)}, loads);
        }
        if (slot.damaged) return tell(message_of(SlotState::damaged));
        std::string lost;
        if (!app.title_jump)
            lost = warning(say::unsaved_part_is_lost);
        else if (only_saved_by_itself(app))
            lost = warning(say::automatic_save_is_lost);
        if (slot.save_ok)
            Bridge::ask(app, this, {.text = say::load_game(name) + lost, .safe = lost.empty()},
                        loads);
    } else if (slot.save_ok) {
        Bridge::ask(
            app, this,
            {.text = say::overwrite_game(name), .answers = {"セーブデータ上書き", "キャンセル"}},
            saves);
    } else {
        Bridge::ask(app, this, {.text = say::save_game(name), .safe = !slot.damaged}, saves,
                    unsaved);
    }
}

void Menu_save_load_Controller::tell(std::string_view text) {
    Bridge::DialogBeginTypeMessage(app, EDialog::Dialog_Text, {.text = std::string(text)});
}

void Menu_save_load_Controller::save() {
    constexpr int kAnswerFrames = 10;
    stored_ = Bridge::SaveLoad::Save(app, view().selected);
    answer_wait_ = kAnswerFrames;
}

/// Loads the selected save and continues the game from there.
void Menu_save_load_Controller::load() {
    const SlotState state = Bridge::SaveLoad::Load(app, view().selected);
    if (state != SlotState::saved) return tell(message_of(state));
    Bridge::XdGUIEnd(app);
}

namespace {

const Screen<Menu_save_load_View, Menu_save_load_Controller> kMenusaveload{"Menu_save_load"};

}  // namespace

}  // namespace seirinki::XdGUI

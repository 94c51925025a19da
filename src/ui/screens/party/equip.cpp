#include "ui/screens/party/equip.h"

#include <array>
#include <utility>

#include "party/equip.h"
#include "party/gear_names.h"
#include "party/items.h"
#include "party/lists.h"
#include "party/roster.h"
#include "party/stats.h"
#include "party/worn.h"
#include "state/game_lib.h"
#include "ui/data/char_info.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/driver.h"
#include "ui/framework/driver_services.h"
#include "ui/framework/focus_links.h"
#include "ui/framework/icons.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/item_phase.h"
#include "ui/framework/sound.h"
#include "ui/framework/tabs.h"
#include "ui/framework/titles.h"

namespace seirinki::XdGUI {
namespace {

constexpr int kSlots = 4, kRing = 2;

bool by_keys(GameLib& app) { return Driver::state(app).KeyInputFlag; }

/// Where a list says that something lies, as a piece to put on.
int gear_at(const GameLib& app, int slot, int item, int index) {
    if (index == kWornNow) return kTakeOff;
    if (slot >= kRing) return packed_gear(item);
    const Piece piece = piece_at(app, static_cast<Gear>(slot), index);
    return packed_gear(piece.item, piece.record);
}

}  // namespace

// What somebody wears

void Menu03_Equip_View::Initialize(const Mapper& screen) {
    UtilityUI::SetTitleText(screen, "装　備");
    stats_ = std::make_unique<UiCockpitStatus>(screen.child("cockpit_status"));
    info_ = std::make_unique<ItemInfo>(app, screen.child("item_waku_base"));
    info_->SetEmptyText("何も装備していません。");
    for (int i = 0; i < kSlots; ++i) {
        GoodsRow& row = *slots.emplace_back(std::make_unique<GoodsRow>(app));
        row.Initialize(screen.child("slot" + std::to_string(i)));
        row.Id = i;
        row.SetHaveValueActive(false);
    }
    best = std::make_unique<UiSoftButton>(app);
    best->Initialize(screen.child("soft_L_sc_button"));
    best->SetText("最強装備");
    SelectChar(Bridge::GetPhase(app, Layer));
}

void Menu03_Equip_View::SelectChar(int index) {
    member = index;
    const int who = GetPartyMemberInfo(app, index).ChrNo;
    app.show_chr = static_cast<std::int8_t>(who);  // whose lists open from here
    stats_->SetParam(GetCharaStatus(app, who));
    for (const auto& row : slots) fill(*row, who);
    SelectSlot(slot);
}

void Menu03_Equip_View::fill(GoodsRow& row, int character) {
    const int item = GetNowUseSoubiID(app, character, row.Id);
    row.SetEquipIcon(item >= 0);
    row.SetParam("", -1);
    if (item < 0) {
        row.SetIcon(nullptr);
        return row.SetName("未装備");
    }
    row.SetIcon(Bridge::Sprite::GetSys00(app, get_item_icon(item)));
    if (row.Id >= kRing) return row.SetName(GetItemName(item));
    const auto kind = static_cast<Gear>(row.Id);
    const int place = kWornFrom + character;
    row.SetName(gear_name(app, kind, place, NameForm::plain));
    row.SetParam(kind == Gear::weapon ? "ATK" : "DEF",
                 gear_value(app, kind, item, piece_at(app, kind, place).record));
}

void Menu03_Equip_View::SelectSlot(int index) {
    slot = index;
    for (const auto& row : slots) row->SetSelected(row->Id == slot);
    const int item = GetNowUseSoubiID(app, app.show_chr, slot);
    item < 0 ? info_->SetNone() : info_->SetItem(item);
}

void Menu03_Equip_View::SetCursorActive(bool active) {
    for (const auto& row : slots) row->SetSelected(active && row->Id == slot);
}

void Menu03_Equip_Controller::Setup() {
    Bridge::SendCommand(app, ECommand::TabSelect, Layer + 1, view().member);
    for (const auto& row : view().slots) {
        row->SetOnClickAction([this](int id) { press(id); });
        row->Activate();
    }
    view().best->OnClickAction = [this] { ask_for_best(); };
    view().best->SetSpecialKeyX(Layer);
    const auto slots = InputFocus::widgets_of(view().slots);
    InputFocus::SetFocusAdd(app, Layer, slots, [this](int index) { view().SelectSlot(index); });
    InputFocus::SetReturnFocusForced(app, Layer);
    InputFocus::ButtonKeyConnectUD(slots);
    InputFocus::FocusSet(app, slots[static_cast<std::size_t>(view().slot)], by_keys(app));
    if (!by_keys(app)) return;
    InputFocus::SetTabChageData(
        app, Layer, Bridge::GetLayerTabMax(app, Layer + 1),
        while_alive(&view(), [this](bool active) { view().SetCursorActive(active); }));
}

void Menu03_Equip_Controller::Run() {
    if (phase_ == Phase::Init) phase_ = Phase::Run;
    for (const auto& row : view().slots) row->Run();
}

/// The first press of a slot selects it, the next one opens its list.
void Menu03_Equip_Controller::press(int slot) {
    if (phase_ != Phase::Run) return;
    if (slot == view().slot) return open_list();
    Bridge::Sound::PlaySe(app, ESound::Select);
    view().SelectSlot(slot);
    if (by_keys(app)) {
        InputFocus::FocusSet(app, view().slots[static_cast<std::size_t>(slot)].get());
    }
}

void Menu03_Equip_Controller::open_list() {
    constexpr EComTab kTabs[] = {EComTab::EquipWeapon, EComTab::EquipArmor, EComTab::EquipAce,
                                 EComTab::EquipAce};
    const int slot = view().slot;
    Bridge::Sound::PlaySe(app, ESound::OK);
    InputFocus::ISelectableListSet(app, Layer, view().slots[static_cast<std::size_t>(slot)].get());
    Driver::SetNotFlipWait(
        app, 3, while_alive(this, [this, slot, tabs = kTabs[slot]] {
            const bool gear = slot < kRing;
            const auto list = gear ? EItemView::MenuEquip : EItemView::MenuEquipAce;
            const int tab = static_cast<int>(ETabType::Weapon) + slot;
            Bridge::XdGUISleep(app, Layer);
            Bridge::XdGUISleep(app, Layer + 1);
            Bridge::XdGUIStack(
                app, {.screen = EPrefab::Menu03_Equip01, .layer = Layer + 4, .phase = slot});
            Bridge::XdGUIStack(app, {.screen = EPrefab::Menu_ComTab,
                                     .layer = Layer + 3,
                                     .phase = static_cast<int>(tabs)});
            Bridge::XdGUIAdd(app, {.screen = gear ? EPrefab::Menu01_ItemBugu : EPrefab::Menu01_item,
                                   .layer = Layer + 2,
                                   .phase = ComposePhase(ItemPhase{.type = list}),
                                   .param = {gear ? tab : slot}});
        }));
}

void Menu03_Equip_Controller::ask_for_best() {
    if (phase_ != Phase::Run) return;
    Bridge::Sound::PlaySe(app, ESound::OK);
    Bridge::ask_locked(app, EDialog::Dialog_Select3,
                       {.text = "最も性能が高い武具に変更したい対象を選択してください。",
                        .sub = "※装飾品は自動で装備されません",
                        .select = {GetCharName(app, app.show_chr), "全員", "やめておく"}},
                       while_alive(this, [this](int choice) { wear_best(choice); }));
}

void Menu03_Equip_Controller::wear_best(int choice) {
    constexpr int kOne = 0, kAll = 1;
    if (choice != kOne && choice != kAll) return;
    const int who = app.show_chr;
    if (choice == kOne) saikyou_soubi_set(app, who);
    for (int i = 0; choice == kAll && i < player_num_get(app); ++i) {
        saikyou_soubi_set(app, GetCharaID(app, i));
    }
    view().SelectChar(view().member);
    const std::string whose = choice == kAll ? "全員" : GetCharName(app, who);
    Bridge::DialogBeginTypeMessage(
        app, EDialog::Dialog_Text,
        {.text = whose + "の武具を最も性能が高いものにしました。", .Layer = Layer});
}

void Menu03_Equip_Controller::back() {
    Bridge::Sound::PlaySe(app, ESound::Cancel);
    if (by_keys(app) && InputFocus::SetTryTabSelectMode(app, Layer)) return;
    phase_ = Phase::Exit;
    Bridge::XdGUIEndLayer(app, Layer + 1);
    Bridge::XdGUIEndLayer(app, Layer, ETransition::None, [&app = app, member = view().member] {
        Bridge::XdGUIWakeupPrefab(app, EPrefab::Menu04_Status_00);
        Bridge::SendCommand(app, ECommand::ChangeEquip, EPrefab::Menu04_Status_00, member);
    });
}

void Menu03_Equip_Controller::RecieveCommand(ECommand command, int param) {
    if (!has_view()) return;
    if (command == ECommand::ChangeEquip) view().SelectChar(view().member);
    if (phase_ != Phase::Run) return;
    if (command == ECommand::TabSelect && param != view().member) view().SelectChar(param);
    if (command == ECommand::Back) back();
}

// What another piece would change

void Menu03_Equip01_View::Initialize(const Mapper& screen) {
    slot_ = Bridge::GetPhase(app, Layer);
    const bool ring = slot_ == kRing;
    screen.object("cockpit_status")->set_active(!ring);
    screen.object("cockpit_rank2")->set_active(ring);
    if (ring) {
        ranks_ = make_ranks(app, screen, "rank/parameter", app.show_chr);
        return;
    }
    now_ = GetCharaStatus(app, app.show_chr);
    stats_ = std::make_unique<UiCockpitStatus>(screen.child("cockpit_status"));
    stats_->SetParam(now_);
    stats_->SetParamSub({});
}

void Menu03_Equip01_View::Preview(int item, int index) {
    if (!stats_) return;
    UiCockpitStatus::Stats change =
        status_with(app, slot_, gear_at(app, slot_, item, index), app.show_chr);
    for (std::size_t i = 0; i < change.size(); ++i) change[i] -= now_[i];
    stats_->SetParamSub(change);
}

void Menu03_Equip01_Controller::RecieveCommand(ECommand command, int param) {
    if (command == ECommand::SelectItemID) item_ = param;
    if (command == ECommand::SelectEquip && has_view()) view().Preview(item_, param);
    if (command != ECommand::Back || !running_) return;
    running_ = false;
    Bridge::Sound::PlaySe(app, ESound::Cancel);
    Bridge::XdGUIEndLayer(app, Layer);
    Bridge::XdGUIEndLayer(app, Layer - 1);
    Bridge::XdGUIEndLayer(app, Layer - 2, ETransition::None, [&app = app, tabs = Layer - 3] {
        Bridge::XdGUIWakeup(app, tabs);
        Bridge::XdGUIWakeupPrefab(app, EPrefab::Menu03_Equip);
    });
}

}  // namespace seirinki::XdGUI

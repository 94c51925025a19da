/*
 * Builds one scrollable list of items or gear and acts on the row the player picks. On opening,
 * the view decodes the layer's phase and parameters into an item type, and that type decides the
 * rows, their captions and what choosing one does. The view holds the rows and the selection. It
 * reports each accepted press to the controller through `SelectedAction`, with a flag telling
 * whether the selection moved. The controller then previews, wears, uses or locks the piece, and
 * its `phase_` decides when presses and the back command count.
 */
#include "ui/screens/party/goods_list.h"

#include <algorithm>
#include <utility>

#include "party/equip.h"
#include "party/gear_names.h"
#include "party/items.h"
#include "state/game_lib.h"
#include "ui/data/item_lists.h"
#include "ui/data/item_use.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/common.h"
#include "ui/framework/driver.h"
#include "ui/framework/driver_services.h"
#include "ui/framework/focus_links.h"
#include "ui/framework/icons.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/sound.h"
#include "ui/framework/titles.h"

namespace seirinki::XdGUI {
namespace {

constexpr int kFirstAccessorySlot = 2;

// Compares enum values, so the groups tested with it must stay contiguous in `EItemType`, with
// both ends included.
bool between(EItemType first, EItemType type, EItemType last) {
    return first <= type && type <= last;
}

bool by_keys(GameLib& app) { return Driver::state(app).KeyInputFlag; }

// Weapons go to slot 0 and armour to slot 1. Any other type counts as an accessory, so accessory 1
// goes to slot 2 + 1 = 3.
int slot_of(EItemType type, int accessory) {
    if (type == EItemType::MenuEquipWeapon) return 0;
    return type == EItemType::MenuEquipArmor ? 1 : kFirstAccessorySlot + accessory;
}

}  // namespace

// The view

void GoodsList_View::Initialize(const Mapper& screen) {
    const std::vector<int> param = Bridge::GetParamArray(app, Layer);
    const int phase = Bridge::GetPhase(app, Layer);
    phase_ = DecomposeItemPhase(phase);
    tab_ = GetTabType(param);
    type = GetItemType(app, phase_.type, param, phase_.itemUseType, phase_.mode);
    accessory_ = GetItemListBridgeIdx(phase_.type, param);
    // With a mode set, the whole phase number doubles as the `ECall` value. Otherwise `listMode`
    // keeps its initial value.
    if (phase_.mode) listMode = static_cast<ECall>(phase);

    const bool accessories = type == EItemType::MenuEquipOrnament;
    UtilityUI::SetTitleText(
        screen, GetTitle(app, listMode, type, accessories || equips(), GetTitleText(phase_.type)));
    info_ = std::make_unique<ItemInfo>(app, screen.child("item_waku_base"));
    // Not every template has this text, so `show_count` checks the pointer before it writes.
    count_ = screen.maybe<rt::ui::Text>("shoji_count/TEXT2");
    list = std::make_unique<UiScrollListV<GoodsRow>>(app, screen, *screen.object("item_BTN"));
    list->m_FuncGetSelected = [this] { return selected; };
    list->m_ActionSelected = [this](int row) { Selected(row); };
    // These two buttons take the key focus when the list is empty, because there is no row to hold
    // it then.
    for (int i = 0; i < 2; ++i) {
        dummies.push_back(
            std::make_unique<UiButton>(app, *screen.object("DummyFocus_BTN/item_button"), i));
    }
    if (screen.maybe("okiniiri")) {
        favourite = std::make_unique<UiSoftButton>(app);
        favourite->Initialize(screen.child("okiniiri/soft_L_sc_button"));
        favourite->SetText("お気に入り");
    }
    read();
    // A battle list can open on a given item. If that item is no longer among the rows, the first
    // row is selected instead.
    if (battle() && phase_.itemId >= 0) {
        const auto wanted = std::ranges::find(rows, phase_.itemId, &HaveItem::ItemId);
        selected = wanted == rows.end() ? 0 : static_cast<int>(wanted - rows.begin());
    }
    make_rows(selected);
}

const HaveItem* GoodsList_View::row() const {
    // A negative selection turns into a huge unsigned number, so this one comparison rejects it as
    // well as an index past the end. An empty list always gives null.
    const auto place = static_cast<std::size_t>(selected);
    return place < rows.size() ? &rows[place] : nullptr;
}

bool GoodsList_View::equips() const {
    return between(EItemType::MenuEquipWeapon, type, EItemType::MenuEquipOrnament);
}

bool GoodsList_View::battle() const {
    return between(EItemType::BattleSupplies, type, EItemType::BattleSuppliesAttack);
}

// Tells which lists hold weapons or armour, whose rows refer to individual pieces with a level.
// Accessories give no value here and are handled like plain items.
std::optional<Gear> GoodsList_View::gear() const {
    switch (type) {
        case EItemType::MenuWeapon:
        case EItemType::MenuEquipWeapon:
        case EItemType::DropDetailWeapon:
        case EItemType::MenuHatakeWeapon:
            return Gear::weapon;
        case EItemType::MenuArmor:
        case EItemType::MenuEquipArmor:
        case EItemType::DropDetailArmor:
        case EItemType::MenuHatakeArmor:
            return Gear::armour;
        default:
            return std::nullopt;
    }
}

void GoodsList_View::read() { rows = GetItemList(app, type, listMode, phase_.mode, accessory_); }

// Rebuilds the rows from `rows`, so `read` has to run first. `first` is the scroll position, which
// is separate from the selected row.
void GoodsList_View::make_rows(int first) {
    const int count = static_cast<int>(rows.size());
    // The inner `max` keeps the upper bound from falling to -1 when the list is empty, since
    // `clamp` needs bounds in order. With 5 rows, a selection of 9 becomes 4; with none, it
    // becomes 0.
    selected = std::clamp(selected, 0, std::max(0, count - 1));
    list->Make(
        count, [this](GoodsRow& row, int index) { fill(row, index); }, first);
    const bool any = count > 0;
    any ? list->Show() : list->Hide();
    m_UiCache.object("empty_item_tex")->set_active(!any);
    if (any) return show_selected();
    m_UiCache.get<rt::ui::Text>("empty_item_tex/TEXT1")->text =
        std::string(GetEmptyText(type)) + "を入手すると";
    info_->SetNone();
    show_count();
}

void GoodsList_View::fill(GoodsRow& row, int index) {
    const HaveItem& item = rows[static_cast<std::size_t>(index)];
    row.SetIcon(Bridge::Sprite::GetSys00(app, get_item_icon(item.ItemId)));
    row.SetEquipIcon(false);
    row.SetLock(false);
    gear() ? name_gear(row, item) : name_item(row, item);
    // This must follow the naming above, because it replaces the name and icon which that step has
    // set.
    if (equips() && item.ItemIndex == kWornNow) {
        row.SetName("装備を外す");
        row.SetEquipIcon(true);
        row.SetHaveValueActive(false);
    }
    // Such a row is only greyed. It can still be chosen, and `use_item` then answers with a
    // message.
    const bool useless =
        listMode == ECall::None && type == EItemType::MenuSupplies && !IsUseItem(item.ItemId);
    row.SetGrayDown(useless);
    row.SetSelected(index == selected);
    row.SetOnClickAction([this](int id) { Selected(id); });
}

/// Gold and stones say how much in their name.
void GoodsList_View::name_item(GoodsRow& row, const HaveItem& item) {
    constexpr int kGold = 381, kMoreGold = 386, kStones = 382, kStone = 384, kOtherStone = 385;
    const std::string name(GetItemName(item.ItemId)), amount = Common::GetLargeNumber(item.Amount);
    const int id = item.ItemId;
    const bool gold = id == kGold || id == kMoreGold;
    // For an amount of 3, these items read as name, 3 and the counter in one text. Gold puts the
    // amount before the name instead. The separate amount field is hidden for both.
    const bool counted = id == kStones || id == kFirstKeyItem;
    const bool alone = gold || counted || id == kStone || id == kOtherStone;
    row.SetName(gold ? amount + name : counted ? name + amount + "個" : name);
    row.SetHaveValueActive(!alone);
    row.SetHaveValue(item.Amount);
}

/// Pieces that nobody has yet only tell their item and level.
void GoodsList_View::name_gear(GoodsRow& row, const HaveItem& item) {
    // Dereferences without a check, so call this only for types for which `gear` has a value, as
    // `fill` does.
    const Gear kind = *gear();
    const bool owned = type == EItemType::MenuWeapon || type == EItemType::MenuArmor || equips();
    const char* caption = kind == Gear::weapon ? "ATK" : "DEF";
    row.SetHaveValueActive(false);
    if (!owned) {
        row.SetName(gear_name(item.ItemId, item.Level, 0, NameForm::plain));
        // There is no record to look up yet, so the value is the base plus the level: a base of 40
        // at level 3 shows 43.
        return row.SetParam(caption, base_value(kind, item.ItemId) + item.Level);
    }
    const Piece piece = piece_at(app, kind, item.WepId());
    row.SetName(gear_name(app, kind, item.WepId(), NameForm::plain));
    row.SetParam(caption, gear_value(app, kind, piece.item, piece.record));
    row.SetEquipIcon(piece.character >= 0);
    // The lock is shown only in lists of owned gear, not where the player picks something to wear.
    row.SetLock(!equips() && get_gear_param(app, kind, piece.record, gear_part::lock) == 1);
}

void GoodsList_View::show_selected() {
    if (const HaveItem* item = row()) info_->SetItem(item->ItemId);
    show_count();
}

void GoodsList_View::show_count() {
    const auto kind = gear();
    if (!count_ || !kind) return;
    count_->text = std::to_string(get_have_gear_num(app, *kind)) + "/" +
                   std::to_string(get_now_gear_max(app, *kind));
}

void GoodsList_View::Selected(int row) {
    // The range check comes before the exchange, so a rejected press leaves the selection as it
    // was.
    if (DisableButton || row < 0 || row >= static_cast<int>(rows.size())) return;
    // Pressing row 4 while row 2 is selected gives true and only moves the selection. Pressing row
    // 4 again gives false, which the controller takes as choosing it.
    const bool changed = std::exchange(selected, row) != row;
    if (changed) {
        Bridge::Sound::PlaySe(app, ESound::Select);
        show_selected();
        list->each([row](GoodsRow& one) { one.SetSelected(one.Id == row); });
    }
    if (SelectedAction) SelectedAction(changed);
}

void GoodsList_View::ListUpdate() {
    read();
    // The list may have shrunk since the position was stored. With 7 rows left, a stored row 7 is
    // out of range, so both the selection and the scroll position return to the top.
    const auto [first, chosen] = Tab::GetStoredInfo(app, tab_);
    const bool there = chosen >= 0 && chosen < static_cast<int>(rows.size());
    selected = there ? chosen : 0;
    make_rows(there ? first : 0);
}

void GoodsList_View::ChangeType(EItemType wanted) {
    // Picking the current type again keeps the selection and scroll position.
    if (type == wanted) return;
    type = wanted;
    selected = 0;
    read();
    make_rows(0);
}

void GoodsList_View::SetCursorActive(bool active) {
    // The focus code can call this through a stored callback, at a time when the list no longer
    // exists.
    if (!list) return;  // the screen is going
    list->each([&](GoodsRow& one) { one.SetSelected(active && one.Id == selected); });
}

void GoodsList_View::SetStoredInfo() {
    if (!list) return;
    Tab::SetStoredInfo(app, tab_, list->Snap ? list->Snap->m_Index : 0, selected);
}

void GoodsList_View::Run() {
    if (list) list->each([](GoodsRow& one) { one.Run(); });
}

// The controller

void GoodsList_Controller::Setup() {
    view().SelectedAction = [this](bool changed) { choose(changed); };
    if (view().favourite) {
        const bool owned =
            view().type == EItemType::MenuWeapon || view().type == EItemType::MenuArmor;
        // The button locks an owned piece, so it is hidden in other lists and when there is
        // nothing to select.
        view().favourite->Hide(!owned || view().rows.empty());
        view().favourite->OnClickAction = [this] { lock_piece(); };
        if (owned) view().favourite->SetSpecialKeyX(Layer);
    }
    focus();
    preview();
}

void GoodsList_Controller::focus() {
    const int tabs = Bridge::GetLayerTabMax(app, Layer + 1);
    // Without rows, the focus is only needed to reach other tabs, so nothing is set up for a
    // single tab or when keys aren't in use.
    if (view().rows.empty()) {
        if (tabs < 2 || !by_keys(app)) return;
        const auto dummies = InputFocus::widgets_of(view().dummies);
        InputFocus::SetFocusAdd(app, Layer, dummies);
        // Makes a handler for one direction: up moves the tab cursor by -1, down by +1.
        const auto turn = [this](int add) {
            return [this, add] { InputFocus::SendCommandTabCursorAdd(app, add, false); };
        };
        InputFocus::ButtonKeyFuncDirUD(dummies, turn(-1), turn(1), false);
        InputFocus::SetTabSelectMode(app, Layer, true);
        return InputFocus::FocusSet(app, dummies.front(), false);
    }
    InputFocus::SetFocusAdd(
        app, Layer, *view().list, [this] { view().Selected(view().selected); }, true);
    InputFocus::FocusSet(app, view().list.get(), by_keys(app));
    if (!by_keys(app)) return;
    // The tab code keeps this callback, so it is tied to the view's lifetime.
    InputFocus::SetTabChageData(
        app, Layer, tabs, while_alive(&view(), [this](bool on) { view().SetCursorActive(on); }));
}

void GoodsList_Controller::Run() {
    // Evaluated before the phase advances, so presses are still ignored during the `Run` that
    // leaves `Init` and count from the next one.
    view().DisableButton = phase_ != Phase::Run;
    view().Run();
    if (phase_ == Phase::Init) phase_ = Phase::Run;
    // `choose` only sets the phase, and the dialog or target screen is opened from here.
    if (phase_ == Phase::ItemUse) use_item();
}

/// A row that was selected already is chosen.
void GoodsList_Controller::choose(bool changed) {
    if (changed) return preview();
    const HaveItem* item = view().row();
    // Lists opened with another `ECall` are for looking only, so a second press does nothing
    // there.
    if (!item || view().listMode != ECall::None) return;
    if (view().equips()) return wear();
    if (view().battle()) {
        Bridge::Sound::PlaySe(app, ESound::OK);
        // In a battle, choosing just records the item's id in the shared state.
        app.SelSkillItemNum = item->ItemId;
        return;
    }
    if (view().type != EItemType::MenuSupplies && view().type != EItemType::MenuKyouka) return;
    Bridge::Sound::PlaySe(app, ESound::OK);
    phase_ = Phase::ItemUse;
}

/// The stats beside a list of gear show what the selected piece would change.
void GoodsList_Controller::preview() {
    const HaveItem* item = view().row();
    if (!item || !view().equips()) return;
    Bridge::SendCommand(app, ECommand::SelectItemID, EPrefab::Menu03_Equip01, item->ItemId);
    Bridge::SendCommand(app, ECommand::SelectEquip, EPrefab::Menu03_Equip01, item->ItemIndex);
}

void GoodsList_Controller::wear() {
    // `choose` has already checked that a row is selected, so the pointer isn't null here.
    const HaveItem& item = *view().row();
    const std::vector<int> param = Bridge::GetParamArray(app, Layer);
    const int accessory = GetItemListBridgeIdx(EItemView::MenuEquipAce, param);
    const int slot = slot_of(view().type, accessory);
    // An accessory is identified by its item alone. Weapons and armour also need the record, which
    // tells apart two pieces of the same item.
    int gear = packed_gear(item.ItemId);
    if (const auto kind = view().gear()) {
        const Piece piece = piece_at(app, *kind, item.WepId());
        gear = packed_gear(piece.item, piece.record);
    }
    Bridge::Sound::PlaySe(app, ESound::OK);
    item_soubi_sub(app, slot, item.ItemIndex == kWornNow ? kTakeOff : gear, app.show_chr);
    Bridge::SendCommand(app, ECommand::ChangeEquip, EPrefab::Menu03_Equip, 0);
    Bridge::SendCommand(app, ECommand::Back, EPrefab::Menu03_Equip01, 0);
}

void GoodsList_Controller::use_item() {
    // Reset first, or each later `Run` would open the dialog or the screen again.
    phase_ = Phase::Run;
    // Keeps the place in the list, so that `ListUpdate` can restore it once the item has been
    // used.
    view().SetStoredInfo();
    const int item = view().row()->ItemId;
    if (!IsUseItem(item)) {
        return Bridge::DialogBeginTypeMessage(
            app, EDialog::Dialog_Text,
            {.text = "メニューからは使用できないアイテムです。", .Layer = Layer});
    }
    Bridge::SetFadeSpeed(app, Driver::FadeSpd);
    Bridge::XdGUIAdd(app, {.screen = EPrefab::Menu01_ItemUse_Stat,
                           .layer = Layer + 3,
                           .phase = GetItemTarget(item) == ItemTarget::field,
                           .param = {item},
                           .trans = ETransition::FadeLayer});
}

void GoodsList_Controller::lock_piece() {
    const HaveItem* item = view().row();
    const auto kind = view().gear();
    if (phase_ != Phase::Run || !item || !kind) return;
    Bridge::Sound::PlaySe(app, ESound::OK);
    const int record = piece_at(app, *kind, item->WepId()).record;
    const bool locked = get_gear_param(app, *kind, record, gear_part::lock) == 1;
    set_gear_param(app, *kind, record, gear_part::lock, !locked);
    // Only the icon of the selected row changes, so the list isn't rebuilt and keeps its scroll
    // position.
    view().list->each([&](GoodsRow& row) {
        if (row.Id == view().selected) row.SetLock(!locked);
    });
}

void GoodsList_Controller::change_tab(int index) {
    view().SetStoredInfo();
    Tab::SetTabNo(app, index);
    if (view().battle()) {
        // The tabs follow the enum's order: index 0 is `BattleSupplies` and index 2 is the value
        // two after it. The view stays open and only swaps its rows, so the focus has to be set up
        // again.
        view().ChangeType(
            static_cast<EItemType>(static_cast<int>(EItemType::BattleSupplies) + index));
        return focus();
    }
    const bool menu = view().listMode == ECall::None && !view().equips();
    const ETabType type =
        menu ? Tab::GetType(app, EComTab::ItemMenu, index) : Tab::Int2TabType(app, index);
    Tab::SelectTab(app, Layer, type, Bridge::GetPhase(app, Layer), {static_cast<int>(type)});
}

void GoodsList_Controller::back() {
    // With keys, the first press may only move from the list to the tabs. The screen then stays
    // open.
    if (by_keys(app) && InputFocus::SetTryTabSelectMode(app, Layer)) {
        return Bridge::Sound::PlaySe(app, ESound::Cancel);
    }
    // From here on, `RecieveCommand` ignores further back commands and `Run` disables the rows, so
    // the screen can't be closed twice.
    phase_ = Phase::Exit;
    Tab::InitPrefabTab(app);
    const bool below = Bridge::IsContainPrefab(app, EPrefab::Menu04_Status_00) ||
                       view().listMode == ECall::QuestReward;
    if (!below) {
        // The callback runs later, so it captures the layer by value instead of relying on this
        // controller.
        return Driver::SetNotFlipWait(
            app, 3, [&app = app, layer = Layer] { Common::BackButton(app, layer, true, true); });
    }
    Bridge::Sound::PlaySe(app, ESound::Cancel);
    // The layer above goes first, then this one. Once this has ended, the two layers below wake
    // up: from layer 5, these are 4 and 3.
    Bridge::XdGUIEndLayer(app, Layer + 1);
    Bridge::XdGUIEndLayer(app, Layer, ETransition::None, [&app = app, layer = Layer] {
        Bridge::XdGUIWakeup(app, layer - 1);
        Bridge::XdGUIWakeup(app, layer - 2);
    });
}

void GoodsList_Controller::RecieveCommand(ECommand command, int param) {
    if (!has_view()) return;
    if (command == ECommand::Back && phase_ == Phase::Run) back();
    if (command == ECommand::TabSelect) change_tab(param);
    if (command == ECommand::ItemLIstUpdate) view().ListUpdate();
}

}  // namespace seirinki::XdGUI

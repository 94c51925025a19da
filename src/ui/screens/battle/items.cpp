/*
 * Lists the items of one tab during a battle and hands the chosen one to the battle. Initialize()
 * unpacks the layer's phase into a tab and a starting row, and Setup() relies on both results when
 * it selects the tab and places the focus. entries() filters by tab_, so tab_ has to be set before
 * the list is filled or reloaded. Greying a row and refusing a choice both rest on can_use_item(),
 * so they follow the same rule.
 */
#include "ui/screens/battle/items.h"

#include <algorithm>
#include <string>
#include <utility>

#include "battle/actions/item_action.h"
#include "battle/actions/skill_use.h"
#include "messages/party.h"
#include "state/game_lib.h"
#include "ui/data/main_menu.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/item_phase.h"
#include "ui/framework/layout.h"
#include "ui/framework/sound.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {
namespace {

/// Returns whether an item can be used now and, if not, the reason.
std::pair<bool, std::string_view> can_use_item(GameLib& app, int item) {
    const bool is_usable = IsBtlItemUseOK(app, item);
    return {is_usable, take_refusal_message(app)};
}

}  // namespace

void BattleItems::Initialize() {
    Layout::SetDarkBack(app, *screen().root());
    const ItemPhase phase = DecomposeItemPhase(Bridge::GetPhase(app, Layer));
    // The list opens on an item or, if the phase contains none, on the first tab.
    const bool opens_on_item = phase.itemId >= 0;
    // An item decides its own tab, so that the search below looks through the list that would
    // contain it.
    tab_ = opens_on_item ? Bridge::Menu::GetItemUseType(phase.itemId) : phase.itemUseType;
    list_.starts_without_highlight = true;
    list_.empty_text = "消耗品を入手すると";
    list_.empty_hint = message::things_come_from;
    const HaveItems items = entries();
    const auto found = std::ranges::find(items, phase.itemId, &HaveItem::ItemId);
    // If the item is not in the list, the list starts at row 0 and Setup() leaves the focus
    // setting alone.
    starts_on_item_ = found != items.end();
    set_up_list("アイテム", starts_on_item_ ? static_cast<int>(found - items.begin()) : 0);
}

void BattleItems::Setup() {
    constexpr bool kTabsHaveFocus = false;
    Bridge::SendCommand(app, ECommand::TabSelect, tab_layer(Layer), tab_);
    ItemListScreen::Setup();
    if (starts_on_item_) InputFocus::SetTabSelectMode(app, Layer, kTabsHaveFocus);
}

HaveItems BattleItems::entries() const { return GetBtlHaveItemList(app, tab_); }

void BattleItems::fill_row(ItemListRow& row, const HaveItem& entry) {
    fill_item_row(app, row, entry);
    row.SetGrayDown(!can_use_item(app, entry.ItemId).first);
}

void BattleItems::on_chosen(const HaveItem& entry) {
    const auto [is_usable, reason] = can_use_item(app, entry.ItemId);
    Bridge::Sound::PlaySe(app, ESound::OK);
    // Returning here leaves SelSkillItemNum unchanged, so a refused item is never passed on to the
    // battle.
    if (!is_usable) return show_message(std::string(reason));
    app.SelSkillItemNum = entry.ItemId;  // the battle takes the chosen item from here
}

void BattleItems::TabSelected(int index) {
    tab_ = index;
    reload();
    list_.take_focus();
}

namespace {

const Screen<BattleItems> kBattleItems{"BattleItems"};

}  // namespace

}  // namespace seirinki::XdGUI

#include "ui/screens/battle/items.h"

#include <algorithm>
#include <string>
#include <utility>

#include "battle/actions/item_action.h"
#include "battle/actions/skill_use.h"
#include "say/party.h"
#include "state/game_lib.h"
#include "ui/data/menu_top.h"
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
    const bool can = IsBtlItemUseOK(app, item);
    return {can, take_refusal(app)};
}

}  // namespace

void BattleItems::Initialize() {
    Layout::SetDarkBack(app, *screen().root());
    const ItemPhase phase = DecomposeItemPhase(Bridge::GetPhase(app, Layer));
    tab_ = phase.itemId < 0 ? phase.itemUseType : Bridge::Menu::GetItemUseType(phase.itemId);
    list_.opens_unmarked = true;
    list_.empty_text = "消耗品を入手すると";
    list_.how_to_fill = say::things_come_from;
    const HaveItems items = things();
    const auto wanted = std::ranges::find(items, phase.itemId, &HaveItem::ItemId);
    remembered_ = wanted != items.end();
    begin("アイテム", remembered_ ? static_cast<int>(wanted - items.begin()) : 0);
}

void BattleItems::Setup() {
    Bridge::SendCommand(app, ECommand::TabSelect, Layer + 1, tab_);
    GoodsScreen::Setup();
    if (remembered_) InputFocus::SetTabSelectMode(app, Layer, false);
}

HaveItems BattleItems::things() const { return GetBtlHaveItemList(app, tab_); }

void BattleItems::write(GoodsRow& row, const HaveItem& thing) {
    write_item(app, row, thing);
    row.SetGrayDown(!can_use_item(app, thing.ItemId).first);
}

void BattleItems::chosen(const HaveItem& thing) {
    const auto [can, reason] = can_use_item(app, thing.ItemId);
    Bridge::Sound::PlaySe(app, ESound::OK);
    if (can) {
        app.SelSkillItemNum = thing.ItemId;
        return;
    }
    say(std::string(reason));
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

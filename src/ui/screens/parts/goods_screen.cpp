#include "ui/screens/parts/goods_screen.h"

#include <string>
#include <utility>

#include "party/gear_names.h"
#include "party/items.h"
#include "ui/framework/common.h"
#include "ui/framework/icons.h"
#include "ui/framework/titles.h"

namespace seirinki::XdGUI {

void GoodsScreen::begin(std::string_view title, int selected, int first) {
    UtilityUI::SetTitleText(screen(), title);
    panel_ = std::make_unique<ItemInfo>(app, screen().child("item_waku_base"));
    list_.on_select = [this](int row) { tell(row); };
    list_.on_decide = [this](int) { chosen(*thing()); };
    things_ = things();
    list_.show(
        static_cast<int>(things_.size()),
        [this](GoodsRow& row, int i) { write(row, things_[static_cast<std::size_t>(i)]); },
        selected, first);
}

void GoodsScreen::reload() {
    things_ = things();
    list_.show_again(static_cast<int>(things_.size()));
}

const HaveItem* GoodsScreen::thing() const {
    const auto place = static_cast<std::size_t>(list_.selected());
    return place < things_.size() ? &things_[place] : nullptr;
}

void GoodsScreen::tell(int) {
    const HaveItem* now = thing();
    if (!now) return panel_->SetNone();
    panel_->SetItem(now->ItemId);
    selected(*now);
}

void GoodsScreen::write(GoodsRow& row, const HaveItem& thing) { write_item(app, row, thing); }

void write_item(GameLib& app, GoodsRow& row, const HaveItem& item) {
    constexpr int kGold = 381, kMoreGold = 386, kStones = 382, kStone = 384, kOtherStone = 385;
    const std::string name(GetItemName(item.ItemId)), amount = Common::GetLargeNumber(item.Amount);
    const int id = item.ItemId;
    const bool gold = id == kGold || id == kMoreGold;
    const bool counted = id == kStones || id == kFirstKeyItem;
    const bool alone = gold || counted || id == kStone || id == kOtherStone;
    row.SetIcon(Bridge::Sprite::GetSys00(app, get_item_icon(id)));
    row.SetName(gold ? amount + name : counted ? name + amount + "個" : name);
    row.SetHaveValueActive(!alone);
    row.SetHaveValue(item.Amount);
}

void write_piece(GameLib& app, GoodsRow& row, Gear kind, const HaveItem& have) {
    const Piece piece = piece_at(app, kind, have.WepId());
    row.SetIcon(Bridge::Sprite::GetSys00(app, get_item_icon(have.ItemId)));
    row.SetHaveValueActive(false);
    row.SetName(gear_name(app, kind, have.WepId(), NameForm::plain));
    row.SetParam(kind == Gear::weapon ? "ATK" : "DEF",
                 gear_value(app, kind, piece.item, piece.record));
    row.SetEquipIcon(piece.character >= 0);
    row.SetLock(get_gear_param(app, kind, piece.record, gear_part::lock) == 1);
}

}  // namespace seirinki::XdGUI

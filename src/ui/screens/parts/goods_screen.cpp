/*
 * Connects a list of items to the panel that describes the selected one. A selection reaches tell,
 * which stores the item's identity in told_ and fills the panel; WakeupEnd compares that identity
 * before and after a reload to find the item again. The free functions turn party data into row
 * contents and into short texts about wearers and the bag.
 */
#include "ui/screens/parts/goods_screen.h"

#include <algorithm>
#include <string>
#include <utility>

#include "party/gear_names.h"
#include "party/item_ids.h"
#include "party/items.h"
#include "party/names.h"
#include "party/roster.h"
#include "party/worn.h"
#include "say/battle.h"
#include "say/party.h"
#include "ui/framework/common.h"
#include "ui/framework/icons.h"
#include "ui/framework/titles.h"

namespace seirinki::XdGUI {

void GoodsScreen::begin(std::string_view title, int selected, int first) {
    UtilityUI::SetTitleText(screen(), title);
    // tell dereferences panel_, so the panel must exist before the list is shown.
    panel_ = std::make_unique<ItemInfo>(app, screen().child("item_waku_base"));
    show(selected, first);
}

GoodsScreen::Known GoodsScreen::known(const HaveItem& thing) const {
    const int item = thing.ItemId;
    // The index is tested first, so an item without a place in the bag is not looked up as gear.
    // It gets record 0 and is identified by its item id alone, whereas two equal swords with
    // records 4 and 9 stay distinct.
    const bool piece = thing.SoubiIndex >= 0 && (IsWeapon(item) || IsArmor(item));
    return {item, piece ? piece_at(app, gear_of(item), thing.SoubiIndex).record : 0};
}

void GoodsScreen::WakeupEnd() {
    const Known before = told_;
    ListScreen::WakeupEnd();
    // The reload leads to tell, which overwrites told_; hence the copy taken before it.
    if (told_ == before) return;
    const HaveItems all = things();
    const auto same =
        std::ranges::find(all, before, [this](const HaveItem& thing) { return known(thing); });
    if (same == all.end()) return;
    const auto row = static_cast<int>(same - all.begin());
    if (row < list_.first_in_view()) list_.scroll_to(row);
    list_.select(row);
}

void GoodsScreen::tell(const HaveItem* thing) {
    told_ = thing ? known(*thing) : Known{};
    if (thing) return panel_->SetItem(thing->ItemId, tells_price_, remark(*thing));
    panel_->SetEmptyText(list_.count() > 0 ? say::press_once_and_again : say::nothing_to_explain);
    panel_->SetNone();
}

void GoodsScreen::write(GoodsRow& row, const HaveItem& thing) { write_item(app, row, thing); }

void write_item(GameLib& app, GoodsRow& row, const HaveItem& item) {
    const std::string name(GetItemName(item.ItemId)), amount = Common::GetLargeNumber(item.Amount);
    const int id = item.ItemId;
    const bool money = id == thing::arena_coin || id == thing::gold;
    const bool counted = id == thing::star_stones || id == thing::energy_element;
    // These ids hide the separate count. The two star stone items at the end keep their bare name,
    // without an amount.
    const bool alone =
        money || counted || id == thing::one_star_stone || id == thing::ten_star_stones;
    row.SetIcon(Bridge::Sprite::GetSys00(app, get_item_icon(id)));
    row.SetName(money ? amount + name : counted ? name + amount + "個" : name);
    row.SetHaveValueActive(!alone);
    row.SetHaveValue(item.Amount);
}

std::string wearer_of(const GameLib& app, Gear kind, int position) {
    const int who = piece_at(app, kind, position).character;
    return who < 0 ? "" : "装備者：" + get_chr_name(app, who);
}

std::string wearers_of(const GameLib& app, int item) {
    constexpr std::size_t kFew = 3;
    std::vector<std::string> can, cannot;
    for (int i = 0; i < player_num_get(app); ++i) {
        const int who = GetCharaID(app, i);
        (CanSoubiChara(who, item) ? can : cannot).push_back(get_chr_name(app, who));
    }
    if (can.empty()) return say::nobody_here_can_wear_it;
    if (cannot.empty()) return can.size() == 1 ? "装備可：" + can[0] : "装備可：全員";
    // With four wearers and one other member, the text names just the other one. With three and
    // one, the three wearers are listed below.
    if (can.size() > kFew && cannot.size() == 1) return "装備可：" + cannot[0] + "以外";
    std::string names = "装備可：";
    // Comparing addresses recognises the first element even if two members have the same name.
    for (const std::string& name : can) names += (&name == &can[0] ? "" : "・") + name;
    return names;
}

std::string bag_count(const GameLib& app, Gear kind) {
    return std::to_string(get_have_gear_num(app, kind)) + "/" +
           std::to_string(get_now_gear_max(app, kind));
}

void write_count(const GameLib& app, const Mapper& screen, Gear kind) {
    screen.get<rt::ui::Text>("shoji_count/TEXT2")->text = bag_count(app, kind);
}

void write_piece(GameLib& app, GoodsRow& row, Gear kind, const HaveItem& have) {
    // SoubiIndex is a place in the bag, while the value and the lock are read with piece.record.
    // The two numbers aren't interchangeable.
    const Piece piece = piece_at(app, kind, have.SoubiIndex);
    row.SetIcon(Bridge::Sprite::GetSys00(app, get_item_icon(have.ItemId)));
    row.SetHaveValueActive(false);
    row.SetName(gear_name(app, kind, have.SoubiIndex, NameForm::plain));
    row.SetParam(kind == Gear::weapon ? "ATK" : "DEF",
                 gear_value(app, kind, piece.item, piece.record));
    row.SetEquipIcon(piece.character >= 0);
    row.SetLock(get_gear_param(app, kind, piece.record, gear_part::lock) > 0);
}

}  // namespace seirinki::XdGUI

#include "ui/screens/party/bag.h"

#include "party/items.h"
#include "ui/data/item_lists.h"
#include "ui/data/item_use.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/sound.h"
#include "ui/screens/page_table.h"

namespace seirinki::XdGUI {
namespace {

EItemType type_of(ETabType tab) { return static_cast<EItemType>(tab); }

}  // namespace

void Bag::Initialize() {
    tab_ = GetTabType(Bridge::GetParamArray(app, Layer));
    list_.empty_text = std::string(GetEmptyText(type_of(tab_))) + "を入手すると";
    list_.how_to_fill = HowToGet(type_of(tab_));
    const auto [first, selected] = Tab::GetStoredInfo(app, tab_);
    begin("アイテム", selected, first);
    if (const auto kind = gear()) {
        screen().get<rt::ui::Text>("shoji_count/TEXT2")->text =
            std::to_string(get_have_gear_num(app, *kind)) + "/" +
            std::to_string(get_now_gear_max(app, *kind));
    }
}

void Bag::Setup() {
    GoodsScreen::Setup();
    if (!gear()) return;
    favourite_ = std::make_unique<UiSoftButton>(app);
    favourite_->Initialize(screen().child("okiniiri/soft_L_sc_button"));
    favourite_->SetText("お気に入り");
    favourite_->Hide(list_.count() == 0);
    favourite_->OnClickAction = [this] { lock_piece(); };
    favourite_->SetSpecialKeyX(Layer);
}

std::optional<Gear> Bag::gear() const {
    if (tab_ == ETabType::Weapon) return Gear::weapon;
    if (tab_ == ETabType::Armor) return Gear::armour;
    return std::nullopt;
}

HaveItems Bag::things() const { return GetItemList(app, type_of(tab_)); }

void Bag::write(GoodsRow& row, const HaveItem& thing) {
    if (const auto kind = gear()) return write_piece(app, row, *kind, thing);
    write_item(app, row, thing);
    row.SetGrayDown(tab_ == ETabType::Supplies && !IsUseItem(thing.ItemId));
}

void Bag::chosen(const HaveItem& thing) {
    if (tab_ != ETabType::Supplies && tab_ != ETabType::Kyouka) return;
    Bridge::Sound::PlaySe(app, ESound::OK);
    if (!IsUseItem(thing.ItemId)) {
        return say("メニューからは使用できないアイテムです。");
    }
    const bool on_field = GetItemTarget(thing.ItemId) == ItemTarget::field;
    open_page(app, on_field ? Page::use_field_item : Page::use_item, on_field, {thing.ItemId});
}

void Bag::lock_piece() {
    const HaveItem* piece = thing();
    if (!piece) return;
    Bridge::Sound::PlaySe(app, ESound::OK);
    const int record = piece_at(app, *gear(), piece->WepId()).record;
    const bool locked = get_gear_param(app, *gear(), record, gear_part::lock) == 1;
    set_gear_param(app, *gear(), record, gear_part::lock, !locked);
    list_.refresh();
}

void Bag::keep_place() {
    Tab::SetStoredInfo(app, tab_, list_.first_in_view(), std::max(0, list_.selected()));
}

void Bag::TabSelected(int index) {
    keep_place();
    Tab::SetTabNo(app, index);
    const ETabType tab = Tab::GetType(app, EComTab::ItemMenu, index);
    Tab::SelectTab(app, Layer, tab, Bridge::GetPhase(app, Layer), {static_cast<int>(tab)});
}

}  // namespace seirinki::XdGUI

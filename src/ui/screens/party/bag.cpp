#include "ui/screens/party/bag.h"

#include "party/item_ids.h"
#include "party/items.h"
#include "party/texts.h"
#include "say/party.h"
#include "ui/data/help_charts.h"
#include "ui/data/item_lists.h"
#include "ui/data/item_use.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_dialogs.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/soft_button.h"
#include "ui/framework/sound.h"
#include "ui/screens/craft/synthesis.h"
#include "ui/screens/page_table.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {
namespace {

EItemType type_of(ETabType tab) { return static_cast<EItemType>(tab); }

}  // namespace

void Bag::Initialize() {
    tab_ = GetTabType(Bridge::GetParamArray(app, Layer));
    list_.empty_text = std::string(GetEmptyText(type_of(tab_))) + "を入手すると";
    list_.how_to_fill = HowToGet(type_of(tab_));
    const auto [first, selected] = Tab::GetStoredInfo(app, tab_);
    // A single tap on a usable item opens the page for using it, because that page describes the
    // item, too.
    list_.acts_at_once = tab_ == ETabType::Supplies || tab_ == ETabType::Kyouka;
    begin("アイテム", selected, first);
    show_count();
}

void Bag::Setup() {
    GoodsScreen::Setup();
    if (!gear()) return;
    const auto add = [&](const char* name, const char* text, int key, void (Bag::*action)()) {
        add_button(name, text, key, [this, action] {
            if (!thing()) return;
            Bridge::Sound::PlaySe(app, ESound::OK);
            (this->*action)();
        }).Hide(list_.count() == 0);
    };
    add("okiniiri/soft_L_sc_button", "お気に入り", InputFocus::SPECIAL_KEY_X, &Bag::lock_piece);
    add("kyouka/soft_L_sc_button", "武具合成", InputFocus::SPECIAL_KEY_Y, &Bag::open_forge);
}

/// Updates the count, because the forge may have used up some pieces.
void Bag::WakeupEnd() {
    GoodsScreen::WakeupEnd();
    show_count();
}

void Bag::show_count() {
    if (const auto kind = gear()) write_count(app, screen(), *kind);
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

std::string Bag::remark(const HaveItem& thing) const {
    if (!gear()) return is_key_item(thing.ItemId) ? "" : GetItemUseCountText(app, thing.ItemId);
    const std::string now = wearer_of(app, *gear(), thing.SoubiIndex);
    return favourite_remark(app, *gear(), thing.SoubiIndex) +
           (now.empty() ? wearers_of(app, thing.ItemId) : now);
}

void Bag::chosen(const HaveItem& thing) {
    if (tab_ != ETabType::Supplies && tab_ != ETabType::Kyouka) return;
    Bridge::Sound::PlaySe(app, ESound::OK);
    if (!IsUseItem(thing.ItemId)) {
        return say(say::not_from_the_menu);
    }
    const bool on_field = GetItemTarget(thing.ItemId) == ItemTarget::field;
    open_page(app, on_field ? Page::use_field_item : Page::use_item, on_field, {thing.ItemId});
}

void Bag::lock_piece() {
    ChangeBuguLock(app, *gear(), thing()->SoubiIndex);
    reload();
    Info::Chart::ChartDrawChk(app, Layer, Info::Chart::CHART_28);
}

void Bag::open_forge() {
    open_page(app, Page::forge, forge_tab_of(thing()->ItemId), {thing()->SoubiIndex});
}

void Bag::TabSelected(int index) {
    list_.keep_place(tab_);
    Tab::SetTabNo(app, index);
    const ETabType tab = Tab::GetType(app, EComTab::ItemMenu, index);
    Tab::SelectTab(app, Layer, tab, Bridge::GetPhase(app, Layer), {static_cast<int>(tab)});
}

namespace {

const Screen<Bag> kMenu01item{"Menu01_item"};
const Screen<Bag> kMenu01ItemBugu{"Menu01_ItemBugu"};

}  // namespace

}  // namespace seirinki::XdGUI

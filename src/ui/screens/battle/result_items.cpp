#include "ui/screens/battle/result_items.h"

#include <algorithm>
#include <array>
#include <string>

#include "battle/result/result_steps.h"
#include "common/easing.h"
#include "party/gear.h"
#include "party/gear_names.h"
#include "party/item_ids.h"
#include "party/items.h"
#include "state/game_lib.h"
#include "ui/data/item_lists.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_data.h"
#include "ui/framework/icons.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/pages.h"
#include "ui/framework/sound.h"
#include "ui/framework/titles.h"
#include "ui/screens/page_table.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {
namespace {

bool is_piece(const HaveItem& item) { return IsWeapon(item.ItemId) || IsArmor(item.ItemId); }
bool found_room(const HaveItem& item) {
    return is_piece(item) ? item.SoubiIndex >= 0 : item.Amount > 0;
}

/// Weapons and armour with their level; for what found no place in the bag, why it isn't there.
std::string name_of(const GameLib& app, const HaveItem& item) {
    if (!found_room(item)) return "所持上限に達しています";
    if (!is_piece(item)) return std::string(GetItemName(item.ItemId));
    return gear_name(app, gear_of(item.ItemId), item.SoubiIndex, NameForm::plain);
}

/// What reads the same is one entry.
HaveItems by_name(const GameLib& app, const HaveItems& found) {
    HaveItems entries;
    for (const HaveItem& item : found) {
        const auto same = std::ranges::find_if(entries, [&](const HaveItem& entry) {
            return entry.ItemId == item.ItemId && name_of(app, entry) == name_of(app, item);
        });
        if (same == entries.end())
            entries.push_back(item);
        else
            same->Amount += item.Amount;
    }
    return entries;
}

/// How many there are, unless the name says so: "星晶石１個".
std::string count_of(const HaveItem& item) {
    const bool told = item.ItemId == thing::one_star_stone || item.ItemId == thing::ten_star_stones;
    return !found_room(item) || (told && item.Amount == 1) ? "" : "×" + std::to_string(item.Amount);
}

constexpr std::array<const char*, 6> kKinds{"消耗品", "強化", "武器", "防具", "装飾品", "貴重品"};

/// Kinds of which something was found and kept.
std::vector<int> found_kinds(const GameLib& app) {
    std::vector<int> kinds;
    for (int kind = 0; kind < static_cast<int>(kKinds.size()); ++kind) {
        if (!GetHatakeItemList(app, true, kind).empty()) kinds.push_back(kind);
    }
    return kinds;
}

}  // namespace

void DropItemListInfo::SetItem(const HaveItem* item, int side) {
    const Mapper place = GetMapper(side == 0 ? "get_item_L" : "get_item_R");
    place.root()->set_active(item != nullptr);
    if (!item) return;
    place.get<rt::ui::Image>("item_icon")->sprite =
        Bridge::Sprite::GetSys00(app, get_item_icon(item->ItemId));
    place.get<rt::ui::Text>("TEXT1")->text = name_of(app, *item);
    place.get<rt::ui::Text>("TEXT2")->text = count_of(*item);
}

void Btl07_Result01_View::Initialize(const Mapper& screen) {
    constexpr int kMostRows = 7;
    constexpr float kRow = 52;
    items_ = by_name(app, GetItemList(app, EItemType::BattleDropItem));
    const int rows = (static_cast<int>(items_.size()) + 1) / 2;
    rt::ui::box_of(*screen.object("get_list")).stored_size.y -=
        kRow * static_cast<float>(kMostRows - std::clamp(rows, 1, kMostRows));
    list =
        std::make_unique<UiScrollListV<DropItemListInfo>>(app, screen, *screen.object("item_list"));
    list->m_ScrollNoSelected = true;
    list->Make(rows, [this](DropItemListInfo& row, int index) {
        for (int side = 0; side < 2; ++side) {
            const auto item = static_cast<std::size_t>(2 * index + side);
            row.SetItem(item < items_.size() ? &items_[item] : nullptr, side);
        }
    });
    if (rows <= kMostRows) {  // nothing to scroll: a click on the list closes it like one beside it
        for (rt::ui::Image* image : screen.object("get_list")->all<rt::ui::Image>())
            image->target = false;
    }
    UtilityUI::TapBackShadowInit(app, screen, while_alive(this, [this] { close(); }));
    details_.Initialize(screen.child("details"));
    details_.OnClickAction = [this] { OnClickButtonShousai(); };
    details_.Hide(found_kinds(app).empty());
    next_.Initialize(screen.child("next"));
    next_.SetText("マップ");
    next_.OnClickAction = [this] { close(); };
    next_.Hide(!app.battle_end_flg);
    Run();
}

void Btl07_Result01_View::close() {
    if (app.battle_end_flg) {
        app.SyousaiSel = result_answer::close;
    } else {
        Bridge::go_back(app);
    }
}

void Btl07_Result01_View::OnClickButtonShousai() {
    if (app.battle_end_flg) {
        app.SyousaiSel = result_answer::details;
    } else {
        Bridge::Sound::PlaySe(app, ESound::OK);
        Bridge::SetBackButtonMojiNext(app, false);  // from there it leads back here
        open_page(app, Page::reward_details);
    }
}

void Btl07_Result01_View::Run() {
    constexpr float kOpens = 0.5f, kLeast = 0.00001f;
    time_ = std::min(kOpens, time_ + scene().clock.delta);
    const float size = std::max(kLeast, Easing::ExpOut(time_, kOpens, 0, 1));
    m_UiCache.object("get_list")->set_scale({size, size, 1});
}

void Btl07_Result01_Controller::Setup() {
    // After a battle its own steps watch the keys.
    const auto close = [this] {
        if (!app.battle_end_flg) view().close();
    };
    InputFocus::SetFocusAdd(app, Layer, *view().list, close, true);
    InputFocus::FocusSet(app, view().list.get(), !app.battle_end_flg && Bridge::IsKeyInput(app));
    view().BindKeys();
    WakeupEnd();
}

void Btl07_Result01_Controller::WakeupEnd() {
    Bridge::SetBackButtonMojiNext(app, !app.battle_end_flg);
}

void Btl07_Result01_Controller::DestroyBegin() { Bridge::SetBackButtonMojiNext(app, false); }

/// The button that leads on from the list below leads back from here.
void FoundGoods::Initialize() {
    begin("入手したアイテム");
    Bridge::SetBackButtonMojiNext(app, false);
}

void FoundGoods::DestroyBegin() { Bridge::SetBackButtonMojiNext(app, !app.battle_end_flg); }

HaveItems FoundGoods::things() const {
    const std::vector<int> kinds = found_kinds(app);
    const auto place = static_cast<std::size_t>(tab_);
    return place < kinds.size() ? GetHatakeItemList(app, true, kinds[place]) : HaveItems{};
}

void FoundGoods::write(GoodsRow& row, const HaveItem& thing) {
    if (IsWeapon(thing.ItemId)) return write_piece(app, row, Gear::weapon, thing);
    if (IsArmor(thing.ItemId)) return write_piece(app, row, Gear::armour, thing);
    write_item(app, row, thing);
    row.SetParam("", -1);
}

std::string FoundGoods::remark(const HaveItem& thing) const {
    return is_piece(thing) ? wearers_of(app, thing.ItemId) : "";
}

void FoundGoods::TabSelected(int index) {
    tab_ = index;
    reload();
    list_.take_focus();
}

void FoundGoodsTabs::Initialize(const Mapper& screen) {
    for (const int kind : found_kinds(app)) {
        TabName.push_back(kKinds[kind]);
    }
    Menu_ComTab_View::Initialize(screen);
}

namespace {

const Screen<Btl07_Result01_View, Btl07_Result01_Controller> kBtl07Result01{"Btl07_Result01"};
const Screen<FoundGoods> kFoundGoods{"FoundGoods"};
const Screen<FoundGoodsTabs, Menu_ComTab_Controller> kFoundGoodsTabs{"FoundGoodsTabs"};

}  // namespace

}  // namespace seirinki::XdGUI

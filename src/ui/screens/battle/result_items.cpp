#include "ui/screens/battle/result_items.h"

#include <algorithm>
#include <array>
#include <string>

#include "battle/result/result_steps.h"
#include "common/easing.h"
#include "party/gear.h"
#include "party/items.h"
#include "state/game_lib.h"
#include "ui/data/item_lists.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_data.h"
#include "ui/framework/common_elements.h"
#include "ui/framework/icons.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/pages.h"
#include "ui/framework/sound.h"
#include "ui/screens/page_table.h"
#include "ui/screens/parts/received_items.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {
namespace {

bool is_weapon_or_armour(const HaveItem& item) {
    return IsWeapon(item.ItemId) || IsArmor(item.ItemId);
}

constexpr std::array<const char*, 6> kKindNames{"消耗品", "強化",   "武器",
                                                "防具",   "装飾品", "貴重品"};

/// Returns the items of one kind that the party has received. Items that didn't fit into the bag
/// don't count.
HaveItems found_items(const GameLib& app, int kind) {
    constexpr bool kOnlyItemsInBag = true;
    return GetHatakeItemList(app, kOnlyItemsInBag, kind);
}

/// Returns the kinds of items that the party has received.
std::vector<int> found_kinds(const GameLib& app) {
    std::vector<int> kinds;
    for (int kind = 0; kind < static_cast<int>(kKindNames.size()); ++kind) {
        if (!found_items(app, kind).empty()) kinds.push_back(kind);
    }
    return kinds;
}

}  // namespace

void DropItemListInfo::SetItem(const HaveItem* item, int side) {
    const Mapper cell = GetMapper(side == 0 ? "get_item_L" : "get_item_R");
    cell.root()->set_active(item != nullptr);
    if (!item) return;
    cell.get<rt::ui::Image>("item_icon")->sprite =
        Bridge::Sprite::GetSys00(app, get_item_icon(item->ItemId));
    cell.get<rt::ui::Text>("TEXT1")->text = received_name(app, *item);
    cell.get<rt::ui::Text>("TEXT2")->text = received_count_text(*item);
}

/// Makes the list, with two items in each row. A short list gets a lower frame.
void Btl07_Result01_View::make_list(const Mapper& screen) {
    constexpr int kMaxRows = 7;
    constexpr float kRowHeight = 52;
    const int rows = (static_cast<int>(items_.size()) + 1) / 2;
    const int visible_rows = std::clamp(rows, 1, kMaxRows);
    rt::ui::box_of(*screen.object("get_list")).size_offset.y -=
        kRowHeight * static_cast<float>(kMaxRows - visible_rows);
    list =
        std::make_unique<UiScrollListV<DropItemListInfo>>(app, screen, *screen.object("item_list"));
    list->m_ScrollNoSelected = true;
    list->Make(rows, [this](DropItemListInfo& row, int index) {
        for (int side = 0; side < 2; ++side) {
            const auto item = static_cast<std::size_t>(2 * index + side);
            row.SetItem(item < items_.size() ? &items_[item] : nullptr, side);
        }
    });
    // If the list is too short to be scrolled, a click on it closes the screen, like a click beside
    // it.
    if (rows <= kMaxRows) {
        for (rt::ui::Image* image : screen.object("get_list")->all<rt::ui::Image>())
            image->is_hit_target = false;
    }
}

void Btl07_Result01_View::Initialize(const Mapper& screen) {
    items_ = received_items(app);
    make_list(screen);
    UtilityUI::TapBackShadowInit(app, screen, while_alive(this, [this] { close(); }));
    details_button_.Initialize(screen.child("details"));
    details_button_.OnClickAction = [this] { OnClickButtonShousai(); };
    details_button_.Hide(found_kinds(app).empty());
    next_button_.Initialize(screen.child("next"));
    next_button_.SetText("マップ");
    next_button_.OnClickAction = [this] { close(); };
    next_button_.Hide(!app.battle_end_flg);
    Run();  // the list opens from size 0
}

void Btl07_Result01_View::close() {
    if (app.battle_end_flg) {
        app.SyousaiSel = result_answer::close;  // the battle then closes this screen
    } else {
        Bridge::go_back(app);
    }
}

void Btl07_Result01_View::OnClickButtonShousai() {
    if (app.battle_end_flg) {
        app.SyousaiSel = result_answer::details;  // the battle then opens the details
    } else {
        Bridge::Sound::PlaySe(app, ESound::OK);
        // On the page with the details, the back key leads back to this screen, so it gets its
        // usual text instead of "next".
        Bridge::SetBackButtonMojiNext(app, false);
        open_page(app, Page::reward_details);
    }
}

void Btl07_Result01_View::Run() {
    constexpr float kOpenSeconds = 0.5f;
    // Not 0, because touches are converted with the inverse of the scale.
    constexpr float kMinSize = 0.00001f;
    elapsed_seconds_ = std::min(kOpenSeconds, elapsed_seconds_ + scene().clock.delta);
    const float size = std::max(kMinSize, Easing::ExpOut(elapsed_seconds_, kOpenSeconds, 0, 1));
    m_UiCache.object("get_list")->set_scale({size, size, 1});
}

void Btl07_Result01_Controller::Setup() {
    // After a battle, the battle itself handles the keys and closes this screen.
    needs_reading_time = !app.battle_end_flg;
    const auto close = [this] {
        if (!app.battle_end_flg) view().close();
    };
    InputFocus::SetFocusAdd(app, Layer, *view().list, close, InputFocus::kIsList);
    InputFocus::FocusSet(app, view().list.get(), !app.battle_end_flg && Bridge::IsKeyInput(app));
    view().BindKeys();
    WakeupEnd();  // labels the back key
}

void Btl07_Result01_Controller::WakeupEnd() {
    Bridge::SetBackButtonMojiNext(app, !app.battle_end_flg);
}

void Btl07_Result01_Controller::DestroyBegin() { Bridge::SetBackButtonMojiNext(app, false); }

/// Sets up the page. The back key returns to the list, so it gets its usual text instead of "next".
void ReceivedItemList::Initialize() {
    set_up_list("入手したアイテム");
    Bridge::SetBackButtonMojiNext(app, false);
}

void ReceivedItemList::DestroyBegin() { Bridge::SetBackButtonMojiNext(app, !app.battle_end_flg); }

HaveItems ReceivedItemList::entries() const {
    const std::vector<int> kinds = found_kinds(app);
    const auto index = static_cast<std::size_t>(tab_);
    return index < kinds.size() ? found_items(app, kinds[index]) : HaveItems{};
}

void ReceivedItemList::fill_row(ItemListRow& row, const HaveItem& entry) {
    if (IsWeapon(entry.ItemId)) return fill_gear_row(app, row, GearKind::weapon, entry);
    if (IsArmor(entry.ItemId)) return fill_gear_row(app, row, GearKind::armour, entry);
    fill_item_row(app, row, entry);
    row.HideParam();
}

std::string ReceivedItemList::remark(const HaveItem& entry) const {
    return is_weapon_or_armour(entry) ? allowed_wearers_text(app, entry.ItemId) : "";
}

void ReceivedItemList::TabSelected(int index) {
    tab_ = index;
    reload();
    list_.take_focus();
}

void ReceivedItemTabs::Initialize(const Mapper& screen) {
    for (const int kind : found_kinds(app)) {
        TabName.push_back(kKindNames[kind]);
    }
    Menu_ComTab_View::Initialize(screen);
}

namespace {

const Screen<Btl07_Result01_View, Btl07_Result01_Controller> kBtl07Result01{"Btl07_Result01"};
const Screen<ReceivedItemList> kReceivedItemList{"FoundGoods"};
const Screen<ReceivedItemTabs, Menu_ComTab_Controller> kReceivedItemTabs{"FoundGoodsTabs"};

}  // namespace

}  // namespace seirinki::XdGUI

#include "ui/screens/records/rewards.h"

#include <algorithm>
#include <string>
#include <vector>

#include "party/items.h"
#include "party/texts.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_data.h"
#include "ui/framework/focus_links.h"
#include "ui/framework/icons.h"
#include "ui/framework/layout.h"
#include "ui/framework/pages.h"
#include "ui/framework/titles.h"
#include "ui/screens/page_table.h"
#include "ui/screens/parts/found.h"
#include "ui/screens/parts/goods_screen.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {
namespace {

constexpr int kOneRow = 5, kTwoRows = 11;

/// Returns the number of items in the upper row. If the total is odd, the upper row has one item
/// more than the lower one.
int upper_row(int count) { return count <= kOneRow ? count : (count + 1) / 2; }

void RewardResultCentering(const std::vector<rt::ui::Box*>& cells) {
    const int count = static_cast<int>(cells.size()), upper = upper_row(count);
    Layout::CenterRows(cells, {upper, count - upper});
}

}  // namespace

void open_rewards(GameLib& app) {
    const auto count = static_cast<int>(found_entries(app).size());
    open_page(app, count <= kTwoRows ? Page::rewards : Page::reward_list);
}

void UiRewardResult::Initialize() {
    wants_reading = true;
    things_ = found_entries(app);
    const int count = static_cast<int>(things_.size()), upper = upper_row(count);
    std::vector<rt::ui::Box*> places;
    float longest = 0;
    for (rt::Object* copy : Layout::make_copies(screen(), "cells/prize", count, true)) {
        const HaveItem& thing = things_[places.size()];
        const Mapper cell = Mapper(*copy).child("thing");
        cells_.add(app, cell, found_name(app, thing), [this] { Bridge::go_back(app); });
        cell.get<rt::ui::Image>("item_icon")->sprite =
            Bridge::Sprite::GetSys00(app, get_item_icon(thing.ItemId));
        cell.get<rt::ui::Text>("count")->text = found_count(thing);
        const auto* name = cell.get<rt::ui::Text>("TEXT1");
        longest = std::max(longest, name->font->width(name->text, name->font_size));
        places.push_back(&rt::ui::box_of(*copy));
    }
    // Make the cells as wide as the longest name, if the row has room for that.
    constexpr float kBesideName = 32, kRow = 926;
    for (rt::ui::Box* place : places) {
        const float wish = std::min(longest + kBesideName, kRow / static_cast<float>(upper));
        place->stored_size.x = std::max(place->stored_size.x, wish);
    }
    if (count == upper) {  // there is only one row, so the window can be lower
        const float row = places.empty() ? 0 : places[0]->size().y;
        for (const char* part : {"window", "cells"})
            rt::ui::box_of(*screen().object(part)).stored_size.y -= row;
    }
    RewardResultCentering(places);
    panel_ = std::make_unique<ElementDescription>(screen().child("item_waku_base"),
                                                  ElementDescription::Size::mini);
    cells_.on_select = [this](int thing) { tell(things_[static_cast<std::size_t>(thing)]); };
    UtilityUI::TapBackShadowInit(app, screen(),
                                 while_alive(this, [this] { Bridge::go_back(app); }));
}

void UiRewardResult::Setup() {
    if (things_.empty()) return;
    const int count = static_cast<int>(things_.size()), upper = upper_row(count);
    cells_.take_focus(app, upper);
    // Left and right continue from one row to the next. Up and down switch rows; the lower row may
    // be shorter.
    InputFocus::Widgets cells;
    std::vector<std::vector<int>> ways;  // for each cell, the next cells up, down, left and right
    for (int i = 0; i < count; ++i) {
        const int beyond = count == upper ? i
                           : i < upper    ? std::min(upper + i, count - 1)
                                          : i - upper;
        cells.push_back(&cells_[i]);
        ways.push_back({beyond, beyond, (i + count - 1) % count, (i + 1) % count});
    }
    InputFocus::ButtonKeyConnect(cells, ways);
    Bridge::SetBackButtonMojiNext(app, true);
}

void UiRewardResult::Run() {
    if (!things_.empty()) cells_.run();
}

void UiRewardResult::DestroyBegin() { Bridge::SetBackButtonMojiNext(app, false); }

void UiRewardResult::tell(const HaveItem& thing) {
    const auto lines = [](const auto& texts) {
        return std::vector<std::string>(texts.begin(), texts.end());
    };
    const bool worn = IsWeapon(thing.ItemId) || IsArmor(thing.ItemId);
    panel_->SetHyoudai(found_name(app, thing) + (worn ? "　" + wearers_of(app, thing.ItemId) : ""));
    panel_->SetDescription(lines(GetItemDescription(app, thing.ItemId)));
    panel_->SetFlavoer(lines(GetItemFlavorText(app, thing.ItemId)));
}

namespace {

const Screen<UiRewardResult> kRewards{"Rewards"};

}  // namespace

}  // namespace seirinki::XdGUI

#include "ui/screens/records/rewards.h"

#include <algorithm>
#include <string>
#include <vector>

#include "party/descriptions.h"
#include "party/items.h"
#include "ui/framework/bridge.h"
#include "ui/framework/bridge_data.h"
#include "ui/framework/common_elements.h"
#include "ui/framework/focus_links.h"
#include "ui/framework/icons.h"
#include "ui/framework/layout.h"
#include "ui/framework/pages.h"
#include "ui/screens/page_table.h"
#include "ui/screens/parts/item_list_screen.h"
#include "ui/screens/parts/received_items.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {
namespace {

constexpr int kMaxInOneRow = 5, kMaxInTwoRows = 11;

/// Returns the number of items in the upper row. If the total is odd, the upper row has one item
/// more than the lower one.
int upper_row_count(int count) { return count <= kMaxInOneRow ? count : (count + 1) / 2; }

/// Returns the cell above or below a cell. The lower row may be shorter. If there is only one row,
/// returns the cell itself.
int cell_in_other_row(int cell, int count) {
    const int upper_count = upper_row_count(count);
    if (upper_count == count) return cell;
    return cell < upper_count ? std::min(upper_count + cell, count - 1) : cell - upper_count;
}

void RewardResultCentering(const std::vector<rt::ui::Box*>& cells) {
    const int count = static_cast<int>(cells.size()), upper_count = upper_row_count(count);
    Layout::CenterRows(cells, {upper_count, count - upper_count});
}

/// Returns the width of the widest name in the cells.
float max_name_width(const std::vector<rt::ui::Box*>& cells) {
    float max_width = 0;
    for (const rt::ui::Box* cell : cells) {
        const auto& name = *Mapper(cell->object()).child("thing").get<rt::ui::Text>("TEXT1");
        max_width = std::max(max_width, name.font->width(name.text, name.font_size));
    }
    return max_width;
}

/// Makes the cells as wide as the longest name, if the row has room for that.
void fit_cells_to_names(const std::vector<rt::ui::Box*>& cells) {
    constexpr float kNameMargin = 32, kRowWidth = 926;
    const int cells_per_row = upper_row_count(static_cast<int>(cells.size()));
    const float width = std::min(max_name_width(cells) + kNameMargin,
                                 kRowWidth / static_cast<float>(cells_per_row));
    for (rt::ui::Box* cell : cells) cell->size_offset.x = std::max(cell->size_offset.x, width);
}

}  // namespace

void open_rewards(GameLib& app) {
    const auto count = static_cast<int>(received_items(app).size());
    open_page(app, count <= kMaxInTwoRows ? Page::rewards : Page::reward_list);
}

/// Makes a cell for each item, with its icon, name and count.
std::vector<rt::ui::Box*> UiRewardResult::make_cells() {
    const int count = static_cast<int>(items_.size());
    std::vector<rt::ui::Box*> boxes;
    for (rt::Object* copy : Layout::make_copies(screen(), "cells/prize", count)) {
        const HaveItem& item = items_[boxes.size()];
        const Mapper cell = Mapper(*copy).child("thing");
        cells_.add(app, cell, received_name(app, item), [this] { Bridge::go_back(app); });
        cell.get<rt::ui::Image>("item_icon")->sprite =
            Bridge::Sprite::GetSys00(app, get_item_icon(item.ItemId));
        cell.get<rt::ui::Text>("count")->text = received_count_text(item);
        boxes.push_back(&rt::ui::box_of(*copy));
    }
    return boxes;
}

void UiRewardResult::Initialize() {
    needs_reading_time = true;
    items_ = received_items(app);
    const std::vector<rt::ui::Box*> boxes = make_cells();
    fit_cells_to_names(boxes);
    const int count = static_cast<int>(boxes.size());
    const bool has_one_row = upper_row_count(count) == count;
    if (has_one_row) {  // the window can be lower
        const float row_height = boxes.empty() ? 0 : boxes[0]->size().y;
        for (const char* part : {"window", "cells"})
            rt::ui::box_of(*screen().object(part)).size_offset.y -= row_height;
    }
    RewardResultCentering(boxes);
    panel_ = std::make_unique<ElementDescription>(screen().child("item_waku_base"),
                                                  ElementDescription::Size::mini);
    cells_.on_select = [this](int index) { show_details(items_[static_cast<std::size_t>(index)]); };
    UtilityUI::TapBackShadowInit(app, screen(),
                                 while_alive(this, [this] { Bridge::go_back(app); }));
}

void UiRewardResult::Setup() {
    if (items_.empty()) return;
    const int count = static_cast<int>(items_.size());
    cells_.take_focus(app, upper_row_count(count));
    // Up and down switch rows. Left and right continue from one row to the next.
    InputFocus::Widgets cells;
    std::vector<std::vector<int>> neighbours;
    for (int i = 0; i < count; ++i) {
        const int up_or_down = cell_in_other_row(i, count);
        const int left = (i + count - 1) % count, right = (i + 1) % count;
        cells.push_back(&cells_[i]);
        neighbours.push_back({up_or_down, up_or_down, left, right});
    }
    InputFocus::ButtonKeyConnect(cells, neighbours);
    Bridge::SetBackButtonMojiNext(app, true);
}

void UiRewardResult::Run() {
    if (!items_.empty()) cells_.animate_cursor();
}

void UiRewardResult::DestroyBegin() { Bridge::SetBackButtonMojiNext(app, false); }

void UiRewardResult::show_details(const HaveItem& item) {
    const auto lines = [](const auto& texts) {
        return std::vector<std::string>(texts.begin(), texts.end());
    };
    const bool is_gear = IsWeapon(item.ItemId) || IsArmor(item.ItemId);
    panel_->SetHyoudai(received_name(app, item) +
                       (is_gear ? "　" + allowed_wearers_text(app, item.ItemId) : ""));
    panel_->SetDescription(lines(GetItemDescription(app, item.ItemId)));
    panel_->SetFlavoer(lines(GetItemFlavorText(app, item.ItemId)));
}

namespace {

const Screen<UiRewardResult> kRewards{"Rewards"};

}  // namespace

}  // namespace seirinki::XdGUI

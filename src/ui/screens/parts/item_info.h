#pragma once

#include <string_view>

#include "ui/framework/description.h"

namespace seirinki::XdGUI {

/// The panel beside a list that describes the selected item.
class ItemInfo {
  public:
    ItemInfo(GameLib& app, const Mapper& mapper);

    /// Describes an item. `remark` is shown above the price.
    void SetItem(int item, bool with_price = true, std::string_view remark = "");
    void SetEmptyText(std::string_view text) { panel_.SetEmptyText(text); }
    void SetNone();

  private:
    GameLib& app;
    ElementDescription panel_;
};

}  // namespace seirinki::XdGUI

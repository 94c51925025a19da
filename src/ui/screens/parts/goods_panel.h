#pragma once

#include "ui/framework/description.h"

namespace seirinki::XdGUI {

/// The panel beside a list that tells about its selected thing.
class ItemInfo {
  public:
    ItemInfo(GameLib& app, const Mapper& mapper);

    void SetItem(int item, bool with_price = true);
    void SetEmptyText(std::string_view text) { panel_.SetEmptyText(text); }
    void SetNone();

  private:
    GameLib& app;
    ElementDescription panel_;
    int item_ = -1;
};

}  // namespace seirinki::XdGUI

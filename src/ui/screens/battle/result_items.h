#pragma once

#include <memory>

#include "party/lists.h"
#include "ui/framework/scroll_list.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {

/// Two things side by side.
class DropItemListInfo : public UiElementsBaseList {
  public:
    using UiElementsBaseList::UiElementsBaseList;

    void Initialize(const Mapper& mapper) override { UiElementsBase::Initialize(mapper); }
    void Activate() override {}
    /// None hides the place.
    void SetItem(const HaveItem* item, int side);
};

/// What a battle has brought.
class Btl07_Result01_View : public ViewBase {
  public:
    using ViewBase::ViewBase;

    std::unique_ptr<UiScrollListV<DropItemListInfo>> list;

    void Initialize(const Mapper& screen) override;
    void Run();

  private:
    HaveItems items_;
    float time_ = 0;
};

class Btl07_Result01_Controller : public ControllerOf<Btl07_Result01_View> {
  public:
    using ControllerOf::ControllerOf;

    void Setup() override;
    void Run() override { view().Run(); }
};

}  // namespace seirinki::XdGUI

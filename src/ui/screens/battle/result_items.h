#pragma once

#include <memory>

#include "party/inventory_lists.h"
#include "ui/framework/scroll_list.h"
#include "ui/framework/soft_button.h"
#include "ui/screens/parts/item_list_screen.h"
#include "ui/screens/party/tab_bar.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {

/// A row with two items side by side.
class DropItemListInfo : public UiElementsBaseList {
  public:
    using UiElementsBaseList::UiElementsBaseList;

    void Initialize(const Mapper& mapper) override { UiElementsBase::Initialize(mapper); }
    void Activate() override {}
    /// Shows an item on one side of the row; null hides that side.
    void SetItem(const HaveItem* item, int side);
};

/// The items just received, for example from a battle, a quest or the thaw room. After a battle,
/// the battle itself closes the screen. In menus, the screen is opened as a page.
class Btl07_Result01_View : public ViewBase {
  public:
    using ViewBase::ViewBase;

    std::unique_ptr<UiScrollListV<DropItemListInfo>> list;

    void Initialize(const Mapper& screen) override;
    void BindKeys() { details_button_.SetSpecialKeyY(Layer); }
    void Run();
    void close();

  private:
    void make_list(const Mapper& screen);
    void OnClickButtonShousai();

    HaveItems items_;
    UiSoftButton details_button_{app}, next_button_{app};
    float elapsed_seconds_ = 0;
};

class Btl07_Result01_Controller : public ControllerOf<Btl07_Result01_View> {
  public:
    using ControllerOf::ControllerOf;

    void Setup() override;
    void Run() override { view().Run(); }
    void WakeupEnd() override;
    void DestroyBegin() override;
};

/// The items just received, in tabs by kind, each with its description.
class ReceivedItemList : public ItemListScreen {
  public:
    using ItemListScreen::ItemListScreen;

    void Initialize() override;
    void DestroyBegin() override;

  protected:
    HaveItems entries() const override;
    void fill_row(ItemListRow& row, const HaveItem& entry) override;
    std::string remark(const HaveItem& entry) const override;
    void TabSelected(int index) override;

  private:
    int tab_ = 0;
};

struct ReceivedItemTabs : Menu_ComTab_View {
    using Menu_ComTab_View::Menu_ComTab_View;
    void Initialize(const Mapper& screen) override;
};

}  // namespace seirinki::XdGUI

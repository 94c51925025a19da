#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "party/gear.h"
#include "party/lists.h"
#include "ui/framework/item_phase.h"
#include "ui/framework/scroll_list.h"
#include "ui/framework/soft_button.h"
#include "ui/screens/parts/goods_panel.h"
#include "ui/screens/parts/goods_row.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {

/// A list of things with the panel that tells about the selected one. The same pair of classes
/// shows items and, with another row, weapons and armour; what for stands in the phase of its layer
/// (`ItemPhase`), and the tab in its array.
class GoodsList_View : public ViewBase {
  public:
    using ViewBase::ViewBase;

    bool DisableButton = true;
    EItemType type = EItemType::MenuSupplies;
    ECall listMode = ECall::None;  ///< which shop or reward called the list up
    HaveItems rows;
    int selected = 0;
    std::unique_ptr<UiScrollListV<GoodsRow>> list;
    std::unique_ptr<UiSoftButton> favourite;         ///< locks a piece of gear
    std::vector<std::unique_ptr<UiButton>> dummies;  ///< hold the focus of an empty list

    /// What the controller does with a row: `changed` when it was just selected, else chosen.
    std::function<void(bool changed)> SelectedAction;

    void Initialize(const Mapper& screen) override;
    void DestroyBegin() override { list.reset(); }
    /// Reads the list anew and goes back to where this tab stood.
    void ListUpdate();
    /// Another tab of a battle's list.
    void ChangeType(EItemType wanted);
    void Selected(int row);
    void SetCursorActive(bool active);
    void SetStoredInfo();
    void Run();

    const HaveItem* row() const;
    bool equips() const;  ///< the list changes what somebody wears
    bool battle() const;
    std::optional<Gear> gear() const;  ///< of weapons or armour

  private:
    void read();
    void make_rows(int first);
    void fill(GoodsRow& row, int index);
    void name_item(GoodsRow& row, const HaveItem& item);
    void name_gear(GoodsRow& row, const HaveItem& item);
    void show_selected();
    void show_count();

    ItemPhase phase_;
    ETabType tab_ = ETabType::Supplies;
    int accessory_ = 0;
    std::unique_ptr<ItemInfo> info_;
    Handle<rt::ui::Text> count_;
};

class GoodsList_Controller : public ControllerOf<GoodsList_View> {
  public:
    using ControllerOf::ControllerOf;

    void Setup() override;
    void Run() override;
    void RecieveCommand(ECommand command, int param) override;

  private:
    enum class Phase { Init, Run, ItemUse, Exit };

    void focus();
    void choose(bool changed);
    void preview();
    void wear();
    void use_item();
    void lock_piece();
    void change_tab(int index);
    void back();

    Phase phase_ = Phase::Init;
};

}  // namespace seirinki::XdGUI

#pragma once

#include <memory>
#include <vector>

#include "ui/framework/elements.h"
#include "ui/framework/number.h"
#include "ui/screens/parts/condition_row.h"

namespace seirinki::XdGUI {

/// The row of an item in a list: icon, name and, if the template has them, a count, a value, and
/// markers for worn and for locked gear.
class ItemListRow : public UiElementsBaseList {
  public:
    using UiElementsBaseList::UiElementsBaseList;

    void SetIcon(SpritePtr icon);
    void SetName(std::string_view name);
    void SetHaveValue(int count);
    void SetHaveValueActive(bool active);
    void SetEquipIcon(bool active);
    /// Shows a value with its caption, such as "ATK" and the attack value.
    void SetParam(std::string_view caption, int value);
    void SetParam(std::string_view caption, std::string_view value);
    void HideParam();
    void SetLock(bool locked);
    /// Shows which stats the item raises and lowers, two at a time, with the icons used in battles.
    void SetChanges(std::vector<ConditionIcon> changes);
    void SetGrayDown(bool grey);
    void SetSelected(bool selected) override;
    void Run();

  protected:
    void OtherInit() override;

  private:
    void set_text(std::string_view path, std::string_view text);
    void set_visible(std::string_view path, bool active);

    UiNumber count_;
    std::unique_ptr<ConditionRow> change_icons_;
    std::vector<ConditionIcon> changes_;
    rt::Colour name_colour_, selected_name_colour_;
};

}  // namespace seirinki::XdGUI

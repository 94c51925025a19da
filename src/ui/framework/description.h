#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "ui/framework/elements.h"
#include "ui/framework/number.h"
#include "ui/framework/ui_button.h"

namespace seirinki::XdGUI {

/// The panel that explains an item or a skill. Templates have it in two sizes: "item_waku_base"
/// with flavour lines, and a small one without. Parts that a template doesn't have are skipped.
class ElementDescription {
  public:
    enum class Size { full, mini };
    ElementDescription(const Mapper& mapper, Size size = Size::full);

    void SetHyoudai(std::string_view text);  ///< sets the heading
    void SetEmptyText(std::string_view text);
    /// Joins the lines of a table into one text for the tall panel. The panel wraps the text
    /// itself, so only a new sentence begins on a new line.
    static std::string join_sentences(const std::vector<std::string>& lines);
    /// Shows the explanation. The full panel joins all lines into one text. The small panel has
    /// three labels, one for each line; further lines are dropped.
    void SetDescription(const std::vector<std::string>& text_list);
    void SetFlavoer(const std::vector<std::string>& text_list);
    void SetHosokuFlavoer(std::string_view textU, std::string_view textD);
    /// Switches between the explanation and the text for an empty list, which is shown if `active`.
    void DescriptionEmptyActive(bool active);

  private:
    using Label = Handle<rt::ui::Text>;
    Label m_hyoudaiText, m_flavorText, m_emptyText;
    std::vector<Label> m_setumeiText, m_hosokuText;
    Handle<rt::Object> m_setumeiBaceObj;
};

/// A tab that selects whether one item or all items are used. `SetActiveLock` marks the selected
/// tab.
class ElementUseModeChangeTab : public UiElementsBase {
  public:
    using UiElementsBase::UiElementsBase;

    UiButtonLock* GetUibutton() const { return m_useCountBtn.get(); }
    void SetActiveLock(bool active);

  protected:
    void OtherInit() override;

  private:
    std::unique_ptr<UiButtonLock> m_useCountBtn;
};

/// The trophy cup for one of the arena's trials. `SetClearStates` adds the star that shows that the
/// player has won the trial.
class UiTrophyCup : public UiElementsBase {
  public:
    using UiElementsBase::UiElementsBase;

    UiButtonImg* button() const { return m_trophyButton.get(); }
    void SetClearStates();

  protected:
    void OtherInit() override;

  private:
    std::unique_ptr<UiButtonImg> m_trophyButton;
};

}  // namespace seirinki::XdGUI

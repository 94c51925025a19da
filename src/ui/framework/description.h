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
/// with flavour lines, and a small one without. What a template lacks is left out.
class ElementDescription {
  public:
    enum class Size { full, mini };
    ElementDescription(const Mapper& mapper, Size size = Size::full);

    void SetHyoudai(std::string_view text);  ///< the heading
    void SetEmptyText(std::string_view text);
    /// Lines of a table as the tall panel shows them: it breaks them by itself, so only sentences
    /// begin a new one.
    static std::string sentences(const std::vector<std::string>& lines);
    /// Lines that are missing are emptied, too many are left out; flavour breaks where it must.
    void SetDescription(const std::vector<std::string>& text_list);
    void SetFlavoer(const std::vector<std::string>& text_list);
    void SetHosokuFlavoer(std::string_view textU, std::string_view textD);
    /// Shows what an empty list has to say instead.
    void DescriptionEmptyActive(bool active);

  private:
    using Label = Handle<rt::ui::Text>;
    Label m_hyoudaiText, m_flavorText, m_emptyText;
    std::vector<Label> m_setumeiText, m_hosokuText;
    Handle<rt::Object> m_setumeiBaceObj;
};

/// A tab that chooses how many are used; the open one is locked.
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

/// A cup of the arena, with a star once its rank is won.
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

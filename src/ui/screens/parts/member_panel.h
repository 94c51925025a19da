#pragma once

#include <array>
#include <functional>
#include <memory>

#include "ui/data/char_info.h"
#include "ui/framework/elements.h"
#include "ui/framework/number.h"
#include "ui/framework/ui_button.h"
#include "ui/screens/parts/gauge.h"

namespace seirinki::XdGUI {

/// The panel of a party member. It shows the face, the element, and either HP, EP and SP or the
/// stats with the changes that a piece of gear would bring.
class UiCockpit : public UiElementsBaseMove {
  public:
    using UiElementsBaseMove::UiElementsBaseMove;

    enum class DrawMode { points, stats };

    int CharId = 0;

    void SetId(int index, int charId);
    void SetFace(int character);
    void SetZoku(int element);
    void StatusDrawModeChage(DrawMode mode);
    /// Updates HP, EP and SP, regardless of the mode that is shown.
    void SetPoints(const CharInfo& info);
    void SetStats(const CharInfo& info);
    /// Shows how an item of this level would change the stats. The panel is greyed out if the
    /// character can't wear it.
    void SoubiChange(int item, int level);

    void SetSelected(bool selected) override;
    void SetCursorMode(SelectableCursor::Mode mode) { Cursor.SetMode(mode); }
    void SetOnClickAction(std::function<void(int index, int charId)> action);
    void Run();

  protected:
    void OtherInit() override;

  private:
    void set_greyed_out(bool isGray);
    void write_stat(std::size_t stat, std::string_view sign, int value, const rt::Colour& colour);

    std::unique_ptr<UiButton> button_;
    UiStatusGauge hp_bar_, ep_bar_;
    SpGauge sp_bars_;
    UiNumber hp_, ep_, sp_;
    Handle<rt::ui::Image> face_, background_, element_;
    Handle<rt::Object> points_, stats_, grey_overlay_;
};

}  // namespace seirinki::XdGUI

#include "runtime/ui/pointer.h"
#include "state/game_system.h"
#include "ui/data/help_charts.h"
#include "ui/framework/common.h"
#include "ui/framework/common_elements.h"
#include "ui/framework/dialogs/all.h"
#include "ui/framework/dialogs/dialog.h"
#include "ui/framework/input_focus.h"
#include "ui/framework/start.h"

namespace seirinki::XdGUI {
namespace {

/// The arrow that turns to the next page. It has the focus.
struct ChartWindow : UiElementsBaseMove {
    using UiElementsBaseMove::UiElementsBaseMove;
};

/// The pages of a help chart, each with an image and three lines of text. `DialogContent::phase` is
/// the number of the chart.
class Dialog_Chart03_View : public DialogView {
  public:
    explicit Dialog_Chart03_View(GameLib& app) : DialogView(app), UiWindow(app) {}

    ChartWindow UiWindow;
    bool IsBackSelect = false;  ///< set when all pages have been read

    void Initialize(const Mapper& uiCache) override {
        m_chartIdx = Bridge::GetPhase(app, Layer);
        UiWindow.Initialize(uiCache.child("Textpush/Textpush"));
        if (UiWindow.Root()) m_ArrowY = rt::ui::box_of(*UiWindow.Root()).position.y;
        for (const char* path : {"TEXT1", "TEXT2", "TEXT3"}) {
            m_chartText.emplace_back(uiCache.get<rt::ui::Text>(path));
        }
        m_chartImage = uiCache.get<rt::ui::Image>("chart_image");
        if (m_chartImage) m_ImageY = rt::ui::box_of(m_chartImage->object()).position.y;
        UtilityUI::TapBackShadowInit(app, uiCache, [this] { SetNextChart(); });
        show_page();
    }

    /// Turns to the next page, or ends the chart after the last page. A double click turns only one
    /// page.
    void SetNextChart() {
        if (scene().clock.real_now - m_ShownAt <= rt::ui::kReadingSeconds) return;
        ++m_chartLineIdx;
        if (!Info::Chart::IsChartEnd(app, m_chartIdx, m_chartLineIdx)) return show_page();
        Info::Chart::SetChartEnd(app, m_chartIdx);
        IsBackSelect = true;
    }

    void Run() {
        if (!UiWindow.Root()) return;
        rt::ui::box_of(*UiWindow.Root()).position.y =
            m_ArrowY - Common::BezieCursorMoveGet(Common::kArrowTravel, scene().clock.now);
    }

  private:
    void show_page() {
        m_ShownAt = scene().clock.real_now;
        std::vector<std::string> lines = Info::Chart::GetChartText(app, m_chartIdx, m_chartLineIdx);
        lines.resize(m_chartText.size());
        const bool has_text = !lines.front().empty();  // otherwise the page has only an image
        for (std::size_t i = 0; i < lines.size(); ++i) {
            if (m_chartText[i]) m_chartText[i]->text = std::move(lines[i]);
        }
        if (m_chartImage) {
            rt::ui::box_of(m_chartImage->object()).position.y = has_text ? m_ImageY : 0;
            m_chartImage->sprite = Info::Chart::GetChartImage(app, m_chartIdx, m_chartLineIdx);
        }
    }

    std::vector<Handle<rt::ui::Text>> m_chartText;
    Handle<rt::ui::Image> m_chartImage;
    int m_chartIdx = 0, m_chartLineIdx = 0;
    float m_ArrowY = 0, m_ImageY = 0;
    double m_ShownAt = 0;  ///< when the page appeared
};

class Dialog_Chart03_Controller : public DialogController {
  public:
    using DialogController::DialogController;

    void Setup() override {
        InputFocus::SetFocusAdd(app, Layer, view()->UiWindow, [this] { show_next_page(); });
        InputFocus::FocusSet(app, &view()->UiWindow);
    }

  private:
    Dialog_Chart03_View* view() const {
        return static_cast<Dialog_Chart03_View*>(DialogController::view());
    }
    void show_next_page() {
        if (m_Phase == EPhase::Run) view()->SetNextChart();
    }
    void on_back() override { show_next_page(); }
    void on_frame() override {
        view()->Run();
        if (m_Phase != EPhase::Run || !view()->IsBackSelect) return;
        view()->IsBackSelect = false;
        close(kNoChoice, ESound::OK);
    }
    void on_closed() override { app.ChartDrawFlg = false; }
};

}  // namespace

void add_dialog_chart(GameLib& app) {
    add_screen<Dialog_Chart03_View, Dialog_Chart03_Controller>(app, "Dialog_Chart03");
}

}  // namespace seirinki::XdGUI

#pragma once

#include <string>

#include "platform/screenshots.h"
#include "ui/screens/activities/button_grid.h"
#include "ui/screens/parts/list_screen.h"

namespace seirinki::XdGUI {

/// The screenshots that the player has taken, the newest first.
class ScreenshotList : public ListScreen<std::string> {
  public:
    explicit ScreenshotList(GameLib& app) : ListScreen(app, {.row = "select_data"}) {}

    void Initialize() override;
    void Setup() override;
    void Run() override;

  protected:
    std::vector<std::string> entries() const override;
    void fill_row(UiElementsBaseList& row, const std::string& name) override;
    void show_details(const std::string* name) override;
    void on_chosen(const std::string& name) override;

  private:
    void reload_if_changed();
    void show_screenshot(const std::string& name);
    void confirm_delete();

    ScreenShotManager screenshots_{screenshot_folder()};
    UiSoftButton* delete_button_ = nullptr;
    int frames_ = 0;
    /// Frames until the selected screenshot is loaded. Screenshots that the player quickly skips
    /// aren't loaded.
    int load_delay_ = 0;
};

/// A screenshot in full screen. `ScreenRequest::phase` is its row in the list.
class ScreenshotView : public ControllerBase {
  public:
    using ControllerBase::ControllerBase;

    void Initialize() override;
    void Setup() override { screenshot_button_.take_focus(app); }

  private:
    ButtonGrid screenshot_button_{*this};
};

}  // namespace seirinki::XdGUI

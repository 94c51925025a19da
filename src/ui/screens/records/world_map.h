#pragma once

#include <memory>
#include <vector>

#include "features/world_map.h"
#include "ui/screens/parts/list_screen.h"

namespace seirinki::XdGUI {

/// The world map with everything that the party knows about it, and a list of the places to which
/// the party can warp.
class Game01_Walk_Controller : public ListScreen<WorldPlace> {
  public:
    explicit Game01_Walk_Controller(GameLib& app) : ListScreen(app, {.row = "select_data"}) {}

    void Initialize() override;
    void Setup() override;
    void Run() override;

  protected:
    std::vector<WorldPlace> things() const override { return GetWorldMapPlace(app); }
    void write(UiElementsBaseList& row, const WorldPlace& place) override;
    void tell(const WorldPlace* place) override;
    void chosen(const WorldPlace& place) override;

  private:
    void draw_marks();
    /// Handles a press on the picture, where places can be selected, too. `at` is relative to the
    /// centre of the picture.
    void press(rt::Vec2 at);

    std::vector<std::unique_ptr<UiElementsBase>> marks_;
    /// The markers of the next goal, which are animated.
    std::vector<rt::Handle<rt::ui::Image>> goals_;
};

}  // namespace seirinki::XdGUI

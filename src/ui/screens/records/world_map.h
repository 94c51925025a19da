#pragma once

#include <memory>
#include <vector>

#include "activities/world_map.h"
#include "ui/screens/parts/list_screen.h"

namespace seirinki::XdGUI {

/// The world map with everything that the party knows about it, and a list of the places to which
/// the party can warp.
class Game01_Walk_Controller : public ListScreen<WorldMapRow> {
  public:
    explicit Game01_Walk_Controller(GameLib& app) : ListScreen(app, {.row = "select_data"}) {}

    void Initialize() override;
    void Setup() override;
    void Run() override;

  protected:
    std::vector<WorldMapRow> entries() const override { return GetWorldMapPlace(app); }
    void fill_row(UiElementsBaseList& row, const WorldMapRow& location) override;
    void show_details(const WorldMapRow* location) override;
    void on_chosen(const WorldMapRow& location) override;

  private:
    void create_markers();
    void set_up_marker(UiElementsBase& element, const MapMarker& marker);
    void show_vehicle();
    /// Handles a press on the map image, where locations can be selected, too. `point` is relative
    /// to the centre of the image.
    void on_map_pressed(rt::Vec2 point);

    std::vector<std::unique_ptr<UiElementsBase>> markers_;
    /// The markers of the next goal, which are animated.
    std::vector<rt::Handle<rt::ui::Image>> goal_icons_;
};

}  // namespace seirinki::XdGUI

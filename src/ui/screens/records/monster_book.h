#pragma once

#include <memory>
#include <vector>

#include "activities/monster_book.h"
#include "ui/screens/parts/condition_marks.h"
#include "ui/screens/parts/list_screen.h"

namespace rt {
class Camera;
}

namespace seirinki::XdGUI {

/// The monster book. It lists the monsters by habitat, with their values, and shows the selected
/// monster on a stage, where it is animated and can be turned.
class Menu07_Book_Controller : public ListScreen<BookRow> {
  public:
    explicit Menu07_Book_Controller(GameLib& app) : ListScreen(app, {.row = "select_data"}) {}

    void Initialize() override;
    void Setup() override;
    void Run() override;
    void DestroyBegin() override;

  protected:
    std::vector<BookRow> entries() const override { return GetZukanList(app); }
    void fill_row(UiElementsBaseList& row, const BookRow& monster) override;
    void show_details(const BookRow* monster) override;

  private:
    void make_camera();
    void select_next_habitat();
    void show_values(const BookRow* monster);
    void show_model(const BookPage& page);
    void turn_model_by_touch();

    UiSoftButton* spin_button_ = nullptr;
    rt::Handle<rt::Camera> camera_;
    int model_delay_ = 0;  ///< frames until the selected monster appears on the stage
    float rotation_ = 0;
    bool is_silhouette_ = false;  ///< the party hasn't met this monster yet
    int last_touch_x_ = -1;       ///< last position of the finger on the stage, or -1
    BookPage page_;
    UiCondition resistance_icons_{app};
};

}  // namespace seirinki::XdGUI

#pragma once

#include <memory>
#include <vector>

#include "features/book.h"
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
    std::vector<BookRow> things() const override { return GetZukanList(app); }
    void write(UiElementsBaseList& row, const BookRow& monster) override;
    void tell(const BookRow* monster) override;

  private:
    void next_habitat();
    void show_model(const BookPage& page);

    UiSoftButton* spin_ = nullptr;
    rt::Handle<rt::Camera> camera_;
    int wait_ = 0;  ///< frames until the selected monster appears on the stage
    float turn_ = 0;
    bool is_shadow_ = false;  ///< the party hasn't met this monster yet
    int finger_ = -1;         ///< last position of the finger on the stage, or -1
    BookPage page_;
    UiCondition resisted_{app};
};

}  // namespace seirinki::XdGUI

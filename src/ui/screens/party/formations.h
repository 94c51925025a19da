#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "ui/screens/parts/grid_board.h"
#include "ui/screens/parts/list_screen.h"

namespace seirinki::XdGUI {

/// The base class of screens on which the player moves the party members on a board.
class BoardScreen : public ControllerBase {
  public:
    using ControllerBase::ControllerBase;

    void Setup() override;
    void Run() override { board_->Run(); }
    bool Back() override { return board_->PutBack(); }

  protected:
    void set_up_board(std::string_view title, std::unique_ptr<GridBoard> board);

  private:
    std::unique_ptr<GridBoard> board_;
};

/// The line-up of a party of up to five members. `ScreenRequest::phase` is the member from whose
/// page this screen was opened.
class Menu09_Strategy_Controller : public BoardScreen {
  public:
    using BoardScreen::BoardScreen;

    void Initialize() override;

  protected:
    void TabSelected(int index) override;
};

/// The positions of the party members in a formation. `ScreenRequest::phase` is the formation.
class Menu09_Jinkei02_Controller : public BoardScreen {
  public:
    using BoardScreen::BoardScreen;

    void Initialize() override;
};

/// The base class of the lists of formations. It shows their names and small grids, and describes
/// the selected formation.
class FormationList : public ListScreen<int> {
  public:
    explicit FormationList(GameLib& app) : ListScreen(app, {.row = "formation_BTN"}) {}

    void Initialize() override;

  private:
    void fill_row(UiElementsBaseList& row, const int& formation) override;
    void show_details(const int* formation) override;
};

/// The formations in the main menu, for a party of six. The selected formation is previewed on the
/// grid before the player confirms it.
class Menu09_Jinkei_Controller : public FormationList {
  public:
    using FormationList::FormationList;

    void Initialize() override;
    void WakeupEnd() override;

  protected:
    std::vector<int> entries() const override;
    void on_selected(const int& formation) override;
    void on_chosen(const int& formation) override;
    void TabSelected(int index) override;

  private:
    void open_editor();

    std::unique_ptr<GridBoard> board_;
    UiSoftButton* edit_button_ = nullptr;
};

/// The learned formations in a battle. Selecting a formation moves the party into it.
class Btl_Jinkei_Controller : public FormationList {
  public:
    using FormationList::FormationList;

    void Initialize() override;
    void Setup() override;

  protected:
    std::vector<int> entries() const override;
    void on_selected(const int& formation) override;
    void on_chosen(const int& formation) override;

  private:
    UiSoftButton* confirm_button_ = nullptr;
    bool is_initialised_ = false;
};

}  // namespace seirinki::XdGUI

#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "ui/screens/parts/grid_board.h"
#include "ui/screens/parts/list_screen.h"

namespace seirinki::XdGUI {

/// A screen that is a board on which the party is moved about.
class BoardScreen : public ControllerBase {
  public:
    using ControllerBase::ControllerBase;

    void Setup() override;
    void Run() override { board_->Run(); }
    bool Back() override { return board_->PutBack(); }

  protected:
    void begin(std::string_view title, std::unique_ptr<GridBoard> board);

  private:
    std::unique_ptr<GridBoard> board_;
};

/// Who of a party of up to five stands where. The phase is the member whose page led here.
class Menu09_Strategy_Controller : public BoardScreen {
  public:
    using BoardScreen::BoardScreen;

    void Initialize() override;

  protected:
    void TabSelected(int index) override;
};

/// Who stands where in a formation, which is the phase of the layer.
class Menu09_Jinkei02_Controller : public BoardScreen {
  public:
    using BoardScreen::BoardScreen;

    void Initialize() override;
};

/// What lists of formations share: names, small pictures of each, and what the selected one does.
class FormationList : public ListScreen<int> {
  public:
    explicit FormationList(GameLib& app) : ListScreen(app, {.row = "formation_BTN"}) {}

    void Initialize() override;

  private:
    void write(UiElementsBaseList& row, const int& formation) override;
    void tell(const int* formation) override;
};

/// Formations of a party of six: each is shown on the grid before it is taken.
class Menu09_Jinkei_Controller : public FormationList {
  public:
    using FormationList::FormationList;

    void Initialize() override;
    void WakeupEnd() override;

  protected:
    std::vector<int> things() const override;
    void selected(const int& formation) override;
    void chosen(const int& formation) override;
    void TabSelected(int index) override;

  private:
    void edit();

    std::unique_ptr<GridBoard> board_;
    UiSoftButton* edit_ = nullptr;
};

/// The learned ones in a battle, where the party itself goes to its places.
class Btl_Jinkei_Controller : public FormationList {
  public:
    using FormationList::FormationList;

    void Initialize() override;
    void Setup() override;

  protected:
    std::vector<int> things() const override;
    void selected(const int& formation) override;
    void chosen(const int& formation) override;

  private:
    UiSoftButton* take_ = nullptr;
    bool running_ = false;
};

}  // namespace seirinki::XdGUI

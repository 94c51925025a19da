#pragma once

#include <memory>
#include <vector>

#include "ui/framework/select_list.h"
#include "ui/framework/soft_button.h"
#include "ui/screens/parts/grid_board.h"
#include "ui/screens/screen.h"

namespace seirinki::XdGUI {

/// Who of a party of up to five stands where. The phase is the member whose page led here.
class Menu09_Strategy_Controller : public ControllerBase {
  public:
    using ControllerBase::ControllerBase;

    void Initialize() override;
    void Setup() override { board_->TakeFocus(); }
    void Run() override { board_->Run(); }
    bool Back() override { return board_->PutBack(); }

  protected:
    void TabSelected(int index) override;

  private:
    std::unique_ptr<GridBoard> board_;
};

/// What lists of formations share: names, small pictures of each, and what the selected one does.
class FormationList : public ControllerBase {
  public:
    using ControllerBase::ControllerBase;

    void Initialize() override;
    void Setup() override { list_.take_focus(); }

  protected:
    virtual std::vector<int> formations() const = 0;
    virtual void selected(int formation) = 0;
    virtual void chosen(int formation) = 0;
    int formation() const { return formations_[static_cast<std::size_t>(list_.selected())]; }

    SelectList<> list_{*this, {.row = "formation_BTN"}};

  private:
    void write(UiElementsBaseList& row, int formation);

    std::vector<int> formations_;
};

/// Formations of a party of six: each is shown on the grid before it is taken.
class Menu09_Jinkei_Controller : public FormationList {
  public:
    using FormationList::FormationList;

    void Initialize() override;
    void Setup() override;
    void WakeupEnd() override;

  protected:
    std::vector<int> formations() const override;
    void selected(int formation) override;
    void chosen(int formation) override;
    void TabSelected(int index) override;

  private:
    void edit();

    std::unique_ptr<GridBoard> board_;
    std::unique_ptr<UiSoftButton> edit_;
};

/// The learned ones in a battle, where the party itself goes to its places.
class Btl_Jinkei_Controller : public FormationList {
  public:
    using FormationList::FormationList;

    void Initialize() override;

  protected:
    std::vector<int> formations() const override;
    void selected(int formation) override;
    void chosen(int formation) override;

  private:
    bool running_ = false;
};

/// Who stands where in a formation, which is the phase of the layer.
class Menu09_Jinkei02_Controller : public ControllerBase {
  public:
    using ControllerBase::ControllerBase;

    void Initialize() override;
    void Setup() override { board_->TakeFocus(); }
    void Run() override { board_->Run(); }
    bool Back() override { return board_->PutBack(); }

  private:
    std::unique_ptr<GridBoard> board_;
};

}  // namespace seirinki::XdGUI

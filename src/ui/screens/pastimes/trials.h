#pragma once

#include "ui/framework/description.h"
#include "ui/screens/pastimes/button_grid.h"

namespace seirinki::XdGUI {

/// The arena メテオジム. The player chooses a trial by its trophy cup, and fights against three
/// teams there.
class Game01_Arena02_Controller : public ControllerBase {
  public:
    using ControllerBase::ControllerBase;

    void Initialize() override;
    void Setup() override;
    void Run() override { go_.run(); }
    bool Back() override;

  private:
    void select(int level);
    void step(int by);
    void ask();
    void leave(int level);

    int level_ = 0;
    std::vector<std::unique_ptr<UiTrophyCup>> cups_;
    std::unique_ptr<UiButtonImgOnly> left_, right_;
    ButtonGrid go_{*this};
};

}  // namespace seirinki::XdGUI

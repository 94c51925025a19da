#pragma once

#include <memory>
#include <vector>

#include "ui/framework/select_list.h"
#include "ui/framework/ui_button.h"
#include "ui/screens/screen.h"

// Screens that are only read.

namespace seirinki::XdGUI {

/// The topics of the help. The one opened last is where keys begin, until another tab is opened.
class HelpTopics : public ControllerBase {
  public:
    using ControllerBase::ControllerBase;

    void Initialize() override;
    void Setup() override;
    void Run() override;

  private:
    void open(int topic);

    std::vector<std::unique_ptr<UiButton>> topics_;
};

/// A list of lines to scroll through.
class Reading : public ControllerBase {
  public:
    Reading(GameLib& app, std::string row)
        : ControllerBase(app), list_(*this, {.row = std::move(row), .is_read = true}) {}

    void Setup() override { list_.take_focus(); }

  protected:
    SelectList<> list_;
};

/// A topic, which is the phase of the layer, with its pictures.
class HelpTopic : public Reading {
  public:
    explicit HelpTopic(GameLib& app) : Reading(app, "help") {}

    void Initialize() override;
    void DestroyEnd() override;
};

/// The play record.
class PlayFigures : public Reading {
  public:
    explicit PlayFigures(GameLib& app) : Reading(app, "select_data") {}

    void Initialize() override;
};

/// The licences of what the game is made with.
class Rights : public Reading {
  public:
    explicit Rights(GameLib& app) : Reading(app, "log_comment") {}

    void Initialize() override;
};

/// The last lines that were said: a page of the quests, or over a message (`kLogOfMessage`).
class SpokenLines : public Reading {
  public:
    explicit SpokenLines(GameLib& app) : Reading(app, "log_comment") {}

    void Initialize() override;
    void Setup() override;
    bool Back() override;
};

}  // namespace seirinki::XdGUI

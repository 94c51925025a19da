#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "ui/framework/select_list.h"
#include "ui/framework/ui_button.h"
#include "ui/screens/screen.h"

// Screens that are only read.

namespace seirinki::XdGUI {

/// The help topic that tells how the story goes on, for players who are lost.
inline constexpr int kStoryTopic = 7;
/// Returns the value of `help_idx` with which the help opens the page of a topic at once.
constexpr std::int8_t opens_at_once(int topic) { return static_cast<std::int8_t>(~topic); }

/// The list of help topics. The focus begins on the topic opened last, until the player opens
/// another tab.
class HelpBase_Controller : public ControllerBase {
  public:
    using ControllerBase::ControllerBase;

    void Initialize() override;
    void Setup() override;
    void Run() override;

  private:
    void open(int topic);

    std::vector<std::unique_ptr<UiButton>> topics_;
    bool begins_with_page_ = false;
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

/// A help topic with its pictures. The phase of the layer is the topic.
class HelpInfo_Controller : public Reading {
  public:
    explicit HelpInfo_Controller(GameLib& app) : Reading(app, "help") {}

    void Initialize() override;
    void DestroyEnd() override;

  private:
    void turn(int way);

    std::vector<int> chapters_;  ///< the rows of their headings
};

/// The play record.
class Menu08_Info_Controller : public Reading {
  public:
    explicit Menu08_Info_Controller(GameLib& app) : Reading(app, "select_data") {}

    void Initialize() override;
};

/// The licences of what the game is made with.
class Kenri_Controller : public Reading {
  public:
    explicit Kenri_Controller(GameLib& app) : Reading(app, "log_comment") {}

    void Initialize() override;
};

/// The log of the last lines that were said. It is a page of the quests, or lies over a message
/// (`kLogOfMessage`).
class Menu08_Rireki_Controller : public Reading {
  public:
    explicit Menu08_Rireki_Controller(GameLib& app) : Reading(app, "log_comment") {}

    void Initialize() override;
    void Setup() override;
    bool Back() override;
};

}  // namespace seirinki::XdGUI

#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "ui/framework/select_list.h"
#include "ui/framework/ui_button.h"
#include "ui/screens/screen.h"

// Screens that only show text to read.

namespace seirinki::XdGUI {

/// The help topic that explains how to continue the story, for players who are lost.
inline constexpr int kStoryTopic = 7;
/// Returns the value of `help_idx` that makes the help open the page of a topic immediately.
constexpr std::int8_t direct_help_index(int topic) { return static_cast<std::int8_t>(~topic); }
constexpr bool is_direct_help_index(int help_index) { return help_index < 0; }
/// Returns the topic of a `direct_help_index`.
constexpr std::int8_t direct_help_topic(int help_index) {
    return static_cast<std::int8_t>(~help_index);
}

/// The list of help topics. The focus starts on the topic that was selected last, until the player
/// opens another tab.
class HelpBase_Controller : public ControllerBase {
  public:
    using ControllerBase::ControllerBase;

    void Initialize() override;
    void Setup() override;
    void Run() override;

  private:
    void open_topic(int topic);

    std::vector<std::unique_ptr<UiButton>> topics_;
    bool opens_topic_first_ = false;
};

/// A scrollable list of lines.
class TextListScreen : public ControllerBase {
  public:
    TextListScreen(GameLib& app, std::string row)
        : ControllerBase(app), list_(*this, {.row = std::move(row), .is_read_only = true}) {}

    void Setup() override { list_.take_focus(); }

  protected:
    SelectList<> list_;
};

/// A help topic with its images. `ScreenRequest::phase` is the topic.
class HelpInfo_Controller : public TextListScreen {
  public:
    explicit HelpInfo_Controller(GameLib& app) : TextListScreen(app, "help") {}

    void Initialize() override;
    void DestroyEnd() override;

  private:
    void change_chapter(int direction);

    std::vector<int> chapters_;  ///< the rows of the chapter headings
};

/// The play record.
class Menu08_Info_Controller : public TextListScreen {
  public:
    explicit Menu08_Info_Controller(GameLib& app) : TextListScreen(app, "select_data") {}

    void Initialize() override;
};

/// The licences of the components that the game uses.
class Kenri_Controller : public TextListScreen {
  public:
    explicit Kenri_Controller(GameLib& app) : TextListScreen(app, "log_comment") {}

    void Initialize() override;
};

/// The log of the most recent dialogue lines. It is opened from the list of quests or, with the
/// phase `kLogOpenedFromMessage`, over a message.
class Menu08_Rireki_Controller : public TextListScreen {
  public:
    explicit Menu08_Rireki_Controller(GameLib& app) : TextListScreen(app, "log_comment") {}

    void Initialize() override;
    void Setup() override;
    bool Back() override;
};

}  // namespace seirinki::XdGUI

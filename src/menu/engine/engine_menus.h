#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

namespace seirinki {
struct GameLib;

// Menus that the engine draws itself, directly over the field. Open menus form a stack; only the
// top menu is drawn and handles input. The first menu slides in from above, and the last one slides
// out again.

class EngineMenu {
  public:
    virtual ~EngineMenu() = default;

    virtual std::string_view name() const = 0;
    virtual void handle_input(GameLib& app) = 0;
    virtual void draw(GameLib& app) = 0;
    /// Called when the menu above this one has closed.
    virtual void on_reopened(GameLib&) {}
};

/// Opens a menu on top of all open menus.
void add_menu(GameLib& app, std::unique_ptr<EngineMenu> menu);
/// Closes the top menu at the end of its frame.
void kill_menu(GameLib& app);
/// Closes the top menu if the player goes back in this frame. Returns whether that happened.
bool close_menu_on_back(GameLib& app);

/// `ask_menu_question` asks for confirmation of an action that can't be undone, and calls `on_yes`
/// if the player agrees. `show_menu_message` explains why an action isn't possible. The menu waits
/// until the player has answered.
void ask_menu_question(GameLib& app, std::string text, std::function<void()> on_yes);
void show_menu_message(GameLib& app, std::string text);

/// Runs the top menu for one frame. Returns false once the last menu has slid out.
bool menu_exec(GameLib& app);
void menu_draw(GameLib& app);
/// Returns the name of the top menu, or an empty string if no menu is open.
std::string_view top_menu_name(const GameLib& app);

}  // namespace seirinki

#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

namespace seirinki {
struct GameLib;

// Menus that the engine draws itself, right over the field. Open menus lie on each other; only the
// top one is drawn and handles what the player does. The first menu slides in from above, and the
// last one slides out again.

class EngineMenu {
  public:
    virtual ~EngineMenu() = default;

    virtual std::string_view name() const = 0;
    virtual void control(GameLib& app) = 0;
    virtual void draw(GameLib& app) = 0;
    /// Called when the menu above this one has closed.
    virtual void shown_again(GameLib&) {}
};

/// Opens a menu above all open ones.
void add_menu(GameLib& app, std::unique_ptr<EngineMenu> menu);
/// Closes the top menu at the end of its frame.
void kill_menu(GameLib& app);
/// Closes the top menu if the player goes back in this frame; true when that is so.
bool menu_ret(GameLib& app);

/// `menu_ask` asks before something is done that can't be undone, and calls `yes` if the player
/// agrees; `menu_tell` says why something isn't done. The menu waits until the player has answered.
void menu_ask(GameLib& app, std::string text, std::function<void()> yes);
void menu_tell(GameLib& app, std::string text);

/// Runs a frame of the top menu. False as soon as the last menu has slid out.
bool menu_exec(GameLib& app);
void menu_draw(GameLib& app);
/// The name of the top menu; empty when none is open.
std::string_view open_engine_menu(const GameLib& app);

}  // namespace seirinki

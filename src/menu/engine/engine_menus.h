#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

namespace seirinki {
struct GameLib;

// Menus that the engine draws itself, right over the field. They lie on each other, and only the
// top one is seen and hears the player. The first slides in from above, the last slides out again.

class EngineMenu {
  public:
    virtual ~EngineMenu() = default;

    virtual std::string_view name() const = 0;
    virtual void control(GameLib& app) = 0;
    virtual void draw(GameLib& app) = 0;
    /// The menu above it is gone.
    virtual void shown_again(GameLib&) {}
};

/// Opens one above those that are there.
void add_menu(GameLib& app, std::unique_ptr<EngineMenu> menu);
/// Closes the top one at the end of its frame.
void kill_menu(GameLib& app);
/// The same when the player goes back in this frame; whether that is so.
bool menu_ret(GameLib& app);

/// Asks before something is done that can't be taken back, or says why something isn't done. The
/// menu stands still until the player has answered.
void menu_ask(GameLib& app, std::string text, std::function<void()> yes);
void menu_tell(GameLib& app, std::string text);

/// A frame of the top one. False as soon as the last has slid out.
bool menu_exec(GameLib& app);
void menu_draw(GameLib& app);
/// The top one's name, or nothing.
std::string_view open_engine_menu(const GameLib& app);

}  // namespace seirinki

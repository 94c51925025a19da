#pragma once

#include <functional>
#include <string>
#include <vector>

#include "runtime/devices.h"
#include "runtime/math.h"
#include "workshop/play_hands.h"
#include "workshop/play_witness.h"

namespace rt {
class Machine;
class Object;
}  // namespace rt

namespace seirinki {
struct GameLib;
enum class FieldButton : int;

/// Makes the current step of a play fail: throws std::runtime_error with this reason.
[[noreturn]] void fail(const std::string& why);

/// Returns a list of the open layers and their screens. "-" marks a hidden screen, "!" one that
/// ignores input.
std::string open_screens(GameLib& app);

/// Returns the number of visible cursors on the screens that accept input, not counting the
/// highlight of the open tab.
int cursors_shown(GameLib& app);

/// Navigates the menus by reading the texts on the screen, with the input devices chosen by `Hand`.
/// If a step fails, it throws std::runtime_error with the reason.
class PlayMenu {
  public:
    PlayMenu(rt::Machine& machine, GameLib& app, Hand hand);

    /// Simulates clumsy input while opening screens and in dialogue: presses buttons twice and hits
    /// neighbouring keys.
    bool clumsy = false;
    PlayWitness witness;  ///< checks that clumsy input doesn't cost the player anything
    PlayHands hands;

    /// Presses the button with this text, on a screen or on the field's menu bar. With keys, moves
    /// the cursor to the button first. "戦略=X" presses the button's own shortcut key, here X.
    void choose(const std::string& what);
    void back();
    /// Presses back until this screen is in front; "field" closes all screens.
    void back_to(const std::string& screen);
    /// Opens a screen by choosing the buttons in `way`, calls `look`, and goes back to the starting
    /// point. Fails if the same screens aren't open and active again, or if the party's items,
    /// money or saves have changed.
    void visit(const std::string& screen, const std::vector<std::string>& way,
               const std::function<void()>& look);
    /// Returns the texts of all screens that accept input, line by line.
    std::string text() const;
    /// Whether the engine shows the on-screen button for a key, and the position at which to touch
    /// it.
    bool shows(int key) const;
    rt::Vec2 pixel_of(int key) const;
    /// Whether touch input moves the party with the on-screen pad instead of by taps on the map.
    bool by_screen_pad() const;

  private:
    struct Target {
        rt::Object* object = nullptr;
        int layer = -1;
    };

    void frames(int count);
    /// Runs frames until all screens have finished opening, closing and fading.
    void settle();
    void tap(rt::Vec2 pixel);
    void drag(rt::Vec2 from, rt::Vec2 to);
    void press(rt::Key key);
    void take_up_keys();
    void confirm();
    void special(const std::string& key);
    /// Whether to repeat a press: always when clumsy, otherwise sometimes while a screen is still
    /// opening or closing and ignores input.
    bool presses_again();

    Target find(const std::string& what) const;
    Target search(const std::string& what);
    rt::Vec2 middle(rt::Object& object) const;
    std::string row_below(rt::Object& cursor) const;
    rt::Object* met_at(rt::Object& object) const;
    void touch(const Target& target);
    void walk_to(const std::string& what);
    void only_move();
    void read_help();
    rt::Object* under_cursor() const;
    bool in_tabs() const;

    void tap_key(int key) { tap(pixel_of(key)); }
    void walk_to_key(int key);
    void choose_in_engine_menu(const std::string& what);
    void choose_on_field(const std::string& what);
    void choose_on_title(const std::string& what);

    /// Returns the position of an arrow or the confirm button on the on-screen pad, or none if that
    /// pad isn't in use.
    std::optional<rt::Vec2> on_screen_pad(rt::Key key) const;

    rt::Machine& machine_;
    GameLib& app_;
    const PlayHands::Frame frame_ = [this] { frames(1); };
    bool clumsy_now_ = false;
};

}  // namespace seirinki

#pragma once

#include <functional>
#include <string>
#include <vector>

#include "devtools/loss_check.h"
#include "devtools/simulated_input.h"
#include "input/keys.h"
#include "runtime/devices.h"
#include "runtime/math.h"

namespace rt {
class Machine;
class Object;
}  // namespace rt

namespace seirinki {
struct GameLib;
enum class FieldButton : int;

/// Buttons that the engine draws on the screen, numbered as in input/keys.h.
namespace screen_button {
enum : int {
    back = KEY_DIR_SOFT1,
    open_menu_bar = KEY_DIR_SOFT2,
    confirm = KEY_DIR_SELECT,
    arrow_pad = KEY_DIR_MOVE,
    first_entry = KEY_DIR_0,  ///< the first entry of a menu; the others follow
};
}

/// Makes the current step of a play fail: throws std::runtime_error with this reason.
[[noreturn]] void fail(const std::string& why);

/// Returns a list of the open layers and their screens. "-" marks a hidden screen, "!" one that
/// ignores input. If no screen is open, describes what the engine shows instead.
std::string describe_open_screens(GameLib& app);

/// Returns the number of visible cursors on the screens that accept input, not counting the
/// highlight of the open tab.
int count_cursors(GameLib& app);

/// Navigates the menus by reading the texts on the screen, with the input devices chosen by
/// `InputDevice`. If a step fails, it throws std::runtime_error with the reason.
class MenuNavigator {
  public:
    MenuNavigator(rt::Machine& machine, GameLib& app, InputDevice device);

    /// Simulates clumsy input while opening screens and in dialogue: presses buttons twice and hits
    /// neighbouring keys.
    bool simulates_mistakes = false;
    ItemLossCheck item_loss_check;  ///< checks that clumsy input doesn't cost the player anything
    SimulatedInput input;

    /// Presses the button with this text, on a screen or on the field's menu bar. With keys, moves
    /// the cursor to the button first. "戦略=X" presses the button's own shortcut key, here X.
    void press_button(const std::string& label);
    void go_back();
    /// Presses back until this screen is in front; "field" closes all screens.
    void go_back_to(const std::string& screen);
    /// Opens a screen by choosing the buttons in `buttons`, calls `on_open`, and goes back to the
    /// starting point. Fails if the same screens aren't open and active again, or if the party's
    /// items, money or saves have changed.
    void visit_screen(const std::string& screen, const std::vector<std::string>& buttons,
                      const std::function<void()>& on_open);
    /// Returns the texts of all screens that accept input, line by line.
    std::string screen_text() const;
    /// Whether the engine shows a button (`screen_button`), and the position at which to touch it.
    bool is_button_visible(int button) const;
    rt::Vec2 button_position(int button) const;
    /// Whether touch input moves the party with the on-screen pad instead of by taps on the map.
    bool uses_screen_pad() const;

  private:
    struct Target {
        rt::Object* object = nullptr;
        int layer = -1;
    };

    void run_frames(int count);
    /// Runs frames until all screens have finished opening, closing and fading.
    void wait_until_idle();
    void tap(rt::Vec2 pixel);
    void drag(rt::Vec2 from, rt::Vec2 to);
    void press(rt::Key key);
    void show_key_cursor();
    void confirm();
    void press_shortcut(const std::string& key);
    /// Repeats a press a few frames later: always when clumsy, otherwise sometimes, if a screen is
    /// still opening or closing and ignores input.
    void repeat_press(const std::function<void()>& press_again);

    Target find_button(const std::string& label) const;
    Target scroll_to_button(const std::string& label);
    rt::Vec2 centre_of(rt::Object& object) const;
    std::string describe_row(rt::Object& cursor) const;
    rt::Object* object_hit_at(rt::Object& object) const;
    void tap_button(const Target& target);
    void scroll_and_tap(const std::string& name);
    std::vector<rt::Key> arrow_keys_towards(const Target& target, rt::Object* cursor) const;
    void move_cursor_to(const std::string& label);
    void move_cursor_from_list_to_tabs();
    void check_arrow_keys();
    void close_help();
    rt::Object* object_under_cursor() const;
    bool is_in_tabs() const;

    void tap_engine_button(int button) { tap(button_position(button)); }
    void move_title_cursor_to(int button);
    void choose_in_engine_menu(const std::string& label);
    void choose_on_field(const std::string& label);
    void tap_menu_bar(FieldButton button);
    void choose_on_menu_bar(FieldButton button);
    void open_with_buttons(const std::vector<std::string>& buttons);
    void choose_on_title(const std::string& label);

    /// Returns the position of an arrow or the confirm button on the on-screen pad, or none if that
    /// pad isn't in use.
    std::optional<rt::Vec2> screen_pad_position(rt::Key key) const;

    rt::Machine& machine_;
    GameLib& app_;
    const SimulatedInput::RunFrame run_frame_ = [this] { run_frames(1); };
    bool makes_mistakes_now_ = false;
};

}  // namespace seirinki

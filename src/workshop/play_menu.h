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

/// Ends a step of a play: throws std::runtime_error that says what is in the way.
[[noreturn]] void fail(const std::string& why);

/// Lists every open layer with its screen; "-" behind those that sleep, "!" behind those that take
/// no input.
std::string open_screens(GameLib& app);

/// How many cursors the screens show that take input. The highlight of the open tab doesn't count.
int cursors_shown(GameLib& app);

/// Finds its way through menus by reading them, with a finger, with keys alone or with a pad alone.
/// Every step throws std::runtime_error that says what is in the way.
class PlayMenu {
  public:
    PlayMenu(rt::Machine& machine, GameLib& app, Hand hand);

    /// On the way to a screen, and in talks, presses twice and rolls from one key onto others.
    bool clumsy = false;
    PlayWitness witness;  ///< checks that clumsy presses cost nothing
    PlayHands hands;

    /// Chooses the button with this text, on a screen or on the field's bar. Keys move the cursor
    /// there; "戦略=X" is a button that has a key of its own.
    void choose(const std::string& what);
    void back();
    /// Goes back until this screen is in front again, or "field".
    void back_to(const std::string& screen);
    /// Follows `way` to a screen, calls `look` there, and goes back to where the way began, with
    /// everything there awake again. Fails if that has cost or changed any belongings.
    void visit(const std::string& screen, const std::vector<std::string>& way,
               const std::function<void()>& look);
    /// The texts of all screens that take input, line by line.
    std::string text() const;
    /// Whether the engine has drawn the button for a key, and the pixel where a finger touches it.
    bool shows(int key) const;
    rt::Vec2 pixel_of(int key) const;
    /// Whether a finger moves the party with the pad on the screen, not by taps on the map.
    bool by_screen_pad() const;

  private:
    struct Target {
        rt::Object* object = nullptr;
        int layer = -1;
    };

    void frames(int count);
    /// Runs frames until screens have opened, closed and faded.
    void settle();
    void tap(rt::Vec2 pixel);
    void drag(rt::Vec2 from, rt::Vec2 to);
    void press(rt::Key key);
    void take_up_keys();
    void confirm();
    void special(const std::string& key);
    /// Whether to repeat a press: now and then while a screen is still opening or closing and
    /// ignores input; always when clumsy.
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

    /// Where the pad on the screen has this arrow, or the confirm button; none if it isn't in use.
    std::optional<rt::Vec2> on_screen_pad(rt::Key key) const;

    rt::Machine& machine_;
    GameLib& app_;
    const PlayHands::Frame frame_ = [this] { frames(1); };
    bool clumsy_now_ = false;
};

}  // namespace seirinki

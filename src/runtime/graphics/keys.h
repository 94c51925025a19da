#pragma once

#include <SDL.h>

#include <array>
#include <utility>

#include "runtime/devices.h"

namespace rt {

// Letters and digits are identified by what is printed on the keys, because on-screen texts and
// hints refer to them by name. (Physical positions would suit movement better.) A key without a
// Latin letter is identified by its position.
inline constexpr std::pair<SDL_Keycode, Key> kKeys[] = {
    {SDLK_RETURN, Key::enter},
    {SDLK_ESCAPE, Key::escape},
    {SDLK_SPACE, Key::space},
    {SDLK_TAB, Key::tab},
    {SDLK_BACKSPACE, Key::backspace},
    {SDLK_DELETE, Key::del},
    {SDLK_INSERT, Key::insert},
    {SDLK_HOME, Key::home},
    {SDLK_END, Key::end},
    {SDLK_UP, Key::up},
    {SDLK_DOWN, Key::down},
    {SDLK_LEFT, Key::left},
    {SDLK_RIGHT, Key::right},
    {SDLK_F1, Key::f1},
    {SDLK_F2, Key::f2},
    {SDLK_F3, Key::f3},
    {SDLK_F4, Key::f4},
    {SDLK_F5, Key::f5},
    {SDLK_F6, Key::f6},
    {SDLK_LSHIFT, Key::left_shift},
    {SDLK_RSHIFT, Key::right_shift},
    {SDLK_LCTRL, Key::left_control},
    {SDLK_RCTRL, Key::right_control},
    {SDLK_KP_PERIOD, Key::pad_period},
    {SDLK_KP_DIVIDE, Key::pad_divide},
    {SDLK_KP_MULTIPLY, Key::pad_multiply},
    {SDLK_KP_MINUS, Key::pad_minus},
    {SDLK_KP_PLUS, Key::pad_plus},
    {SDLK_KP_ENTER, Key::pad_enter},
    {SDLK_KP_EQUALS, Key::pad_equals},
};

inline constexpr std::pair<SDL_GameControllerButton, PadButton> kPadButtons[] = {
    {SDL_CONTROLLER_BUTTON_A, PadButton::south},
    {SDL_CONTROLLER_BUTTON_B, PadButton::east},
    {SDL_CONTROLLER_BUTTON_X, PadButton::west},
    {SDL_CONTROLLER_BUTTON_Y, PadButton::north},
    {SDL_CONTROLLER_BUTTON_LEFTSHOULDER, PadButton::left_shoulder},
    {SDL_CONTROLLER_BUTTON_RIGHTSHOULDER, PadButton::right_shoulder},
    {SDL_CONTROLLER_BUTTON_LEFTSTICK, PadButton::left_stick},
    {SDL_CONTROLLER_BUTTON_RIGHTSTICK, PadButton::right_stick},
    {SDL_CONTROLLER_BUTTON_START, PadButton::start},
    {SDL_CONTROLLER_BUTTON_BACK, PadButton::select},
    {SDL_CONTROLLER_BUTTON_DPAD_UP, PadButton::up},
    {SDL_CONTROLLER_BUTTON_DPAD_DOWN, PadButton::down},
    {SDL_CONTROLLER_BUTTON_DPAD_LEFT, PadButton::left},
    {SDL_CONTROLLER_BUTTON_DPAD_RIGHT, PadButton::right},
};

inline Key key_of(const SDL_Keysym& pressed) {
    const SDL_Keycode code = pressed.sym;
    const auto from = [&](Key first, int steps) { return Key(static_cast<int>(first) + steps); };
    if (code >= SDLK_a && code <= SDLK_z) return from(Key::a, code - SDLK_a);
    if (code >= SDLK_0 && code <= SDLK_9) return from(Key::n0, code - SDLK_0);
    if (code >= SDLK_KP_1 && code <= SDLK_KP_0) {  // Num Lock decides whether these are digits
        constexpr Key kNavigationKeys[]{Key::end,   Key::down, Key::none, Key::left, Key::none,
                                        Key::right, Key::home, Key::up,   Key::none, Key::insert};
        const int index = code - SDLK_KP_1;
        return pressed.mod & KMOD_NUM ? from(Key::n0, (index + 1) % 10) : kNavigationKeys[index];
    }
    for (const auto& [sdl_code, key] : kKeys) {
        if (sdl_code == code) return key;
    }
    const SDL_Scancode scancode = pressed.scancode;
    if (scancode >= SDL_SCANCODE_A && scancode <= SDL_SCANCODE_Z)
        return from(Key::a, scancode - SDL_SCANCODE_A);
    return Key::none;
}

/// Maps the release of a key to the same `Key` as its press, even if Num Lock or the keyboard
/// layout has changed in between. Otherwise the pressed key would never be released, and the party
/// would keep walking by itself.
class PressedKeyMap {
  public:
    Key key_for(const SDL_KeyboardEvent& event) {
        Key& key = pressed_[event.keysym.scancode];
        if (event.type == SDL_KEYUP) return std::exchange(key, Key::none);
        if (!event.repeat) key = key_of(event.keysym);
        return key;
    }

  private:
    std::array<Key, SDL_NUM_SCANCODES> pressed_{};
};

/// Guesses whether an input method is composing text. Some input methods report only the confirmed
/// text, but still pass on the key presses that compose it. So a letter key that produced no text
/// means that the input method is still composing. If the space key has already converted the typed
/// letters to Japanese characters, Escape first undoes this conversion. The next Escape deletes the
/// letters.
class ComposingDetector {
  public:
    /// Call for each key pressed during text input. Returns whether the key is meant for the input
    /// method, which can only be true for Escape.
    bool consumes(const SDL_Keysym& pressed) {
        const bool types_character = pressed.sym > SDLK_SPACE && pressed.sym < SDLK_DELETE &&
                                     !(pressed.mod & (KMOD_CTRL | KMOD_ALT));
        if (types_character) escapes_left_ = 1;
        const bool converts_letters = pressed.sym == SDLK_SPACE && escapes_left_ > 0;
        if (converts_letters) escapes_left_ = 2;
        if (pressed.sym != SDLK_ESCAPE || escapes_left_ == 0) return false;
        --escapes_left_;
        return true;
    }
    void end() { escapes_left_ = 0; }

  private:
    int escapes_left_ = 0;
};

/// Hides the mouse pointer when a key or gamepad button is pressed, and shows it again when the
/// mouse is used.
inline void update_cursor_visibility(const SDL_Event& event) {
    switch (event.type) {
        case SDL_KEYDOWN:
            // Key repeats are ignored, because they continue while the mouse moves.
            if (event.key.repeat || key_of(event.key.keysym) == Key::none) break;
            [[fallthrough]];
        case SDL_CONTROLLERBUTTONDOWN:
            SDL_ShowCursor(SDL_DISABLE);
            break;
        case SDL_MOUSEMOTION:
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEWHEEL:
            SDL_ShowCursor(SDL_ENABLE);
            break;
        default:
            break;
    }
}

}  // namespace rt

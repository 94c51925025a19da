#pragma once

#include <cstdint>

namespace seirinki {
struct GameLib;

// A pad, or the keys in its place, as twelve logical buttons: 0 up, 1 right, 2 down, 3 left, 4 to
// 11 the buttons A to H. Which logical button confirms, goes back and so on stands in the system
// record.

/// Turns this frame's hardware buttons into presses and releases of logical buttons.
void gpad_key_event_chk(GameLib& app, bool walks);

/// What the held logical buttons send.
struct HeldKeys {
    std::int64_t bits = 0;
    bool back = false;  ///< the back key
};
HeldKeys gpad_joy_data_get(const GameLib& app);
HeldKeys gpad_joy_data_get(const GameLib& app, int button);

/// Whether the record has no whole set of buttons, and the set that it then gets.
bool gpad_btn_data_init_chk(const GameLib& app);
void gpad_btn_data_init(GameLib& app);

/// Whether the pad is heard. A player whose pad drifts, or serves another program, can switch it
/// off; the next start switches it on again.
bool uses_pad(const GameLib& app);
void use_pad(GameLib& app, bool on);

/// The pad's lower and its right button have changed places: the right one confirms.
bool confirms_with_right(const GameLib& app);
/// As the pad lies in the hand, for words that tell which button it is.
bool confirm_lies_right(const GameLib& app);
/// False while one of them is held, which would begin a press of the other.
bool exchange_pad_buttons(GameLib& app);

/// Notes in the system record whether the player uses buttons or fingers.
void xplay_ctrl(GameLib& app);

// Nobody calls these yet; each says what it is for.

/// Asks for action `type` (0 or 1) of a button in this frame; `function` is its place in the
/// record, 102 to 108. Some functions only act when the screen asks for them.
void icase_joy_act_req(GameLib& app, int function, int type);

}  // namespace seirinki

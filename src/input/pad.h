#pragma once

#include <cstdint>

namespace seirinki {
struct GameLib;

// A pad, or the keyboard keys in its place, has twelve logical buttons: 0 up, 1 right, 2 down,
// 3 left, 4 to 11 the buttons A to H. The system record stores which logical button confirms, goes
// back and so on.

/// Turns this frame's hardware buttons into presses and releases of logical buttons. `walks` lets
/// the stick give diagonal directions.
void gpad_key_event_chk(GameLib& app, bool walks);

/// What the held logical buttons send.
struct HeldKeys {
    std::int64_t bits = 0;
    bool back = false;  ///< the back key
};
HeldKeys gpad_joy_data_get(const GameLib& app);
HeldKeys gpad_joy_data_get(const GameLib& app, int button);

/// The first tells whether the system record lacks a complete assignment of buttons; the second
/// stores the default one.
bool gpad_btn_data_init_chk(const GameLib& app);
void gpad_btn_data_init(GameLib& app);

/// Whether the game reads the pad. A player whose pad drifts, or is meant for another program, can
/// switch it off; the next start switches it on again.
bool uses_pad(const GameLib& app);
void use_pad(GameLib& app, bool on);

/// Whether the player has exchanged the pad's lower and right button, so that the right one
/// confirms.
bool confirms_with_right(const GameLib& app);
/// Whether the button that confirms really lies on the right of this pad, for texts that say where
/// it is. Not the same as `confirms_with_right` on pads that have their A on the right.
bool confirm_lies_right(const GameLib& app);
/// Exchanges these two buttons. Does nothing and returns false while one of them is held: that
/// would begin a press of the other.
bool exchange_pad_buttons(GameLib& app);

/// Notes in the system record whether the player uses buttons or fingers.
void xplay_ctrl(GameLib& app);

// Nobody calls these yet; each says what it is for.

/// Asks for action `type` (0 or 1) of a button in this frame; `function` is its place in the
/// record, 102 to 108. Some functions only act when the screen asks for them.
void icase_joy_act_req(GameLib& app, int function, int type);

}  // namespace seirinki

#pragma once

#include <cstdint>
#include <string_view>

namespace seirinki {
struct GameLib;

// A menu bar at the right edge of the screen has buttons for the menu and, once opened, also for
// the world map, saving and the missions. This file defines what the buttons do; field_buttons.h
// draws them.

/// The buttons. Each value is the number of the button's key (`KEY_DIR_0` + value) and of the
/// button in `hard_key_tbl`, the layouts for the key cursor.
enum class FieldButton : int {
    world_map = 3,
    shoes = 20,
    save = 22,
    bag = 24,  ///< only shown while the bag is full
    menu = 26,
    missions = 28,
};

/// Returns the message that a locked button shows when it is pressed, or an empty text if the
/// button works.
std::string_view locked_button_message(const GameLib& app, FieldButton button);
/// Whether a button reacts to presses, even if it only shows the message of
/// `locked_button_message`.
bool is_button_active(GameLib& app, FieldButton button);

/// Bit of `joyTrg`: the key that opens the menu bar was pressed before the party could react, for
/// example while the map was fading in. The press was stored until now (see press_buffer.h).
inline constexpr std::int64_t kBufferedBarKey = std::int64_t{1} << 62;
/// Bit of `joyTrg`: the key that switches between running and walking was pressed before the party
/// could react.
inline constexpr std::int64_t kBufferedPaceKey = std::int64_t{1} << 61;

/// The key of the mini map, numbered like the buttons above.
inline constexpr int kMiniMapKey = 13;

/// Whether the open menu bar has a cursor, which is moved by keys or a gamepad.
bool has_menu_bar_cursor(const GameLib& app);

/// Handles the right shoulder button, which switches between running and walking. While the menu
/// bar is open, the button opens the choice of shoes instead. Returns true if the button was
/// pressed.
bool handle_pace_key(GameLib& app);
/// Handles the buttons and their keys. Call once in each frame in which the player controls the
/// party. Returns true if a button was used, so that the party does nothing else in this frame.
bool FieldMenuCtrl(GameLib& app);

/// Prepare the field for a menu that opens over it, and restore the field afterwards.
void TopMenuDataInit(GameLib& app);
void TopMenuEnd(GameLib& app);

}  // namespace seirinki

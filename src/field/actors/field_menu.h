#pragma once

#include <cstdint>
#include <string_view>

namespace seirinki {
struct GameLib;

// A bar at the right edge of the screen leads from the field to the menu and, once opened, also to
// the world map, saving and the missions. This file holds what its buttons do; field_buttons.h
// draws them.

/// The buttons. Each number is that of the button's key (`KEY_DIR_0` + number) and of its entry in
/// the key cursor's table.
enum class FieldButton : int {
    world_map = 3,
    shoes = 20,
    save = 22,
    bag = 24,  ///< only shown while the bag is full
    menu = 26,
    missions = 28,
};

/// The message that a button shows instead of working, if it is locked now; empty if it works.
std::string_view refusal(const GameLib& app, FieldButton button);
/// Whether a button reacts at all here, if only with such a message.
bool answers(GameLib& app, FieldButton button);

/// Bit of `joyTrg`: the key that opens the bar was pressed before the party was free.
inline constexpr std::int64_t kEarlyBarKey = std::int64_t{1} << 62;
/// Bit of `joyTrg`: the same for the key that switches between running and walking.
inline constexpr std::int64_t kEarlyPaceKey = std::int64_t{1} << 61;

/// The key of the mini map, numbered like the buttons.
inline constexpr int kMiniMapKey = 13;

/// Whether the open bar has a cursor, which keys or a pad move.
bool bar_has_cursor(const GameLib& app);

/// Handles the right shoulder button, which switches between running and walking. With the bar open
/// it asks which shoes to wear instead. True if it was pressed.
bool change_pace(GameLib& app);
/// Handles the buttons and their keys. Call it once in each frame in which the party is free. True
/// if a button was used, so that the party does nothing else in this frame.
bool FieldMenuCtrl(GameLib& app);

/// Prepares the field for a menu that opens over it, and restores the field afterwards.
void TopMenuDataInit(GameLib& app);
void TopMenuEnd(GameLib& app);

}  // namespace seirinki

#pragma once

#include <cstdint>
#include <string_view>

namespace seirinki {
struct GameLib;

// While the party walks, a bar at the right edge of the screen leads to the menu, and opened also
// to the world map, saving and the missions. Here is what its buttons do; field_buttons.h draws
// them.

/// By the key of theirs (`KEY_DIR_0` + number) and their place in the key cursor's table.
enum class FieldButton : int {
    world_map = 3,
    shoes = 20,
    save = 22,
    bag = 24,  ///< only while it has no room
    menu = 26,
    missions = 28,
};

/// Why a button only tells something now; nothing when it does its work.
std::string_view refusal(const GameLib& app, FieldButton button);
/// Whether it can do anything at all here.
bool answers(GameLib& app, FieldButton button);

/// In `joyTrg`: the button or key that opens the bar, pressed before the party was free,
inline constexpr std::int64_t kEarlyBarKey = std::int64_t{1} << 62;
/// and the one that runs and walks.
inline constexpr std::int64_t kEarlyPaceKey = std::int64_t{1} << 61;

/// The small map's key, numbered like theirs.
inline constexpr int kMiniMapKey = 13;

/// Whether keys or a pad walk over the open bar.
bool bar_has_cursor(const GameLib& app);

/// The right shoulder runs and walks; with the bar open it asks for the shoes. True when it was
/// pressed.
bool change_pace(GameLib& app);
/// Hears the buttons and their keys, once for each frame in which the party is free. True when that
/// took the frame.
bool FieldMenuCtrl(GameLib& app);

/// Gets the field ready for a menu over it, and back from it.
void TopMenuDataInit(GameLib& app);
void TopMenuEnd(GameLib& app);

}  // namespace seirinki

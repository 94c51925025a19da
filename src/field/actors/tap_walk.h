#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>

#include "field/actors/character_flags.h"
#include "state/engine_input.h"

namespace seirinki {

// A tap on the map makes the player walk there: along a route around walls (option mode 0), or
// straight (mode 1). In each frame, the direction of the walk is converted to direction keys.

/// What was tapped: a character or object, a door (the number of its warp), a wall, or the ground
/// if none of these is set.
struct TapTarget {
    std::optional<int> character{}, door{};
    bool is_wall = false;

    bool operator==(const TapTarget&) const = default;
};
inline constexpr TapTarget kTappedGround{}, kTappedWall{.is_wall = true};

/// Returns what a tap at a position on the map refers to.
TapTarget tap_target_at(GameLib& app, PixelPosition position);
/// Returns what the party is walking to.
TapTarget walk_target(const GameLib& app);
/// Converts a position on the screen to a position on the map.
PixelPosition map_position(const GameLib& app, int x, int y);

/// Areas of the screen in which taps don't make the party walk.
enum class TapCancelArea : std::size_t { menu_bar = 0, mini_map = 3, cabin_button = 4 };
/// Sets the position of such an area on the virtual screen. Without `box`, removes the area.
void setTapMoveCancelArea(GameLib& app, TapCancelArea area, const Box& box = {0, 0, 0, 0});
/// Whether a button covers the map at a position on the screen.
bool is_over_button(const GameLib& app, Point position);
/// Whether the finger is pressing a button or the pad, and therefore not the map behind it.
bool is_finger_on_button(const GameLib& app);
/// Stores where a finger has touched the screen. Until the finger moves away or is held for longer,
/// it refers to that place and starts no new walk. A finger that was already down steers the party.
void store_touch_start(GameLib& app);

/// Handles a new tap. Returns `keys`, the held direction keys, or the keys towards the target if
/// none is held.
std::int64_t touch_pos_chg_key(GameLib& app, std::int64_t keys, int speed);
/// Returns the keys towards the target in this frame.
std::int64_t ply_next_pos_key_get(GameLib& app);
/// Ends the player's walk to a tapped place.
void ply_next_pos_init(GameLib& app);
/// Searches for the route to the tapped place again, after the ground, a jump or a rail has moved
/// the player. If taps lead straight ahead instead of along a route, ends the walk.
void resume_route(GameLib& app);
/// Starts another walk to a place that was tapped before. Returns false if there is no route.
bool restart_tap_walk(GameLib& app, PixelPosition position, const TapTarget& target);
/// Whether a character is following a route to a tapped place.
bool touch_mov_cel_chk(const GameLib& app, int num);

/// Moves the target by (dx, dy) pixels. Call when the map wraps around and the player was moved by
/// that distance.
void route_search_loop(GameLib& app, int dx, int dy);

}  // namespace seirinki

#pragma once

#include <cstdint>

#include "field/actors/directions.h"
#include "state/game_lib.h"

namespace seirinki {

inline constexpr int kFieldCharacters = 229;

/// Bits of `gchr_flg`.
namespace character_flag {
enum : std::uint32_t {
    in_use = 0x1,
    takes_no_steps = 0x2,
    on_grid = 0x8,   ///< steps end on the grid
    off_map = 0x10,  ///< still has its slot, but isn't on the map
    hidden = 0x20,
    frozen = 0x40,  ///< the animation is paused
    keeps_facing = 0x80,
    blinking = 0x100,
    knocked_back = 0x400,
    scripted = 0x800,
    shivers = 0x1000,
    always_visible = 0x2000,
    player = 0x4000,
    at_floor_object = 0x8000,
    ignores_character = 0x20000,  ///< doesn't collide with the character in `gchr_bur_chr`
    ignores_land = 0x40000,
    shows_notice = 0x200000,
    fades_with_zoom = 0x400000,
    spins_forwards = 0x800000,
    animates_fast = 0x1000000,
    stops_when_blocked = 0x2000000,  ///< not tested yet, only cleared when the character stops
    spins_backwards = 0x10000000,
    no_event = 0x20000000,
    no_shadow = 0x40000000,
    jumps = 0x80000000,
};
}  // namespace character_flag

/// Bits of `gchr_flg2`.
namespace character_flag2 {
enum : std::uint32_t {
    placeholder = 0x2,
    no_collision = 0x80,
    scripts_can_turn = 0x8,  ///< scripts can turn even characters that keep their facing
    collides_on_own_level = 0x200,
    fixed_level = 0x400,
    never_turns = 0x8000,
    fades_in_background = 0x10000,  ///< the scripted path continues while a fade runs
    above_map = 0x20000,
    mirrored = 0x100000,
    floats = 0x200000,
    glows = 0x400000,
    avoided = 0x800000,
};
}  // namespace character_flag2

/// Values of `gchr_char_type`: how other characters interact with a character.
namespace character_type {
enum : int {
    person = 0,  ///< people on the map, and the party
    townsperson = 1,
    floor_object = 2,
    solid = 3,  ///< blocks even without an image
    push_block = 4,
    special = 5,  ///< only in records: the movement type says what the character becomes
    box = 8,
    flat_object = 9,
    airborne_obstacle = 10,  ///< blocks even the flying airship
    airborne = 11,           ///< only the airship can reach it
    exit = 12,               ///< the mini map marks it as an exit
    placeholder = 13,        ///< only in records: reserves a slot
    intangible = 14,         ///< never blocks other characters
    below_middle_layer = 15  ///< drawn below the map's middle layer
};
}  // namespace character_type

inline constexpr int kSubpixels = 65536;  ///< units per pixel of the party's exact position
inline constexpr int kHeightUnit = 4096;  ///< units per pixel of heights
inline constexpr int kWalkSpeed = 12;

/// Whether objects of a type are flat on the ground. Such objects only block townspeople. Other
/// characters touch one when their middle is over the object.
constexpr bool is_flat_object(int type) {
    return type == character_type::floor_object || type == character_type::flat_object ||
           type == character_type::airborne || type == character_type::exit;
}

/// Whether a slot is reserved for characters that the player controls. The exact positions
/// (`ply_fmov_x`) only exist for these slots.
inline constexpr int kPlayerSlots = 2;
constexpr bool is_player_slot(int num) { return num < kPlayerSlots; }

inline bool has_flags(const GameLib& app, int num, std::uint32_t bits) {
    return static_cast<std::uint32_t>(app.gchr_flg[num]) & bits;
}
inline void set_flags(GameLib& app, int num, std::uint32_t bits) {
    app.gchr_flg[num] |= static_cast<int>(bits);
}
inline void clear_flags(GameLib& app, int num, std::uint32_t bits) {
    app.gchr_flg[num] &= static_cast<int>(~bits);
}

inline bool has_flags2(const GameLib& app, int num, std::uint32_t bits) {
    return static_cast<std::uint32_t>(app.gchr_flg2[num]) & bits;
}
inline void set_flags2(GameLib& app, int num, std::uint32_t bits) {
    app.gchr_flg2[num] |= static_cast<int>(bits);
}
inline void clear_flags2(GameLib& app, int num, std::uint32_t bits) {
    app.gchr_flg2[num] &= static_cast<int>(~bits);
}

/// Whether a character is one of those that move on or react when they meet another one: the
/// party, treasure boxes, and characters that still walk straight ahead.
inline bool is_active(const GameLib& app, int num) { return app.gchr_hp[num] > 0; }

struct PixelPosition {
    int x, y;
    friend bool operator==(PixelPosition, PixelPosition) = default;
    friend constexpr PixelPosition operator+(PixelPosition from, Direction distance) {
        return {from.x + distance.x, from.y + distance.y};
    }
};

/// The area that a character takes up on the ground, in pixels.
struct PixelRect {
    int x, y, w, h;

    /// Returns the outermost pixel of a corner: 0 = top left, 1 = top right, 2 = bottom left,
    /// 3 = bottom right.
    constexpr PixelPosition corner(int n) const {
        return {n & 1 ? x + w - 1 : x, n & 2 ? y + h - 1 : y};
    }
    constexpr PixelPosition centre() const { return {x + w / 2, y + h / 2}; }
    constexpr bool contains(PixelPosition position) const {
        return position.x >= x && position.x < x + w && position.y >= y && position.y < y + h;
    }
    constexpr bool overlaps(const PixelRect& other) const {
        return x < other.x + other.w && other.x < x + w && y < other.y + other.h && other.y < y + h;
    }
    constexpr bool covers(const PixelRect& other) const {
        return x <= other.x && other.x + other.w <= x + w && y <= other.y &&
               other.y + other.h <= y + h;
    }
};

inline PixelRect body_at(const GameLib& app, int num, int x, int y) {
    return {x, y, app.gchr_atr_size_x[num], app.gchr_atr_size_y[num]};
}
inline PixelRect body(const GameLib& app, int num) {
    return body_at(app, num, app.gchr_x[num], app.gchr_y[num]);
}

inline PixelPosition position_of(const GameLib& app, int num) {
    return {app.gchr_x[num], app.gchr_y[num]};
}

/// Returns the position to which a character is moving.
inline PixelPosition target_of(const GameLib& app, int num) {
    return {app.gchr_object_x[num], app.gchr_object_y[num]};
}
inline void set_target(GameLib& app, int num, PixelPosition target) {
    app.gchr_object_x[num] = static_cast<std::int16_t>(target.x);
    app.gchr_object_y[num] = static_cast<std::int16_t>(target.y);
}

/// Whether a character has reached its target.
inline bool has_arrived(const GameLib& app, int num) {
    return position_of(app, num) == target_of(app, num);
}

/// Returns the length of one step in pixels: a cell is crossed in `cel_move_cnt` steps. Returns 0
/// until a map has set that value.
int step_length(const GameLib& app);

}  // namespace seirinki

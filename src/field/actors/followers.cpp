#include "field/actors/followers.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <limits>
#include <optional>

#include "data/engine/actors.h"
#include "field/actors/behaviour.h"
#include "field/actors/character_records.h"
#include "field/actors/character_table.h"
#include "field/actors/collisions.h"
#include "field/actors/crossings.h"
#include "field/actors/current_ride.h"
#include "field/actors/floors.h"
#include "field/actors/move_slots.h"
#include "field/actors/pair.h"
#include "field/actors/steps.h"
#include "field/actors/terrain.h"
#include "field/actors/warps.h"
#include "input/buttons.h"
#include "party/roster.h"
#include "platform/sound.h"
#include "script/field_lock.h"
#include "script/scene_flags.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kHopSpeedIndex = 5, kHangStart = 4, kHangEnd = 10, kSwapFrame = 11,
              kFirstTurnFrame = 5, kLastTurnFrame = 19, kCooldownFrames = 3;
constexpr int kTouchReach = 30;  // pixels
constexpr int kDoubleTapFrames = 30;
constexpr int kRefusedSound = 25;

/// Whether party members are also standing somewhere on this map, waiting or helping. If one of
/// them led the party, that member would be visible twice.
bool are_members_on_map(const GameLib& app) {
    for (int num = 1; num < app.eveChrCnt; ++num) {
        const int record_offset = app.sys->script_entry_offset[num];
        if (app.gchr_char_type[num] == character_type::box)
            continue;  // boxes are created from another table
        const bool is_shown = record_offset != 0 && is_present(app, num);
        if (is_shown && read_character(app, record_offset).is_always_on_map) return true;
    }
    return false;
}

int next_member_index(const GameLib& app, int index) { return (index + 1) % player_num_get(app); }

int leader_index(const GameLib& app) {
    return std::max(0, hen_narabi_idx_get(app, get(app, saved::leader), 0));
}

void switch_to_next_leader(GameLib& app) {
    set_leader(app, get(app, saved::line_up[next_member_index(app, leader_index(app))]));
}

void shift_trail(GameLib& app) {
    const auto shift = [](auto& log) { std::copy_backward(log.begin(), log.end() - 1, log.end()); };
    shift(app.fairy_log_x);
    shift(app.fairy_log_y);
    shift(app.fairy_log_h);
    shift(app.fairy_vec_muki);
}

/// Whether the party is next to the parked airship. In that case, the confirm button boards the
/// airship.
bool IsAirShipRinsetu(const GameLib& app) {
    return on_world_map(app) && get(app, saved::airship_parked) &&
           std::abs(get(app, saved::airship_x) - app.gchr_x[app.plyIdx]) <= kCellSize &&
           std::abs(get(app, saved::airship_y) - app.gchr_y[app.plyIdx]) <= kCellSize;
}

/// Starts the change to another leader. Returns false if there is no member to change to. Where
/// only the hero may lead, the character just hops.
bool start_leader_change(GameLib& app) {
    if (separate_or_switch(app)) return true;
    if (player_num_get(app) < 2 || !on_foot(app) || IsAirShipRinsetu(app)) return false;
    if (app.top_chg_wait == 0 && app.confirm_cooldown == 0 && app.top_chg_flg == 0) {
        if (must_look_like_hero(app)) snd_req_sub(app, kRefusedSound, kChannelEffect);
        app.top_chg_flg = 1;
        app.gchr_object_z[app.plyIdx] = SYSDAT::pyon_spd_tbl[kHopSpeedIndex].speed;
    }
    return true;
}

/// Whether a finger at a position on the map, in pixels, touches the leader.
bool is_touching_leader(const GameLib& app, int x, int y) {
    const PixelPosition at = position_of(app, app.plyIdx);
    const int dx = x - at.x - kCellSize / 2, dy = y - at.y - kCellSize / 2;
    return std::hypot(static_cast<float>(dx), static_cast<float>(dy)) < kTouchReach;
}

/// `top_chg_x` and `top_chg_y` store where the leader stood when it was tapped for the first time.
void forget_first_tap(GameLib& app) { app.top_chg_x = app.top_chg_y = -1; }

/// Handles a tap on a leader who stands still. The second of two quick taps starts the change.
void handle_tap_on_leader(GameLib& app) {
    const auto [x, y] = position_of(app, app.plyIdx);
    const bool is_double_tap = app.top_chg_x == x && app.top_chg_y == y &&
                               app.sysTim - app.leader_tap_frame <= kDoubleTapFrames;
    app.leader_tap_frame = app.sysTim;
    if (is_double_tap) {
        forget_first_tap(app);
        start_leader_change(app);
    } else {
        app.top_chg_x = x;
        app.top_chg_y = y;
    }
}

/// Handles the key that makes the next member the leader.
void handle_leader_key(GameLib& app, bool is_walking) {
    constexpr int kRepeatPressFrames = 24;
    const bool is_requested =
        !is_walking && !app.menu_open_anime &&
        IsButtonDownSoftKey(app, soft_key::change_leader, isEnableChangeFrontCharacter(app));
    // After closing the menu, the player may press the same key once too often, or several times.
    // Ignore these presses.
    const bool is_repeated_press =
        app.sysTim - app.menu_left_at < kRepeatPressFrames || app.confirm_cooldown > 0;
    if (is_requested && is_repeated_press)
        app.menu_left_at = app.sysTim;
    else if (is_requested)
        start_leader_change(app);
}

}  // namespace

bool must_look_like_hero(const GameLib& app) {
    constexpr int kHero = 0;
    return hen_narabi_idx_get(app, kHero, -1) >= 0 && !is_pair_separated(app) &&
           (get(app, scene_cast_id) || are_members_on_map(app));
}

void set_leader_appearance(GameLib& app, int member) {
    app.image_ptn[kLeaderImage] = static_cast<std::int16_t>(kFirstMemberImage + member);
}

void update_leader_appearance(GameLib& app) {
    constexpr int kHero = 0;
    set_leader_appearance(app, must_look_like_hero(app) ? kHero : get(app, saved::leader));
}

void set_leader(GameLib& app, int member) {
    set(app, saved::leader, member);
    fairy_narabi_reset(app);
    set_leader_appearance(app, member);
}

bool TopChrChgCtrl(GameLib& app) {
    if (app.top_chg_flg == 0) {
        if (app.top_chg_wait > 0) --app.top_chg_wait;
        return false;
    }
    const int player = app.plyIdx, frame = app.top_chg_flg;
    ++app.top_chg_flg;
    int &height = app.gchr_z[player], &speed = app.gchr_object_z[player];
    const bool hangs_in_air = frame >= kHangStart && frame <= kHangEnd;
    if (!hangs_in_air) {
        speed -= SYSDAT::pyon_spd_tbl[kHopSpeedIndex].gravity;
        height = std::max(0, height + speed);
    }
    if (frame % 2 == 1 && frame >= kFirstTurnFrame && frame <= kLastTurnFrame) {
        app.gchr_muki[player] = static_cast<std::int8_t>(turned_facing(app.gchr_muki[player], 1));
    }
    if (frame == kSwapFrame && !must_look_like_hero(app)) switch_to_next_leader(app);
    if (height == 0) {
        app.top_chg_flg = 0;
        speed = 0;
        app.top_chg_wait = kCooldownFrames;
    }
    return true;
}

bool isEnableChangeFrontCharacter(const GameLib& app) {
    return app.top_chg_flg == 0 && app.top_chg_x == -1 && app.top_chg_y == -1 && app.joy == 0 &&
           player_num_get(app) > 1;
}

bool handle_leader_change_input(GameLib& app, bool is_walking, int tapped_x, int tapped_y) {
    const bool is_tapped = tapped_x != -1;
    const bool on_leader = is_tapped && is_touching_leader(app, tapped_x, tapped_y);
    if (on_leader && !is_walking && player_num_get(app) > 1) {
        handle_tap_on_leader(app);
        return true;
    }
    const bool is_tap_elsewhere = is_tapped && !on_leader;
    const bool has_expired = app.sysTim - app.leader_tap_frame > kDoubleTapFrames;
    if (is_walking || is_tap_elsewhere || has_expired) forget_first_tap(app);
    handle_leader_key(app, is_walking);
    return false;
}

void fairy_narabi_reset(GameLib& app) {
    app.fairy_narabi.fill(-1);
    const int followers = std::min<int>(player_num_get(app) - 1, app.fairy_narabi.size());
    int index = leader_index(app);
    for (int i = 0; i < followers; ++i) {
        index = next_member_index(app, index);
        app.fairy_narabi[i] = static_cast<std::int16_t>(get(app, saved::line_up[index]));
    }
}

void fairy_init(GameLib& app) {
    const int player = app.plyIdx;
    const auto level = static_cast<std::int16_t>(GetGchrHeightLow(app, player));
    app.fairy_x.fill(app.gchr_x[player]);
    app.fairy_y.fill(app.gchr_y[player]);
    app.fairy_h.fill(level);
    app.fairy_log_x.fill(app.gchr_x[player]);
    app.fairy_log_y.fill(app.gchr_y[player]);
    app.fairy_log_h.fill(level);
    app.fairy_vec_muki.fill(app.gchr_muki[player]);
    fairy_narabi_reset(app);
}

namespace {

int distance_to(const GameLib& app, int num, int x, int y) {
    return std::abs(app.gchr_x[num] - x) + std::abs(app.gchr_y[num] - y);
}

/// Adds the party's position to its trail in each frame in which it walks. If stairs or a scene
/// have moved the party, a new trail begins. Returns false if the party isn't walking.
bool extend_trail(GameLib& app) {
    const auto x = app.gchr_x[app.plyIdx], y = app.gchr_y[app.plyIdx];
    const int step = distance_to(app, app.plyIdx, app.fairy_log_x[0], app.fairy_log_y[0]);
    if (step == 0) return false;
    if (step > kCellSize) {
        app.fairy_log_x.fill(x);
        app.fairy_log_y.fill(y);
    }
    shift_trail(app);
    app.fairy_log_x[0] = x;
    app.fairy_log_y[0] = y;
    return step <= kCellSize;
}

void walk_to(GameLib& app, int num, int x, int y, int speed) {
    set_target(app, num, {x, y});
    app.gchr_spd[num] = static_cast<std::int16_t>(speed);
    set_flags2(app, num, character_flag2::no_collision);
    if (has_arrived(app, num)) return;
    set_facing(app, num, GetMoveMuki(app, num, app.gchr_x[num], app.gchr_y[num], x, y, -1));
}

bool is_companion(const GameLib& app, int num) {
    return gchr_chk_life(app, num) && app.gchr_move_type[num] == movement::companion;
}

/// Whether another character stands at a position, or another follower is on its way there.
/// Doorways count as taken, so that they stay free.
bool is_occupied(const GameLib& app, int num, PixelPosition at) {
    if (map_worp_chk(app, at.x, at.y) >= 0) return true;
    for (int other = 1; other < app.eveChrCnt; ++other) {
        const PixelPosition goal = target_of(app, other);
        if (other != num && goal == at && is_companion(app, other)) return true;
    }
    const PixelPosition middle = {at.x + kCellSize / 2, at.y + kCellSize / 2};
    return chr_hit_chk_sub(app, app.plyIdx, middle, {.ignored_character = num}) >= 0;
}

/// Whether a position is directly above or below the party, where one character would cover the
/// other's face.
bool is_in_party_column(const GameLib& app, PixelPosition at) {
    return at.x == app.gchr_x[app.plyIdx];
}

/// Whether the party could step to a position in a direction. Holes don't count as open.
bool is_open_for_party(GameLib& app, PixelPosition at, int facing) {
    const int party = app.plyIdx;
    const int terrain = map_hit_get(app, party, (at.x + kCellSize / 2) / kCellSize,
                                    (at.y + kCellSize / 2) / kCellSize);
    return !is_hole(app, terrain) &&
           !is_blocked(app, mov_hit_chk(app, party, at.x, at.y, facing, CollisionTest::check_only));
}

/// Finds the nearest of several cells in which a companion has room. Cells in the party's own
/// column are the last choice.
class CompanionCellSearch {
  public:
    CompanionCellSearch(GameLib& game, int companion)
        : found(position_of(game, game.plyIdx)), app(game), num(companion) {}

    /// Tests a cell. `facing` is the direction from the party to this cell.
    void add(PixelPosition cell, int facing) {
        constexpr int kLastChoicePenalty = 4 * kCellSize;  // longer than any path around the party
        const int distance = distance_to(app, num, cell.x, cell.y) +
                             (is_in_party_column(app, cell) ? kLastChoicePenalty : 0);
        if (distance >= nearest || is_occupied(app, num, cell) ||
            !is_open_for_party(app, cell, facing))
            return;
        nearest = distance;
        found = cell;
    }

    bool has_found() const { return nearest != kNoCell; }

    PixelPosition found;  ///< the party's own cell until a free one has been found

  private:
    static constexpr int kNoCell = std::numeric_limits<int>::max();
    GameLib& app;
    const int num;
    int nearest = kNoCell;
};

/// Returns the nearest free cell for a companion of a party that stands still: beside the party,
/// else behind it or at its corners, but never a hole. The cell in front of the party is the last
/// choice, because a player who presses the key again after a scene would speak to the companion
/// there. If no cell is free, returns the party's own cell.
PixelPosition free_cell_beside_party(GameLib& app, int num) {
    const int party = app.plyIdx;
    const PixelPosition party_position = position_of(app, party);
    CompanionCellSearch search(app, num);
    const auto neighbour_cell = [&](int turn) {
        return party_position + kCellSize * direction_of(turned_facing(app.gchr_muki[party], turn));
    };
    // Quarter turns from the party's facing: first the cells behind the party and at its sides.
    for (const int turn : {2, 1, 3})
        search.add(neighbour_cell(turn), turned_facing(app.gchr_muki[party], turn));
    if (search.has_found()) return search.found;
    // Then the corners: each is between this side and the next one.
    for (const int turn : {2, 1, 3, 0}) {
        const int facing = turned_facing(app.gchr_muki[party], turn);
        const PixelPosition side_cell = neighbour_cell(turn),
                            next_side_cell = neighbour_cell(turn + 1);
        if (is_open_for_party(app, side_cell, facing))
            search.add({side_cell.x + next_side_cell.x - party_position.x,
                        side_cell.y + next_side_cell.y - party_position.y},
                       facing);
    }
    // Last, the cell in front of the party.
    if (!search.has_found()) search.add(neighbour_cell(0), straight_facing(app.gchr_muki[party]));
    return search.found;
}

/// Whether a companion is so close that the party only has to turn in order to speak to it.
bool is_beside_party(const GameLib& app, int num) {
    constexpr int kMaxDistance = 3 * kCellSize / 2, kMinDistance = 2 * kCellSize / 3;
    const int x = app.gchr_x[app.plyIdx], y = app.gchr_y[app.plyIdx];
    const int distance = distance_to(app, num, x, y);
    return (x == app.gchr_x[num] || y == app.gchr_y[num]) && distance >= kMinDistance &&
           distance <= kMaxDistance;
}

/// Returns where a companion goes while the party stands still, or no value if the companion stays
/// where it is.
std::optional<PixelPosition> waiting_position(GameLib& app, int num) {
    const PixelPosition at = position_of(app, num);
    const bool beside = is_beside_party(app, num);
    if (beside && !is_in_party_column(app, at) && !is_occupied(app, num, at)) return std::nullopt;
    // Update the party's height level now. A scene may have changed it, and the party would only
    // detect this at its next step.
    if (!is_scene_running(app)) chr_height_set(app, app.plyIdx);
    const PixelPosition cell = free_cell_beside_party(app, num);
    // Two companions that share a cell beside the party stay there if no other cell is free.
    const bool has_free_cell = distance_to(app, app.plyIdx, cell.x, cell.y) != 0;
    if (beside && !has_free_cell) return std::nullopt;
    return cell;
}

/// Moves a companion along the party's trail, `trail_index` places behind the party. If the party
/// stands still and that place is too close to it, the companion goes to a free cell beside the
/// party instead. A companion that was left far behind, for example by stairs, appears there at
/// once.
void follow_trail(GameLib& app, int num, std::size_t trail_index, bool party_is_still) {
    constexpr int kTeleportDistance = 4 * kCellSize, kMinTrailDistance = 3 * kCellSize / 2;
    PixelPosition to = {app.fairy_log_x[trail_index], app.fairy_log_y[trail_index]};
    if (party_is_still && distance_to(app, app.plyIdx, to.x, to.y) <= kMinTrailDistance) {
        const auto position = waiting_position(app, num);
        if (!position) return;
        to = *position;
    }
    if (distance_to(app, num, to.x, to.y) > kTeleportDistance)
        set_character_position(app, num, to.x, to.y);
    walk_to(app, num, to.x, to.y, 2 * step_length(app));
}

/// Moves a companion on a travelling floor, which is only one cell large, to the side that the
/// party leaves free.
void share_floor(GameLib& app, int num, int floor) {
    constexpr int kSideOffset = kCellSize / 3;
    const int side_offset = app.gchr_x[app.plyIdx] < app.gchr_x[floor] ? kSideOffset : -kSideOffset;
    walk_to(app, num, app.gchr_x[floor] + side_offset, app.gchr_y[floor], 2 * step_length(app));
}

/// Moves a character slowly towards the party: it catches up with a party that waits, and falls
/// behind a party that hurries.
void drift_to_party(GameLib& app, int num) {
    constexpr int kNearDistance = 45, kSpeed = 2;
    const int dx = app.gchr_x[app.plyIdx] - app.gchr_x[num];
    const int dy = app.gchr_y[app.plyIdx] - app.gchr_y[num];
    const bool is_near = std::abs(dx) + std::abs(dy) < kNearDistance;
    const PixelPosition to = position_of(app, is_near ? num : app.plyIdx);
    walk_to(app, num, to.x, to.y, kSpeed);
}

}  // namespace

void update_companions(GameLib& app) {
    const bool party_is_still = !extend_trail(app);
    const int floor = moving_floor_over_hole(app, app.plyIdx);
    std::size_t trail_index = 0;
    for (int num = 1; num < app.eveChrCnt; ++num) {
        if (!gchr_chk_life(app, num) || move_chr_chk(app, num)) continue;
        if (app.gchr_move_type[num] == movement::drifts_to_party) drift_to_party(app, num);
        if (!is_companion(app, num)) continue;
        trail_index = std::min(trail_index + app.sys->fairy_move_ofs, app.fairy_log_x.size() - 1);
        if (floor >= 0)
            share_floor(app, num, floor);
        else
            follow_trail(app, num, trail_index, party_is_still);
    }
}

void fairy_end_ctrl(GameLib& app) {
    if (!get(app, saved::followers_visible) && !app.fairy_end_flg) return;
    shift_trail(app);
    bool gathered = true;
    for (std::size_t i = 0; i < app.fairy_narabi.size(); ++i) {
        const std::size_t at = (i + 1) * app.sys->fairy_move_ofs;
        if (app.fairy_narabi[i] < 0 || at >= app.fairy_log_x.size()) continue;
        app.fairy_x[i] = app.fairy_log_x[at];
        app.fairy_y[i] = app.fairy_log_y[at];
        app.fairy_h[i] = app.fairy_log_h[at];
        gathered = gathered && app.fairy_x[i] == app.fairy_log_x[0] &&
                   app.fairy_y[i] == app.fairy_log_y[0];
    }
    if (!gathered || !app.fairy_end_flg) return;
    app.fairy_end_flg = 0;
    set(app, saved::followers_visible, 0);
}

}  // namespace seirinki

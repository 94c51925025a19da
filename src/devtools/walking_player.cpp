#include "devtools/walking_player.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <limits>
#include <optional>
#include <utility>

#include "battle/flow/targets.h"
#include "devtools/play_pathfinding.h"
#include "effects/requests.h"
#include "effects/skill_visuals.h"
#include "field/actors/behaviour.h"
#include "field/actors/character_flags.h"
#include "field/actors/floors.h"
#include "field/actors/route.h"
#include "field/actors/talk.h"
#include "field/actors/tap_walk.h"
#include "field/map/ground.h"
#include "input/keys.h"
#include "input/touches.h"
#include "platform/saves.h"
#include "render/render_state.h"
#include "runtime/files/files.h"
#include "runtime/line_reader.h"
#include "runtime/machine.h"
#include "script/beat_timer.h"
#include "state/battler_flags.h"
#include "state/game_system.h"
#include "state/phase.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

/// Whether the party has to stand still. On some maps, a sound such as a bell or a pickaxe repeats
/// at intervals (`script/beat_timer.h`). The party may only walk during the sound, and has to stop
/// before it ends.
bool must_stand_still(const GameLib& app, int stop_frames = 20) {
    const auto value = [&](int i) { return get(app, saved::map_visit_values[i]); };
    const int frames_per_count = value(beat_value::frames_per_count);
    if (frames_per_count == 0) return false;
    const int count = value(beat_value::current_count),
              number_of_counts = value(beat_value::count_and_sound) & 0xff;
    const bool ends_soon = count + 1 == number_of_counts &&
                           value(beat_value::elapsed_frames) > frames_per_count - stop_frames;
    return count == 0 || ends_soon;
}

/// Whether the party should take its next step horizontally to reach a corner of the path that is
/// `width` and `height` pixels away. First returns to the grid. Follows diagonal parts of the path
/// by alternating between horizontal and vertical steps, because there may be a conveyor belt or a
/// guard beside them.
bool is_next_step_horizontal(int width, int height, bool is_diagonal) {
    if (height == 0) return true;
    if (width == 0) return false;
    return is_diagonal ? width > height : width < height;
}

/// Returns the arrow key that leads towards the next corner of the path.
rt::Key next_arrow_key(GameLib& app, PixelPosition at, PixelPosition corner) {
    const int dx = corner.x - at.x, dy = corner.y - at.y;
    const int width = std::abs(dx), height = std::abs(dy);
    const bool is_diagonal =
        std::min(width, height) >= kCellSize / 2 && std::abs(width - height) < kCellSize / 2;
    bool horizontal = is_next_step_horizontal(width, height, is_diagonal);
    // Avoid walking towards a conveyor belt if possible, because keys are released slightly late.
    const auto belt_ahead = [&](bool horizontally) {
        PixelPosition ahead{at.x + kCellSize / 2, at.y + kCellSize / 2};
        if (horizontally)
            ahead.x += dx < 0 ? -kCellSize : kCellSize;
        else
            ahead.y += dy < 0 ? -kCellSize : kCellSize;
        return belt_direction(app, ahead) >= 0;
    };
    if (is_diagonal && belt_ahead(horizontal) && !belt_ahead(!horizontal)) horizontal = !horizontal;
    return horizontal ? key_towards(dx, 0) : key_towards(0, dy);
}

/// Finds the path to the goal of a walk, and sets its first corner. Returns false if there is no
/// path.
bool find_path(GameLib& app, Walk& walk) {
    app.sys->route_key_wait = 0;
    // Cancel any path that is still active from a tap. Otherwise the first key press would clear it
    // together with the new one.
    ply_next_pos_init(app);
    reset_pathfinding(app);
    const PixelPosition middle{walk.goal.x + kCellSize / 2, walk.goal.y + kCellSize / 2};
    if (!next_map_posi_get(app, middle, walk.target, HarmfulGround::cross)) return false;
    walk.corner = next_map_posi_ctrl(app);
    return true;
}

}  // namespace

void WalkingPlayer::talk_to_named(const std::string& name) { talk_to(find_id(name, "person")); }

std::pair<int, int> WalkingPlayer::room_corner(const std::string& room) const {
    return {find_id(room, "room"), find_id(room, "room-row")};
}

void WalkingPlayer::release_key(Walk& walk) {
    if (walk.held_key != rt::Key::none)
        input_.hold(std::exchange(walk.held_key, rt::Key::none), false);
}

bool WalkingPlayer::moves_by_tapping() const {
    return input_.device == InputDevice::touch && !menu.uses_screen_pad();
}

bool WalkingPlayer::wait_for_button(int key) {
    constexpr int kMaxFrames = 60;
    if (!menu.uses_screen_pad()) return true;
    // After keyboard input, the on-screen pad only reappears after a tap. Tap between its buttons.
    if (get(app_, saved::is_using_buttons))
        tap({static_cast<float>(machine_.width()) / 2, static_cast<float>(machine_.height()) / 8});
    for (int left = kMaxFrames; left > 0 && !menu.is_key_visible(key); --left) run_frame();
    return menu.is_key_visible(key);
}

bool WalkingPlayer::continue_walk(Walk& walk) {
    constexpr int kRepathFrames = 20, kMaxStuckFrames = 600, kMaxFrames = 2 * 3600;
    const PixelPosition at = position_of(app_, app_.plyIdx);
    const bool jumped =
        walk.last_position.x >= 0 &&
        std::abs(at.x - walk.last_position.x) + std::abs(at.y - walk.last_position.y) > kCellSize;
    walk.has_passed_door = walk.has_passed_door || jumped;
    if (!can_act() || jumped || get(app_, saved::map) != walk.map || at == walk.goal) return false;
    const bool must_stop = must_stand_still(app_);
    const bool is_sliding =  // on ice or a conveyor belt
        !must_stop && mov_yuka_chk(app_, app_.plyIdx) && at != walk.last_position;
    if (must_stop || is_sliding) {
        release_key(walk);
        if (is_sliding) walk.corner.reset();
        walk.last_position = at;
        run_frame();
        return true;
    }
    walk.stuck_count = at == walk.last_position ? walk.stuck_count + 1 : 0;
    walk.last_position = at;
    if (walk.stuck_count > kMaxStuckFrames) return false;
    ++walk.frames;
    if (walk.frames > kMaxFrames) {
        release_key(walk);
        fail("the party walks on and on without arriving; it is at " + describe_position());
    }
    const bool should_find_new_path = walk.stuck_count % kRepathFrames == kRepathFrames - 1;
    if (!walk.corner || should_find_new_path) {
        const bool has_path = find_path(app_, walk);
        if (!has_path) return false;
    }
    while (walk.corner == at) walk.corner = next_map_posi_ctrl(app_);
    if (!walk.corner) return false;
    const rt::Key key = next_arrow_key(app_, at, *walk.corner);
    if (key != walk.held_key) {
        release_key(walk);
        if (!wait_for_button(KEY_DIR_MOVE)) return can_act();
        walk.held_key = key;
        input_.hold(key, true);
    }
    run_frame();
    return true;
}

rt::Vec2 WalkingPlayer::cell_pixel(PixelPosition cell) const {
    const Vec2 at = window_position(app_, {cell.x + kCellSize / 2, cell.y + kCellSize / 2});
    return {at.x, static_cast<float>(machine_.height()) - at.y};
}

void WalkingPlayer::tap_map(PixelPosition cell, const SimulatedInput::RunFrame& run_frame) {
    input_.tap(cell_pixel(cell), run_frame);
}

void WalkingPlayer::run_and_observe(Walk& walk) {
    const PixelPosition before = position_of(app_, app_.plyIdx);
    run_frame();
    const PixelPosition now = position_of(app_, app_.plyIdx);
    walk.resting_frames = now != before || is_flashing() ? 0 : walk.resting_frames + 1;
    walk.has_passed_door |= distance_between(now, before) > kCellSize;
    const bool has_met = app_.gchr_talk_id == walk.target || app_.ply_act_num == walk.target;
    walk.has_greeted |= app_.sys->route.has_reached_character || (walk.target > 0 && has_met);
}

void WalkingPlayer::wait_until_party_rests(Walk& walk, PixelPosition tap_position) {
    constexpr int kRestFrames = 30, kReactionFrames = 12, kMaxWalkFrames = 1200;
    const auto is_walking = [&] {
        return (can_act() || is_flashing()) && get(app_, saved::map) == walk.map &&
               !walk.has_passed_door;
    };
    for (int left = kMaxWalkFrames; left > 0 && is_walking(); --left) {
        const int distance = distance_between(position_of(app_, app_.plyIdx), tap_position);
        const bool has_arrived = walks_straight_to_taps(app_) && distance <= kCellSize / 3;
        if (walk.resting_frames >= (has_arrived ? kReactionFrames : kRestFrames)) return;
        run_and_observe(walk);
    }
}

bool WalkingPlayer::tap_towards_goal(Walk& walk) {
    constexpr int kStopFrames = 20, kFramesPerCell = 11, kMaxBeatFrames = 600, kMaxTaps = 200;
    const PixelPosition from = position_of(app_, app_.plyIdx);
    // If the party walks straight to the tapped point, it stops a few pixels before the cell, or at
    // an obstacle.
    const bool walks_straight = walks_straight_to_taps(app_);
    const int tolerance = walks_straight && walk.target <= 0 ? kCellSize / 3 : 0,
              max_failed_taps = walks_straight ? 12 : 6;
    if (!can_act() || distance_between(from, walk.goal) <= tolerance ||
        walk.stuck_count > max_failed_taps)
        return false;
    const std::optional<PixelPosition> tap_position = find_tap_position(app_, walk);
    if (!tap_position) return false;
    const bool must_walk = walk.target <= 0 || distance_between(from, walk.goal) > 2 * kCellSize;
    const int needed_frames =
        walks_straight ? distance_between(from, *tap_position) / kCellSize * kFramesPerCell : 0;
    const auto must_wait = [&] {
        return must_stand_still(app_, std::max(kStopFrames, needed_frames));
    };
    for (int wait = 0; must_walk && wait < kMaxBeatFrames && can_act() && must_wait(); ++wait)
        run_frame();
    ++walk.taps;
    if (walk.taps > kMaxTaps)
        fail("the party walks on and on without arriving; it is at " + describe_position());
    walk.tapped_from.push_back(from);
    walk.resting_frames = 0;
    tap_map(*tap_position, [&] { run_and_observe(walk); });
    wait_until_party_rests(walk, *tap_position);
    walk.stuck_count = position_of(app_, app_.plyIdx) == from ? walk.stuck_count + 1 : 0;
    walk.interrupted = !can_act() && !is_flashing();
    return !walk.interrupted && !walk.has_passed_door && get(app_, saved::map) == walk.map;
}

void WalkingPlayer::finish_walk(Walk& walk) {
    for (;;) {
        while (moves_by_tapping() ? tap_towards_goal(walk) : continue_walk(walk)) {
        }
        release_key(walk);
        if (is_flashing()) {
            const PixelPosition before = position_of(app_, app_.plyIdx);
            while (is_flashing()) run_frame();
            walk.reset_path();
            walk.has_passed_door |=
                distance_between(position_of(app_, app_.plyIdx), before) > kCellSize;
            if (!walk.has_passed_door) continue;
        }
        run_frame();
        if (can_act()) return;
        wait_until_ready();  // monsters appear a moment before the battle starts
        if (!in_battle()) return;
        win_battle();
        wait_until_ready();
        heal_party();
        walk.reset_path();
    }
}

bool WalkingPlayer::approach(int x, int y) {
    for (wait_until_ready(); in_battle(); wait_until_ready()) win_battle();
    if (!can_act())
        fail(
            "the party can't walk now, because a page or question is open; add a step such as "
            "skip");
    heal_party();
    Walk walk{.goal = {x * kCellSize, y * kCellSize}, .map = get(app_, saved::map)};
    if (!go_through_doors(walk.goal, walk.target)) {
        wait_until_ready();
        return false;
    }
    finish_walk(walk);
    const bool left_map = get(app_, saved::map) != walk.map || app_.gamPha != kPhaseField;
    if (left_map) wait_until_ready();
    return can_act() && !left_map && !walk.has_passed_door;
}

std::string WalkingPlayer::describe_blocker(PixelPosition goal) {
    std::string blocker;
    for_each_name("person", [&](const std::string& name, int num) {
        if (!blocker.empty() || num <= 0 || num >= kFieldCharacters || !is_present(app_, num))
            return;
        app_.gchr_flg[num] |= character_flag::hidden;
        app_.sys->route_key_wait = 0;
        reset_pathfinding(app_);
        if (next_map_posi_get(app_, {goal.x + kCellSize / 2, goal.y + kCellSize / 2},
                              kTappedGround)) {
            std::optional<PixelPosition> end;
            while (const std::optional<PixelPosition> corner = next_map_posi_ctrl(app_))
                end = corner;
            if (end && distance_between(*end, goal) < kCellSize)
                blocker = "; " + name + " blocks the path";
        }
        app_.gchr_flg[num] &= ~character_flag::hidden;
    });
    reset_pathfinding(app_);
    return blocker;
}

void WalkingPlayer::walk_to_cell(int x, int y) {
    // Try several times, because a moving platform may be elsewhere or a character may block the
    // path.
    constexpr int kTries = 6, kWaitFrames = 40, kMaxFrames = 600;
    PixelPosition before = position_of(app_, app_.plyIdx);
    int nearest = std::numeric_limits<int>::max();
    for (int i = 0; i < kTries; ++i) {
        if (!approach(x, y)) return;
        const bool is_on_platform = mov_flo_dis_chk(app_, app_.plyIdx) >= 0;
        const PixelPosition at = position_of(app_, app_.plyIdx);
        if (is_on_platform || distance_between(at, {x * kCellSize, y * kCellSize}) < kCellSize)
            return;
        const bool has_moved = std::exchange(before, at) != at;
        if (!has_moved && gives_up_early) break;
        // Don't count attempts that got closer: each floor plate with an event stops the party
        // once.
        const int distance = std::abs(at.x - x * kCellSize) + std::abs(at.y - y * kCellSize);
        if (distance < nearest && !gives_up_early) i = 0;
        nearest = std::min(nearest, distance);
        // Wait if the party is still moving: a path started by a click continues by itself after an
        // interruption without dialogue.
        for (int wait = 0, left = kMaxFrames; wait < kWaitFrames && left > 0 && can_act();
             ++wait, --left) {
            const PixelPosition from = position_of(app_, app_.plyIdx);
            run_frame();
            if (position_of(app_, app_.plyIdx) != from) wait = 0;
        }
        wait_until_ready();
        if (!can_act()) return;  // a scene has started on the way
    }
    fail("there is no path to this cell; the party is at " + describe_position() +
         (gives_up_early ? "" : describe_blocker({x * kCellSize, y * kCellSize})));
}

void WalkingPlayer::walk_by_taps(PixelPosition direction, int frames) {
    constexpr int kHalfStep = 5, kRestFrames = 12, kMaxFrames = 120, kHoldFrames = 30;
    while (frames > kHalfStep && can_act()) {
        const PixelPosition from = position_of(app_, app_.plyIdx);
        int resting_frames = 0, passed_frames = 0;
        const auto run_and_observe = [&] {
            const PixelPosition before = position_of(app_, app_.plyIdx);
            run_frame();
            ++passed_frames;
            resting_frames = position_of(app_, app_.plyIdx) == before ? resting_frames + 1 : 0;
            frames -= resting_frames == 0;
        };
        const PixelPosition ahead{from.x + kCellSize * direction.x,
                                  from.y + kCellSize * direction.y};
        tap_map(ahead, run_and_observe);
        while (resting_frames < kRestFrames && passed_frames < kMaxFrames && can_act())
            run_and_observe();
        if (position_of(app_, app_.plyIdx) != from) continue;
        // A tap doesn't make the party jump off a ledge. Hold the touch instead.
        const rt::Vec2 touch_position = cell_pixel(ahead);
        input_.touch(rt::TouchPhase::began, touch_position);
        for (int left = kHoldFrames; left > 0 && can_act(); --left, --frames) run_frame();
        input_.touch(rt::TouchPhase::ended, touch_position);
        run_frame();
    }
}

void WalkingPlayer::walk_by_holding(PixelPosition direction, int frames) {
    // Keep the touch one cell ahead of the party.
    const auto touch = [&](rt::TouchPhase phase) {
        const PixelPosition at = position_of(app_, app_.plyIdx);
        input_.touch(phase,
                     cell_pixel({at.x + kCellSize * direction.x, at.y + kCellSize * direction.y}));
    };
    // Lift the finger early enough that the party doesn't start another step or push.
    constexpr int kReleaseFrames = 3;
    touch(rt::TouchPhase::began);
    int left = frames - kReleaseFrames;
    while (left > 0 && can_act()) {
        run_frame();
        touch(rt::TouchPhase::moved);
        // At first, the game may still take the touch for a tap, and the party goes no further than
        // the next cell. Don't count these frames.
        const bool is_waiting = app_.ply_next_pos_x == -1 && !is_long_touch(app_);
        if (!is_waiting) --left;
    }
    touch(rt::TouchPhase::ended);
    for (; left >= 0; --left) run_frame();
    ply_next_pos_init(app_);
}

void WalkingPlayer::walk_towards(const std::string& direction_name, int frames) {
    struct Direction {
        std::string_view name;
        rt::Key key;
        int x, y;
    };
    constexpr Direction kDirections[] = {{"right", rt::Key::right, 1, 0},
                                         {"up", rt::Key::up, 0, -1},
                                         {"left", rt::Key::left, -1, 0},
                                         {"down", rt::Key::down, 0, 1}};
    const auto* direction = std::ranges::find(kDirections, direction_name, &Direction::name);
    if (direction == std::end(kDirections))
        fail("the direction must be right, up, left or down, not " + direction_name);
    if (!moves_by_tapping()) {
        if (wait_for_button(KEY_DIR_MOVE)) input_.press(direction->key, frames, run_frame_);
        return;
    }
    wait_until_ready();
    if (walks_straight_to_taps(app_)) return walk_by_taps({direction->x, direction->y}, frames);
    walk_by_holding({direction->x, direction->y}, frames);
}

void WalkingPlayer::switch_leader() {
    wait_until_ready();
    if (input_.device != InputDevice::touch) return press(rt::Key::b);
    // a double tap on the leader
    const PixelPosition at = position_of(app_, app_.plyIdx);
    tap_map(at, run_frame_);
    run_frame();
    tap_map(at, run_frame_);
}

void WalkingPlayer::put_down_object() {
    if (input_.device == InputDevice::touch) {
        tap_map(position_of(app_, app_.ply_act_num), run_frame_);
    } else {
        press(rt::Key::enter);
    }
    wait_until_ready();
    if (app_.ply_act_num > 0) fail("the carried object can't be put down here");
}

void WalkingPlayer::face_character(int character, rt::Key sidestep) {
    constexpr int kStep = 20;
    const auto own_position = [&] { return position_of(app_, app_.plyIdx); };
    const auto target_position = [&] { return nearest_cell_of(app_, character, own_position()); };
    // After loading, followers are at the same position as the party. Take a step aside in this
    // case, because the party can only turn towards a different position.
    if (!wait_for_button(KEY_DIR_MOVE)) return;
    if (own_position().x == target_position().x && own_position().y == target_position().y)
        input_.press(sidestep, kStep, run_frame_);
    press(key_towards(own_position(), target_position()));
}

void WalkingPlayer::interact_with(Walk& walk, int character) {
    constexpr int kReactionFrames =
        12;  // frames to wait for a reaction, because a lever shows no message
    const auto run_and_observe = [&] {
        run_frame();
        // Also set `interrupted` if the character has joined the party or is being carried.
        walk.interrupted |=
            !can_act() || !is_present(app_, character) || app_.ply_act_num == character;
    };
    if (wait_for_button(KEY_DIR_SELECT)) input_.press(rt::Key::enter, run_and_observe);
    for (int left = kReactionFrames; left > 0 && !walk.interrupted; --left) run_and_observe();
}

void WalkingPlayer::talk_to(int character) {
    input_.pick_device();
    for (wait_until_ready(); in_battle(); wait_until_ready()) win_battle();
    if (!is_present(app_, character))
        fail("this person or thing isn't on the map now; there are " + describe_people());
    if (app_.gchr_char_type[character] != character_type::person) statistics_.count_puzzle();
    if (app_.ply_act_num == character) return put_down_object();
    heal_party();
    Walk walk{
        .goal = position_of(app_, character), .target = character, .map = get(app_, saved::map)};
    if (!go_through_doors(walk.goal, character)) return wait_until_ready();
    constexpr std::array kSidesteps{rt::Key::left, rt::Key::right, rt::Key::up, rt::Key::down};
    for (auto sidestep = kSidesteps.begin(); sidestep != kSidesteps.end();) {
        switch (try_to_talk(walk, character, *sidestep)) {
            case TalkResult::done:
                return;
            case TalkResult::battle:  // doesn't count as a failed attempt
                win_battle();
                wait_until_ready();
                walk.reset_path();
                break;
            case TalkResult::no_reaction:
                ++sidestep;
        }
    }
    fail("this person or thing can't be reached, or doesn't react; the party is at " +
         describe_position());
}

bool WalkingPlayer::can_talk_to(int character) const {
    const int player = app_.plyIdx;
    const PixelPosition at = position_of(app_, player);
    return talk_chk(app_, player, at.x, at.y, app_.gchr_muki[player], TalkTarget::characters) ==
           character;
}

WalkingPlayer::TalkResult WalkingPlayer::try_to_talk(Walk& walk, int character, rt::Key sidestep) {
    constexpr int kMaxStuckFrames = 30;
    const bool by_tapping = moves_by_tapping();
    const auto can_continue = [&] {
        if (by_tapping) return !walk.has_greeted && tap_towards_goal(walk);
        return !can_talk_to(character) && walk.stuck_count < kMaxStuckFrames && continue_walk(walk);
    };
    while (can_continue()) walk.goal = position_of(app_, character);
    if (walk.has_greeted) {  // even if there was no message, for example from a lever
        wait_until_ready();
        return TalkResult::done;
    }
    release_key(walk);
    run_frame();
    if (!can_act()) wait_until_ready();
    if (in_battle()) return TalkResult::battle;
    if (walk.interrupted && can_act() && is_present(app_, character) && !can_talk_to(character)) {
        walk.reset_path();  // the interruption was only a floor plate
        return TalkResult::no_reaction;
    }
    if (!can_act() || walk.interrupted)
        return TalkResult::done;  // the character talks, or something else has started
    walk.stuck_count = 0;
    if (by_tapping) return TalkResult::no_reaction;
    // The party can talk to followers without facing them.
    const bool is_follower = app_.gchr_move_type[character] == movement::companion;
    if (!can_talk_to(character) && !is_follower) face_character(character, sidestep);
    walk.reset_path();  // turning may have made the party take a step
    interact_with(walk, character);
    if (!walk.interrupted) return TalkResult::no_reaction;
    const bool has_enemies =
        app_.encounter_transition_mode;  // monsters appeared while the party was turning
    wait_until_ready();
    return has_enemies ? TalkResult::battle : TalkResult::done;
}

void WalkingPlayer::talk_to_character_at(int x, int y) {
    wait_until_ready();
    // A character between two cells counts as being at both.
    const PixelRect cell{x * kCellSize, y * kCellSize, kCellSize, kCellSize};
    int found = -1, min_distance = kCellSize + 1;
    for (int num = 1; num < app_.eveChrCnt; ++num) {
        const PixelRect area = body(app_, num);
        if (!is_present(app_, num) || !area.overlaps(cell)) continue;
        // How much of the cell the character leaves free in each direction.
        const int x_distance = std::max({0, area.x - cell.x, cell.x - area.x - area.w + kCellSize});
        const int y_distance = std::max({0, area.y - cell.y, cell.y - area.y - area.h + kCellSize});
        if (x_distance + y_distance >= min_distance) continue;
        min_distance = x_distance + y_distance;
        found = num;
    }
    if (found < 0)
        fail("there is no person or thing at this cell; on the map there are " + describe_people());
    talk_to(found);
}

// Walking through doors

bool WalkingPlayer::enter_door(int door) {
    constexpr int kPushFrames = 90, kMaxTries = 3;
    const int map = get(app_, saved::map);
    Walk walk{.goal = {-1, -1}, .target = kTappedWarp + door, .map = map};
    finish_walk(walk);
    const PixelPosition door_position{app_.worp_x[door], app_.worp_y[door]};
    const int reach =
        2 * kCellSize + std::max(app_.worp_atr_size_x[door], app_.worp_atr_size_y[door]);
    const auto has_passed = [&] {
        return get(app_, saved::map) != map ||
               distance_between(position_of(app_, app_.plyIdx), door_position) > reach;
    };
    constexpr std::array kKeys{rt::Key::right, rt::Key::up, rt::Key::left, rt::Key::down};
    const auto key = kKeys[app_.worp_muki[door] & 3];
    // Try again if something has interrupted the party on the way.
    for (int i = 0; i < kMaxTries && moves_by_tapping() && can_act() && !has_passed(); ++i) {
        walk.reset_path();
        finish_walk(walk);
    }
    if (!moves_by_tapping() && wait_for_button(KEY_DIR_MOVE)) {
        input_.hold(key, true);
        for (int left = kPushFrames; left > 0 && can_act() && !has_passed(); --left) run_frame();
        input_.hold(key, false);
    }
    wait_until_ready();
    return has_passed();
}

void WalkingPlayer::use_door_at(int x, int y) {
    wait_until_ready();
    for (int door = 0; door < app_.worp_chr_cnt; ++door) {
        const PixelRect area{app_.worp_x[door], app_.worp_y[door], app_.worp_atr_size_x[door],
                             app_.worp_atr_size_y[door]};
        if (app_.worp_flg[door] == 0 ||
            !area.overlaps({x * kCellSize, y * kCellSize, kCellSize, kCellSize}))
            continue;
        if (!enter_door(door))
            fail("the party can't go through this door or exit; it is at " + describe_position());
        return;
    }
    fail("there is no open door or exit at this cell");
}

bool WalkingPlayer::go_through_doors(PixelPosition goal, int target) {
    const std::optional<std::vector<int>> doors = find_doors_to(app_, goal, target);
    if (!doors) return true;  // the walk itself will fail and report the reason
    for (const int door : *doors) {
        if (!enter_door(door)) return false;
        while (in_battle()) {
            win_battle();
            wait_until_ready();
        }
        if (!can_act()) return false;
    }
    return true;
}

}  // namespace seirinki

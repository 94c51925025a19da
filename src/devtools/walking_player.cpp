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
#include "field/actors/carrying.h"
#include "field/actors/character_flags.h"
#include "field/actors/floors.h"
#include "field/actors/route.h"
#include "field/actors/talk.h"
#include "field/actors/tap_walk.h"
#include "field/actors/warps.h"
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
#include "ui/framework/bridge.h"

namespace seirinki {
namespace {

/// Whether the party has to stand still. On some maps, a sound such as a bell or a pickaxe repeats
/// at intervals (`script/beat_timer.h`). The party may only walk during the sound, and has to stop
/// before it ends. `stop_frames` is the time that it needs to stop.
bool must_stand_still(const GameLib& app, int stop_frames = 20) {
    const auto value = [&](int i) { return get(app, saved::map_visit_values[i]); };
    const int frames_per_count = value(beat_value::frames_per_count);
    if (frames_per_count == 0) return false;
    const int count = value(beat_value::current_count),
              last_count = (value(beat_value::count_and_sound) & 0xff) - 1;
    const bool is_silent = count == 0;  // the sound starts with count 1
    const bool ends_soon =
        count == last_count && value(beat_value::elapsed_frames) > frames_per_count - stop_frames;
    return is_silent || ends_soon;
}

/// Whether the party should take its next step horizontally to reach a corner of the path that is
/// `width` and `height` pixels away.
bool is_next_step_horizontal(int width, int height, bool is_diagonal) {
    if (height == 0) return true;
    if (width == 0) return false;
    // On a diagonal part of the path, alternate between horizontal and vertical steps, because
    // there may be a conveyor belt or a guard beside it.
    if (is_diagonal) return width > height;
    // Otherwise, the shorter distance leads back to the grid.
    return width < height;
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
bool start_path(GameLib& app, Walk& walk) {
    // Cancel any path that is still active from a tap. Otherwise the first key press would clear it
    // together with the new one.
    ply_next_pos_init(app);
    reset_pathfinding(app);
    if (!find_path(app, walk.goal, walk.target, HarmfulGround::cross)) return false;
    walk.corner = take_next_corner(app);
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

bool WalkingPlayer::wait_for_button(int button) {
    constexpr int kMaxFrames = 60;
    if (!menu.uses_screen_pad()) return true;
    // After keyboard input, the on-screen pad only reappears after a tap.
    if (XdGUI::Bridge::IsKeyInput(app_)) tap_empty_place();
    for (int left = kMaxFrames; left > 0 && !menu.is_button_visible(button); --left) run_frame();
    return menu.is_button_visible(button);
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
        if (!start_path(app_, walk)) return false;
    }
    while (walk.corner == at) walk.corner = take_next_corner(app_);
    if (!walk.corner) return false;
    const rt::Key key = next_arrow_key(app_, at, *walk.corner);
    if (key != walk.held_key) {
        release_key(walk);
        if (!wait_for_button(screen_button::arrow_pad)) return can_act();
        walk.held_key = key;
        input_.hold(key, true);
    }
    run_frame();
    return true;
}

rt::Vec2 WalkingPlayer::cell_pixel(PixelPosition cell) const {
    const Vec2 at = window_position(app_, middle_of_cell(cell));
    return {at.x, static_cast<float>(machine_.height()) - at.y};
}

void WalkingPlayer::tap_map(PixelPosition cell, const SimulatedInput::RunFrame& run_frame) {
    input_.tap(cell_pixel(cell), run_frame);
}

void WalkingPlayer::run_and_observe(Walk& walk) {
    const PixelPosition before = position_of(app_, app_.plyIdx);
    run_frame();
    const PixelPosition now = position_of(app_, app_.plyIdx);
    walk.resting_frames = now != before || is_hurt_by_ground() ? 0 : walk.resting_frames + 1;
    walk.has_passed_door |= distance_between(now, before) > kCellSize;
    const std::optional<int> character = walk.target.character;
    const bool has_met =
        character && (app_.gchr_talk_id == *character || is_carried(app_, *character));
    walk.has_reached_character |= app_.sys->route.has_reached_character || has_met;
}

void WalkingPlayer::wait_until_party_rests(Walk& walk, PixelPosition tap_position) {
    constexpr int kRestFrames = 30, kReactionFrames = 12, kMaxWalkFrames = 1200;
    const auto is_walking = [&] {
        return (can_act() || is_hurt_by_ground()) && get(app_, saved::map) == walk.map &&
               !walk.has_passed_door;
    };
    for (int left = kMaxWalkFrames; left > 0 && is_walking(); --left) {
        const int distance = distance_between(position_of(app_, app_.plyIdx), tap_position);
        const bool has_arrived = walks_straight_to_taps(app_) && distance <= kCellSize / 3;
        if (walk.resting_frames >= (has_arrived ? kReactionFrames : kRestFrames)) return;
        run_and_observe(walk);
    }
}

void WalkingPlayer::wait_until_walking_is_safe(int distance) {
    constexpr int kStopFrames = 20, kFramesPerCell = 11, kMaxFrames = 600;
    // A straight walk can't be stopped before its end.
    const int walk_frames =
        walks_straight_to_taps(app_) ? distance / kCellSize * kFramesPerCell : 0;
    for (int left = kMaxFrames; left > 0 && can_act(); --left) {
        if (!must_stand_still(app_, std::max(kStopFrames, walk_frames))) return;
        run_frame();
    }
}

bool WalkingPlayer::tap_towards_goal(Walk& walk) {
    constexpr int kMaxTaps = 200;
    const PixelPosition from = position_of(app_, app_.plyIdx);
    // If the party walks straight to the tapped point, it stops a few pixels before the cell, or at
    // an obstacle.
    const bool walks_straight = walks_straight_to_taps(app_);
    const int tolerance = walks_straight && walk.target == kTappedGround ? kCellSize / 3 : 0,
              max_failed_taps = walks_straight ? 12 : 6;
    if (!can_act() || distance_between(from, walk.goal) <= tolerance ||
        walk.stuck_count > max_failed_taps)
        return false;
    const std::optional<PixelPosition> tap_position = find_tap_position(app_, walk);
    if (!tap_position) return false;
    const bool is_beside_target =
        walk.target != kTappedGround && distance_between(from, walk.goal) <= 2 * kCellSize;
    if (!is_beside_target) wait_until_walking_is_safe(distance_between(from, *tap_position));
    ++walk.taps;
    if (walk.taps > kMaxTaps)
        fail("the party walks on and on without arriving; it is at " + describe_position());
    walk.tapped_from.push_back(from);
    walk.resting_frames = 0;
    tap_map(*tap_position, [&] { run_and_observe(walk); });
    wait_until_party_rests(walk, *tap_position);
    walk.stuck_count = position_of(app_, app_.plyIdx) == from ? walk.stuck_count + 1 : 0;
    walk.interrupted = !can_act() && !is_hurt_by_ground();
    return !walk.interrupted && !walk.has_passed_door && get(app_, saved::map) == walk.map;
}

void WalkingPlayer::finish_walk(Walk& walk) {
    do {
        bool continues = true;
        while (continues)
            continues = moves_by_tapping() ? tap_towards_goal(walk) : continue_walk(walk);
        release_key(walk);
    } while (recover_from_ground(walk) || win_battle_on_way(walk));
}

bool WalkingPlayer::recover_from_ground(Walk& walk) {
    if (!is_hurt_by_ground()) return false;
    const PixelPosition before = position_of(app_, app_.plyIdx);
    while (is_hurt_by_ground()) run_frame();
    walk.reset_path();
    walk.has_passed_door |= distance_between(position_of(app_, app_.plyIdx), before) > kCellSize;
    return !walk.has_passed_door;
}

bool WalkingPlayer::win_battle_on_way(Walk& walk) {
    run_frame();
    if (can_act()) return false;
    wait_until_ready();  // monsters appear a moment before the battle starts
    if (!in_battle()) return false;
    win_battle();
    wait_until_ready();
    heal_party();
    walk.reset_path();
    return true;
}

bool WalkingPlayer::approach(Position cell) {
    for (wait_until_ready(); in_battle(); wait_until_ready()) win_battle();
    if (!can_act())
        fail(
            "the party can't walk now, because a page or question is open; add a step such as "
            "skip");
    heal_party();
    Walk walk{.goal = position_of_cell(cell), .map = get(app_, saved::map)};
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
        set_flags(app_, num, character_flag::hidden);
        reset_pathfinding(app_);
        if (find_path(app_, goal) && distance_between(path_end(app_), goal) < kCellSize)
            blocker = "; " + name + " blocks the path";
        clear_flags(app_, num, character_flag::hidden);
    });
    reset_pathfinding(app_);
    return blocker;
}

void WalkingPlayer::walk_to_cell(int x, int y) {
    // Try several times, because a moving platform may be elsewhere or a character may block the
    // path.
    constexpr int kTries = 6, kRestFrames = 40, kMaxFrames = 600;
    PixelPosition before = position_of(app_, app_.plyIdx);
    const PixelPosition goal = position_of_cell({x, y});
    int nearest = std::numeric_limits<int>::max();
    for (int i = 0; i < kTries; ++i) {
        if (!approach({x, y})) return;
        const bool is_on_platform = mov_flo_dis_chk(app_, app_.plyIdx) >= 0;
        const PixelPosition at = position_of(app_, app_.plyIdx);
        if (is_on_platform || distance_between(at, goal) < kCellSize) return;
        const bool has_moved = std::exchange(before, at) != at;
        if (!has_moved && gives_up_early) break;
        // Don't count attempts that got closer: each floor plate with an event stops the party
        // once.
        const int distance = std::abs(at.x - goal.x) + std::abs(at.y - goal.y);
        if (distance < nearest && !gives_up_early) i = 0;
        nearest = std::min(nearest, distance);
        // Wait if the party is still moving: a path started by a click continues by itself after an
        // interruption without dialogue.
        for (int resting_frames = 0, left = kMaxFrames;
             resting_frames < kRestFrames && left > 0 && can_act(); ++resting_frames, --left) {
            const PixelPosition from = position_of(app_, app_.plyIdx);
            run_frame();
            if (position_of(app_, app_.plyIdx) != from) resting_frames = 0;
        }
        wait_until_ready();
        if (!can_act()) return;  // a scene has started on the way
    }
    fail("there is no path to this cell; the party is at " + describe_position() +
         (gives_up_early ? "" : describe_blocker(goal)));
}

void WalkingPlayer::walk_by_taps(Direction direction, int frames) {
    constexpr int kHalfStepFrames = 5, kRestFrames = 12, kMaxFrames = 120, kHoldFrames = 30;
    int frames_left = frames;  // only counts frames in which the party moves
    while (frames_left > kHalfStepFrames && can_act()) {
        const PixelPosition from = position_of(app_, app_.plyIdx);
        int resting_frames = 0, passed_frames = 0;
        const auto run_and_observe = [&] {
            const PixelPosition before = position_of(app_, app_.plyIdx);
            run_frame();
            ++passed_frames;
            const bool has_moved = position_of(app_, app_.plyIdx) != before;
            resting_frames = has_moved ? 0 : resting_frames + 1;
            if (has_moved) --frames_left;
        };
        const PixelPosition ahead = from + kCellSize * direction;
        tap_map(ahead, run_and_observe);
        while (resting_frames < kRestFrames && passed_frames < kMaxFrames && can_act())
            run_and_observe();
        if (position_of(app_, app_.plyIdx) != from) continue;
        // A tap doesn't make the party jump off a ledge. Hold the touch instead.
        const rt::Vec2 touch_position = cell_pixel(ahead);
        input_.touch(rt::TouchPhase::began, touch_position);
        for (int i = 0; i < kHoldFrames && can_act(); ++i) {
            run_frame();
            --frames_left;
        }
        input_.touch(rt::TouchPhase::ended, touch_position);
        run_frame();
    }
}

void WalkingPlayer::walk_by_holding(Direction direction, int frames) {
    // Keep the touch one cell ahead of the party.
    const auto touch = [&](rt::TouchPhase phase) {
        input_.touch(phase, cell_pixel(position_of(app_, app_.plyIdx) + kCellSize * direction));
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
    // The game notices the lifted finger in the next frame. If a scene has interrupted the walk,
    // the rest of the time passes, too.
    for (; left >= 0; --left) run_frame();
    ply_next_pos_init(app_);
}

void WalkingPlayer::walk_towards(const std::string& direction_name, int frames) {
    const auto name = std::ranges::find(kFacingNames, direction_name);
    if (name == kFacingNames.end())
        fail("the direction must be right, up, left or down, not " + direction_name);
    const Direction direction = direction_of(static_cast<int>(name - kFacingNames.begin()));
    if (!moves_by_tapping()) {
        if (wait_for_button(screen_button::arrow_pad))
            input_.press(key_towards(direction), frames, run_frame_);
        return;
    }
    wait_until_ready();
    if (walks_straight_to_taps(app_)) return walk_by_taps(direction, frames);
    walk_by_holding(direction, frames);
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

void WalkingPlayer::put_down_object(int carried) {
    if (input_.device == InputDevice::touch) {
        tap_map(position_of(app_, carried), run_frame_);
    } else {
        press(rt::Key::enter);
    }
    wait_until_ready();
    if (is_carrying(app_)) fail("the carried object can't be put down here");
}

void WalkingPlayer::face_character(int character, rt::Key sidestep) {
    constexpr int kStep = 20;
    const auto own_position = [&] { return position_of(app_, app_.plyIdx); };
    const auto target_position = [&] { return nearest_cell_of(app_, character, own_position()); };
    // After loading, followers are at the same position as the party. Take a step aside in this
    // case, because the party can only turn towards a different position.
    if (!wait_for_button(screen_button::arrow_pad)) return;
    if (own_position().x == target_position().x && own_position().y == target_position().y)
        input_.press(sidestep, kStep, run_frame_);
    press(key_towards(own_position(), target_position()));
}

void WalkingPlayer::interact_with(Walk& walk, int character) {
    constexpr int kReactionFrames = 12;  // levers react without a message
    const auto run_and_observe = [&] {
        run_frame();
        const bool has_joined_party = !is_present(app_, character);
        walk.interrupted |= !can_act() || has_joined_party || is_carried(app_, character);
    };
    if (wait_for_button(screen_button::confirm)) input_.press(rt::Key::enter, run_and_observe);
    for (int left = kReactionFrames; left > 0 && !walk.interrupted; --left) run_and_observe();
}

void WalkingPlayer::talk_to(int character) {
    input_.pick_device();
    for (wait_until_ready(); in_battle(); wait_until_ready()) win_battle();
    if (!is_present(app_, character))
        fail("this person or thing isn't on the map now; there are " + describe_people());
    if (app_.gchr_char_type[character] != character_type::person) statistics_.count_puzzle();
    if (is_carried(app_, character)) return put_down_object(character);
    heal_party();
    Walk walk{.goal = position_of(app_, character),
              .target = {.character = character},
              .map = get(app_, saved::map)};
    if (!go_through_doors(walk.goal, walk.target)) return wait_until_ready();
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
        if (by_tapping) return !walk.has_reached_character && tap_towards_goal(walk);
        return !can_talk_to(character) && walk.stuck_count < kMaxStuckFrames && continue_walk(walk);
    };
    while (can_continue()) walk.goal = position_of(app_, character);
    if (walk.has_reached_character) {  // even if there was no message, for example from a lever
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
    // Monsters may have appeared while the party was turning.
    const bool has_enemies = app_.encounter_transition_mode;
    wait_until_ready();
    return has_enemies ? TalkResult::battle : TalkResult::done;
}

void WalkingPlayer::talk_to_character_at(int x, int y) {
    wait_until_ready();
    // A character between two cells counts as being at both.
    const PixelRect cell{x * kCellSize, y * kCellSize, kCellSize, kCellSize};
    int found = -1, min_free_pixels = kCellSize + 1;
    /// Returns how much of a side of the cell a character leaves free.
    const auto free_pixels = [](int cell_start, int start, int size) {
        return std::max({0, start - cell_start, cell_start + kCellSize - (start + size)});
    };
    for (int num = 1; num < app_.eveChrCnt; ++num) {
        const PixelRect area = body(app_, num);
        if (!is_present(app_, num) || !area.overlaps(cell)) continue;
        const int free = free_pixels(cell.x, area.x, area.w) + free_pixels(cell.y, area.y, area.h);
        if (free >= min_free_pixels) continue;
        min_free_pixels = free;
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
    Walk walk{.goal = {-1, -1}, .target = {.door = door}, .map = map};
    finish_walk(walk);
    const PixelPosition door_position{app_.worp_x[door], app_.worp_y[door]};
    const int reach =
        2 * kCellSize + std::max(app_.worp_atr_size_x[door], app_.worp_atr_size_y[door]);
    const auto has_passed = [&] {
        return get(app_, saved::map) != map ||
               distance_between(position_of(app_, app_.plyIdx), door_position) > reach;
    };
    // Try again if something has interrupted the party on the way.
    for (int i = 0; i < kMaxTries && moves_by_tapping() && can_act() && !has_passed(); ++i) {
        walk.reset_path();
        finish_walk(walk);
    }
    if (!moves_by_tapping() && wait_for_button(screen_button::arrow_pad)) {
        const rt::Key key = key_towards(direction_of(straight_facing(app_.worp_muki[door])));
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
        const bool is_open = app_.worp_flg[door] != 0;
        const PixelRect cell{x * kCellSize, y * kCellSize, kCellSize, kCellSize};
        if (!is_open || !warp_area(app_, door).overlaps(cell)) continue;
        if (!enter_door(door))
            fail("the party can't go through this door or exit; it is at " + describe_position());
        return;
    }
    fail("there is no open door or exit at this cell");
}

bool WalkingPlayer::go_through_doors(PixelPosition goal, const TapTarget& target) {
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

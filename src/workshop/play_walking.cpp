#include "workshop/play_walking.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <limits>
#include <optional>
#include <utility>

#include "battle/flow/targets.h"
#include "effects/requests.h"
#include "effects/skill_looks.h"
#include "field/actors/behaviour.h"
#include "field/actors/bodies.h"
#include "field/actors/floors.h"
#include "field/actors/route.h"
#include "field/actors/talk.h"
#include "field/actors/tap_walk.h"
#include "field/map/ground.h"
#include "input/keys.h"
#include "input/touches.h"
#include "platform/saves.h"
#include "render/draw_work.h"
#include "runtime/files/files.h"
#include "runtime/lines.h"
#include "runtime/machine.h"
#include "state/battler_marks.h"
#include "state/game_system.h"
#include "state/phase.h"
#include "state/save_map.h"
#include "workshop/play_way.h"

namespace seirinki {
namespace {

/// Whether the party has to stand still. On some maps, a sound such as a bell or a pickaxe repeats
/// at intervals (`script/beat.h`). The party may only walk during the sound, and has to stop before
/// it ends.
bool must_stand_still(const GameLib& app, int in_time = 20) {
    constexpr int kNow = 3, kFrames = 4, kLength = 5, kBeats = 6;
    const auto value = [&](int i) { return get(app, place::map_visit[i]); };
    if (value(kLength) == 0) return false;
    const bool last = value(kNow) + 1 == (value(kBeats) & 0xff);
    return value(kNow) == 0 || (last && value(kFrames) > value(kLength) - in_time);
}

/// Returns the arrow key that leads towards the next corner of the path.
rt::Key key_to(GameLib& app, Dot at, Dot corner) {
    const int dx = corner.x - at.x, dy = corner.y - at.y;
    // First return to the grid. Follow diagonal parts of the path by alternating between horizontal
    // and vertical steps, because there may be a conveyor belt or a guard beside them.
    const int wide = std::abs(dx), high = std::abs(dy);
    const bool slanting = std::min(wide, high) >= kCell / 2 && std::abs(wide - high) < kCell / 2;
    bool across = high == 0 || (wide != 0 && (slanting ? wide > high : wide < high));
    // Avoid walking towards a conveyor belt if possible, because keys are released slightly late.
    const auto belt_ahead = [&](bool sideways) {
        const int x = sideways ? (dx < 0 ? -kCell : kCell) : 0;
        const int y = sideways ? 0 : (dy < 0 ? -kCell : kCell);
        return belt_at(app, {at.x + x + kCell / 2, at.y + y + kCell / 2}) >= 0;
    };
    if (slanting && belt_ahead(across) && !belt_ahead(!across)) across = !across;
    return across ? key_towards(dx, 0) : key_towards(0, dy);
}

}  // namespace

void PlayWalking::talk(const std::string& name) { speak_to(numbered(name, "person")); }

std::pair<int, int> PlayWalking::corner_of(const std::string& room) const {
    return {numbered(room, "room"), numbered(room, "room-row")};
}

void PlayWalking::let_go(Way& way) {
    if (way.held != rt::Key::none) hands_.hold(std::exchange(way.held, rt::Key::none), false);
}

bool PlayWalking::taps_map() const { return hands_.kind == Hand::finger && !menu.by_screen_pad(); }

bool PlayWalking::finds_button(int key) {
    constexpr int kComes = 60;
    if (!menu.by_screen_pad()) return true;
    // After keyboard input, the on-screen pad only reappears after a tap. Tap between its buttons.
    if (get(app_, place::keys_in_use))
        tap({static_cast<float>(machine_.width()) / 2, static_cast<float>(machine_.height()) / 8});
    for (int left = kComes; left > 0 && !menu.shows(key); --left) frame();
    return menu.shows(key);
}

bool PlayWalking::walk_on(Way& way) {
    constexpr int kLookAgain = 20, kPatience = 600, kLongest = 2 * 3600;
    const Dot at = place_of(app_, app_.plyIdx);
    const bool jumped =
        way.before.x >= 0 && std::abs(at.x - way.before.x) + std::abs(at.y - way.before.y) > kCell;
    way.through_door = way.through_door || jumped;
    if (!free() || jumped || get(app_, place::map) != way.map || at == way.goal) return false;
    if (must_stand_still(app_)) {
        let_go(way);
        way.before = at;
        frame();
        return true;
    }
    if (mov_yuka_chk(app_, app_.plyIdx) && at != way.before) {  // on ice or a conveyor belt
        let_go(way);
        way.corner.reset();
        way.before = at;
        frame();
        return true;
    }
    way.stuck = at == way.before ? way.stuck + 1 : 0;
    way.before = at;
    if (way.stuck > kPatience) return false;
    if (++way.frames > kLongest) {
        let_go(way);
        fail("the party walks on and on without arriving; it is at " + cell());
    }
    if (!way.corner || way.stuck % kLookAgain == kLookAgain - 1) {
        app_.sys->route_key_wait = 0;
        // Cancel any path that is still active from a tap. Otherwise the first key press would
        // clear it together with the new one.
        ply_next_pos_init(app_);
        forget_land(app_);
        const Dot middle{way.goal.x + kCell / 2, way.goal.y + kCell / 2};
        if (!next_map_posi_get(app_, middle, way.target, BeforeHarm::walks_on)) return false;
        way.corner = next_map_posi_ctrl(app_);
    }
    while (way.corner == at) way.corner = next_map_posi_ctrl(app_);
    if (!way.corner) return false;
    const rt::Key key = key_to(app_, at, *way.corner);
    if (key != way.held) {
        let_go(way);
        if (!finds_button(KEY_DIR_MOVE)) return free();
        way.held = key;
        hands_.hold(key, true);
    }
    frame();
    return true;
}

rt::Vec2 PlayWalking::pixel_of(Dot cell) const {
    const Vec2 at = place_on_picture(app_, {cell.x + kCell / 2, cell.y + kCell / 2});
    return {at.x, static_cast<float>(machine_.height()) - at.y};
}

void PlayWalking::tap_map(Dot cell, const PlayHands::Frame& frame) {
    hands_.tap(pixel_of(cell), frame);
}

bool PlayWalking::walk_by_tap(Way& way) {
    constexpr int kRests = 30, kReacts = 12, kInTime = 20, kFramesACell = 11, kLongestBeat = 600,
                  kLongestWay = 1200, kMostTaps = 200;
    const Dot from = place_of(app_, app_.plyIdx);
    // If the party walks straight to the tapped point, it stops a few pixels before the cell, or at
    // an obstacle.
    const bool straight = get(app_, place::option_move_mode) == 1;
    const int near = straight && way.target <= 0 ? kCell / 3 : 0, patience = straight ? 12 : 6;
    if (!free() || between(from, way.goal) <= near || way.stuck > patience) return false;
    const std::optional<Dot> at = dot_to_tap(app_, way);
    if (!at) return false;
    const bool walks = way.target <= 0 || between(from, way.goal) > 2 * kCell;
    const int needs = straight ? between(from, *at) / kCell * kFramesACell : 0;
    const auto waits = [&] { return must_stand_still(app_, std::max(kInTime, needs)); };
    for (int wait = 0; walks && wait < kLongestBeat && free() && waits(); ++wait) frame();
    if (++way.taps > kMostTaps)
        fail("the party walks on and on without arriving; it is at " + cell());
    int rest = 0;
    const auto watch = [&] {
        const Dot before = place_of(app_, app_.plyIdx);
        frame();
        const Dot now = place_of(app_, app_.plyIdx);
        rest = now != before || flashes() ? 0 : rest + 1;
        way.through_door |= between(now, before) > kCell;
        const bool met = app_.gchr_talk_id == way.target || app_.ply_act_num == way.target;
        way.greeted |= app_.sys->route.greets || (way.target > 0 && met);
    };
    way.tapped_from.push_back(from);
    tap_map(*at, watch);
    const auto goes_on = [&] {
        return (free() || flashes()) && get(app_, place::map) == way.map && !way.through_door;
    };
    for (int left = kLongestWay; left > 0 && goes_on(); --left) {
        const Dot now = place_of(app_, app_.plyIdx);
        if (rest >= (straight && between(now, *at) <= kCell / 3 ? kReacts : kRests)) break;
        watch();
    }
    way.stuck = place_of(app_, app_.plyIdx) == from ? way.stuck + 1 : 0;
    way.begun = !free() && !flashes();
    return !way.begun && !way.through_door && get(app_, place::map) == way.map;
}

void PlayWalking::walk(Way& way) {
    for (;;) {
        while (taps_map() ? walk_by_tap(way) : walk_on(way)) {
        }
        let_go(way);
        if (flashes()) {
            const Dot before = place_of(app_, app_.plyIdx);
            while (flashes()) frame();
            way.look_again();
            way.through_door |= between(place_of(app_, app_.plyIdx), before) > kCell;
            if (!way.through_door) continue;
        }
        frame();
        if (free()) return;
        settle();  // monsters appear a moment before the battle starts
        if (!battle()) return;
        win();
        settle();
        refresh();
        way.look_again();
    }
}

bool PlayWalking::approach(int x, int y) {
    for (settle(); battle(); settle()) win();
    if (!free())
        fail(
            "the party can't walk now, because a page or question is open; add a step such as "
            "skip");
    refresh();
    Way way{.goal = {x * kCell, y * kCell}, .map = get(app_, place::map)};
    if (!through_doors(way.goal, way.target)) {
        settle();
        return false;
    }
    walk(way);
    const bool elsewhere = get(app_, place::map) != way.map || app_.gamPha != kPhaseField;
    if (elsewhere) settle();
    return free() && !elsewhere && !way.through_door;
}

std::string PlayWalking::who_bars(Dot goal) {
    std::string who;
    each_name("person", [&](const std::string& name, int num) {
        if (!who.empty() || num <= 0 || num >= kFieldCharacters || !is_there(app_, num)) return;
        app_.gchr_flg[num] |= flag::hidden;
        app_.sys->route_key_wait = 0;
        forget_land(app_);
        if (next_map_posi_get(app_, {goal.x + kCell / 2, goal.y + kCell / 2}, -1)) {
            std::optional<Dot> end;
            while (const std::optional<Dot> corner = next_map_posi_ctrl(app_)) end = corner;
            if (end && between(*end, goal) < kCell) who = "; " + name + " blocks the path";
        }
        app_.gchr_flg[num] &= ~flag::hidden;
    });
    forget_land(app_);
    return who;
}

void PlayWalking::go(int x, int y) {
    // Try several times, because a moving platform may be elsewhere or a character may block the
    // path.
    constexpr int kTries = 6, kMoment = 40, kLongest = 600;
    Dot before = place_of(app_, app_.plyIdx);
    int nearest = std::numeric_limits<int>::max();
    for (int i = 0; i < kTries; ++i) {
        if (!approach(x, y)) return;
        const bool rides = mov_flo_dis_chk(app_, app_.plyIdx) >= 0;
        const Dot at = place_of(app_, app_.plyIdx);
        if (rides || between(at, {x * kCell, y * kCell}) < kCell) return;
        if (std::exchange(before, at) == at && hasty) break;
        // Don't count attempts that got closer: each floor plate with an event stops the party
        // once.
        const int away = std::abs(at.x - x * kCell) + std::abs(at.y - y * kCell);
        if (away < nearest && !hasty) i = 0;
        nearest = std::min(nearest, away);
        // Wait if the party is still moving: a path started by a click continues by itself after an
        // interruption without dialogue.
        for (int wait = 0, left = kLongest; wait < kMoment && left > 0 && free(); ++wait, --left) {
            const Dot from = place_of(app_, app_.plyIdx);
            frame();
            if (place_of(app_, app_.plyIdx) != from) wait = 0;
        }
        settle();
        if (!free()) return;  // a scene has started on the way
    }
    fail("there is no path to this cell; the party is at " + cell() +
         (hasty ? "" : who_bars({x * kCell, y * kCell})));
}

void PlayWalking::tap_on(Dot way, int frames) {
    constexpr int kHalfStep = 5, kRests = 12, kLongest = 120, kHolds = 30;
    while (frames > kHalfStep && free()) {
        const Dot from = place_of(app_, app_.plyIdx);
        int rest = 0, passed = 0;
        const auto watch = [&] {
            const Dot before = place_of(app_, app_.plyIdx);
            frame();
            ++passed;
            rest = place_of(app_, app_.plyIdx) == before ? rest + 1 : 0;
            frames -= rest == 0;
        };
        const Dot ahead{from.x + kCell * way.x, from.y + kCell * way.y};
        tap_map(ahead, watch);
        while (rest < kRests && passed < kLongest && free()) watch();
        if (place_of(app_, app_.plyIdx) != from) continue;
        // A tap doesn't make the party jump off a ledge. Hold the touch instead.
        const rt::Vec2 brink = pixel_of(ahead);
        hands_.touch(rt::TouchPhase::began, brink);
        for (int left = kHolds; left > 0 && free(); --left, --frames) frame();
        hands_.touch(rt::TouchPhase::ended, brink);
        frame();
    }
}

void PlayWalking::steer(const std::string& way, int frames) {
    struct Direction {
        std::string_view name;
        rt::Key key;
        int x, y;
    };
    constexpr Direction kWays[] = {{"right", rt::Key::right, 1, 0},
                                   {"up", rt::Key::up, 0, -1},
                                   {"left", rt::Key::left, -1, 0},
                                   {"down", rt::Key::down, 0, 1}};
    const auto* to = std::ranges::find(kWays, way, &Direction::name);
    if (to == std::end(kWays)) fail("the direction must be right, up, left or down, not " + way);
    if (!taps_map()) {
        if (finds_button(KEY_DIR_MOVE)) hands_.press(to->key, frames, frame_);
        return;
    }
    settle();
    if (get(app_, place::option_move_mode) == 1) return tap_on({to->x, to->y}, frames);
    // Keep the touch one cell ahead of the party.
    const auto touch = [&](rt::TouchPhase phase) {
        const Dot at = place_of(app_, app_.plyIdx);
        hands_.touch(phase, pixel_of({at.x + kCell * to->x, at.y + kCell * to->y}));
    };
    // Lift the finger early enough that the party doesn't start another step or push.
    constexpr int kLifts = 3;
    touch(rt::TouchPhase::began);
    int left = frames - kLifts;
    while (left > 0 && free()) {
        frame();
        touch(rt::TouchPhase::moved);
        // At first, the game may still take the touch for a tap, and the party goes no further than
        // the next cell. Don't count these frames.
        const bool waits = app_.ply_next_pos_x == -1 && !finger_stays(app_);
        if (!waits) --left;
    }
    touch(rt::TouchPhase::ended);
    for (; left >= 0; --left) frame();
    ply_next_pos_init(app_);
}

void PlayWalking::change() {
    settle();
    if (hands_.kind != Hand::finger) return press(rt::Key::b);
    const Dot at = place_of(app_, app_.plyIdx);
    tap_map(at, frame_);
    frame();
    tap_map(at, frame_);
}

void PlayWalking::set_down() {
    if (hands_.kind == Hand::finger) {
        tap_map(place_of(app_, app_.ply_act_num), frame_);
    } else {
        press(rt::Key::enter);
    }
    settle();
    if (app_.ply_act_num > 0) fail("the carried object can't be put down here");
}

void PlayWalking::turn_to(int character, rt::Key aside) {
    constexpr int kStep = 20;
    const auto here = [&] { return place_of(app_, app_.plyIdx); };
    const auto part = [&] { return nearest_part(app_, character, here()); };
    // After loading, followers are at the same position as the party. Take a step aside in this
    // case, because the party can only turn towards a different position.
    if (!finds_button(KEY_DIR_MOVE)) return;
    if (here().x == part().x && here().y == part().y) hands_.press(aside, kStep, frame_);
    press(key_towards(here(), part()));
}

void PlayWalking::ask(Way& way, int character) {
    constexpr int kMoment = 12;  // frames to wait for a reaction, because a lever shows no message
    const auto watch = [&] {
        frame();
        // Also set `begun` if the character has joined the party or is being carried.
        way.begun |= !free() || !is_there(app_, character) || app_.ply_act_num == character;
    };
    if (finds_button(KEY_DIR_SELECT)) hands_.press(rt::Key::enter, watch);
    for (int left = kMoment; left > 0 && !way.begun; --left) watch();
}

void PlayWalking::speak_to(int character) {
    hands_.change();
    for (settle(); battle(); settle()) win();
    if (!is_there(app_, character))
        fail("this person or thing isn't on the map now; there are " + people());
    if (app_.gchr_char_type[character] != kind::somebody) diary_.tried();
    if (app_.ply_act_num == character) return set_down();
    refresh();
    Way way{.goal = place_of(app_, character), .target = character, .map = get(app_, place::map)};
    if (!through_doors(way.goal, character)) return settle();
    const auto in_reach = [&] {
        const int me = app_.plyIdx;
        const Dot at = place_of(app_, me);
        return talk_chk(app_, me, at.x, at.y, app_.gchr_muki[me], TalkTo::next) == character;
    };
    constexpr int kAgainstSomething = 30;
    constexpr std::array kAside{rt::Key::left, rt::Key::right, rt::Key::up, rt::Key::down};
    int tries = 0;
    const auto fight = [&] {
        win();
        settle();
        way.look_again();
        --tries;  // don't count a battle as a failed attempt
    };
    for (; tries < std::ssize(kAside); ++tries) {
        const bool taps = taps_map();
        const auto goes_on = [&] {
            if (taps) return !way.greeted && walk_by_tap(way);
            return !in_reach() && way.stuck < kAgainstSomething && walk_on(way);
        };
        while (goes_on()) way.goal = place_of(app_, character);
        if (way.greeted) return settle();  // even if there was no message, for example from a lever
        let_go(way);
        frame();
        if (!free()) settle();
        if (battle()) {
            fight();
            continue;
        }
        if (way.begun && free() && is_there(app_, character) && !in_reach()) {
            way.look_again();  // the interruption was only a floor plate
            continue;
        }
        if (!free() || way.begun) return;  // the character talks, or something else has started
        way.stuck = 0;
        if (taps) continue;
        // The party can talk to followers without facing them.
        const bool follows = app_.gchr_move_type[character] == movement::follows;
        if (!in_reach() && !follows) turn_to(character, kAside[tries]);
        way.look_again();  // turning may have made the party take a step
        ask(way, character);
        if (!way.begun) continue;
        const bool enemies = app_.map_effect_mode;  // monsters appeared while the party was turning
        settle();
        if (!enemies) return;
        fight();
    }
    fail("this person or thing can't be reached, or doesn't react; the party is at " + cell());
}

void PlayWalking::talk_at(int x, int y) {
    settle();
    // A character between two cells counts as being at both.
    const Body cell{x * kCell, y * kCell, kCell, kCell};
    int found = -1, least = kCell + 1;
    for (int num = 1; num < app_.eveChrCnt; ++num) {
        const Body there = body(app_, num);
        if (!is_there(app_, num) || !there.overlaps(cell)) continue;
        const int beside_x = std::max({0, there.x - cell.x, cell.x - there.x - there.w + kCell});
        const int beside_y = std::max({0, there.y - cell.y, cell.y - there.y - there.h + kCell});
        if (beside_x + beside_y >= least) continue;
        least = beside_x + beside_y;
        found = num;
    }
    if (found < 0)
        fail("there is no person or thing at this cell; on the map there are " + people());
    speak_to(found);
}

// Walking through doors

bool PlayWalking::enter(int door) {
    constexpr int kPush = 90, kTaps = 3;
    const int map = get(app_, place::map);
    Way way{.goal = {-1, -1}, .target = kTappedWarp + door, .map = map};
    walk(way);
    const Dot there{app_.worp_x[door], app_.worp_y[door]};
    const int reach = 2 * kCell + std::max(app_.worp_atr_size_x[door], app_.worp_atr_size_y[door]);
    const auto passed = [&] {
        return get(app_, place::map) != map || between(place_of(app_, app_.plyIdx), there) > reach;
    };
    constexpr std::array kKeys{rt::Key::right, rt::Key::up, rt::Key::left, rt::Key::down};
    const auto key = kKeys[app_.worp_muki[door] & 3];
    // Try again if something has interrupted the party on the way.
    for (int i = 0; i < kTaps && taps_map() && free() && !passed(); ++i) {
        way.look_again();
        walk(way);
    }
    if (!taps_map() && finds_button(KEY_DIR_MOVE)) {
        hands_.hold(key, true);
        for (int left = kPush; left > 0 && free() && !passed(); --left) frame();
        hands_.hold(key, false);
    }
    settle();
    return passed();
}

void PlayWalking::through(int x, int y) {
    settle();
    for (int door = 0; door < app_.worp_chr_cnt; ++door) {
        const Body there{app_.worp_x[door], app_.worp_y[door], app_.worp_atr_size_x[door],
                         app_.worp_atr_size_y[door]};
        if (app_.worp_flg[door] == 0 || !there.overlaps({x * kCell, y * kCell, kCell, kCell}))
            continue;
        if (!enter(door)) fail("the party can't go through this door or exit; it is at " + cell());
        return;
    }
    fail("there is no open door or exit at this cell");
}

bool PlayWalking::through_doors(Dot goal, int target) {
    const std::optional<std::vector<int>> doors = doors_to(app_, goal, target);
    if (!doors) return true;  // the walk itself will fail and report the reason
    for (const int door : *doors) {
        if (!enter(door)) return false;
        while (battle()) {
            win();
            settle();
        }
        if (!free()) return false;
    }
    return true;
}

}  // namespace seirinki

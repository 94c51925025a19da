#include "devtools/random_player.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <functional>
#include <iostream>
#include <iterator>
#include <limits>
#include <map>
#include <span>
#include <stdexcept>
#include <utility>

#include "activities/world_map.h"
#include "data/engine/world.h"
#include "data/texts/names.h"
#include "devtools/game_values.h"
#include "devtools/play_pathfinding.h"
#include "field/actors/character_flags.h"
#include "field/actors/current_ride.h"
#include "field/actors/floors.h"
#include "field/actors/tap_walk.h"
#include "field/map/map_names.h"
#include "party/names.h"
#include "party/roster.h"
#include "runtime/machine.h"
#include "script/choices.h"
#include "state/game_system.h"
#include "state/phase.h"
#include "state/save_layout.h"
#include "ui/data/main_menu.h"
#include "ui/framework/bridge.h"

namespace seirinki {
namespace {

struct IndexRange {
    int first, last;

    constexpr bool contains(int index) const { return index >= first && index <= last; }
};
/// The values and flags that make up a `StoryState`: values of the story and of the current visit
/// to a map, and flags of the story and its quests.
constexpr IndexRange kStoryValues[] = {{1, 11}, {45, 47}, {52, 59}, {60, 235}, {371, 399}};
constexpr IndexRange kStoryFlags[] = {{7, 27}, {29, 568}};

/// Used to compare two states. The first `kChapterCount` values of a `StoryState` are the counters
/// of the chapters. If one of them differs, the difference counts as `kChapterWeight`; any other
/// value counts as `kValueWeight`.
constexpr int kChapterCount = 11, kChapterWeight = 30, kValueWeight = 3;

std::size_t story_hash(const StoryState& story, int map) {
    std::size_t sum = static_cast<std::size_t>(map) + 17;
    for (const std::int16_t value : story)
        sum = sum * 1099511628211U + static_cast<unsigned>(value);
    return sum;
}

PixelPosition to_pixels(Cell cell) { return {cell.x * kCellSize, cell.y * kCellSize}; }
Cell to_cell(PixelPosition position) { return {position.x / kCellSize, position.y / kCellSize}; }
std::string to_text(Cell cell) { return std::to_string(cell.x) + " " + std::to_string(cell.y); }

/// Returns the goal of a `go` step, or none if it is given relative to a room.
std::optional<Cell> goal_of(const PlayStep& step) {
    if (step.arguments.size() != 2) return std::nullopt;
    return Cell{std::atoi(step.arguments[0].c_str()), std::atoi(step.arguments[1].c_str())};
}

std::vector<std::string> split_lines(const std::string& text) {
    std::vector<std::string> lines;
    std::istringstream in(text);
    for (std::string line; std::getline(in, line);) lines.push_back(line);
    return lines;
}

/// Returns the nearest person within `max_distance` of the party, or -1.
int find_nearest_person(const GameLib& app, int max_distance) {
    const PixelPosition here = position_of(app, app.plyIdx);
    int nearest = -1, min_distance = max_distance;
    for (int num = 1; num < app.eveChrCnt; ++num) {
        if (app.gchr_char_type[num] != character_type::person || !is_present(app, num)) continue;
        const int distance = distance_between(here, position_of(app, num));
        if (distance >= min_distance) continue;
        min_distance = distance;
        nearest = num;
    }
    return nearest;
}

/// Whether a step of the route can make a difference for the quest.
bool affects_game(const PlayStep& step) {
    // An `until` step that waits for at most this many frames only checks a value.
    constexpr int kMaxCheckFrames = 60;
    if (step.name == "until") return std::atoi(step.arguments[1].c_str()) > kMaxCheckFrames;
    return step.name != "reload" && step.name != "print";
}

}  // namespace

void Route::add(Route other) {
    std::ranges::move(other.waypoints, std::back_inserter(waypoints));
    std::vector<std::size_t> all;
    std::ranges::set_union(changing_values, other.changing_values, std::back_inserter(all));
    changing_values = std::move(all);
}

RandomPlayer::RandomPlayer(rt::Machine& machine, GameLib& app, std::filesystem::path names_folder,
                           InputDevice device, const GameValues& values)
    : AutoPlayer(machine, app, std::move(names_folder), device), values_(values) {
    log_dialogue(dialogue_);
    start_frame_ = machine.scene.clock.frame;
    gives_up_early = true;
    on_frame_ = [this] {
        const PixelPosition here = party_position();
        if (path_.empty() || distance_between(path_.back(), here) >= kCellSize)
            path_.push_back(here);
    };
}

PixelPosition RandomPlayer::party_position() const { return position_of(app_, app_.plyIdx); }

bool RandomPlayer::is_on_platform() const { return mov_flo_dis_chk(app_, app_.plyIdx) >= 0; }

/// Returns the current values (`scr_hensu`) and flags (`scr_flg`) of the story.
StoryState RandomPlayer::story_state() const {
    StoryState story;
    for (const auto& [first, last] : kStoryValues)
        story.insert(story.end(), &app_.scr_hensu[first], &app_.scr_hensu[last] + 1);
    for (const auto& [first, last] : kStoryFlags)
        story.insert(story.end(), &app_.scr_flg[first], &app_.scr_flg[last] + 1);
    return story;
}

Route RandomPlayer::record_route(std::vector<PlayStep> steps) {
    // Ignore `set` steps at the end. Some plays use them to clean up after the quest.
    while (steps.size() > 1 && steps.back().name == "set") steps.pop_back();
    Route route{.last_step = steps.back()};
    gives_up_early = false;
    skip_messages();  // skip the dialogue on arrival
    for (const PlayStep& step : steps) {
        if (is_play_finished(route.last_step, values_) && can_act())
            break;  // the quest is over before the play ends
        route.waypoints.push_back({.step = step,
                                   .map = get(app_, saved::map),
                                   .cell = to_cell(party_position()),
                                   .is_entry_point = can_act() && !in_battle(),
                                   .story = story_state()});
        if (step.name == "reload") continue;
        try {
            run_play_step(step, machine_, values_, output_, *this);
        } catch (const std::runtime_error& error) {
            fail(step.text() + ": " + error.what());
        }
    }
    const StoryState end = story_state();
    for (std::size_t i = 0; i < end.size(); ++i) {
        const bool is_changing = std::ranges::any_of(
            route.waypoints,
            [&](const Route::Waypoint& waypoint) { return waypoint.story[i] != end[i]; });
        if (is_changing) route.changing_values.push_back(i);
    }
    route.dialogue = split_lines(dialogue_.str());
    return route;
}

bool RandomPlayer::try_step(const PlayStep& step) {
    result_.steps.push_back({.step = step, .detour = current_detour_});
    if (prints_goals) std::cout << describe_position() << ": " << step.text() << std::endl;
    const int old_place = get(app_, saved::location);
    const std::string shown_goal = can_act() ? XdGUI::Bridge::Menu::GetNowQuestText(app_)[0] : "";
    const StoryState old_story = story_state();
    bool has_succeeded = true;
    try {
        run_play_step(step, machine_, values_, output_, *this);
    } catch (const std::runtime_error& error) {
        has_succeeded = false;
        result_.steps.back().has_failed = true;
        result_.last_error = step.text() + ": " + error.what();
        if (prints_goals) std::cout << "  " << error.what() << std::endl;
    }
    const StoryState new_story = story_state();
    const bool has_chapter_advanced = !std::ranges::equal(
        std::span(old_story).first(kChapterCount), std::span(new_story).first(kChapterCount));
    if (has_chapter_advanced) check_goal(shown_goal, old_place);
    return has_succeeded;
}

Cell RandomPlayer::random_cell_near(Cell cell, int max_offset) {
    const int size = 2 * max_offset + 1;
    return {cell.x + random_below(size) - max_offset, cell.y + random_below(size) - max_offset};
}

bool RandomPlayer::go_to(Cell cell) { return try_step("go " + to_text(cell)); }

bool RandomPlayer::is_finished() const {
    if (app_.gamPha == kPhaseStaffRoll) return true;
    const PlayStep& last = route_->last_step;
    return last.name == "until" ? is_play_finished(last, values_)
                                : next_waypoint_ >= std::ssize(route_->waypoints);
}

bool RandomPlayer::is_out_of_time() const {
    constexpr std::int64_t kMinMinutes = 60;  // in minutes, plus one for each step of the route
    const std::int64_t max_frames =
        (kMinMinutes + std::ssize(route_->waypoints)) * kFramesPerMinute;
    return machine_.scene.clock.frame - start_frame_ > max_frames;
}

int RandomPlayer::story_distance(const StoryState& current, const Route::Waypoint& waypoint) const {
    int sum = 0;
    for (const std::size_t i : route_->changing_values) {
        if (current[i] != waypoint.story[i])
            sum += i < kChapterCount ? kChapterWeight : kValueWeight;
    }
    return sum;
}

int RandomPlayer::entry_distance(const StoryState& current, const Route::Waypoint& waypoint) const {
    return waypoint.is_entry_point ? story_distance(current, waypoint)
                                   : std::numeric_limits<int>::max();
}

/// Catches a character who runs away in the middle of a dialogue: follows the nearest character and
/// presses the confirm key next to it.
bool RandomPlayer::chase_character() {
    constexpr int kTries = 60, kMaxDistance = 12 * kCellSize;
    for (int i = 0; i < kTries && !is_page_waiting() && !is_question_open(); ++i) {
        const int nearest = find_nearest_person(app_, kMaxDistance);
        if (nearest < 0) return false;
        const PixelPosition here = party_position(), target_position = position_of(app_, nearest);
        const int dx = target_position.x - here.x, dy = target_position.y - here.y;
        const char* direction = dy < 0 ? "up" : "down";
        if (std::abs(dx) > std::abs(dy)) direction = dx < 0 ? "left" : "right";
        const bool avoids_obstacles = i % 3 == 2;
        if (avoids_obstacles) direction = kDirections[random_below(4)];
        const bool is_adjacent = distance_between(here, target_position) < 2 * kCellSize;
        if (!steer(direction, is_adjacent ? 2 : 20)) return false;
        if (is_adjacent) try_step("key enter 2");
    }
    return is_page_waiting() || is_question_open();
}

/// Returns a random answer. If the same question is asked again, usually returns a different one.
int RandomPlayer::random_answer() {
    const int answers = std::max(1, answer_count(app_));
    const auto [answer, first] = last_answers_.try_emplace(message_text(), random_below(answers));
    if (!first && !one_in(4)) ++answer->second;
    return 1 + answer->second % answers;
}

/// Continues until the party can walk: reads, wins battles, gives random answers and closes
/// screens. Gives up after `kMaxSteps` steps, or if nothing helps.
void RandomPlayer::finish_dialogue() {
    constexpr int kMaxSteps = 40;
    for (int i = 0; i < kMaxSteps; ++i) {
        const bool has_continued = try_step("skip") || chase_character();
        const bool is_screen_open = XdGUI::Bridge::IsActive(app_);
        if (has_continued && in_battle()) {
            try_step("win");
        } else if (has_continued && is_question_open()) {
            try_step("answer " + std::to_string(random_answer()));
        } else if (has_continued && is_screen_open && !can_act()) {
            try_step("key escape");
        } else if (!has_continued && is_screen_open) {
            try_step("key enter");
            try_step("back field");
        } else {
            return;
        }
    }
}

std::optional<int> RandomPlayer::choose_waypoint() {
    constexpr int kAnyMap = 0;
    const StoryState now = story_state();
    const std::size_t state_hash = story_hash(now, kAnyMap);
    std::optional<int> best;
    std::pair<int, bool> min_cost;
    for (int i = 0; i < std::ssize(route_->waypoints); ++i) {
        const Route::Waypoint& waypoint = route_->waypoints[i];
        const bool is_next = i == next_waypoint_;
        if (!waypoint.is_entry_point && !is_next) continue;
        if (tried_waypoints_.contains({state_hash, i})) continue;
        // Of several equally good waypoints, prefer the next one.
        const std::pair cost{story_distance(now, waypoint), !is_next};
        if (best && cost >= min_cost) continue;
        best = i;
        min_cost = cost;
    }
    if (best) tried_waypoints_.insert({state_hash, *best});
    return best;
}

/// Whether a cell of this map can be reached, as far as pathfinding can tell.
bool RandomPlayer::can_reach(Cell cell) {
    const auto is_reachable = [&](PixelPosition there) {
        return std::ranges::any_of(
            reachable_, [&](PixelPosition at) { return distance_between(at, there) <= kCellSize; });
    };
    const std::size_t state_hash = story_hash(story_state(), get(app_, saved::map));
    const bool has_state_changed = std::exchange(reachable_hash_, state_hash) != state_hash;
    if (has_state_changed || is_on_platform() || !is_reachable(party_position()))
        reachable_ = reachable_ground(app_);
    return is_reachable(to_pixels(cell));
}

/// Whether the place of a step can be reached, as far as pathfinding and earlier attempts can tell.
bool RandomPlayer::can_reach(const Route::Waypoint& waypoint) {
    const int map = get(app_, saved::map);
    if (waypoint.map == map) return can_reach(waypoint.cell);
    return !unreachable_maps_.contains({story_hash(story_state(), map), waypoint.map});
}

bool RandomPlayer::has_path_to(Cell cell) { return can_reach_ground(app_, to_pixels(cell)); }

/// Warps to the available place closest to a map. Used if there is no path to that map.
bool RandomPlayer::warp_near(int map) {
    finish_dialogue();
    if (!can_act()) return false;
    if (get(app_, saved::map) == map) return true;
    const std::vector<int> places = warp_places();
    if (places.empty() || map == kWorldMap) return false;
    const auto world_map_position = [](int place) {
        const WorldPointData point = SYSDAT::world_point_table[place];
        return PixelPosition{point.PosX, point.PosY};
    };
    const PixelPosition there = world_map_position(world_place_index(app_, map));
    const int nearest = *std::ranges::min_element(
        places, {}, [&](int place) { return distance_between(world_map_position(place), there); });
    return try_step("warp " + std::to_string(nearest));
}

/// Goes to the place of a step. Returns false if that fails.
bool RandomPlayer::go_to_waypoint(const Route::Waypoint& waypoint) {
    const int map = get(app_, saved::map);
    const bool is_same_map = map == waypoint.map;
    const int distance = distance_between(party_position(), to_pixels(waypoint.cell));
    if (is_same_map && distance < kCellSize) return true;
    if (!can_reach(waypoint)) return false;
    if (is_same_map) return go_to(waypoint.cell);
    const std::size_t state_hash = story_hash(story_state(), map);
    const std::string visit_step =
        "visit " + std::to_string(waypoint.map) + " " + to_text(waypoint.cell);
    if (try_step(visit_step)) return true;
    const bool has_warped = warp_near(waypoint.map);
    if (has_warped && try_step(visit_step)) return true;
    if (get(app_, saved::map) == map) unreachable_maps_.insert({state_hash, waypoint.map});
    return false;
}

/// Reads on to the next question, and sometimes gives a random answer instead of that of the route.
/// Returns whether it has answered.
bool RandomPlayer::answer_differently() {
    try_step("skip");
    if (!is_question_open() || !one_in(4)) return false;
    try_step("answer " + std::to_string(random_answer()));
    return true;
}

/// Plays a step of the route. If detours are allowed, may take an indirect path or give a different
/// answer. Returns false if the step fails.
bool RandomPlayer::play_freely(const PlayStep& step) {
    if (!affects_game(step)) return true;
    if (allows_detours_ && step.name == "go" && can_act()) take_indirect_route(step);
    if (allows_detours_ && step.name == "answer" && answer_differently()) return true;
    return try_step(step);
}

/// Plays a step of the route, if necessary after going to the place where it was played originally.
/// If that fails, leaves the route and returns false.
bool RandomPlayer::play_waypoint(int i) {
    const Route::Waypoint& waypoint = route_->waypoints[i];
    // Characters are only present on the original map. Monsters even differ between the areas of a
    // map, so `hunt` always has to go to the original cell.
    const bool needs_original_place =
        waypoint.is_entry_point &&
        (waypoint.step.name == "hunt" || get(app_, saved::map) != waypoint.map);
    const bool continues_here = next_waypoint_ == i && !needs_original_place;
    next_waypoint_ = i + 1;
    const PixelPosition from = party_position();
    const bool has_arrived =
        continues_here || !can_act() || (go_to_waypoint(waypoint) && can_act());
    if (has_arrived && play_freely(waypoint.step)) return true;
    next_waypoint_.reset();
    finish_dialogue();
    allow_retries(from);
    return false;
}

/// Allows trying nearby steps of the route again if the party was moved far away, because it may
/// now be in an area that it couldn't reach before.
void RandomPlayer::allow_retries(PixelPosition from) {
    constexpr int kMinJumpDistance = 25 * kCellSize, kRetryDistance = 10 * kCellSize, kTries = 8;
    const PixelPosition here = party_position();
    if (!can_act() || distance_between(from, here) < kMinJumpDistance) return;
    ++retries_;
    if (retries_ > kTries) return;
    std::erase_if(tried_waypoints_, [&](const auto& tried) {
        const Route::Waypoint& waypoint = route_->waypoints[tried.second];
        return waypoint.map == get(app_, saved::map) &&
               distance_between(here, to_pixels(waypoint.cell)) < kRetryDistance;
    });
}

/// Sometimes goes to a nearby cell first, because real players don't take the shortest path to the
/// exact cell.
void RandomPlayer::take_indirect_route(const PlayStep& step) {
    constexpr int kMaxOffset = 3;
    const std::optional<Cell> goal = goal_of(step);
    if (!goal || !one_in(3)) return;
    const Cell nearby = random_cell_near(*goal, kMaxOffset);
    if (nearby.x >= 0 && nearby.y >= 0 && can_reach(nearby)) go_to(nearby);
    finish_dialogue();
}

/// Whether the party can't reach any place where the quest could continue.
bool RandomPlayer::is_stuck() {
    if (!can_act()) return false;
    const StoryState now = story_state();
    const auto distance = [&](const Route::Waypoint& one) { return entry_distance(now, one); };
    const int min_distance = distance(*std::ranges::min_element(route_->waypoints, {}, distance));
    return std::ranges::none_of(route_->waypoints, [&](const Route::Waypoint& waypoint) {
        const bool could_continue_there =
            waypoint.is_entry_point && distance(waypoint) == min_distance;
        return could_continue_there && can_reach(waypoint);
    });
}

/// Returns the step at which to start playing in order: `best`, or an earlier one if the party
/// can't reach it. For example, rooms connected by a lever have to be crossed in the original
/// order.
int RandomPlayer::first_step_in_order(int best) {
    const int map = get(app_, saved::map);
    if (route_->waypoints[best].map != map) return best;
    for (int i = best; i >= 0; --i) {
        const Route::Waypoint& waypoint = route_->waypoints[i];
        if (waypoint.is_entry_point && waypoint.map == map && can_reach(waypoint.cell)) return i;
    }
    return best;
}

/// Plays several steps of the route in their original order, which some puzzles need. Returns true
/// if the state of the story has changed.
bool RandomPlayer::play_in_order() {
    const StoryState before = story_state();
    const std::size_t state_hash = story_hash(before, get(app_, saved::map));
    const bool is_new = replayed_states_.insert({state_hash, allows_detours_}).second;
    if (!is_new) return false;
    const auto distance = [&](const Route::Waypoint& one) { return entry_distance(before, one); };
    const auto best = std::ranges::min_element(route_->waypoints, {}, distance);
    constexpr int kMaxFailures = 4;
    int consecutive_failures = 0;
    const bool allowed_detours = std::exchange(allows_detours_, false);  // no detours meanwhile
    for (int i = first_step_in_order(static_cast<int>(best - route_->waypoints.begin()));
         i < std::ssize(route_->waypoints); ++i) {
        if (is_finished() || is_out_of_time() || consecutive_failures > kMaxFailures) break;
        consecutive_failures = play_waypoint(i) ? 0 : consecutive_failures + 1;
    }
    allows_detours_ = allowed_detours;
    return is_finished() || story_state() != before;
}

/// Gets off a platform that moves back and forth, at the right moment.
bool RandomPlayer::leave_platform() {
    constexpr int kMaxPlatformTries = 5, kTries = 24;
    const auto is_on_ground = [&] { return !is_on_platform() && can_walk(); };
    if (platform_tries_ >= kMaxPlatformTries || is_on_ground()) return false;
    ++platform_tries_;
    for (int i = 0; i < kTries && can_act() && !is_on_ground(); ++i) {
        try_step("wait 45");
        steer(kDirections[i % 4], 30);
    }
    tried_waypoints_.clear();
    return can_walk();
}

/// Travels to the current goal of the story. Returns whether the story has continued there.
bool RandomPlayer::go_to_goal(const StoryState& before) {
    // A side quest ends with a flag, such as "until B[401]=2 60". The menu only shows the goal of
    // the main story.
    const PlayStep& last = route_->last_step;
    const bool is_side_quest = !last.arguments.empty() && last.arguments[0].starts_with("B[");
    const int goal = get(app_, saved::next_destination);
    if (is_side_quest || goal < 0) return false;
    const WarpDestination& entrance = SYSDAT::map_escape_tbl[goal];
    if (get(app_, saved::map) == entrance.map) return false;
    travel_to(entrance.map);
    return has_progressed(before);
}

/// Finishes the current dialogue. Returns whether the story has continued since it had the state
/// `before`.
bool RandomPlayer::has_progressed(const StoryState& before) {
    finish_dialogue();
    return is_finished() || story_state() != before;
}

/// Leaves the map and returns, which resets puzzles with pushed or lit objects. Does this once per
/// state of the story. Returns whether the play can continue.
bool RandomPlayer::reset_map(const StoryState& before) {
    const int map = get(app_, saved::map);
    if (map == kWorldMap) return false;
    const bool is_new = reset_states_.insert(story_hash(before, map)).second;
    if (!is_new) return false;
    travel_to(kWorldMap);
    finish_dialogue();
    const bool has_left = get(app_, saved::map) != map;
    if (has_left) travel_to(map);
    if (!has_left && !has_progressed(before)) return false;
    finish_dialogue();
    tried_waypoints_.clear();
    return true;
}

/// Returns the names of the people of one kind on this map, in random order.
std::vector<std::string> RandomPlayer::find_people(People kind) {
    std::vector<std::string> people;
    for_each_name("person", [&](const std::string& name, int num) {
        if (num <= 0 || num >= kFieldCharacters || !is_present(app_, num)) return;
        const int event = app_.gchr_eve[num];
        const bool has_balloon = event > 0 && get(app_, saved::event_balloons[event - 1]) != 0;
        if (has_balloon == (kind == People::with_balloon)) people.push_back(name);
    });
    std::ranges::shuffle(people, random_);
    return people;
}

/// Whether the party can get close enough to a person to talk, if necessary over a counter.
bool RandomPlayer::can_talk_to_named(const std::string& name) {
    constexpr int kShopCounterCells = 2;
    if (!is_on_map(name)) return false;
    const Cell cell = to_cell(position_of(app_, find_id(name, "person")));
    return can_reach(cell) || can_reach(Cell{cell.x, cell.y + kShopCounterCells});
}

RandomPlayer::SearchResult RandomPlayer::talk_to_people(People kind, const StoryState& before) {
    constexpr int kMaxRestarts = 12;
    const int map = get(app_, saved::map);
    for (const std::string& name : find_people(kind)) {
        if (!can_talk_to_named(name)) continue;
        try_step("talk " + name);
        const std::size_t first_new_step = result_.steps.size();
        if (has_progressed(before)) return SearchResult::progress;
        if (get(app_, saved::map) != map || is_out_of_time()) return SearchResult::interrupted;
        // An answer may have reset a puzzle, so allow playing its steps again.
        const bool has_answered = std::ranges::any_of(
            std::span(result_.steps).subspan(first_new_step), [](const PlayedStep& played) {
                return played.step.name == "answer" && !played.has_failed;
            });
        if (kind == People::with_balloon || !has_answered || restarts_ >= kMaxRestarts) continue;
        ++restarts_;
        replayed_states_.clear();
        return SearchResult::progress;
    }
    return SearchResult::nothing;
}

/// Looks for a way to continue by following the game's own hints: goes to the current goal, talks
/// to the characters with a speech balloon, and then to everyone else.
bool RandomPlayer::search_for_progress() {
    constexpr int kTriesWithBalloon = 3;  // with different answers
    constexpr int kMaxFruitlessSearches = 4;
    if (leave_platform()) return true;
    const StoryState before = story_state();
    if (go_to_goal(before)) return true;
    SearchResult result = SearchResult::nothing;
    for (int i = 0; i < kTriesWithBalloon && result == SearchResult::nothing; ++i)
        result = talk_to_people(People::with_balloon, before);
    if (result == SearchResult::nothing) {
        if (reset_map(before)) return true;
        result = talk_to_people(People::without_balloon, before);
    }
    if (result != SearchResult::nothing) return result == SearchResult::progress;
    ++fruitless_searches_;
    if (fruitless_searches_ == 1) {  // try all steps again, because more may be in reach by now
        tried_waypoints_.clear();
        return true;
    }
    return fruitless_searches_ <= kMaxFruitlessSearches && explore_directions();
}

/// Walks in every direction to see where it leads. Needed on ice and in places where dialogue
/// interrupts the party, because pathfinding doesn't work there. Returns whether the party has got
/// far.
bool RandomPlayer::explore_directions() {
    constexpr int kFrames = 250, kMinDistance = 15 * kCellSize;
    const StoryState now = story_state();
    const int map = get(app_, saved::map);
    const auto& next =
        *std::ranges::min_element(route_->waypoints, {}, [&](const Route::Waypoint& waypoint) {
            return waypoint.map == map ? entry_distance(now, waypoint)
                                       : std::numeric_limits<int>::max();
        });
    if (next.map == map) go_to(next.cell);  // gets as close as possible
    const PixelPosition from = party_position();
    for (const char* direction : kDirections) {
        steer(direction, kFrames);
        finish_dialogue();
        if (!can_act() || distance_between(from, party_position()) < kMinDistance) continue;
        tried_waypoints_.clear();
        return true;
    }
    return false;
}

/// Decides at random, so that the detours are spread over the remaining route.
bool RandomPlayer::is_time_for_detour(int remaining_detours) {
    constexpr int kMinInterval = 2;
    const int remaining_steps =
        static_cast<int>(route_->waypoints.size()) - next_waypoint_.value_or(0);
    return one_in(std::max(kMinInterval, remaining_steps / remaining_detours));
}

/// Takes a detour, and records which steps belong to it.
void RandomPlayer::record_detour() {
    current_detour_ = ++result_.detour_count;
    take_detour();
    finish_dialogue();
    current_detour_ = 0;
    check_for_faults();
    tried_waypoints_.clear();
}

RandomPlayer::Result RandomPlayer::play_with_detours(const Route& route,
                                                     const std::vector<PlayStep>& first_steps,
                                                     int detours, unsigned seed) {
    random_.seed(seed);
    last_answers_.clear();
    menu.input.set_seed(seed);
    route_ = &route;
    for (const PlayStep& step : first_steps) try_step(step);
    finish_dialogue();
    // If the play gets stuck, the result ends with the last detour, without the attempts to find
    // the way back from there.
    std::size_t result_size = 0;
    const auto update_result = [&] {
        result_size = result_.steps.size();
        result_.goal = describe_goal();
        result_.position = describe_position();
    };
    update_result();
    while (!is_finished() && !is_out_of_time()) {
        allows_detours_ = detours > 0;
        if (allows_detours_ && can_act() && is_time_for_detour(detours)) {
            --detours;
            record_detour();
        } else if (const std::optional<int> next = choose_waypoint()) {
            play_waypoint(*next);
        } else if (!play_in_order() && !search_for_progress()) {
            break;
        }
        if (allows_detours_) update_result();
    }
    result_.is_completed = is_finished();
    if (result_.is_completed) finish_dialogue();
    result_.dialogue = split_lines(dialogue_.str());
    if (result_.is_completed) {
        check_exit();
        return std::move(result_);
    }
    result_.is_dead_end = is_stuck();
    if (is_out_of_time()) result_.last_error = "the play took too long; " + result_.last_error;
    result_.steps.resize(result_size);
    return std::move(result_);
}

// Detours

void RandomPlayer::take_detour() {
    struct Detour {
        int weight;
        void (RandomPlayer::*go)();
    };
    constexpr Detour kDetours[] = {
        {4, &RandomPlayer::talk_to_somebody},
        {4, &RandomPlayer::use_random_door},
        {3, &RandomPlayer::walk_somewhere},
        {3, &RandomPlayer::walk_blindly},
        {9, &RandomPlayer::skip_ahead},
        {4, &RandomPlayer::play_later_waypoint},
        {3, &RandomPlayer::leave_area},
        {3, &RandomPlayer::visit_random_screen},
        {3, &RandomPlayer::talk_from_random_side},
        {4, &RandomPlayer::push_block},
    };
    int sum = 0;
    for (const Detour& kind : kDetours) sum += kind.weight;
    int left = random_below(sum);
    for (const Detour& kind : kDetours) {
        left -= kind.weight;
        if (left < 0) return (this->*kind.go)();
    }
}

void RandomPlayer::talk_to_somebody() {
    std::vector<std::string> people;
    for_each_name("person", [&](const std::string& name, int num) {
        if (num > 0 && num < kFieldCharacters && is_present(app_, num)) people.push_back(name);
    });
    constexpr int kTries = 4;
    for (int i = 0; i < kTries && !people.empty(); ++i) {
        const std::string& name = people[random_below(static_cast<int>(people.size()))];
        const int num = find_id(name, "person");
        if (!can_reach_character(app_, num)) continue;
        try_step("talk " + name);
        return;
    }
}

/// Returns the doors and exits that the party can reach.
std::vector<int> RandomPlayer::usable_doors() {
    std::vector<int> doors;
    for (int door = 0; door < app_.worp_chr_cnt; ++door) {
        const bool is_active = app_.worp_flg[door] != 0;
        if (is_active && can_reach_door(app_, door)) doors.push_back(door);
    }
    return doors;
}

void RandomPlayer::use_random_door() {
    constexpr int kNearbyDoors = 3;
    std::vector<int> doors = usable_doors();
    if (doors.empty()) return;
    const auto position = [&](int door) {
        return PixelPosition{app_.worp_x[door], app_.worp_y[door]};
    };
    const PixelPosition here = party_position();
    std::ranges::sort(doors, {}, [&](int door) { return distance_between(here, position(door)); });
    const int door_count = static_cast<int>(doors.size());
    const int choices = one_in(3) ? door_count : std::min(kNearbyDoors, door_count);
    try_step("through " + to_text(to_cell(position(doors[random_below(choices)]))));
}

void RandomPlayer::walk_somewhere() {
    constexpr int kTries = 20, kMaxOffset = 12;
    const Cell here = to_cell(party_position());
    for (int i = 0; i < kTries; ++i) {
        const Cell cell = random_cell_near(here, kMaxOffset);
        if (cell.x < 0 || cell.y < 0 || !has_path_to(cell)) continue;
        go_to(cell);
        return;
    }
}

void RandomPlayer::walk_blindly() {
    for (int i = 1 + random_below(3); i > 0 && can_act(); --i) {
        const int frames = 10 + random_below(150);
        steer(kDirections[random_below(4)], frames);
    }
}

/// Goes to a random position near the place where a scene starts.
void RandomPlayer::pass_near_scene(const Route::Waypoint& scene) {
    constexpr int kMaxDistance = 8 * kCellSize;
    const std::optional<Cell> scene_cell = goal_of(scene.step);
    if (!scene_cell || scene.map != get(app_, saved::map) || !can_reach(*scene_cell)) return;
    std::vector<PixelPosition> around;
    std::ranges::copy_if(reachable_, std::back_inserter(around), [&](PixelPosition at) {
        const bool is_whole_cell = at.x % kCellSize == 0 && at.y % kCellSize == 0;
        return is_whole_cell && distance_between(at, to_pixels(*scene_cell)) <= kMaxDistance;
    });
    if (!around.empty()) go_to(to_cell(around[random_below(static_cast<int>(around.size()))]));
}

/// Returns the route's next step that changes the story, if it advances a chapter and the party
/// only has to walk somewhere for it.
std::optional<int> RandomPlayer::next_scene() const {
    const StoryState now = story_state();
    const int first = next_waypoint_.value_or(0), end = static_cast<int>(route_->waypoints.size());
    for (int i = first; i < end; ++i) {
        const int change = story_distance(now, route_->waypoints[i]);
        if (change == 0) continue;
        // The story differs before step `i`, so the step before it has changed the story.
        const int scene = i - 1;
        const bool is_scene = scene >= first && change >= kChapterWeight &&
                              route_->waypoints[scene].step.name == "go";
        return is_scene ? std::optional(scene) : std::nullopt;
    }
    return std::nullopt;
}

/// Pushes a nearby stone, sack or cart from random sides.
void RandomPlayer::push_block() {
    constexpr int kMaxDistance = 15 * kCellSize;
    constexpr int kShortPushFrames = 30, kMaxExtraFrames = 250;
    struct PushDirection {
        const char* name;
        Cell step;
    };
    constexpr PushDirection kPushDirections[] = {
        {"right", {1, 0}}, {"up", {0, -1}}, {"left", {-1, 0}}, {"down", {0, 1}}};
    std::vector<int> blocks;
    for (int num = 1; num < app_.eveChrCnt; ++num) {
        const bool near = distance_between(party_position(), position_of(app_, num)) < kMaxDistance;
        if (app_.gchr_char_type[num] == character_type::push_block && is_present(app_, num) && near)
            blocks.push_back(num);
    }
    if (blocks.empty()) return walk_blindly();
    const int block = blocks[random_below(static_cast<int>(blocks.size()))];
    for (int pushes = 1 + random_below(3); pushes > 0 && can_act(); --pushes) {
        const PushDirection& direction = kPushDirections[random_below(4)];
        const Cell block_cell = to_cell(position_of(app_, block));
        const Cell behind{block_cell.x - direction.step.x, block_cell.y - direction.step.y};
        if (!has_path_to(behind)) continue;
        const bool is_behind_block = go_to(behind);
        if (!is_behind_block || !can_act()) continue;
        const int extra_frames = flip_coin() ? 0 : random_below(kMaxExtraFrames);
        steer(direction.name, kShortPushFrames + extra_frames);
    }
}

/// Goes directly to the place of a later step, skipping the steps in between. Reports a fault if
/// this misses a scene.
void RandomPlayer::skip_ahead() {
    constexpr int kMaxSkippedSteps = 12;
    const std::optional<int> scene = next_scene();
    const int skipped_step = scene.value_or(next_waypoint_.value_or(0));
    const int last = static_cast<int>(route_->waypoints.size()) - 1;
    const int goal = std::min(last, skipped_step + 1 + random_below(kMaxSkippedSteps));
    const Route::Waypoint& waypoint = route_->waypoints[goal];
    if (waypoint.map != get(app_, saved::map)) {
        travel_to(waypoint.map);
        return;
    }
    // Usually don't take the shortest path.
    if (scene && !one_in(3))
        pass_near_scene(route_->waypoints[*scene]);
    else if (flip_coin())
        walk_somewhere();
    if (!can_act()) return;
    const StoryState before = story_state();
    path_.clear();
    if (!go_to(waypoint.cell)) return;
    const bool skips_scene = scene && goal > *scene + 1;
    if (skips_scene && can_act() && story_state() == before)
        check_missed_scene(route_->waypoints[*scene], waypoint);
}

void RandomPlayer::play_later_waypoint() {
    constexpr int kMaxSkippedSteps = 16;
    const int first = next_waypoint_.value_or(0) + 1 + random_below(kMaxSkippedSteps);
    for (int i = first; i < std::ssize(route_->waypoints); ++i) {
        const Route::Waypoint& waypoint = route_->waypoints[i];
        if (waypoint.step.name != "talk" && waypoint.step.name != "go") continue;
        if (waypoint.map != get(app_, saved::map)) continue;
        try_step(waypoint.step);
        return;
    }
}

/// Returns the places to which the party can warp now.
std::vector<int> RandomPlayer::warp_places() const {
    std::vector<int> places;
    if (ChkUseMapWorp(app_) != WarpStatus::allowed) return places;
    for (const WorldMapRow& place : GetWorldMapPlace(app_)) {
        if (place.is_heading()) continue;
        const bool is_locked = IsTeniLockMap(app_, place.destination);
        if (!is_locked) places.push_back(place.destination);
    }
    return places;
}

/// Leaves the map on foot or, more often, by warp.
void RandomPlayer::leave_area() {
    const std::vector<int> places = warp_places();
    if (places.empty() || one_in(4)) {
        travel_to(kWorldMap);
        return;
    }
    try_step("warp " + std::to_string(places[random_below(static_cast<int>(places.size()))]));
}

void RandomPlayer::visit_random_screen() {
    if (is_on_map("宿屋") && flip_coin()) {
        try_step("rest");
        return;
    }
    // The keys for the menu, the mini-map, the airship's cabin (twice as often) and the leader.
    constexpr std::array kKeys{"m", "l", "p", "p", "b"};
    try_step(std::string("key ") + kKeys[random_below(kKeys.size())]);
    try_step("wait 60");
    // Close the message that appears if this screen isn't available yet.
    if (app_.dialogFlg) try_step("key enter");
    if (XdGUI::Bridge::IsActive(app_)) try_step("back field");
}

/// If the next step talks to a character, approaches that character from a random side and talks to
/// it. Otherwise walks somewhere.
void RandomPlayer::talk_from_random_side() {
    if (!next_waypoint_ || next_waypoint_ >= std::ssize(route_->waypoints)) return;
    const PlayStep& step = route_->waypoints[*next_waypoint_].step;
    const bool talks_to_name = step.name == "talk" && step.arguments.size() == 1;
    if (!talks_to_name || !is_on_map(step.arguments[0])) return walk_somewhere();
    const Cell person = to_cell(position_of(app_, find_id(step.arguments[0], "person")));
    const Cell sides[] = {{person.x + 1, person.y},
                          {person.x, person.y - 1},
                          {person.x - 1, person.y},
                          {person.x, person.y + 1}};
    go_to(sides[random_below(4)]);
    if (can_act()) try_step(step);
}

// Checks that report faults

/// Reports a fault if the party could walk past the place of a required scene without starting it,
/// on its way to the place of a later step.
void RandomPlayer::check_missed_scene(const Route::Waypoint& scene, const Route::Waypoint& later) {
    constexpr int kMaxDistance = 5 * kCellSize;
    const std::optional<Cell> scene_cell = goal_of(scene.step);
    if (!scene_cell || scene.map != later.map) return;
    const bool has_passed_scene = std::ranges::any_of(path_, [&](PixelPosition at) {
        return distance_between(at, to_pixels(*scene_cell)) <= kMaxDistance;
    });
    if (has_passed_scene)
        report_fault("the party can avoid the scene at " + to_text(*scene_cell) + " of map " +
                     std::to_string(scene.map) + " on its way to " + to_text(later.cell));
}

/// Called when the story has progressed. Reports a fault if the goal shown in the menu was a
/// different place. Ignores the areas between places, which have names of their own.
void RandomPlayer::check_goal(const std::string& shown_goal, int old_place) {
    const int now = get(app_, saved::location);
    const auto is_goal = [&](int place) {
        const std::string name = GetPlaceName(app_, place, 0);
        return !name.empty() && shown_goal.ends_with(name);
    };
    if (old_place == 0 || now == 0 || is_goal(old_place) || is_goal(now)) return;
    const int place_count = GDAT::map_str_sub.size();  // this table has a row for each place
    for (int place = 1; place < place_count; ++place)
        if (is_goal(place))
            return report_fault("the story continued at " + GetPlaceName(app_, old_place, 0) +
                                ", but the menu had named another goal, " + shown_goal);
}

void RandomPlayer::check_for_faults() {
    constexpr const char* kWaitStep = "wait 200";  // the party may be on a moving platform or belt
    if (can_act() && !can_walk()) try_step(kWaitStep);
    if (!can_act()) return;
    if (!can_walk()) report_fault("the party can't walk anywhere");
    check_for_duplicate_members();
}

bool RandomPlayer::can_walk() {
    const PixelPosition here = party_position();
    const std::vector<PixelPosition> ground = reachable_ground(app_);
    return std::ranges::any_of(
        ground, [&](PixelPosition at) { return distance_between(at, here) > kCellSize; });
}

/// Reports a fault if a party member appears twice: in the party and as a character on the map, or
/// twice on the map. In the content, the second one is called ラウル2, for example.
void RandomPlayer::check_for_duplicate_members() {
    // Members who are standing, sitting and asleep.
    constexpr IndexRange kMemberImages[] = {{2, 7}, {97, 102}, {103, 108}};
    std::map<std::string, std::string> seen;
    const auto is_member_name = [&](const std::string& name) {
        for (int one = 0; one < kCharacters; ++one)
            if (get_chr_name(app_, one) == name) return true;
        return false;
    };
    const auto check_person = [&](const std::string& name, int num) {
        const int image = app_.gchr_image_num[num];
        const bool has_member_image = std::ranges::any_of(
            kMemberImages, [&](const IndexRange& images) { return images.contains(image); });
        const std::string person_name = name.substr(0, name.find_first_of("0123456789"));
        if (!has_member_image || !is_member_name(person_name)) return;
        std::string& seen_name = seen[person_name];
        if (!seen_name.empty())
            report_fault("the same person is on the map twice: " + seen_name + " and " + name);
        seen_name = name;
    };
    check_person(std::string(get_chr_name(app_, GetCharaID(app_, 0))), app_.plyIdx);
    for_each_name("person", [&](const std::string& name, int num) {
        if (num > 0 && num < kFieldCharacters && num != app_.plyIdx && is_present(app_, num))
            check_person(name, num);
    });
}

/// Reports a fault if the party can only leave the place where a quest ends by warping, unless the
/// story continues there.
void RandomPlayer::check_exit() {
    const int map = get(app_, saved::map), goal = get(app_, saved::next_destination);
    const bool can_warp = ChkUseMapWorp(app_) == WarpStatus::allowed;
    if (!can_act() || map == kWorldMap || !can_warp) return;
    const bool continues_here = goal >= 0 && SYSDAT::map_escape_tbl[goal].map == map;
    if (!continues_here && usable_doors().empty())
        report_fault("the quest ends in a place that the party can only leave by warping");
}

void RandomPlayer::report_fault(const std::string& fault) {
    if (seen_faults_.insert(fault).second)
        result_.faults.push_back({fault, describe_position(), result_.steps});
}

}  // namespace seirinki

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

std::string format_position(int x, int y) { return std::to_string(x) + " " + std::to_string(y); }

PlayStep parse_step(const std::string& line) {
    std::istringstream words(line);
    return {0, {std::istream_iterator<std::string>(words), {}}};
}

std::string format_step(const PlayStep& step) {
    std::string line;
    for (const std::string& word : step.words) line += (line.empty() ? "" : " ") + word;
    return line;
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
    const std::string& name = step.words[0];
    if (name == "until") return std::atoi(step.words[2].c_str()) > kMaxCheckFrames;
    return name != "reload" && name != "print";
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
        const PixelPosition at = position_of(app_, app_.plyIdx);
        if (path_.empty() || distance_between(path_.back(), at) >= kCellSize) path_.push_back(at);
    };
}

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
    while (steps.size() > 1 && steps.back().words[0] == "set") steps.pop_back();
    Route route{.last = steps.back()};
    gives_up_early = false;
    skip_messages();  // skip the dialogue on arrival
    for (PlayStep& step : steps) {
        if (is_condition_met(route.last) && can_act())
            break;  // the quest is over before the play ends
        const PixelPosition at = position_of(app_, app_.plyIdx);
        route.waypoints.push_back({step, get(app_, saved::map), at.x / kCellSize, at.y / kCellSize,
                                   can_act() && !in_battle(), story_state()});
        if (step.words[0] == "reload") continue;
        try {
            run_play_step(step, machine_, values_, output_, *this);
        } catch (const std::runtime_error& error) {
            fail(format_step(step) + ": " + error.what());
        }
    }
    const StoryState end = story_state();
    for (std::size_t i = 0; i < end.size(); ++i) {
        const bool is_changing = std::ranges::any_of(
            route.waypoints,
            [&](const Route::Waypoint& waypoint) { return waypoint.story[i] != end[i]; });
        if (is_changing) route.changing_values.push_back(i);
    }
    route.pages = split_lines(dialogue_.str());
    return route;
}

bool RandomPlayer::try_step(const std::string& line) { return try_step(parse_step(line)); }

bool RandomPlayer::try_step(const PlayStep& step) {
    result_.steps.push_back(format_step(step));
    if (prints_goals) std::cout << describe_position() << ": " << result_.steps.back() << std::endl;
    const int before = get(app_, saved::location);
    const std::string shown_goal = can_act() ? XdGUI::Bridge::Menu::GetNowQuestText(app_)[0] : "";
    const StoryState previous = story_state();
    const auto check_progress = [&] {
        const StoryState now = story_state();
        if (!std::ranges::equal(std::span(previous).first(kChapterCount),
                                std::span(now).first(kChapterCount)))
            check_goal(shown_goal, before);
    };
    try {
        run_play_step(step, machine_, values_, output_, *this);
        check_progress();
        return true;
    } catch (const std::runtime_error& error) {
        check_progress();
        result_.steps.back() = "try " + result_.steps.back();
        result_.last_error = format_step(step) + ": " + error.what();
        if (prints_goals) std::cout << "  " << error.what() << std::endl;
        return false;
    }
}

/// Whether the condition of a play's last step is met. The step waits for a value that never
/// decreases, so a higher value also counts.
bool RandomPlayer::is_condition_met(const PlayStep& last) const {
    const std::size_t equals = last.words.size() > 1 ? last.words[1].find('=') : std::string::npos;
    if (last.words[0] != "until" || equals == std::string::npos) return false;
    return values_.value(last.words[1].substr(0, equals)).value_or(0) >=
           std::atoi(last.words[1].substr(equals + 1).c_str());
}

bool RandomPlayer::is_finished() const {
    if (app_.gamPha == kPhaseStaffRoll) return true;
    const bool waits = route_->last.words[0] == "until";
    return waits ? is_condition_met(route_->last) : next_waypoint_ >= std::ssize(route_->waypoints);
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

/// Catches a character who runs away in the middle of a dialogue: follows the nearest character and
/// presses the confirm key next to it.
bool RandomPlayer::chase_character() {
    constexpr int kTries = 60, kMaxDistance = 12 * kCellSize;
    for (int i = 0; i < kTries && !is_page_waiting() && !is_question_open(); ++i) {
        const int nearest = find_nearest_person(app_, kMaxDistance);
        if (nearest < 0) return false;
        const PixelPosition here = position_of(app_, app_.plyIdx),
                            target_position = position_of(app_, nearest);
        const int dx = target_position.x - here.x, dy = target_position.y - here.y;
        constexpr std::array kDirectionNames{"right", "up", "left", "down"};
        const char* direction = dy < 0 ? "up" : "down";
        if (std::abs(dx) > std::abs(dy)) direction = dx < 0 ? "left" : "right";
        if (i % 3 == 2) direction = kDirectionNames[random_below(4)];  // walk around obstacles
        const bool is_adjacent = distance_between(here, target_position) < 2 * kCellSize;
        if (!try_step(std::string("steer ") + direction + (is_adjacent ? " 2" : " 20")))
            return false;
        if (is_adjacent) try_step("key enter 2");
    }
    return is_page_waiting() || is_question_open();
}

/// Returns a random answer. If the same question is asked again, usually returns a different one.
int RandomPlayer::random_answer() {
    constexpr int kRepeatChance = 4;
    const int answers = std::max(1, answer_count(app_));
    const auto [answer, first] = last_answers_.try_emplace(message_text(), random_below(answers));
    if (!first && random_below(kRepeatChance) != 0) ++answer->second;
    return 1 + answer->second % answers;
}

void RandomPlayer::finish_dialogue() {
    constexpr int kMaxSteps = 40;
    for (int i = 0; i < kMaxSteps; ++i) {
        bool has_continued = try_step("skip");
        if (!has_continued) has_continued = chase_character();
        if (!has_continued) {
            if (!XdGUI::Bridge::IsActive(app_)) return;
            try_step("key enter");
            try_step("back field");
            continue;
        }
        if (in_battle()) {
            try_step("win");
        } else if (is_question_open()) {
            try_step("answer " + std::to_string(random_answer()));
        } else if (XdGUI::Bridge::IsActive(app_) && !can_act()) {
            try_step("key escape");
        } else {
            return;
        }
    }
}

int RandomPlayer::choose_waypoint() {
    constexpr int kAnyMap = 0;
    const StoryState now = story_state();
    const std::size_t state_hash = story_hash(now, kAnyMap);
    int best = -1, min_cost = 0;
    for (int i = 0; i < std::ssize(route_->waypoints); ++i) {
        const Route::Waypoint& waypoint = route_->waypoints[i];
        if ((!waypoint.can_act && i != next_waypoint_) ||
            tried_waypoints_.contains({state_hash, i}))
            continue;
        // Of several equally good waypoints, prefer the next one.
        const int cost = story_distance(now, waypoint) * 4 + (i == next_waypoint_ ? 0 : 1);
        if (best >= 0 && cost >= min_cost) continue;
        best = i;
        min_cost = cost;
    }
    if (best >= 0) tried_waypoints_.insert({state_hash, best});
    return best;
}

/// Whether a cell of this map can be reached, as far as pathfinding can tell.
bool RandomPlayer::can_reach(int x, int y) {
    const PixelPosition here = position_of(app_, app_.plyIdx);
    const auto is_reachable = [&](PixelPosition there) {
        return std::ranges::any_of(
            reachable_, [&](PixelPosition at) { return distance_between(at, there) <= kCellSize; });
    };
    const std::size_t state_hash = story_hash(story_state(), get(app_, saved::map));
    const bool is_on_platform = mov_flo_dis_chk(app_, app_.plyIdx) >= 0;
    const bool has_state_changed = std::exchange(reachable_hash_, state_hash) != state_hash;
    if (has_state_changed || is_on_platform || !is_reachable(here))
        reachable_ = reachable_ground(app_);
    return is_reachable({x * kCellSize, y * kCellSize});
}

/// Warps to the available place closest to a map. Used if there is no path to that map.
bool RandomPlayer::warp_near(int map) {
    finish_dialogue();
    if (!can_act() || get(app_, saved::map) == map) return can_act();
    const std::vector<int> places = warp_places();
    if (places.empty() || map == 0) return false;
    const auto world_map_position = [](int place) {
        const WorldPointData point = SYSDAT::world_point_table[place];
        return PixelPosition{point.PosX, point.PosY};
    };
    const PixelPosition there = world_map_position(world_place_index(app_, map));
    const int nearest = *std::ranges::min_element(
        places, {}, [&](int place) { return distance_between(world_map_position(place), there); });
    return try_step("warp " + std::to_string(nearest));
}

bool RandomPlayer::go_to_waypoint(const Route::Waypoint& waypoint) {
    const PixelPosition at = position_of(app_, app_.plyIdx);
    if (get(app_, saved::map) != waypoint.map) {
        const int from = get(app_, saved::map);
        const std::pair key{story_hash(story_state(), from), waypoint.map};
        if (unreachable_maps_.contains(key)) return false;
        const std::string visit_step =
            "visit " + std::to_string(waypoint.map) + " " + format_position(waypoint.x, waypoint.y);
        if (try_step(visit_step)) return true;
        const bool has_warped = warp_near(waypoint.map);
        if (has_warped && try_step(visit_step)) return true;
        if (get(app_, saved::map) == from) unreachable_maps_.insert(key);
        return false;
    }
    if (distance_between(at, {waypoint.x * kCellSize, waypoint.y * kCellSize}) < kCellSize)
        return true;
    if (!can_reach(waypoint.x, waypoint.y)) return false;
    return try_step("go " + format_position(waypoint.x, waypoint.y));
}

/// Reads on to the next question, and sometimes gives a random answer instead of that of the route.
/// Returns whether it has answered.
bool RandomPlayer::answer_differently() {
    constexpr int kErrorChance = 4;
    try_step("skip");
    if (!is_question_open() || random_below(kErrorChance) != 0) return false;
    try_step("answer " + std::to_string(random_answer()));
    return true;
}

/// Plays a step of the route, after going to the place where it was played originally.
void RandomPlayer::play_waypoint(int i) {
    const Route::Waypoint& waypoint = route_->waypoints[i];
    const std::string& step_name = waypoint.step.words[0];
    // If the party is on a different map, go back first, because the characters and monsters are
    // different there.
    const bool has_strayed =
        waypoint.can_act && (step_name == "hunt" || get(app_, saved::map) != waypoint.map);
    const bool is_next = next_waypoint_ == i && !has_strayed;
    next_waypoint_ = i + 1;
    const PixelPosition from = position_of(app_, app_.plyIdx);
    if (!is_next && can_act()) {
        const bool has_arrived = go_to_waypoint(waypoint) && can_act();
        if (!has_arrived) {  // there is no path, or something has started on the way
            next_waypoint_ = -1;
            finish_dialogue();
            return allow_retries(from);
        }
    }
    if (!affects_game(waypoint.step)) return;
    if (step_name == "go" && allows_detours_ && can_act()) take_indirect_route(waypoint.step);
    if (step_name == "answer" && allows_detours_) {
        const bool has_answered = answer_differently();
        if (has_answered) return;
    }
    if (try_step(waypoint.step)) return;
    next_waypoint_ = -1;
    finish_dialogue();
    allow_retries(from);
}

/// Allows trying nearby steps of the route again if the party was moved far away, because it may
/// now be in an area that it couldn't reach before.
void RandomPlayer::allow_retries(PixelPosition from) {
    constexpr int kMinJumpDistance = 25 * kCellSize, kRetryDistance = 10 * kCellSize, kTries = 8;
    const PixelPosition here = position_of(app_, app_.plyIdx);
    if (!can_act() || distance_between(from, here) < kMinJumpDistance) return;
    ++retries_;
    if (retries_ > kTries) return;
    std::erase_if(tried_waypoints_, [&](const auto& tried) {
        const Route::Waypoint& waypoint = route_->waypoints[tried.second];
        return waypoint.map == get(app_, saved::map) &&
               distance_between(here, {waypoint.x * kCellSize, waypoint.y * kCellSize}) <
                   kRetryDistance;
    });
}

/// Sometimes goes to a nearby cell first, because real players don't take the shortest path to the
/// exact cell.
void RandomPlayer::take_indirect_route(const PlayStep& step) {
    constexpr int kChance = 3, kMaxOffset = 3;
    if (step.words.size() != 3 || random_below(kChance)) return;
    const int x = std::atoi(step.words[1].c_str()) + random_below(2 * kMaxOffset + 1) - kMaxOffset;
    const int y = std::atoi(step.words[2].c_str()) + random_below(2 * kMaxOffset + 1) - kMaxOffset;
    if (x >= 0 && y >= 0 && can_reach(x, y)) try_step("go " + format_position(x, y));
    finish_dialogue();
}

/// Whether the party can't reach any place where the quest could continue.
bool RandomPlayer::is_stuck() {
    const StoryState now = story_state();
    int min_distance = std::numeric_limits<int>::max();
    for (const Route::Waypoint& waypoint : route_->waypoints)
        if (waypoint.can_act) min_distance = std::min(min_distance, story_distance(now, waypoint));
    const int map = get(app_, saved::map);
    return can_act() &&
           std::ranges::none_of(route_->waypoints, [&](const Route::Waypoint& waypoint) {
               if (!waypoint.can_act || story_distance(now, waypoint) != min_distance) return false;
               return waypoint.map == map
                          ? can_reach(waypoint.x, waypoint.y)
                          : !unreachable_maps_.contains({story_hash(now, map), waypoint.map});
           });
}

/// Returns the step at which to start playing in order: `best`, or an earlier one if the party
/// can't reach it. For example, rooms connected by a lever have to be crossed in the original
/// order.
std::ptrdiff_t RandomPlayer::first_step_in_order(std::ptrdiff_t best) {
    const int map = get(app_, saved::map);
    if (route_->waypoints[best].map != map) return best;
    for (std::ptrdiff_t i = best; i >= 0; --i) {
        const Route::Waypoint& waypoint = route_->waypoints[i];
        if (waypoint.can_act && waypoint.map == map && can_reach(waypoint.x, waypoint.y)) return i;
    }
    return best;
}

/// Plays several steps of the route in their original order, which some puzzles need. Returns true
/// if the state of the story has changed.
bool RandomPlayer::play_in_order() {
    const StoryState before = story_state();
    const int map = get(app_, saved::map);
    // Once per state of the story and map, with detours and without.
    const std::size_t state_hash = story_hash(before, 2 * map + (allows_detours_ ? 1 : 0));
    const bool is_new = replayed_states_.insert(state_hash).second;
    if (!is_new) return false;
    const auto first =
        std::ranges::min_element(route_->waypoints, {}, [&](const Route::Waypoint& waypoint) {
            return waypoint.can_act ? story_distance(before, waypoint)
                                    : std::numeric_limits<int>::max();
        });
    constexpr int kMaxFailures = 4;
    int failures = 0;
    const bool allowed_detours = std::exchange(allows_detours_, false);  // no detours meanwhile
    for (auto i = first_step_in_order(first - route_->waypoints.begin());
         i < std::ssize(route_->waypoints); ++i) {
        if (is_finished() || is_out_of_time() || failures > kMaxFailures) break;
        play_waypoint(static_cast<int>(i));
        failures = next_waypoint_ < 0 ? failures + 1 : 0;
    }
    allows_detours_ = allowed_detours;
    return is_finished() || story_state() != before;
}

/// Gets off a platform that moves back and forth, at the right moment.
bool RandomPlayer::leave_platform() {
    constexpr int kMaxPlatformTries = 5, kTries = 24;
    constexpr std::array kDirectionNames{"right", "up", "left", "down"};
    const auto is_on_ground = [&] { return mov_flo_dis_chk(app_, app_.plyIdx) < 0 && can_walk(); };
    if (platform_tries_ >= kMaxPlatformTries || is_on_ground()) return false;
    ++platform_tries_;
    for (int i = 0; i < kTries && can_act() && !is_on_ground(); ++i) {
        try_step("wait 45");
        try_step(std::string("steer ") + kDirectionNames[i % 4] + " 30");
    }
    tried_waypoints_.clear();
    return can_walk();
}

/// Travels to the current goal of the story. Returns whether the story has continued there.
bool RandomPlayer::go_to_goal(const StoryState& before) {
    // The menu doesn't show goals for side quests.
    const bool is_side_quest =
        route_->last.words.size() > 1 && route_->last.words[1].starts_with("B[");
    const int goal = is_side_quest ? -1 : get(app_, saved::next_destination);
    if (goal < 0 || get(app_, saved::map) == SYSDAT::map_escape_tbl[goal].map) return false;
    try_step("travel " + std::to_string(SYSDAT::map_escape_tbl[goal].map));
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
    if (map == 0 || !left_states_.insert(story_hash(before, map)).second) return false;
    try_step("travel 0");
    finish_dialogue();
    const bool left_map = get(app_, saved::map) != map;
    if (left_map) try_step("travel " + std::to_string(map));
    if (!left_map && !has_progressed(before)) return false;
    finish_dialogue();
    tried_waypoints_.clear();
    return true;
}

/// Returns the names of the people on this map who have a speech balloon, or of all others, in
/// random order.
std::vector<std::string> RandomPlayer::find_people(bool with_balloon) {
    std::vector<std::string> people;
    for_each_name("person", [&](const std::string& name, int num) {
        if (num <= 0 || num >= kFieldCharacters || !is_present(app_, num)) return;
        const int event = app_.gchr_eve[num];
        const bool has_balloon = event > 0 && get(app_, saved::event_balloons[event - 1]) != 0;
        if (has_balloon == with_balloon) people.push_back(name);
    });
    std::ranges::shuffle(people, random_);
    return people;
}

/// Whether the party can get close enough to a person to talk, if necessary over a counter.
bool RandomPlayer::can_talk_to_named(const std::string& name) {
    constexpr int kShopCounterCells = 2;
    if (!is_on_map(name)) return false;
    const PixelPosition at = position_of(app_, find_id(name, "person"));
    const int x = at.x / kCellSize, y = at.y / kCellSize;
    return can_reach(x, y) || can_reach(x, y + kShopCounterCells);
}

RandomPlayer::SearchResult RandomPlayer::talk_to_people(bool with_balloon,
                                                        const StoryState& before) {
    constexpr int kMaxRestarts = 12;
    const int map = get(app_, saved::map);
    for (const std::string& name : find_people(with_balloon)) {
        if (!can_talk_to_named(name)) continue;
        try_step("talk " + name);
        const std::ptrdiff_t first_new_step = std::ssize(result_.steps);
        if (has_progressed(before)) return SearchResult::progress;
        if (get(app_, saved::map) != map || is_out_of_time()) return SearchResult::interrupted;
        // An answer may have reset a puzzle, so allow playing its steps again.
        const bool answered =
            std::any_of(result_.steps.begin() + first_new_step, result_.steps.end(),
                        [](const std::string& step) { return step.starts_with("answer "); });
        if (with_balloon || !answered || restarts_ >= kMaxRestarts) continue;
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
    constexpr bool kWithBalloon = true;
    if (leave_platform()) return true;
    const StoryState before = story_state();
    if (go_to_goal(before)) return true;
    SearchResult result = SearchResult::nothing;
    for (int i = 0; i < kTriesWithBalloon && result == SearchResult::nothing; ++i)
        result = talk_to_people(kWithBalloon, before);
    if (result == SearchResult::nothing) {
        if (reset_map(before)) return true;
        result = talk_to_people(!kWithBalloon, before);
    }
    return result == SearchResult::nothing ? explore_directions()
                                           : result == SearchResult::progress;
}

/// Walks in every direction to see where it leads. Needed on ice and in places where dialogue
/// interrupts the party, because pathfinding doesn't work there. The first call doesn't walk; it
/// only allows all steps to be tried again.
bool RandomPlayer::explore_directions() {
    constexpr int kTries = 4, kMinDistance = 15 * kCellSize;
    ++exploration_tries_;
    if (exploration_tries_ > kTries) return false;
    const bool is_first_try = exploration_tries_ == 1;
    if (is_first_try) {  // try all steps again, because more may be in reach by now
        tried_waypoints_.clear();
        return true;
    }
    const StoryState now = story_state();
    const int map = get(app_, saved::map);
    const auto& next =
        *std::ranges::min_element(route_->waypoints, {}, [&](const Route::Waypoint& waypoint) {
            return waypoint.can_act && waypoint.map == map ? story_distance(now, waypoint)
                                                           : std::numeric_limits<int>::max();
        });
    if (next.map == map) try_step("go " + format_position(next.x, next.y));  // as close as possible
    const PixelPosition from = position_of(app_, app_.plyIdx);
    for (const char* direction : {"right", "up", "left", "down"}) {
        try_step(std::string("steer ") + direction + " 250");
        finish_dialogue();
        if (!can_act() || distance_between(from, position_of(app_, app_.plyIdx)) < kMinDistance)
            continue;
        tried_waypoints_.clear();
        return true;
    }
    return false;
}

/// Decides at random, so that the detours are spread over the remaining route.
bool RandomPlayer::is_time_for_detour(int detours) {
    constexpr int kMinInterval = 2;
    const int remaining = static_cast<int>(route_->waypoints.size()) - std::max(0, next_waypoint_);
    return random_below(std::max(kMinInterval, remaining / detours)) == 0;
}

/// Takes a detour, and records which steps belong to it.
void RandomPlayer::record_detour() {
    result_.detours.push_back(result_.steps.size());
    take_detour();
    finish_dialogue();
    result_.detours.push_back(result_.steps.size());
    check_for_faults();
    tried_waypoints_.clear();
}

RandomPlayer::Result RandomPlayer::play_with_detours(const Route& route,
                                                     const std::vector<std::string>& first_steps,
                                                     int detours, unsigned seed) {
    random_.seed(seed);
    last_answers_.clear();
    menu.input.set_seed(seed);
    route_ = &route;
    for (const std::string& step : first_steps)
        try_step(step.starts_with("try ") ? step.substr(4) : step);
    finish_dialogue();
    std::size_t stuck = result_.steps.size();
    result_.goal = describe_goal();
    result_.position = describe_position();
    while (!is_finished() && !is_out_of_time()) {
        allows_detours_ = detours > 0;
        if (allows_detours_ && can_act() && is_time_for_detour(detours)) {
            --detours;
            record_detour();
        } else if (const int next = choose_waypoint(); next >= 0) {
            play_waypoint(next);
        } else if (!play_in_order() && !search_for_progress()) {
            break;
        }
        if (!allows_detours_) continue;
        stuck = result_.steps.size();
        result_.goal = describe_goal();
        result_.position = describe_position();
    }
    result_.is_completed = is_finished();
    if (result_.is_completed) finish_dialogue();
    result_.pages = split_lines(dialogue_.str());
    if (result_.is_completed) {
        check_exit();
        return std::move(result_);
    }
    result_.is_dead_end = is_stuck();
    if (is_out_of_time()) result_.last_error = "the play took too long; " + result_.last_error;
    result_.steps.resize(stuck);
    return std::move(result_);
}

// Detours.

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

void RandomPlayer::use_random_door() {
    std::vector<int> doors;
    for (int door = 0; door < app_.worp_chr_cnt; ++door) {
        if (app_.worp_flg[door] != 0 && can_reach_door(app_, door)) doors.push_back(door);
    }
    if (doors.empty()) return;
    // Usually choose one of the three nearest doors.
    const PixelPosition here = position_of(app_, app_.plyIdx);
    const auto distance = [&](int door) {
        return distance_between(here, {app_.worp_x[door], app_.worp_y[door]});
    };
    std::ranges::sort(doors, {}, distance);
    const int count = std::min<int>(random_below(3) ? 3 : 100, static_cast<int>(doors.size()));
    const int door = doors[random_below(count)];
    try_step("through " +
             format_position(app_.worp_x[door] / kCellSize, app_.worp_y[door] / kCellSize));
}

void RandomPlayer::walk_somewhere() {
    constexpr int kTries = 20, kMaxOffset = 12;
    const PixelPosition here = position_of(app_, app_.plyIdx);
    for (int i = 0; i < kTries; ++i) {
        const int x = here.x / kCellSize + random_below(2 * kMaxOffset + 1) - kMaxOffset;
        const int y = here.y / kCellSize + random_below(2 * kMaxOffset + 1) - kMaxOffset;
        if (x < 0 || y < 0 || !find_doors_to(app_, {x * kCellSize, y * kCellSize}, kTappedGround))
            continue;
        try_step("go " + format_position(x, y));
        return;
    }
}

void RandomPlayer::walk_blindly() {
    constexpr std::array kDirectionNames{"right", "up", "left", "down"};
    for (int i = 1 + random_below(3); i > 0 && can_act(); --i)
        try_step(std::string("steer ") + kDirectionNames[random_below(4)] + " " +
                 std::to_string(10 + random_below(150)));
}

/// Goes to a random position near the place where a scene starts.
void RandomPlayer::pass_near_scene(const Route::Waypoint& scene) {
    constexpr int kMaxDistance = 8 * kCellSize;
    const std::vector<std::string>& words = scene.step.words;
    if (words.size() != 3 || scene.map != get(app_, saved::map)) return;
    const PixelPosition there{std::atoi(words[1].c_str()) * kCellSize,
                              std::atoi(words[2].c_str()) * kCellSize};
    if (!can_reach(there.x / kCellSize, there.y / kCellSize)) return;
    std::vector<PixelPosition> around;
    std::ranges::copy_if(reachable_, std::back_inserter(around), [&](PixelPosition at) {
        return at.x % kCellSize == 0 && at.y % kCellSize == 0 &&
               distance_between(at, there) <= kMaxDistance;
    });
    if (around.empty()) return;
    const PixelPosition at = around[random_below(static_cast<int>(around.size()))];
    try_step("go " + format_position(at.x / kCellSize, at.y / kCellSize));
}

/// Returns the index of the next step that advances a chapter, if the party only has to walk
/// somewhere for it; otherwise -1.
int RandomPlayer::next_scene() const {
    const StoryState now = story_state();
    const auto distance = [&](int i) { return story_distance(now, route_->waypoints[i]); };
    const int first = std::max(0, next_waypoint_), end = static_cast<int>(route_->waypoints.size());
    int changed = first;  // the first step before which the state of the story is different
    while (changed < end && distance(changed) == 0) ++changed;
    if (changed == first || changed >= end) return -1;
    const int scene = changed - 1;
    const bool advances_chapter = distance(changed) >= kChapterWeight;
    const bool only_walks = route_->waypoints[scene].step.words[0] == "go";
    return advances_chapter && only_walks ? scene : -1;
}

/// Pushes a nearby stone, sack or cart from random sides.
void RandomPlayer::push_block() {
    constexpr int kMaxDistance = 15 * kCellSize;
    constexpr std::array<std::pair<const char*, PixelPosition>, 4> kSides{
        {{"right", {-1, 0}}, {"up", {0, 1}}, {"left", {1, 0}}, {"down", {0, -1}}}};
    std::vector<int> blocks;
    for (int num = 1; num < app_.eveChrCnt; ++num) {
        const bool near =
            distance_between(position_of(app_, app_.plyIdx), position_of(app_, num)) < kMaxDistance;
        if (app_.gchr_char_type[num] == character_type::push_block && is_present(app_, num) && near)
            blocks.push_back(num);
    }
    if (blocks.empty()) return walk_blindly();
    const int block = blocks[random_below(static_cast<int>(blocks.size()))];
    for (int pushes = 1 + random_below(3); pushes > 0 && can_act(); --pushes) {
        const auto& [direction, side] = kSides[random_below(4)];
        const PixelPosition at = position_of(app_, block);
        const int x = at.x / kCellSize + side.x, y = at.y / kCellSize + side.y;
        if (!find_doors_to(app_, {x * kCellSize, y * kCellSize}, kTappedGround)) continue;
        const bool is_beside_block = try_step("go " + format_position(x, y));
        if (!is_beside_block || !can_act()) continue;
        try_step("steer " + std::string(direction) + " " +
                 std::to_string(random_below(2) ? 30 : 30 + random_below(250)));
    }
}

/// Goes directly to the place of a later step, skipping the steps in between.
void RandomPlayer::skip_ahead() {
    constexpr int kMaxSkippedSteps = 12;
    const int from = std::max(0, next_waypoint_),
              last = static_cast<int>(route_->waypoints.size()) - 1;
    const int scene = next_scene();
    const int to = std::min(last, std::max(from, scene) + 1 + random_below(kMaxSkippedSteps));
    const Route::Waypoint& waypoint = route_->waypoints[to];
    if (waypoint.map != get(app_, saved::map)) {
        try_step("travel " + std::to_string(waypoint.map));
        return;
    }
    if (scene >= 0 && random_below(3))
        pass_near_scene(route_->waypoints[scene]);
    else if (random_below(2))
        walk_somewhere();
    if (!can_act()) return;
    const StoryState before = story_state();
    path_.clear();
    if (!try_step("go " + format_position(waypoint.x, waypoint.y))) return;
    const bool skips_scene = scene >= 0 && to > scene + 1;
    if (skips_scene && can_act() && story_state() == before)
        check_missed_scene(route_->waypoints[scene], waypoint);
}

void RandomPlayer::play_later_waypoint() {
    const int from = std::max(0, next_waypoint_),
              count = static_cast<int>(route_->waypoints.size());
    constexpr int kMaxSkippedSteps = 16;
    for (int i = from + 1 + random_below(kMaxSkippedSteps); i < count; ++i) {
        const Route::Waypoint& waypoint = route_->waypoints[i];
        if (waypoint.step.words[0] != "talk" && waypoint.step.words[0] != "go") continue;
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
        if (!place.is_heading() && !IsTeniLockMap(app_, place.destination))
            places.push_back(place.destination);
    }
    return places;
}

void RandomPlayer::leave_area() {
    constexpr int kWalkChance = 4;
    const std::vector<int> places = warp_places();
    if (places.empty() || random_below(kWalkChance) == 0) {
        try_step("travel 0");
        return;
    }
    try_step("warp " + std::to_string(places[random_below(static_cast<int>(places.size()))]));
}

void RandomPlayer::visit_random_screen() {
    if (is_on_map("宿屋") && random_below(2)) {
        try_step("rest");
        return;
    }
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
    if (next_waypoint_ < 0 || next_waypoint_ >= std::ssize(route_->waypoints)) return;
    const PlayStep& step = route_->waypoints[next_waypoint_].step;
    if (step.words[0] != "talk" || step.words.size() != 2 || !is_on_map(step.words[1]))
        return walk_somewhere();
    const PixelPosition there = position_of(app_, find_id(step.words[1], "person"));
    constexpr std::array<PixelPosition, 4> kSides{{{1, 0}, {0, -1}, {-1, 0}, {0, 1}}};
    const PixelPosition side = kSides[random_below(4)];
    try_step("go " + format_position(there.x / kCellSize + side.x, there.y / kCellSize + side.y));
    if (can_act()) try_step(step);
}

// Checks that report faults

/// Reports a fault if the party could walk past the place of a required scene without starting it,
/// on its way to the place of a later step.
void RandomPlayer::check_missed_scene(const Route::Waypoint& scene, const Route::Waypoint& later) {
    constexpr int kMaxDistance = 5 * kCellSize;
    const std::vector<std::string>& words = scene.step.words;
    if (words.size() != 3 || scene.map != later.map) return;
    const PixelPosition there{std::atoi(words[1].c_str()) * kCellSize,
                              std::atoi(words[2].c_str()) * kCellSize};
    if (std::ranges::any_of(
            path_, [&](PixelPosition at) { return distance_between(at, there) <= kMaxDistance; }))
        report_fault("the party can avoid the scene at " + words[1] + " " + words[2] + " of map " +
                     std::to_string(scene.map) + " on its way to " +
                     format_position(later.x, later.y));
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
    for (int place = 1; place < GDAT::map_str_sub.size(); ++place)
        if (is_goal(place))
            return report_fault("the story continued at " + GetPlaceName(app_, old_place, 0) +
                                ", but the menu had named another goal, " + shown_goal);
}

void RandomPlayer::check_for_faults() {
    constexpr const char* kWaitStep = "wait 200";  // the party may be on a moving platform or belt
    if (can_act() && !can_walk()) try_step(kWaitStep);
    if (!can_act()) return;
    if (!can_walk()) report_fault("the party can't walk anywhere");
    check_for_duplicates();
}

bool RandomPlayer::can_walk() {
    const PixelPosition here = position_of(app_, app_.plyIdx);
    const std::vector<PixelPosition> ground = reachable_ground(app_);
    return std::ranges::any_of(
        ground, [&](PixelPosition at) { return distance_between(at, here) > kCellSize; });
}

/// Reports a fault if a party member appears twice: in the party and as a character on the map, or
/// twice on the map. In the content, the second one is called ラウル2, for example.
void RandomPlayer::check_for_duplicates() {
    constexpr int kFirstMember = 2, kLastMember = 7, kSitting = 97, kStargazing = 109;
    std::map<std::string, std::string> seen;
    const auto is_member_name = [&](const std::string& name) {
        for (int one = 0; one < kCharacters; ++one)
            if (get_chr_name(app_, one) == name) return true;
        return false;
    };
    const auto check_person = [&](const std::string& name, int num) {
        const int image = app_.gchr_image_num[num];
        const bool is_standing = image >= kFirstMember && image <= kLastMember;
        const std::string person_name = name.substr(0, name.find_first_of("0123456789"));
        if (!is_standing && (image < kSitting || image >= kStargazing)) return;
        if (!is_member_name(person_name)) return;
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
    if (!can_act() || map == 0 || ChkUseMapWorp(app_) != WarpStatus::allowed) return;
    if (goal >= 0 && SYSDAT::map_escape_tbl[goal].map == map) return;
    for (int door = 0; door < app_.worp_chr_cnt; ++door) {
        if (app_.worp_flg[door] != 0 && can_reach_door(app_, door)) return;
    }
    report_fault("the quest ends in a place that the party can only leave by warping");
}

void RandomPlayer::report_fault(const std::string& fault) {
    if (seen_faults_.insert(fault).second)
        result_.faults.push_back({fault, describe_position(), result_.steps.size()});
}

}  // namespace seirinki

#include "workshop/wanderer.h"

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

#include "data/engine/world.h"
#include "data/texts/names.h"
#include "features/world_map.h"
#include "field/actors/bodies.h"
#include "field/actors/floors.h"
#include "field/actors/tap_walk.h"
#include "field/map/map_names.h"
#include "party/names.h"
#include "party/roster.h"
#include "runtime/machine.h"
#include "script/choices.h"
#include "state/game_system.h"
#include "state/phase.h"
#include "state/save_map.h"
#include "ui/data/menu_top.h"
#include "ui/framework/bridge.h"
#include "workshop/play_names.h"
#include "workshop/play_way.h"

namespace seirinki {
namespace {

struct Stretch {
    int first, last;
};
/// The values and flags that make up a `Standing`: values of the story and of the current visit to
/// a map, and flags of the story and its quests.
constexpr Stretch kValues[] = {{1, 11}, {45, 47}, {52, 59}, {60, 235}, {371, 399}};
constexpr Stretch kFlags[] = {{7, 27}, {29, 568}};

/// Used to compare two states. The first `kChapters` values of a `Standing` are the counters of the
/// chapters. If one of them differs, the difference counts as `kChapter`; any other value counts as
/// `kElement`.
constexpr int kChapters = 11, kChapter = 30, kElement = 3;

std::size_t hash_of(const Standing& story, int map) {
    std::size_t sum = static_cast<std::size_t>(map) + 17;
    for (const std::int16_t value : story)
        sum = sum * 1099511628211U + static_cast<unsigned>(value);
    return sum;
}

std::string cell_of(int x, int y) { return std::to_string(x) + " " + std::to_string(y); }

PlayStep step_of(const std::string& line) {
    std::istringstream words(line);
    return {0, {std::istream_iterator<std::string>(words), {}}};
}

std::string line_of(const PlayStep& step) {
    std::string line;
    for (const std::string& word : step.words) line += (line.empty() ? "" : " ") + word;
    return line;
}

std::vector<std::string> lines_of(const std::string& text) {
    std::vector<std::string> lines;
    std::istringstream in(text);
    for (std::string line; std::getline(in, line);) lines.push_back(line);
    return lines;
}

}  // namespace

void Route::add(Route other) {
    std::ranges::move(other.stops, std::back_inserter(stops));
    std::vector<std::size_t> all;
    std::ranges::set_union(moves, other.moves, std::back_inserter(all));
    moves = std::move(all);
}

Wanderer::Wanderer(rt::Machine& machine, GameLib& app, std::filesystem::path names, Hand hand,
                   const PlayNames& values)
    : PlayGame(machine, app, std::move(names), hand), values_(values) {
    read_aloud(said_);
    begun_ = machine.scene.clock.frame;
    hasty = true;
    each_frame_ = [this] {
        const Dot at = place_of(app_, app_.plyIdx);
        if (way_.empty() || between(way_.back(), at) >= kCell) way_.push_back(at);
    };
}

Standing Wanderer::story() const {
    Standing story;
    for (const auto& [first, last] : kValues)
        story.insert(story.end(), &app_.scr_hensu[first], &app_.scr_hensu[last] + 1);
    for (const auto& [first, last] : kFlags)
        story.insert(story.end(), &app_.scr_flg[first], &app_.scr_flg[last] + 1);
    return story;
}

Route Wanderer::learn(std::vector<PlayStep> steps) {
    // Ignore `set` steps at the end. Some plays use them to clean up after the quest.
    while (steps.size() > 1 && steps.back().words[0] == "set") steps.pop_back();
    Route route{.last = steps.back()};
    hasty = false;
    skip();  // skip the dialogue on arrival
    for (PlayStep& step : steps) {
        if (reached(route.last) && free()) break;  // the quest is over before the play ends
        const Dot at = place_of(app_, app_.plyIdx);
        route.stops.push_back({step, get(app_, place::map), at.x / kCell, at.y / kCell,
                               free() && !battle(), story()});
        if (step.words[0] == "reload") continue;
        try {
            play_step(step, machine_, values_, printed_, *this);
        } catch (const std::runtime_error& error) {
            fail(line_of(step) + ": " + error.what());
        }
    }
    const Standing end = story();
    for (std::size_t i = 0; i < end.size(); ++i) {
        const bool moves = std::ranges::any_of(
            route.stops, [&](const Route::Stop& stop) { return stop.story[i] != end[i]; });
        if (moves) route.moves.push_back(i);
    }
    route.pages = lines_of(said_.str());
    return route;
}

bool Wanderer::attempt(const std::string& line) { return attempt(step_of(line)); }

bool Wanderer::attempt(const PlayStep& step) {
    tale_.steps.push_back(line_of(step));
    if (guided) std::cout << cell() << ": " << tale_.steps.back() << std::endl;
    const int before = get(app_, place::place_name);
    const std::string aim = free() ? XdGUI::Bridge::Menu::GetNowQuestText(app_)[0] : "";
    const Standing chapters = story();
    const auto compare = [&] {
        const Standing now = story();
        if (!std::ranges::equal(std::span(chapters).first(kChapters),
                                std::span(now).first(kChapters)))
            look_at_goal(aim, before);
    };
    try {
        play_step(step, machine_, values_, printed_, *this);
        compare();
        return true;
    } catch (const std::runtime_error& error) {
        compare();
        tale_.steps.back() = "try " + tale_.steps.back();
        tale_.why = line_of(step) + ": " + error.what();
        if (guided) std::cout << "  " << error.what() << std::endl;
        return false;
    }
}

/// Whether the condition of a play's last step is met. The step waits for a value that never
/// decreases, so a higher value also counts.
bool Wanderer::reached(const PlayStep& last) const {
    const std::size_t equals = last.words.size() > 1 ? last.words[1].find('=') : std::string::npos;
    if (last.words[0] != "until" || equals == std::string::npos) return false;
    return values_.value(last.words[1].substr(0, equals)).value_or(0) >=
           std::atoi(last.words[1].substr(equals + 1).c_str());
}

bool Wanderer::over() const {
    if (app_.gamPha == kPhaseStaffRoll) return true;
    const bool waits = route_->last.words[0] == "until";
    return waits ? reached(route_->last) : next_ >= std::ssize(route_->stops);
}

bool Wanderer::late() const {
    constexpr std::int64_t kLeast = 60;  // in minutes, plus one for each step of the route
    const std::int64_t longest = (kLeast + std::ssize(route_->stops)) * kMinute;
    return machine_.scene.clock.frame - begun_ > longest;
}

int Wanderer::away(const Standing& now, const Route::Stop& stop) const {
    int sum = 0;
    for (const std::size_t i : route_->moves) {
        if (now[i] != stop.story[i]) sum += i < kChapters ? kChapter : kElement;
    }
    return sum;
}

/// Catches a character who runs away in the middle of a dialogue: follows the nearest character and
/// presses the confirm key next to it.
bool Wanderer::chase() {
    constexpr int kTries = 60, kNear = 12 * kCell;
    for (int i = 0; i < kTries && !page_stands() && !asked(); ++i) {
        const Dot here = place_of(app_, app_.plyIdx);
        int nearest = -1, least = kNear;
        for (int num = 1; num < app_.eveChrCnt; ++num) {
            const int away = between(here, place_of(app_, num));
            if (app_.gchr_char_type[num] != kind::somebody || !is_there(app_, num)) continue;
            if (away >= least) continue;
            least = away;
            nearest = num;
        }
        if (nearest < 0) return false;
        const Dot there = place_of(app_, nearest);
        const int dx = there.x - here.x, dy = there.y - here.y;
        const bool across = std::abs(dx) > std::abs(dy);
        constexpr std::array kWays{"right", "up", "left", "down"};
        const char* way = across ? (dx < 0 ? "left" : "right") : (dy < 0 ? "up" : "down");
        if (i % 3 == 2) way = kWays[lot(4)];  // walk around obstacles
        const bool beside = least < 2 * kCell;
        if (!attempt(std::string("steer ") + way + (beside ? " 2" : " 20"))) return false;
        if (beside) attempt("key enter 2");
    }
    return page_stands() || asked();
}

/// Returns a random answer. If the same question is asked again, usually returns a different one.
int Wanderer::any_answer() {
    constexpr int kInsists = 4;
    const int answers = std::max(1, answer_count(app_));
    const auto [said, first] = answered_.try_emplace(text(), lot(answers));
    if (!first && lot(kInsists) != 0) ++said->second;
    return 1 + said->second % answers;
}

void Wanderer::read_on() {
    constexpr int kMost = 40;
    for (int i = 0; i < kMost; ++i) {
        if (!attempt("skip") && !chase()) {
            if (!XdGUI::Bridge::IsActive(app_)) return;
            attempt("key enter");
            attempt("back field");
            continue;
        }
        if (battle()) {
            attempt("win");
        } else if (asked()) {
            attempt("answer " + std::to_string(any_answer()));
        } else if (XdGUI::Bridge::IsActive(app_) && !free()) {
            attempt("key escape");
        } else {
            return;
        }
    }
}

int Wanderer::next_stop() {
    const Standing now = story();
    const std::size_t moment = hash_of(now, 0);
    int best = -1, least = 0;
    for (int i = 0; i < std::ssize(route_->stops); ++i) {
        const Route::Stop& stop = route_->stops[i];
        if ((!stop.free && i != next_) || tried_.contains({moment, i})) continue;
        const int far = away(now, stop) * 4 + (i == next_ ? 0 : 1);
        if (best >= 0 && far >= least) continue;
        best = i;
        least = far;
    }
    if (best >= 0) tried_.insert({moment, best});
    return best;
}

/// Whether a cell of this map can be reached, as far as pathfinding can tell.
bool Wanderer::can_reach(int x, int y) {
    const Dot here = place_of(app_, app_.plyIdx);
    const auto holds = [&](Dot there) {
        return std::ranges::any_of(ground_, [&](Dot at) { return between(at, there) <= kCell; });
    };
    const std::size_t moment = hash_of(story(), get(app_, place::map));
    const bool rides = mov_flo_dis_chk(app_, app_.plyIdx) >= 0;
    if (std::exchange(ground_of_, moment) != moment || rides || !holds(here))
        ground_ = ground_through_doors(app_);
    return holds({x * kCell, y * kCell});
}

/// Warps to the available place closest to a map. Used if there is no path to that map.
bool Wanderer::warp_to(int map) {
    read_on();
    if (!free() || get(app_, place::map) == map) return free();
    const std::vector<int> places = open_places();
    if (places.empty() || map == 0) return false;
    const auto gate = [](int place) {
        const WorldPointData point = SYSDAT::world_point_table[place];
        return Dot{point.PosX, point.PosY};
    };
    const Dot there = gate(place_on(app_, map));
    const int nearest = *std::ranges::min_element(
        places, {}, [&](int place) { return between(gate(place), there); });
    return attempt("warp " + std::to_string(nearest));
}

bool Wanderer::go_to(const Route::Stop& stop) {
    const Dot at = place_of(app_, app_.plyIdx);
    if (get(app_, place::map) != stop.map) {
        const int from = get(app_, place::map);
        const std::pair way{hash_of(story(), from), stop.map};
        if (no_way_.contains(way)) return false;
        const std::string there =
            "visit " + std::to_string(stop.map) + " " + cell_of(stop.x, stop.y);
        if (attempt(there) || (warp_to(stop.map) && attempt(there))) return true;
        if (get(app_, place::map) == from) no_way_.insert(way);
        return false;
    }
    if (between(at, {stop.x * kCell, stop.y * kCell}) < kCell) return true;
    if (!can_reach(stop.x, stop.y)) return false;
    return attempt("go " + cell_of(stop.x, stop.y));
}

/// Plays a step of the route, after going to the place where it was played originally.
void Wanderer::play(int i) {
    const Route::Stop& stop = route_->stops[i];
    const std::string& what = stop.step.words[0];
    // If the party is on a different map, go back first, because the characters and monsters are
    // different there.
    const bool strayed = stop.free && (what == "hunt" || get(app_, place::map) != stop.map);
    const bool follows = std::exchange(next_, i + 1) == i && !strayed;
    const Dot from = place_of(app_, app_.plyIdx);
    if (!follows && free() && (!go_to(stop) || !free())) {  // something has started on the way
        next_ = -1;
        read_on();
        return look_again(from);
    }
    // In frames. `until` steps with a limit up to this one only check a value, so they are skipped.
    constexpr int kLooksUp = 60;
    const bool looks_up = what == "until" && std::atoi(stop.step.words[2].c_str()) <= kLooksUp;
    if (looks_up || what == "reload" || what == "print") return;
    if (what == "go" && wanders_ && free()) come_aslant(stop.step);
    if (what == "answer" && wanders_) {
        constexpr int kErrs = 4;
        attempt("skip");
        if (asked() && lot(kErrs) == 0) {
            attempt("answer " + std::to_string(any_answer()));
            return;
        }
    }
    if (attempt(stop.step)) return;
    next_ = -1;
    read_on();
    look_again(from);
}

/// Allows trying nearby steps of the route again if the party was moved far away, because it may
/// now be in an area that it couldn't reach before.
void Wanderer::look_again(Dot from) {
    constexpr int kFar = 25 * kCell, kNear = 10 * kCell, kTries = 8;
    const Dot here = place_of(app_, app_.plyIdx);
    if (!free() || between(from, here) < kFar || arrivals_++ >= kTries) return;
    std::erase_if(tried_, [&](const auto& tried) {
        const Route::Stop& stop = route_->stops[tried.second];
        return stop.map == get(app_, place::map) &&
               between(here, {stop.x * kCell, stop.y * kCell}) < kNear;
    });
}

/// Sometimes goes to a nearby cell first, because real players don't take the shortest path to the
/// exact cell.
void Wanderer::come_aslant(const PlayStep& step) {
    constexpr int kOften = 3, kFar = 3;
    if (step.words.size() != 3 || lot(kOften)) return;
    const int x = std::atoi(step.words[1].c_str()) + lot(2 * kFar + 1) - kFar;
    const int y = std::atoi(step.words[2].c_str()) + lot(2 * kFar + 1) - kFar;
    if (x >= 0 && y >= 0 && can_reach(x, y)) attempt("go " + cell_of(x, y));
    read_on();
}

/// Whether the party can't reach any place where the quest could continue.
bool Wanderer::is_lost() {
    const Standing now = story();
    int least = std::numeric_limits<int>::max();
    for (const Route::Stop& stop : route_->stops)
        if (stop.free) least = std::min(least, away(now, stop));
    const int map = get(app_, place::map);
    return free() && std::ranges::none_of(route_->stops, [&](const Route::Stop& stop) {
               if (!stop.free || away(now, stop) != least) return false;
               return stop.map == map ? can_reach(stop.x, stop.y)
                                      : !no_way_.contains({hash_of(now, map), stop.map});
           });
}

/// Plays several steps of the route in their original order, which some puzzles need. Returns true
/// if the state of the story has changed.
bool Wanderer::play_in_row() {
    const Standing before = story();
    const int map = get(app_, place::map);
    if (!in_row_.insert(hash_of(before, 2 * map + wanders_)).second) return false;
    const auto first = std::ranges::min_element(route_->stops, {}, [&](const Route::Stop& stop) {
        return stop.free ? away(before, stop) : std::numeric_limits<int>::max();
    });
    constexpr int kMostFailures = 4;
    int failures = 0;
    const bool wandered = std::exchange(wanders_, false);  // no detours meanwhile
    auto i = first - route_->stops.begin();
    // Start at an earlier step if the party can't reach this one. For example, rooms connected by a
    // lever have to be crossed in the original order.
    const auto opens = [&](const Route::Stop& stop) {
        return stop.free && stop.map == map && can_reach(stop.x, stop.y);
    };
    if (first->map == map) {
        while (i > 0 && !opens(route_->stops[i])) --i;
        if (!opens(route_->stops[i])) i = first - route_->stops.begin();
    }
    for (; i < std::ssize(route_->stops); ++i) {
        if (over() || late() || failures > kMostFailures) break;
        play(static_cast<int>(i));
        failures = next_ < 0 ? failures + 1 : 0;
    }
    wanders_ = wandered;
    return over() || story() != before;
}

/// Gets off a platform that moves back and forth, at the right moment.
bool Wanderer::step_off() {
    constexpr int kBoards = 5, kTries = 24;
    constexpr std::array kWays{"right", "up", "left", "down"};
    const auto stands = [&] { return mov_flo_dis_chk(app_, app_.plyIdx) < 0 && can_walk(); };
    if (boards_ >= kBoards || stands()) return false;
    ++boards_;
    for (int i = 0; i < kTries && free() && !stands(); ++i) {
        attempt("wait 45");
        attempt(std::string("steer ") + kWays[i % 4] + " 30");
    }
    tried_.clear();
    return can_walk();
}

/// Looks for a way to continue by following the game's own hints: goes to the current goal, talks
/// to the characters with a speech balloon, and then to everyone else.
bool Wanderer::search() {
    if (step_off()) return true;
    const Standing before = story();
    const auto changed = [&] {
        read_on();
        return over() || story() != before;
    };
    // The menu doesn't show goals for side quests.
    const bool request = route_->last.words.size() > 1 && route_->last.words[1].starts_with("B[");
    const int goal = request ? -1 : get(app_, place::next_destination);
    if (goal >= 0 && get(app_, place::map) != SYSDAT::map_escape_tbl[goal].map) {
        attempt("travel " + std::to_string(SYSDAT::map_escape_tbl[goal].map));
        if (changed()) return true;
    }
    const int map = get(app_, place::map);
    for (const bool marked : {true, true, true, false}) {  // several times, with different answers
        // Leave the map and return, which resets puzzles with pushed or lit objects.
        if (!marked && map != 0 && left_.insert(hash_of(before, map)).second) {
            attempt("travel 0");
            read_on();
            const bool outside = get(app_, place::map) != map;
            if (outside) attempt("travel " + std::to_string(map));
            if (outside || changed()) {
                read_on();
                tried_.clear();
                return true;
            }
        }
        std::vector<std::string> people;
        each_name("person", [&](const std::string& name, int num) {
            if (num <= 0 || num >= kFieldCharacters || !is_there(app_, num)) return;
            const int event = app_.gchr_eve[num];
            const bool balloon = event > 0 && get(app_, place::event_balloons[event - 1]) != 0;
            if (balloon == marked) people.push_back(name);
        });
        std::ranges::shuffle(people, chance_);
        for (const std::string& name : people) {
            if (!is_here(name)) continue;
            const Dot at = place_of(app_, numbered(name, "person"));
            constexpr int kCounter = 2;
            if (!can_reach(at.x / kCell, at.y / kCell) &&
                !can_reach(at.x / kCell, at.y / kCell + kCounter))
                continue;
            attempt("talk " + name);
            const std::ptrdiff_t told = std::ssize(tale_.steps);
            if (changed()) return true;
            if (get(app_, place::map) != map || late()) return false;
            // An answer may have reset a puzzle, so allow playing its steps again.
            constexpr int kAgain = 12;
            const bool answered =
                std::any_of(tale_.steps.begin() + told, tale_.steps.end(),
                            [](const std::string& step) { return step.starts_with("answer "); });
            if (marked || !answered || begins_again_ >= kAgain) continue;
            ++begins_again_;
            in_row_.clear();
            return true;
        }
    }
    return press_on();
}

/// Walks in every direction to see where it leads. Needed on ice and in places where dialogue
/// interrupts the party, because pathfinding doesn't work there.
bool Wanderer::press_on() {
    constexpr int kTries = 4, kFar = 15 * kCell;
    if (presses_++ >= kTries) return false;
    if (presses_ == 1) {  // first try all steps again, because more may be in reach by now
        tried_.clear();
        return true;
    }
    const Standing now = story();
    const int map = get(app_, place::map);
    const auto& next = *std::ranges::min_element(route_->stops, {}, [&](const Route::Stop& stop) {
        return stop.free && stop.map == map ? away(now, stop) : std::numeric_limits<int>::max();
    });
    if (next.map == map) attempt("go " + cell_of(next.x, next.y));  // as close as possible
    const Dot from = place_of(app_, app_.plyIdx);
    for (const char* way : {"right", "up", "left", "down"}) {
        attempt(std::string("steer ") + way + " 250");
        read_on();
        if (!free() || between(from, place_of(app_, app_.plyIdx)) < kFar) continue;
        tried_.clear();
        return true;
    }
    return false;
}

Wanderer::Tale Wanderer::wander(const Route& route, const std::vector<std::string>& begin,
                                int detours, unsigned seed) {
    chance_.seed(seed);
    answered_.clear();
    menu.hands.belong_to(seed);
    route_ = &route;
    for (const std::string& step : begin) attempt(step.starts_with("try ") ? step.substr(4) : step);
    read_on();
    std::size_t stuck = tale_.steps.size();
    tale_.goal = goal();
    tale_.cell = cell();
    while (!over() && !late()) {
        // Spread the detours over the remaining route.
        constexpr int kOften = 2;
        const int ahead = static_cast<int>(route.stops.size()) - std::max(0, next_);
        wanders_ = detours > 0;
        if (free() && wanders_ && lot(std::max(kOften, ahead / detours)) == 0) {
            --detours;
            tale_.detours.push_back(tale_.steps.size());
            detour();
            read_on();
            tale_.detours.push_back(tale_.steps.size());
            look_for_faults();
            tried_.clear();
        } else if (const int next = next_stop(); next >= 0) {
            play(next);
        } else if (!play_in_row() && !search()) {
            break;
        }
        if (!wanders_) continue;
        stuck = tale_.steps.size();
        tale_.goal = goal();
        tale_.cell = cell();
    }
    tale_.ended = over();
    if (tale_.ended) read_on();
    tale_.pages = lines_of(said_.str());
    if (tale_.ended) {
        look_for_way_out();
        return std::move(tale_);
    }
    tale_.lost = is_lost();
    if (late()) tale_.why = "the play took too long; " + tale_.why;
    tale_.steps.resize(stuck);
    return std::move(tale_);
}

// Detours.

void Wanderer::detour() {
    struct Kind {
        int weight;
        void (Wanderer::*go)();
    };
    constexpr Kind kKinds[] = {
        {4, &Wanderer::meet_somebody},   {4, &Wanderer::take_a_door},
        {3, &Wanderer::stroll},          {3, &Wanderer::push_about},
        {9, &Wanderer::run_ahead},       {4, &Wanderer::do_later_errand},
        {3, &Wanderer::warp_away},       {3, &Wanderer::open_something},
        {3, &Wanderer::come_from_aside}, {4, &Wanderer::push_something},
    };
    int sum = 0;
    for (const Kind& kind : kKinds) sum += kind.weight;
    int left = lot(sum);
    for (const Kind& kind : kKinds) {
        left -= kind.weight;
        if (left < 0) return (this->*kind.go)();
    }
}

void Wanderer::meet_somebody() {
    std::vector<std::string> people;
    each_name("person", [&](const std::string& name, int num) {
        if (num > 0 && num < kFieldCharacters && is_there(app_, num)) people.push_back(name);
    });
    constexpr int kTries = 4;
    for (int i = 0; i < kTries && !people.empty(); ++i) {
        const std::string& name = people[lot(static_cast<int>(people.size()))];
        const int num = numbered(name, "person");
        if (!doors_to(app_, place_of(app_, num), num)) continue;
        attempt("talk " + name);
        return;
    }
}

void Wanderer::take_a_door() {
    std::vector<int> doors;
    for (int door = 0; door < app_.worp_chr_cnt; ++door) {
        if (app_.worp_flg[door] != 0 && doors_to(app_, {}, kTappedWarp + door))
            doors.push_back(door);
    }
    if (doors.empty()) return;
    // Usually choose one of the three nearest doors.
    const Dot here = place_of(app_, app_.plyIdx);
    const auto far = [&](int door) {
        return between(here, {app_.worp_x[door], app_.worp_y[door]});
    };
    std::ranges::sort(doors, {}, far);
    const int some = std::min<int>(lot(3) ? 3 : 100, static_cast<int>(doors.size()));
    const int door = doors[lot(some)];
    attempt("through " + cell_of(app_.worp_x[door] / kCell, app_.worp_y[door] / kCell));
}

void Wanderer::stroll() {
    constexpr int kTries = 20, kFar = 12;
    const Dot here = place_of(app_, app_.plyIdx);
    for (int i = 0; i < kTries; ++i) {
        const int x = here.x / kCell + lot(2 * kFar + 1) - kFar;
        const int y = here.y / kCell + lot(2 * kFar + 1) - kFar;
        if (x < 0 || y < 0 || !doors_to(app_, {x * kCell, y * kCell}, kTappedGround)) continue;
        attempt("go " + cell_of(x, y));
        return;
    }
}

void Wanderer::push_about() {
    constexpr std::array kWays{"right", "up", "left", "down"};
    for (int i = 1 + lot(3); i > 0 && free(); --i)
        attempt(std::string("steer ") + kWays[lot(4)] + " " + std::to_string(10 + lot(150)));
}

/// Goes to a random position near the place where a scene starts.
void Wanderer::come_by(const Route::Stop& scene) {
    constexpr int kAround = 8 * kCell;
    const std::vector<std::string>& words = scene.step.words;
    if (words.size() != 3 || scene.map != get(app_, place::map)) return;
    const Dot there{std::atoi(words[1].c_str()) * kCell, std::atoi(words[2].c_str()) * kCell};
    if (!can_reach(there.x / kCell, there.y / kCell)) return;
    std::vector<Dot> around;
    std::ranges::copy_if(ground_, std::back_inserter(around), [&](Dot at) {
        return at.x % kCell == 0 && at.y % kCell == 0 && between(at, there) <= kAround;
    });
    if (around.empty()) return;
    const Dot at = around[lot(static_cast<int>(around.size()))];
    attempt("go " + cell_of(at.x / kCell, at.y / kCell));
}

/// Returns the index of the next step that advances a chapter, if the party only has to walk
/// somewhere for it; otherwise -1.
int Wanderer::next_scene() const {
    const Standing now = story();
    for (int i = std::max(0, next_); i + 1 < std::ssize(route_->stops); ++i) {
        const Route::Stop& stop = route_->stops[i];
        if (away(now, stop) != 0) return -1;
        const int away_then = away(now, route_->stops[i + 1]);
        if (away_then == 0) continue;
        return stop.step.words[0] == "go" && away_then >= kChapter ? i : -1;
    }
    return -1;
}

/// Pushes a nearby stone, sack or cart from random sides.
void Wanderer::push_something() {
    constexpr int kFar = 15 * kCell;
    constexpr std::array<std::pair<const char*, Dot>, 4> kWays{
        {{"right", {-1, 0}}, {"up", {0, 1}}, {"left", {1, 0}}, {"down", {0, -1}}}};
    std::vector<int> blocks;
    for (int num = 1; num < app_.eveChrCnt; ++num) {
        const bool near = between(place_of(app_, app_.plyIdx), place_of(app_, num)) < kFar;
        if (app_.gchr_char_type[num] == kind::push_block && is_there(app_, num) && near)
            blocks.push_back(num);
    }
    if (blocks.empty()) return push_about();
    const int block = blocks[lot(static_cast<int>(blocks.size()))];
    for (int pushes = 1 + lot(3); pushes > 0 && free(); --pushes) {
        const auto& [way, side] = kWays[lot(4)];
        const Dot at = place_of(app_, block);
        const int x = at.x / kCell + side.x, y = at.y / kCell + side.y;
        if (!doors_to(app_, {x * kCell, y * kCell}, kTappedGround)) continue;
        if (!attempt("go " + cell_of(x, y)) || !free()) continue;
        attempt("steer " + std::string(way) + " " + std::to_string(lot(2) ? 30 : 30 + lot(250)));
    }
}

/// Goes directly to the place of a later step, skipping the steps in between.
void Wanderer::run_ahead() {
    const int from = std::max(0, next_), count = static_cast<int>(route_->stops.size());
    constexpr int kFar = 12;
    const int scene = next_scene();
    const int to = std::min(count - 1, std::max(from, scene) + 1 + lot(kFar));
    const Route::Stop& stop = route_->stops[to];
    if (stop.map == get(app_, place::map)) {
        if (scene >= 0 && lot(3)) {
            come_by(route_->stops[scene]);
        } else if (lot(2)) {
            stroll();
        }
        if (!free()) return;
        const Standing before = story();
        way_.clear();
        const bool there = attempt("go " + cell_of(stop.x, stop.y));
        if (there && free() && scene >= 0 && to > scene + 1 && story() == before)
            look_for_missed_scene(route_->stops[scene], stop);
    } else {
        attempt("travel " + std::to_string(stop.map));
    }
}

void Wanderer::do_later_errand() {
    const int from = std::max(0, next_), count = static_cast<int>(route_->stops.size());
    constexpr int kFar = 16;
    for (int i = from + 1 + lot(kFar); i < count; ++i) {
        const Route::Stop& stop = route_->stops[i];
        if (stop.step.words[0] != "talk" && stop.step.words[0] != "go") continue;
        if (stop.map != get(app_, place::map)) continue;
        attempt(stop.step);
        return;
    }
}

/// Returns the places to which the party can warp now.
std::vector<int> Wanderer::open_places() const {
    std::vector<int> places;
    if (ChkUseMapWorp(app_) != Warp::allowed) return places;
    for (const WorldPlace& place : GetWorldMapPlace(app_)) {
        if (!place.heading() && !IsTeniLockMap(app_, place.destination))
            places.push_back(place.destination);
    }
    return places;
}

void Wanderer::warp_away() {
    constexpr int kWalks = 4;
    const std::vector<int> places = open_places();
    if (places.empty() || lot(kWalks) == 0) {
        attempt("travel 0");
        return;
    }
    attempt("warp " + std::to_string(places[lot(static_cast<int>(places.size()))]));
}

void Wanderer::open_something() {
    if (is_here("宿屋") && lot(2)) {
        attempt("rest");
        return;
    }
    constexpr std::array kKeys{"m", "l", "p", "p", "b"};
    attempt(std::string("key ") + kKeys[lot(kKeys.size())]);
    attempt("wait 60");
    // Close the message that appears if this screen isn't available yet.
    if (app_.dialogFlg) attempt("key enter");
    if (XdGUI::Bridge::IsActive(app_)) attempt("back field");
}

/// If the next step talks to a character, approaches that character from a random side.
void Wanderer::come_from_aside() {
    if (next_ < 0 || next_ >= std::ssize(route_->stops)) return;
    const PlayStep& step = route_->stops[next_].step;
    if (step.words[0] != "talk" || step.words.size() != 2 || !is_here(step.words[1]))
        return stroll();
    const Dot there = place_of(app_, numbered(step.words[1], "person"));
    constexpr std::array<Dot, 4> kSides{{{1, 0}, {0, -1}, {-1, 0}, {0, 1}}};
    const Dot side = kSides[lot(4)];
    attempt("go " + cell_of(there.x / kCell + side.x, there.y / kCell + side.y));
    if (free()) attempt(step);
}

// Checks that report faults

/// Reports a fault if the party could walk past the place of a required scene without starting it,
/// on its way to the place of a later step.
void Wanderer::look_for_missed_scene(const Route::Stop& scene, const Route::Stop& later) {
    constexpr int kBeside = 5 * kCell;
    const std::vector<std::string>& words = scene.step.words;
    if (words.size() != 3 || scene.map != later.map) return;
    const Dot there{std::atoi(words[1].c_str()) * kCell, std::atoi(words[2].c_str()) * kCell};
    if (std::ranges::any_of(way_, [&](Dot at) { return between(at, there) <= kBeside; }))
        tell_fault("the party can avoid the scene at " + words[1] + " " + words[2] + " of map " +
                   std::to_string(scene.map) + " on its way to " + cell_of(later.x, later.y));
}

/// Called when the story has progressed. Reports a fault if the goal shown in the menu was a
/// different place. Ignores the areas between places, which have names of their own.
void Wanderer::look_at_goal(const std::string& aim, int before) {
    const int now = get(app_, place::place_name);
    const auto is_aim = [&](int place) {
        const std::string name = GetPlaceName(app_, place, 0);
        return !name.empty() && aim.ends_with(name);
    };
    if (before == 0 || now == 0 || is_aim(before) || is_aim(now)) return;
    for (int place = 1; place < GDAT::map_str_sub.size(); ++place)
        if (is_aim(place))
            return tell_fault("the story continued at " + GetPlaceName(app_, before, 0) +
                              ", but the menu had named another goal, " + aim);
}

void Wanderer::look_for_faults() {
    constexpr const char* kMoment = "wait 200";  // the party may be on a moving platform or belt
    if (free() && !can_walk()) attempt(kMoment);
    if (!free()) return;
    if (!can_walk()) tell_fault("the party can't walk anywhere");
    look_for_doubles();
}

bool Wanderer::can_walk() {
    const Dot here = place_of(app_, app_.plyIdx);
    const std::vector<Dot> ground = ground_through_doors(app_);
    return std::ranges::any_of(ground, [&](Dot at) { return between(at, here) > kCell; });
}

/// Reports a fault if a party member appears twice: in the party and as a character on the map, or
/// twice on the map. In the content, the second one is called ラウル2, for example.
void Wanderer::look_for_doubles() {
    constexpr int kFirstFriend = 2, kLastFriend = 7, kSitting = 97, kStargazing = 109;
    std::map<std::string, std::string> seen;
    const auto is_friend = [&](const std::string& name) {
        for (int one = 0; one < kCharacters; ++one)
            if (get_chr_name(app_, one) == name) return true;
        return false;
    };
    const auto note = [&](const std::string& name, int num) {
        const int look = app_.gchr_image_num[num];
        const bool stands = look >= kFirstFriend && look <= kLastFriend;
        const std::string who = name.substr(0, name.find_first_of("0123456789"));
        if (!stands && (look < kSitting || look >= kStargazing)) return;
        if (!is_friend(who)) return;
        std::string& before = seen[who];
        if (!before.empty())
            tell_fault("the same person is on the map twice: " + before + " and " + name);
        before = name;
    };
    note(std::string(get_chr_name(app_, GetCharaID(app_, 0))), app_.plyIdx);
    each_name("person", [&](const std::string& name, int num) {
        if (num > 0 && num < kFieldCharacters && num != app_.plyIdx && is_there(app_, num))
            note(name, num);
    });
}

/// Reports a fault if the party can only leave the place where a quest ends by warping, unless the
/// story continues there.
void Wanderer::look_for_way_out() {
    const int map = get(app_, place::map), goal = get(app_, place::next_destination);
    if (!free() || map == 0 || ChkUseMapWorp(app_) != Warp::allowed) return;
    if (goal >= 0 && SYSDAT::map_escape_tbl[goal].map == map) return;
    for (int door = 0; door < app_.worp_chr_cnt; ++door) {
        if (app_.worp_flg[door] != 0 && doors_to(app_, {}, kTappedWarp + door)) return;
    }
    tell_fault("the quest ends in a place that the party can only leave by warping");
}

void Wanderer::tell_fault(const std::string& fault) {
    if (seen_faults_.insert(fault).second)
        tale_.faults.push_back({fault, cell(), tale_.steps.size()});
}

}  // namespace seirinki

#include "workshop/wanderer.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <functional>
#include <iterator>
#include <span>
#include <stdexcept>
#include <utility>

#include "data/engine/world.h"
#include "features/world_map.h"
#include "field/actors/bodies.h"
#include "field/actors/tap_walk.h"
#include "party/names.h"
#include "runtime/machine.h"
#include "script/choices.h"
#include "state/game_system.h"
#include "state/phase.h"
#include "state/save_map.h"
#include "ui/framework/bridge.h"
#include "workshop/play_names.h"
#include "workshop/play_way.h"

namespace seirinki {
namespace {

struct Stretch {
    int first, last;
};
/// Values of the story and of the present visit; flags of the story and its quests.
constexpr Stretch kValues[] = {{1, 11}, {45, 47}, {52, 59}, {60, 235}, {371, 399}};
constexpr Stretch kFlags[] = {{7, 27}, {29, 568}};

/// The story's own counters weigh more than how far a riddle has come.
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

Wanderer::Wanderer(rt::Machine& machine, GameLib& app, std::filesystem::path names,
                   const PlayNames& values)
    : PlayGame(machine, app, std::move(names)), values_(values) {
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
    Route route;
    hasty = false;
    for (PlayStep& step : steps) {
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
    const int before = get(app_, place::map), aim = get(app_, place::next_destination);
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
        return false;
    }
}

/// The route's last step waits for a value that only rises.
bool Wanderer::over() const {
    if (app_.gamPha == kPhaseStaffRoll) return true;
    const std::vector<std::string>& last = route_->stops.back().step.words;
    const std::size_t equals = last.size() > 1 ? last[1].find('=') : std::string::npos;
    if (last[0] != "until" || equals == std::string::npos)
        return next_ >= std::ssize(route_->stops);
    return values_.value(last[1].substr(0, equals)).value_or(0) >=
           std::atoi(last[1].substr(equals + 1).c_str());
}

bool Wanderer::late() const {
    constexpr std::int64_t kLongest = 90 * kMinute;
    return machine_.scene.clock.frame - begun_ > kLongest;
}

int Wanderer::away(const Standing& now, const Route::Stop& stop) const {
    int sum = 0;
    for (const std::size_t i : route_->moves) {
        if (now[i] != stop.story[i]) sum += i < kChapters ? kChapter : kElement;
    }
    return sum;
}

void Wanderer::read_on() {
    constexpr int kMost = 40;
    for (int i = 0; i < kMost; ++i) {
        if (!attempt("skip")) return;
        if (battle()) {
            attempt("win");
        } else if (asked()) {
            const int answers = answer_count(app_);
            attempt("answer " + std::to_string(1 + lot(std::max(1, answers))));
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

/// On this map, as far as one can tell without going.
bool Wanderer::can_reach(int x, int y) {
    const Dot here = place_of(app_, app_.plyIdx);
    const auto holds = [&](Dot there) {
        return std::ranges::any_of(ground_, [&](Dot at) { return between(at, there) <= kCell; });
    };
    const std::size_t moment = hash_of(story(), get(app_, place::map));
    if (std::exchange(ground_of_, moment) != moment || !holds(here))
        ground_ = ground_through_doors(app_);
    return holds({x * kCell, y * kCell});
}

bool Wanderer::go_to(const Route::Stop& stop) {
    const Dot at = place_of(app_, app_.plyIdx);
    if (get(app_, place::map) != stop.map)
        return attempt("visit " + std::to_string(stop.map) + " " + cell_of(stop.x, stop.y));
    if (between(at, {stop.x * kCell, stop.y * kCell}) < kCell) return true;
    if (!can_reach(stop.x, stop.y)) return false;
    return attempt("go " + cell_of(stop.x, stop.y));
}

/// A step of the route, from where it belongs.
void Wanderer::play(int i) {
    const Route::Stop& stop = route_->stops[i];
    const std::string& what = stop.step.words[0];
    const bool follows = std::exchange(next_, i + 1) == i;
    if (!follows && free() && (!go_to(stop) || !free())) {  // something has begun on the way
        next_ = -1;
        return read_on();
    }
    if (what == "until" || what == "reload" || what == "print") return;
    if (what == "answer" && wanders_) {
        constexpr int kErrs = 6;
        attempt("skip");
        if (asked() && lot(kErrs) == 0) {
            attempt("answer " + std::to_string(1 + lot(answer_count(app_))));
            return;
        }
    }
    if (attempt(stop.step)) return;
    next_ = -1;
    read_on();
}

/// What the game itself shows: the goal's place, and whoever has a balloon; then everybody.
bool Wanderer::search() {
    const Standing before = story();
    const auto changed = [&] {
        read_on();
        return over() || story() != before;
    };
    const int goal = get(app_, place::next_destination);
    if (goal >= 0 && get(app_, place::map) != SYSDAT::map_escape_tbl[goal].map) {
        attempt("travel " + std::to_string(SYSDAT::map_escape_tbl[goal].map));
        if (changed()) return true;
    }
    const int map = get(app_, place::map);
    for (const bool marked : {true, false}) {
        // What was pushed or lit stands as before for who comes in again.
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
        for (const std::string& name : people) {
            if (!is_here(name)) continue;
            const Dot at = place_of(app_, numbered(name, "person"));
            constexpr int kCounter = 2;
            if (!can_reach(at.x / kCell, at.y / kCell) &&
                !can_reach(at.x / kCell, at.y / kCell + kCounter))
                continue;
            attempt("talk " + name);
            if (changed()) return true;
            if (get(app_, place::map) != map || late()) return false;
        }
    }
    return false;
}

Wanderer::Tale Wanderer::wander(const Route& route, const std::vector<std::string>& begin,
                                int detours, unsigned seed) {
    chance_.seed(seed);
    route_ = &route;
    for (const std::string& step : begin) attempt(step.starts_with("try ") ? step.substr(4) : step);
    read_on();
    std::size_t stuck = tale_.steps.size();
    while (!over() && !late()) {
        // Spread over the way; where it comes to its end, the last ones.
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
        } else if (!search()) {
            break;
        }
        if (wanders_) stuck = tale_.steps.size();
    }
    tale_.ended = over();
    if (tale_.ended) read_on();
    tale_.pages = lines_of(said_.str());
    if (tale_.ended) {
        look_for_way_out();
        return std::move(tale_);
    }
    if (late()) tale_.why = "too much time has passed; " + tale_.why;
    tale_.goal = goal();
    tale_.cell = cell();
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
        {6, &Wanderer::run_ahead},       {4, &Wanderer::do_later_errand},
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
    // Most often one that is near.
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

/// The step with which the story goes on, if that is a walk; else -1.
int Wanderer::next_scene() const {
    const Standing now = story();
    for (int i = std::max(0, next_); i + 1 < std::ssize(route_->stops); ++i) {
        const Route::Stop& stop = route_->stops[i];
        if (away(now, stop) != 0) return -1;
        if (away(now, route_->stops[i + 1]) != 0) return stop.step.words[0] == "go" ? i : -1;
    }
    return -1;
}

/// Stones, sacks and carts that are near, from any side and as far as they go.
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

/// To where the route will come later, past whatever should happen before.
void Wanderer::run_ahead() {
    const int from = std::max(0, next_), count = static_cast<int>(route_->stops.size());
    constexpr int kFar = 12;
    const int scene = next_scene();
    const int to = std::min(count - 1, std::max(from, scene) + 1 + lot(kFar));
    const Route::Stop& stop = route_->stops[to];
    if (stop.map == get(app_, place::map)) {
        if (lot(2)) stroll();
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

void Wanderer::warp_away() {
    std::vector<int> places;
    if (ChkUseMapWorp(app_) == Warp::allowed) {
        for (const WorldPlace& place : GetWorldMapPlace(app_)) {
            if (!place.heading() && !IsTeniLockMap(app_, place.destination))
                places.push_back(place.destination);
        }
    }
    if (places.empty() || lot(4) == 0) {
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
    if (XdGUI::Bridge::IsActive(app_)) attempt("back field");
}

/// Whoever is spoken to next is met from any side.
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

// Faults.

/// A scene lies beside the way to where it is needed.
void Wanderer::look_for_missed_scene(const Route::Stop& scene, const Route::Stop& later) {
    constexpr int kBeside = 5 * kCell;
    const std::vector<std::string>& words = scene.step.words;
    if (words.size() != 3 || scene.map != later.map) return;
    const Dot there{std::atoi(words[1].c_str()) * kCell, std::atoi(words[2].c_str()) * kCell};
    if (std::ranges::any_of(way_, [&](Dot at) { return between(at, there) <= kBeside; }))
        tell_fault("one can walk past the scene at " + words[1] + " " + words[2] + " of map " +
                   std::to_string(scene.map) + " to " + cell_of(later.x, later.y));
}

/// The story has gone on: had the menu named this place?
void Wanderer::look_at_goal(int aim, int before) {
    const int now = get(app_, place::map);
    if (aim < 0) return tell_fault("the story goes on, and the menu names no place");
    const int there = SYSDAT::map_escape_tbl[aim].map;
    if (there == before || there == now || now == 0 || before == 0) return;
    tell_fault("the story goes on on map " + std::to_string(before) + ", and the menu names map " +
               std::to_string(there));
}

void Wanderer::look_for_faults() {
    if (!free()) return;
    const Dot here = place_of(app_, app_.plyIdx);
    bool moves = false;
    for (int y = -2; y <= 2; ++y) {
        for (int x = -2; x <= 2; ++x) {
            const Dot there{(here.x / kCell + x) * kCell, (here.y / kCell + y) * kCell};
            if (between(here, there) < kCell || there.x < 0 || there.y < 0) continue;
            moves = moves || doors_to(app_, there, kTappedGround).has_value();
        }
    }
    if (!moves) tell_fault("the party can't walk anywhere");
    look_for_doubles();
}

/// Whoever leads the party or stands about is there once; pictures come in sets of six friends.
void Wanderer::look_for_doubles() {
    constexpr int kFriends = 6, kStanding = 2, kSitting = 97, kStargazing = 109;
    std::array<int, kFriends> seen{};
    for (int num = 0; num < app_.eveChrCnt; ++num) {
        const int look = app_.gchr_image_num[num];
        if (!is_there(app_, num) || app_.gchr_char_type[num] == kind::ghost) continue;
        const bool stands = look >= kStanding && look < kStanding + kFriends;
        const bool rests = look >= kSitting && look < kStargazing;
        if (stands) ++seen[look - kStanding];
        if (rests) ++seen[(look - kSitting) % kFriends];
    }
    for (int one = 0; one < kFriends; ++one) {
        if (seen[one] > 1)
            tell_fault(std::string(get_chr_name(app_, one)) + " is there " +
                       std::to_string(seen[one]) + " times");
    }
}

/// A quest may not leave the party where only a warp leads away.
void Wanderer::look_for_way_out() {
    if (!free() || get(app_, place::map) == 0) return;
    for (int door = 0; door < app_.worp_chr_cnt; ++door) {
        if (app_.worp_flg[door] != 0 && doors_to(app_, {}, kTappedWarp + door)) return;
    }
    tell_fault("the quest ends where no door can be reached");
}

void Wanderer::tell_fault(const std::string& fault) {
    if (seen_faults_.insert(fault).second)
        tale_.faults.push_back({fault, cell(), tale_.steps.size()});
}

}  // namespace seirinki

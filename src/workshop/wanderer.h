#pragma once

#include <cstdint>
#include <map>
#include <random>
#include <set>
#include <sstream>
#include <string>
#include <utility>
#include <vector>

#include "workshop/play_game.h"
#include "workshop/play_script.h"

namespace seirinki {
class PlayNames;

/// How the story stands at a moment: what its scenes have changed, and nothing that merely passes.
using Standing = std::vector<std::int16_t>;

/// A quest as its play file plays it: where each step began, and how the story stood there.
struct Route {
    struct Stop {
        PlayStep step;
        int map = 0, x = 0, y = 0;
        bool free = false;  ///< one could have gone elsewhere
        Standing story{};
    };
    std::vector<Stop> stops{};
    PlayStep last;                     ///< waits for the quest's end
    std::vector<std::size_t> moves{};  ///< the elements that change on the way
    std::vector<std::string> pages{};  ///< all that is said, in order

    /// Another way for whoever has answered otherwise.
    void add(Route other);
};

/// Plays a quest as people do who look around: leaves the way, does the last thing first, answers
/// anything, and finds on from wherever that leads, without saving or loading.
class Wanderer : public PlayGame {
  public:
    Wanderer(rt::Machine& machine, GameLib& app, std::filesystem::path names, Hand hand,
             const PlayNames& values);

    /// Plays the steps one after the other. Throws where they don't lead on.
    Route learn(std::vector<PlayStep> steps);

    struct Fault {
        std::string what, cell;
        std::size_t steps;  ///< after how many
    };
    struct Tale {
        bool ended = false;                ///< the quest has come to its end
        bool lost = false;                 ///< nor does a way lead to where it goes on
        std::vector<std::string> steps;    ///< up to where nothing led on, or to the end
        std::vector<std::size_t> detours;  ///< the steps with which each begins, and its end
        std::vector<Fault> faults;         ///< what was wrong though it went on
        std::vector<std::string> pages;    ///< all that was said
        std::string goal, cell, why;       ///< of the moment in which nothing led on
    };
    /// Does `begin` first, then so many detours on the way to the quest's end.
    Tale wander(const Route& route, const std::vector<std::string>& begin, int detours,
                unsigned seed);

  private:
    bool attempt(const std::string& step);
    bool attempt(const PlayStep& step);
    int lot(int sides) { return static_cast<int>(chance_() % static_cast<unsigned>(sides)); }
    Standing story() const;
    bool reached(const PlayStep& last) const;
    bool over() const;
    bool late() const;
    int away(const Standing& now, const Route::Stop& stop) const;

    int any_answer();
    void read_on();
    bool chase();
    /// The next step of the route that fits how things stand, -1 when all have been tried.
    int next_stop();
    bool go_to(const Route::Stop& stop);
    bool can_reach(int x, int y);
    bool warp_to(int map);
    std::vector<int> open_places() const;
    void play(int stop);
    void look_again(Dot from);
    bool is_lost();
    bool play_in_row();
    bool step_off();
    bool search();
    bool press_on();
    void look_for_faults();
    bool can_walk();
    void look_for_doubles();
    void look_at_goal(const std::string& aim, int before);
    void look_for_missed_scene(const Route::Stop& scene, const Route::Stop& later);
    int next_scene() const;
    void look_for_way_out();
    void tell_fault(const std::string& fault);

    void detour();
    void meet_somebody();
    void take_a_door();
    void stroll();
    void push_about();
    void push_something();
    void run_ahead();
    void do_later_errand();
    void warp_away();
    void open_something();
    void come_from_aside();
    void come_aslant(const PlayStep& step);
    void come_by(const Route::Stop& scene);

    const PlayNames& values_;
    std::ostringstream said_, printed_;
    std::mt19937 chance_;
    const Route* route_ = nullptr;
    Tale tale_;
    int next_ = 0;  ///< the stop that comes now, -1 when the way was left
    bool wanders_ = false;
    int boards_ = 0, begins_again_ = 0, presses_ = 0, arrivals_ = 0;
    std::vector<Dot> way_;     ///< walked since it was last looked at
    std::vector<Dot> ground_;  ///< in reach when the story stood as `ground_of_` says
    std::size_t ground_of_ = 0;
    std::set<std::pair<std::size_t, int>> tried_;
    std::map<std::string, int> answered_;  ///< the last answer to each question
    std::set<std::pair<std::size_t, int>> no_way_;  ///< from a moment to a map
    std::set<std::size_t> in_row_;
    std::set<std::size_t> left_;  ///< moments in which the map was left and entered again
    std::set<std::string> seen_faults_;
    std::int64_t begun_ = 0;
};

}  // namespace seirinki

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

/// The state of the story: the values and flags that scenes change, without temporary ones.
using Standing = std::vector<std::int16_t>;

/// A quest as played by its play file. Stores the party's position and the state of the story at
/// each step.
struct Route {
    struct Stop {
        PlayStep step;
        int map = 0, x = 0, y = 0;
        bool free = false;  ///< the party could walk freely
        Standing story{};
    };
    std::vector<Stop> stops{};
    PlayStep last;                     ///< the last step, which waits for the end of the quest
    std::vector<std::size_t> moves{};  ///< indices of the values that change during the quest
    std::vector<std::string> pages{};  ///< everything that is said, in order

    /// Adds the route of a play that gives different answers.
    void add(Route other);
};

/// Plays a quest like a player who explores: takes detours, does things out of order and gives
/// random answers, then finds the way back to the quest from there, without saving or loading. This
/// finds dead ends and other faults.
class Wanderer : public PlayGame {
  public:
    Wanderer(rt::Machine& machine, GameLib& app, std::filesystem::path names, Hand hand,
             const PlayNames& values);

    /// Plays the steps in order and records the route. Throws if a step fails.
    Route learn(std::vector<PlayStep> steps);

    struct Fault {
        std::string what, cell;
        std::size_t steps;  ///< number of steps played before the fault
    };
    struct Tale {
        bool ended = false;  ///< the quest was completed
        /// The party is permanently stuck: it can't reach any place where the quest could continue.
        bool lost = false;
        std::vector<std::string> steps;  ///< all steps up to the end, or until the play got stuck
        /// Indices in `steps` at which detours start and end, alternating.
        std::vector<std::size_t> detours;
        std::vector<Fault> faults;       ///< problems that didn't stop the play
        std::vector<std::string> pages;  ///< all dialogue
        /// The goal shown in the menu, the party's position and the last error at the point where
        /// the play got stuck.
        std::string goal, cell, why;
    };
    /// Plays the steps of `begin`, then the quest with this number of detours.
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
    /// Returns the step of the route that best matches the state of the story, except steps that
    /// were already tried in this state. Returns -1 if all have been tried.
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
    int next_ = 0;  ///< index of the route's next step, or -1 after leaving the route
    bool wanders_ = false;
    int boards_ = 0, begins_again_ = 0, presses_ = 0, arrivals_ = 0;
    std::vector<Dot> way_;  ///< the party's path since this was last cleared
    /// The positions that were in reach when the state of the story had the hash `ground_of_`.
    std::vector<Dot> ground_;
    std::size_t ground_of_ = 0;
    std::set<std::pair<std::size_t, int>> tried_;
    std::map<std::string, int> answered_;  ///< the last answer to each question
    /// Hashes of the state, each with a map that couldn't be reached in that state.
    std::set<std::pair<std::size_t, int>> no_way_;
    std::set<std::size_t> in_row_;
    /// Hashes of the states in which the play has already left a map and entered it again.
    std::set<std::size_t> left_;
    std::set<std::string> seen_faults_;
    std::int64_t begun_ = 0;
};

}  // namespace seirinki

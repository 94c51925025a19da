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

/// How the story stands at a moment: the values and flags that its scenes change, without temporary
/// ones.
using Standing = std::vector<std::int16_t>;

/// A quest as its play file plays it: for each step, where the party was and how the story stood.
struct Route {
    struct Stop {
        PlayStep step;
        int map = 0, x = 0, y = 0;
        bool free = false;  ///< the party could have gone elsewhere
        Standing story{};
    };
    std::vector<Stop> stops{};
    PlayStep last;                     ///< the last step, which waits for the quest's end
    std::vector<std::size_t> moves{};  ///< indices of the values that change during the quest
    std::vector<std::string> pages{};  ///< everything that is said, in order

    /// Adds the route of a play that gives other answers.
    void add(Route other);
};

/// Plays a quest like people who look around: takes detours, does later things first, gives any
/// answer, and finds the way on from wherever that leads, without saving or loading.
class Wanderer : public PlayGame {
  public:
    Wanderer(rt::Machine& machine, GameLib& app, std::filesystem::path names, Hand hand,
             const PlayNames& values);

    /// Plays the steps one after the other and notes the route. Throws when a step fails.
    Route learn(std::vector<PlayStep> steps);

    struct Fault {
        std::string what, cell;
        std::size_t steps;  ///< how many steps had been played
    };
    struct Tale {
        bool ended = false;  ///< the quest has come to its end
        /// Stuck for good: no way leads to any place where the quest could go on.
        bool lost = false;
        std::vector<std::string> steps;  ///< all steps up to where nothing led on, or to the end
        /// Indices of the steps with which detours begin and end, in turn.
        std::vector<std::size_t> detours;
        std::vector<Fault> faults;       ///< problems that didn't stop the play
        std::vector<std::string> pages;  ///< everything that was said
        /// What the menu said, where the party stood and the last error when nothing led on.
        std::string goal, cell, why;
    };
    /// Plays the steps of `begin` first, then so many `detours` on the way to the quest's end.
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
    /// The step of the route that best fits how the story stands and hasn't been tried from here;
    /// -1 when all have been.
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
    int next_ = 0;  ///< the route's step that comes next, -1 after leaving the route
    bool wanders_ = false;
    int boards_ = 0, begins_again_ = 0, presses_ = 0, arrivals_ = 0;
    std::vector<Dot> way_;  ///< cells that the party has walked over since this was last cleared
    /// What could be reached when the story stood as the hash `ground_of_` says.
    std::vector<Dot> ground_;
    std::size_t ground_of_ = 0;
    std::set<std::pair<std::size_t, int>> tried_;
    std::map<std::string, int> answered_;  ///< the last answer to each question
    /// How things stood, as a hash, and a map to which no way led then.
    std::set<std::pair<std::size_t, int>> no_way_;
    std::set<std::size_t> in_row_;
    /// How things stood, as hashes, when a map was left and entered again.
    std::set<std::size_t> left_;
    std::set<std::string> seen_faults_;
    std::int64_t begun_ = 0;
};

}  // namespace seirinki

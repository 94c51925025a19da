#pragma once

#include <cstdint>
#include <map>
#include <random>
#include <set>
#include <sstream>
#include <string>
#include <utility>
#include <vector>

#include "devtools/auto_player.h"
#include "devtools/play_script.h"

namespace seirinki {
class GameValues;

/// The state of the story: the values and flags that scenes change, without temporary ones.
using StoryState = std::vector<std::int16_t>;

/// A quest as played by its play file. Stores the party's position and the state of the story at
/// each step.
struct Route {
    struct Waypoint {
        PlayStep step;
        int map = 0, x = 0, y = 0;
        bool can_act = false;  ///< the party could walk freely
        StoryState story{};
    };
    std::vector<Waypoint> waypoints{};
    PlayStep last;  ///< the last step, which waits for the end of the quest
    std::vector<std::size_t>
        changing_values{};             ///< indices of the values that change during the quest
    std::vector<std::string> pages{};  ///< everything that is said, in order

    /// Adds the route of a play that gives different answers.
    void add(Route other);
};

/// Plays a quest like a player who explores: takes detours, does things out of order and gives
/// random answers, then finds the way back to the quest from there, without saving or loading. This
/// finds dead ends and other faults.
class RandomPlayer : public AutoPlayer {
  public:
    RandomPlayer(rt::Machine& machine, GameLib& app, std::filesystem::path names_folder,
                 InputDevice device, const GameValues& values);

    /// Plays the steps in order and records the route. Throws if a step fails.
    Route record_route(std::vector<PlayStep> steps);

    struct Fault {
        std::string description, position;
        std::size_t step_count;  ///< number of steps played before the fault
    };
    struct Result {
        bool is_completed = false;  ///< the quest was completed
        /// The party is permanently stuck: it can't reach any place where the quest could continue.
        bool is_dead_end = false;
        std::vector<std::string> steps;  ///< all steps up to the end, or until the play got stuck
        /// Indices in `steps` at which detours start and end, alternating.
        std::vector<std::size_t> detours;
        std::vector<Fault> faults;       ///< problems that didn't stop the play
        std::vector<std::string> pages;  ///< all dialogue
        /// The goal shown in the menu, the party's position and the last error at the point where
        /// the play got stuck.
        std::string goal, position, last_error;
    };
    /// Plays the steps of `first_steps`, then the quest with this number of detours.
    Result play_with_detours(const Route& route, const std::vector<std::string>& first_steps,
                             int detours, unsigned seed);

  private:
    bool try_step(const std::string& step);
    bool try_step(const PlayStep& step);
    int random_below(int limit) {
        return static_cast<int>(random_() % static_cast<unsigned>(limit));
    }
    StoryState story_state() const;
    bool is_condition_met(const PlayStep& last) const;
    bool is_finished() const;
    bool is_out_of_time() const;
    int story_distance(const StoryState& current, const Route::Waypoint& waypoint) const;

    int random_answer();
    void finish_dialogue();
    bool chase_character();
    /// Returns the step of the route that best matches the state of the story, except steps that
    /// were already tried in this state. Marks the returned step as tried. Returns -1 if all have
    /// been tried.
    int choose_waypoint();
    bool go_to_waypoint(const Route::Waypoint& waypoint);
    bool can_reach(int x, int y);
    bool warp_near(int map);
    std::vector<int> warp_places() const;
    void play_waypoint(int index);
    bool answer_differently();
    void allow_retries(PixelPosition from);
    bool is_stuck();
    bool play_in_order();
    std::ptrdiff_t first_step_in_order(std::ptrdiff_t best);
    bool leave_platform();
    bool has_progressed(const StoryState& before);
    bool go_to_goal(const StoryState& before);
    bool reset_map(const StoryState& before);
    std::vector<std::string> find_people(bool with_balloon);
    bool can_talk_to_named(const std::string& name);
    enum class SearchResult { progress, interrupted, nothing };
    /// Talks to the people with a speech balloon, or to all others, until the play can continue
    /// (`progress`). Stops with `interrupted` if this has led the party to another map.
    SearchResult talk_to_people(bool with_balloon, const StoryState& before);
    bool search_for_progress();
    bool explore_directions();
    void check_for_faults();
    bool can_walk();
    void check_for_duplicates();
    void check_goal(const std::string& shown_goal, int old_place);
    void check_missed_scene(const Route::Waypoint& scene, const Route::Waypoint& later);
    int next_scene() const;
    void check_exit();
    void report_fault(const std::string& fault);

    bool is_time_for_detour(int detours);
    void record_detour();
    void take_detour();
    void talk_to_somebody();
    void use_random_door();
    void walk_somewhere();
    void walk_blindly();
    void push_block();
    void skip_ahead();
    void play_later_waypoint();
    void leave_area();
    void visit_random_screen();
    void talk_from_random_side();
    void take_indirect_route(const PlayStep& step);
    void pass_near_scene(const Route::Waypoint& scene);

    const GameValues& values_;
    std::ostringstream dialogue_, output_;
    std::mt19937 random_;
    const Route* route_ = nullptr;
    Result result_;
    int next_waypoint_ = 0;  ///< index of the route's next step, or -1 after leaving the route
    bool allows_detours_ = false;
    int platform_tries_ = 0, restarts_ = 0, exploration_tries_ = 0, retries_ = 0;
    std::vector<PixelPosition> path_;  ///< the party's path since this was last cleared
    /// The positions that were in reach when the state of the story had the hash `reachable_hash_`.
    std::vector<PixelPosition> reachable_;
    std::size_t reachable_hash_ = 0;
    std::set<std::pair<std::size_t, int>> tried_waypoints_;
    std::map<std::string, int> last_answers_;  ///< the last answer to each question
    /// Hashes of the state, each with a map that couldn't be reached in that state.
    std::set<std::pair<std::size_t, int>> unreachable_maps_;
    std::set<std::size_t> replayed_states_;
    /// Hashes of the states in which the play has already left a map and entered it again.
    std::set<std::size_t> left_states_;
    std::set<std::string> seen_faults_;
    std::int64_t start_frame_ = 0;
};

}  // namespace seirinki

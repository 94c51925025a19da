#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <optional>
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

/// A cell on the current map.
struct Cell {
    int x, y;
};

/// A quest as played by its play file. Stores the party's position and the state of the story at
/// each step.
struct Route {
    struct Waypoint {
        PlayStep step;
        int map = 0;
        Cell cell{};
        /// The party could walk freely, so a play that has left the route can return to it here.
        bool is_entry_point = false;
        StoryState story{};
    };
    std::vector<Waypoint> waypoints{};
    PlayStep last_step;  ///< waits for the end of the quest
    /// Indices in a `StoryState` of the values that change during the quest.
    std::vector<std::size_t> changing_values{};
    std::vector<std::string> dialogue{};  ///< all lines that are said, in order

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

    struct PlayedStep {
        PlayStep step;
        int detour = 0;  ///< number of the detour to which the step belongs, or 0
        bool has_failed = false;
    };
    struct Fault {
        std::string description, position;
        std::vector<PlayedStep> steps;  ///< all steps that were played before the fault
    };
    struct Result {
        bool is_completed = false;  ///< the quest was completed
        /// The party is permanently stuck: it can't reach any place where the quest could continue.
        bool is_dead_end = false;
        std::vector<PlayedStep> steps;  ///< all steps up to the end, or until the play got stuck
        int detour_count = 0;
        std::vector<Fault> faults;          ///< problems that didn't stop the play
        std::vector<std::string> dialogue;  ///< all lines that were said
        /// The goal shown in the menu, the party's position and the last error at the point where
        /// the play got stuck.
        std::string goal, position, last_error;
    };
    /// Plays the steps of `first_steps`, then the quest with this number of detours.
    Result play_with_detours(const Route& route, const std::vector<PlayStep>& first_steps,
                             int detours, unsigned seed);

  private:
    static constexpr std::array kDirections{"right", "up", "left", "down"};

    /// Runs a step and adds it to the result. Returns false if it fails.
    bool try_step(const PlayStep& step);
    bool try_step(const std::string& step) { return try_step(parse_play_step(step)); }
    bool go_to(Cell cell);
    bool travel_to(int map) { return try_step("travel " + std::to_string(map)); }
    bool steer(const std::string& direction, int frames) {
        return try_step("steer " + direction + " " + std::to_string(frames));
    }

    int random_below(int limit) {
        return static_cast<int>(random_() % static_cast<unsigned>(limit));
    }
    /// Decides at random. Returns true in one of `count` cases.
    bool one_in(int count) { return random_below(count) == 0; }
    bool flip_coin() { return random_below(2) == 1; }
    Cell random_cell_near(Cell cell, int max_offset);

    StoryState story_state() const;
    PixelPosition party_position() const;
    bool is_on_platform() const;
    bool is_finished() const;
    bool is_out_of_time() const;
    /// Returns how much the state of the story differs from that at a step of the route.
    int story_distance(const StoryState& current, const Route::Waypoint& waypoint) const;
    /// Like `story_distance`, but returns the highest number if the step isn't an entry point.
    int entry_distance(const StoryState& current, const Route::Waypoint& waypoint) const;

    int random_answer();
    void finish_dialogue();
    bool chase_character();
    /// Returns the step of the route that best matches the state of the story, except steps that
    /// were already tried in this state. Marks the returned step as tried. Returns none if all have
    /// been tried.
    std::optional<int> choose_waypoint();
    bool go_to_waypoint(const Route::Waypoint& waypoint);
    bool can_reach(Cell cell);
    bool can_reach(const Route::Waypoint& waypoint);
    /// Whether there is a path to exactly this cell. `can_reach` also accepts a neighbouring cell.
    bool has_path_to(Cell cell);
    bool warp_near(int map);
    std::vector<int> warp_places() const;
    bool play_waypoint(int index);
    bool play_freely(const PlayStep& step);
    bool answer_differently();
    void allow_retries(PixelPosition from);
    bool is_stuck();
    bool play_in_order();
    int first_step_in_order(int best);
    bool leave_platform();
    bool has_progressed(const StoryState& before);
    bool go_to_goal(const StoryState& before);
    bool reset_map(const StoryState& before);
    /// A speech balloon over a person shows that a talk with this person continues a quest.
    enum class People { with_balloon, without_balloon };
    std::vector<std::string> find_people(People kind);
    bool can_talk_to_named(const std::string& name);
    enum class SearchResult { progress, interrupted, nothing };
    /// Talks to the people of one kind until the play can continue (`progress`). Stops with
    /// `interrupted` if this has led the party to another map.
    SearchResult talk_to_people(People kind, const StoryState& before);
    bool search_for_progress();
    bool explore_directions();
    void check_for_faults();
    bool can_walk();
    void check_for_duplicate_members();
    void check_goal(const std::string& shown_goal, int old_place);
    void check_missed_scene(const Route::Waypoint& scene, const Route::Waypoint& later);
    std::optional<int> next_scene() const;
    std::vector<int> usable_doors();
    void check_exit();
    void report_fault(const std::string& fault);

    bool is_time_for_detour(int remaining_detours);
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
    std::optional<int> next_waypoint_ = 0;  ///< the route's next step; none after leaving the route
    bool allows_detours_ = false;
    int current_detour_ = 0;  ///< number of the detour that is being taken, or 0
    int platform_tries_ = 0, restarts_ = 0, fruitless_searches_ = 0, retries_ = 0;
    std::vector<PixelPosition> path_;  ///< the party's path since this was last cleared
    /// The positions that were in reach when the state of the story had the hash `reachable_hash_`.
    std::vector<PixelPosition> reachable_;
    std::size_t reachable_hash_ = 0;
    std::set<std::pair<std::size_t, int>> tried_waypoints_;
    std::map<std::string, int> last_answers_;  ///< the last answer to each question
    /// Hashes of the state, each with a map that couldn't be reached in that state.
    std::set<std::pair<std::size_t, int>> unreachable_maps_;
    /// Hashes of the states in which `play_in_order` was already tried, with (true) and without
    /// detours in the rest of the play.
    std::set<std::pair<std::size_t, bool>> replayed_states_;
    /// Hashes of the states in which `reset_map` was already tried.
    std::set<std::size_t> reset_states_;
    std::set<std::string> seen_faults_;
    std::int64_t start_frame_ = 0;
};

}  // namespace seirinki

#pragma once

#include <filesystem>
#include <iosfwd>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "devtools/travelling_player.h"

namespace seirinki {

/// Carries out the steps of a play file with keyboard, gamepad or touch input, like a player. The
/// base classes, each in its own file, handle observing, reading, fighting, walking and travelling;
/// this class adds typical player behaviour, such as saving, exploring and taking detours. If a
/// step fails, it throws std::runtime_error with the reason.
class AutoPlayer : public TravellingPlayer {
  public:
    using TravellingPlayer::TravellingPlayer;

    /// Calls `test_side_actions` before every step of a play, and loses each battle once before
    /// winning it.
    bool plays_carelessly = false;
    bool prints_goals = false;  ///< calls `print_goal` before every step
    /// The game has just started at some point of the story and doesn't show anything yet.
    bool is_starting = false;

    /// Compares this game with a game that is started at this quest with `--quest`, and fails if
    /// their values differ. See `story_differences`.
    void check_quest_start(int quest);
    /// Returns the level that players usually have when a quest starts.
    int expected_level(int quest) const;
    /// From now on, explores everything within reach at the end of each quest. Afterwards the game
    /// is restored to its state before the exploration; only the diary keeps the results.
    void enable_exploration() { statistics_.explores_everything = true; }
    void explore_map();
    /// Runs frames until the game shows the map, a page of dialogue, or the first turn of a battle.
    void wait_for_start();
    /// Writes the goal shown in the menu, with the play's name and line, if the goal has changed.
    void print_goal(std::ostream& out, const std::string& play, int line);
    /// Saves the game so that `recover_from_defeat` can return to this point. Returns false and
    /// doesn't save during a scene, or if battles aren't fought fairly.
    bool save_recovery_point();
    /// Writes a save to a file in the storage folder, from which another play can start.
    void export_save(const std::string& file);
    /// Call after a defeat. Loads the game saved by `save_recovery_point`, trains for a few levels
    /// and returns to the party's position.
    void recover_from_defeat();
    /// Does things that players do besides following the story, and fails if that breaks anything.
    /// Saves and loads the game. The first time, also talks to everybody twice, travels to the
    /// places of the next quests, and leaves the map and comes back. Returns false if a scene
    /// prevents this.
    bool test_side_actions();
    /// Loses the battle and chooses to repeat it. Once per play, also loses the second time and
    /// gives up. Returns true in that case: the party is then back at the last save.
    bool lose_battle_first();
    /// Saves the game, loads that save and continues.
    void save_and_reload();
    /// Writes the memory of the `gameSystem` object to the folder with the saves.
    /// `tools/compare-states` reads it.
    void dump_state(int number);
    /// Plays the current scene to its end and answers questions arbitrarily.
    void finish_scene();
    /// Like `finish_scene`, but also writes a picture of each page, and of each longer stretch
    /// without dialogue, to a contact sheet.
    void film_scene(const std::filesystem::path& file);
    /// Takes a number of pictures, one every `interval` frames, without any input. Use it to look
    /// at animations.
    void film_frames(const std::filesystem::path& file, int interval, int count);
    /// Fights a battle fairly from its first frame to the result. Takes a picture every `interval`
    /// frames, but skips pictures in which nothing has changed.
    void film_battle(const std::filesystem::path& file, int interval);
    /// Returns the duration of the play so far, with the party's level and gold.
    std::string summary() const;
    /// Returns the time that a human player would need for each quest.
    std::string quest_summary() const { return statistics_.quest_summary(); }

  private:
    /// Fails unless all story quests before the current one are completed and none after it has
    /// started.
    void check_story() const;
    std::vector<int> story_progress() const;  ///< the progress of each chapter
    // The play leaves the story to try something out. Afterwards it loads a save from before this
    // detour.
    void save_before_detour();
    void load_after_detour();
    void check_save_and_load();
    /// Talks to a character twice, and fails if the party gets the same item both times.
    void talk_twice(int character);
    /// Talks to a character or examines an object while exploring, and returns to this map.
    void examine_character(int character);
    void talk_to_everybody();
    void close_screens();
    void leave_and_return();
    void load_before_defeat();  ///< loads the save that `save_recovery_point` has made
    enum class TrainingPlace { this_map, world_map };
    /// Loads the save from before a defeat, trains and returns to the party's position. Returns
    /// false if that isn't possible.
    bool train_after_defeat(TrainingPlace place);
    void visit_next_quests();

    std::string printed_goal_;
    /// Maps each character (map number, character number) to the quest in which the play last
    /// examined it.
    std::map<std::pair<int, int>, int> last_examined_;
    bool tested_side_actions_ = false, gave_up_ = false;
    PixelPosition last_free_position_;  ///< the party's position when it could last walk freely
};

}  // namespace seirinki

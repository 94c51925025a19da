#pragma once

#include <filesystem>
#include <iosfwd>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "workshop/play_travelling.h"

namespace seirinki {

/// Plays the game from the commands of a play file, like a player with a keyboard, a pad or a
/// finger. Its base classes, each in a file of its own, see, read, fight and walk; this class adds
/// the habits of players. Every step throws std::runtime_error that says what is in the way.
class PlayGame : public PlayTravelling {
  public:
    using PlayTravelling::PlayTravelling;

    /// Calls `stray` before every step of a play, and loses each battle before it wins.
    bool careless = false;
    bool guided = false;  ///< calls `tell_goal` before every step of a play
    /// The game has just been started somewhere, and nothing is to be seen yet.
    bool begins = false;

    /// Fails if `--quest` would start this quest with other values than this game has: see
    /// `story_differs`.
    void expect_quest(int quest);
    /// The level that players have when a quest begins.
    int expected_level(int quest) const;
    /// From now on looks at everything within reach wherever a quest ends. Only the diary remembers
    /// it: the game then goes on from before.
    void be_curious() { diary_.curious = true; }
    void look_around();
    /// Runs frames until there is something to see: the map, a page, or the first turn of a battle.
    void arrive_at_start();
    /// Writes what the menu says to do next, with the play's name and line, if that has changed.
    void tell_goal(std::ostream& out, const std::string& play, int line);
    /// Saves the game so that `recover` can come back here. False during a scene, and if battles
    /// aren't fought fairly.
    bool note_place();
    /// Writes the game to a file in the storage folder, from which another play can start.
    void keep_for_others(const std::string& file);
    /// After a defeat: loads the game saved by `note_place`, trains for a few levels and returns to
    /// where the party stood.
    void recover();
    /// Does what players do besides following the story, and fails if that does any harm: saves and
    /// loads, and the first time also talks to everybody twice, travels ahead and turns back. False
    /// while a scene leaves no choice.
    bool stray();
    /// Loses the battle and chooses to fight again; once in a play it then loses again and gives
    /// up. True if the party is therefore back on the map, where it was last saved.
    bool lose_first();
    /// Saves, loads what was saved, and goes on.
    void reload();
    /// Writes the memory of the engine object beside the saved games, for `tools/state` to read.
    void keep_state(int number);
    /// Plays the current scene to its end, with any answers.
    void see_out();
    /// The same, and puts a picture of each page and each longer silence on a sheet.
    void film(const std::filesystem::path& file);
    /// Takes so many `pictures`, one `every` few frames, without any input: shows how something
    /// moves.
    void film(const std::filesystem::path& file, int every, int pictures);
    /// Fights fairly, from the battle's first frame to its result, and takes a picture `every` few
    /// frames unless nothing has moved.
    void film_battle(const std::filesystem::path& file, int every);
    /// How long the play has taken so far, with the party's level and gold.
    std::string diary() const;
    /// How long a human reader needs for each quest.
    std::string quests() const { return diary_.quests(); }

  private:
    /// Fails unless all quests of the story before the current one are done and none after it has
    /// begun.
    void check_story() const;
    std::vector<int> story() const;  ///< how far each chapter has come
    void keep();
    void go_back_to_kept();
    void save_and_load();
    /// Talks to somebody twice, and fails if they give the same thing again.
    void talk_twice(int character);
    void talk_to_everybody();
    void turn_back();
    void look_ahead();

    std::string told_goal_;
    /// Map and character -> the quest in which they were last looked at.
    std::map<std::pair<int, int>, int> looked_at_;
    bool strayed_ = false, gave_up_ = false;
    Dot before_;  ///< where the party stood when it was last free
};

}  // namespace seirinki

#pragma once

#include <filesystem>
#include <iosfwd>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "workshop/play_travelling.h"

namespace seirinki {

/// Plays the game by its own words, as somebody with a keyboard, a pad or a finger would: what it
/// sees, reads, fights and walks is told by the classes below it, each in a file of its own; here
/// are people's habits. Every step throws std::runtime_error that says what is in the way.
class PlayGame : public PlayTravelling {
  public:
    using PlayTravelling::PlayTravelling;

    bool careless = false;  ///< whether it does so before every step of a play, and loses first
    bool guided = false;    ///< whether `tell_goal` tells before every step of a play
    bool begins = false;    ///< the game has been put somewhere, and nothing is there yet

    /// Fails if `--quest` would give what this game hasn't: see `story_differs`.
    void expect_quest(int quest);
    /// The level that players have when a quest begins.
    int expected_level(int quest) const;
    /// From now on looks at everything that can be reached from where a quest ends, for the diary
    /// alone: the game goes on from before.
    void be_curious() { diary_.curious = true; }
    void look_around();
    /// Until there is something to see: the map, a page, or the first turn of a battle.
    void arrive_at_start();
    /// What a player who opens the menu reads now, and where in the play; only when it has changed.
    void tell_goal(std::ostream& out, const std::string& play, int line);
    /// Saves, as one does before whatever may come; false in a scene.
    bool note_place();
    /// Leaves the game in the storage folder, for those who begin here.
    void keep_for_others(const std::string& file);
    /// After a defeat: from where it was saved, the party grows a little, and comes back there.
    void recover();
    /// Does what people do besides playing on, and finds fault when it harms them: saves and loads,
    /// and once talks to everybody twice, looks ahead and turns back.
    /// False while a scene leaves no choice.
    bool stray();
    /// Loses the battle, fights again, and gives up for once; true when the party is back on the
    /// road, where it was last saved.
    bool lose_first();
    /// Saves, loads what was saved, and goes on.
    void reload();
    /// Writes the engine object beside the saved games, as `tools/state` reads it.
    void keep_state(int number);
    /// Lets what goes on run to its end, and answers somehow.
    void see_out();
    /// The same, and keeps a picture of each page and each longer silence.
    void film(const std::filesystem::path& file);
    /// Keeps a picture every few frames and touches nothing: how something moves.
    void film(const std::filesystem::path& file, int every, int pictures);
    /// Fights fairly, from the battle's first frame to its result, and keeps a picture every few
    /// frames unless nothing has moved.
    void film_battle(const std::filesystem::path& file, int every);
    std::string diary() const;  ///< how long and strong the party has come so far
    std::string quests() const { return diary_.quests(); }  ///< how long a reader needs for each

  private:
    /// One quest of the story runs, all before it are done, none behind it has begun.
    void check_story() const;
    std::vector<int> story() const;  ///< how far its chapters have come
    void keep();
    void go_back_to_kept();
    void save_and_load();
    /// Nobody gives the same thing again.
    void talk_twice(int character);
    void talk_to_everybody();
    void turn_back();
    void look_ahead();

    std::string told_goal_;
    std::map<std::pair<int, int>, int> looked_at_;  ///< map and character: in which quest
    bool strayed_ = false, gave_up_ = false;
    Dot before_;  ///< where the party stood when it was last free
};

}  // namespace seirinki

#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

namespace rt {
class Machine;
}

namespace seirinki {
struct GameLib;

/// Where the game begins for somebody who tries out a map or a scene. Missing parts follow from the
/// others: the level from the quest, the quest from the level, the place from the quest.
struct StartPoint {
    struct Spot {
        int map, x, y;  ///< in cells, as scripts count them
    };
    std::optional<Spot> at;
    std::string facing = "down";
    std::optional<int> quest, level, gold;
    std::optional<int> fight;       ///< the monster group to fight at once
    std::optional<int> stage;       ///< the background of that fight; none: the one of its place
    std::string party;              ///< "all", how many, or names with commas
    std::vector<std::string> sets;  ///< "4=80", "S[4]=80" or "B[54]=1"; later ones win
    /// A file written by `keep_game`; replaces everything here but `sets`.
    std::filesystem::path game;
};

/// Goes straight to the field, past logo and title, as if the story had been played up to there.
/// `quests` is the file that tells how things stand when each quest begins. Throws
/// std::runtime_error if the start point makes no sense.
void start_in_story(rt::Machine& machine, GameLib& app, const StartPoint& start,
                    const std::filesystem::path& quests);

/// Writes the game to a file of its own, from which another game can start.
void keep_game(GameLib& app, const std::filesystem::path& file);

/// Lists, by number or name, what `start_in_story` would set up differently for this quest than it
/// is in `app`, a game played up to there; empty if nothing is different.
std::string story_differs(const GameLib& app, int quest, const std::filesystem::path& quests);

/// Sets a value or a flag as a script would. "S[…]" and "B[…]" may also name those that scripts
/// can't change; "Y[…]" is what all saved games share, "W[…]" whether a place is open on the world
/// map, and "stones" the number of star stones.
void set_as_script(GameLib& app, const std::string& setting);

}  // namespace seirinki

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

/// The starting point of a game that is started in the middle of the story, to try out a map or
/// scene. Missing values are derived from the others: the level from the quest, the quest from the
/// level, the place from the quest.
struct StartPoint {
    struct Spot {
        int map, x, y;  ///< in cells, as scripts count them
    };
    std::optional<Spot> at;
    std::string facing = "down";
    std::optional<int> quest, level, gold;
    std::optional<int> fight;       ///< the monster group to fight immediately
    std::optional<int> stage;       ///< the battle's background; by default the one of the place
    std::string party;              ///< "all", a number of members, or names separated by commas
    std::vector<std::string> sets;  ///< "4=80", "S[4]=80" or "B[54]=1"; the last one wins
    /// A save written by `keep_game`. If given, everything above except `sets` is ignored.
    std::filesystem::path game;
};

/// Skips the logo and title screens and starts on the map, as if the story had been played up to
/// this point. `quests` is the file with the state of the story at the start of each quest. Throws
/// std::runtime_error if the starting point is invalid.
void start_in_story(rt::Machine& machine, GameLib& app, const StartPoint& start,
                    const std::filesystem::path& quests);

/// Writes a save to a separate file, which `StartPoint::game` can load.
void keep_game(GameLib& app, const std::filesystem::path& file);

/// Compares a game that was really played up to a quest with what `start_in_story` would set up for
/// it. Returns a list of the values and places that differ, or an empty string.
std::string story_differs(const GameLib& app, int quest, const std::filesystem::path& quests);

/// Sets a value or flag, even one that scripts can't change. "4=80" and "S[4]=80" set value 4,
/// "B[54]=1" sets flag 54. "Y[…]" sets data that all saves share, "W[…]" whether a place on the
/// world map is unlocked, and "stones" the number of star stones.
void set_as_script(GameLib& app, const std::string& setting);

}  // namespace seirinki

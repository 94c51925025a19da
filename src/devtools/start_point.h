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
    struct Cell {
        int map, x, y;  ///< in cells, as scripts count them
    };
    std::optional<Cell> cell;
    std::string facing = "down";
    std::optional<int> quest, level, gold;
    std::optional<int> monster_group;  ///< the monster group to fight immediately
    std::optional<int>
        battle_background;  ///< the battle's background; by default the one of the place
    std::string party;      ///< "all", a number of members, or names separated by commas
    std::vector<std::string> settings;  ///< "4=80", "S[4]=80" or "B[54]=1"; the last one wins
    /// A save written by `save_and_export_game`. If given, everything above except `settings` is
    /// ignored.
    std::filesystem::path save_file;
};

/// Skips the logo and title screens and starts on the map, as if the story had been played up to
/// this point. `quests` is the file with the state of the story at the start of each quest. Throws
/// std::runtime_error if the starting point is invalid.
void start_in_story(rt::Machine& machine, GameLib& app, const StartPoint& start,
                    const std::filesystem::path& quests);

/// Writes a save to a separate file, which `StartPoint::save_file` can load. Saves the game first,
/// which overwrites manual slot 0 and the automatic save.
void save_and_export_game(GameLib& app, const std::filesystem::path& file);

/// Compares a game that was really played up to a quest with what `start_in_story` would set up for
/// it. Returns a list of the values and places that differ, or an empty string.
std::string story_differences(const GameLib& app, int quest, const std::filesystem::path& quests);

/// Sets a value or flag, even one that scripts can't change. "4=80" and "S[4]=80" set value 4,
/// "B[54]=1" sets flag 54. "Y[…]" sets data that all saves share, "W[…]" whether a place on the
/// world map is unlocked, and "stones" the number of star stones.
void set_by_name(GameLib& app, const std::string& setting);

}  // namespace seirinki

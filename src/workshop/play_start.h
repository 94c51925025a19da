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

/// Where somebody who tries out a map or a scene wants to begin. What isn't said follows from the
/// rest: the level from the quest, the quest from the level, the place from the quest.
struct StartPoint {
    struct Spot {
        int map, x, y;  ///< in cells, as scripts count them
    };
    std::optional<Spot> at;
    std::string facing = "down";
    std::optional<int> quest, level, gold;
    std::optional<int> fight;       ///< the monster group that waits there
    std::optional<int> stage;       ///< where the fight is shown, unless at its place
    std::string party;              ///< "all", how many, or names with commas
    std::vector<std::string> sets;  ///< "4=80", "S[4]=80" or "B[54]=1"; later ones win
    std::filesystem::path game;     ///< what `keep_game` has written, instead of all but `sets`
};

/// Goes straight to the field, past logo and title, as if the story had been played up to there.
/// `quests` tells how things stand when a quest begins. Throws std::runtime_error that says what
/// makes no sense.
void start_in_story(rt::Machine& machine, GameLib& app, const StartPoint& start,
                    const std::filesystem::path& quests);

/// Writes the game into a file of its own, with which somebody else can begin.
void keep_game(GameLib& app, const std::filesystem::path& file);

/// What `start_in_story` would give at this quest otherwise than a game has it that was played up to
/// there, by number or name; nothing if who begins there has just what players have.
std::string story_differs(const GameLib& app, int quest, const std::filesystem::path& quests);

/// Sets a value or a flag as a script would do it; "S[…]" and "B[…]" may also name what scripts
/// can't change, "Y[…]" is what all saved games share, "W[…]" a place on the map of the world, and
/// "stones" the purse.
void set_as_script(GameLib& app, const std::string& setting);

}  // namespace seirinki

#pragma once

namespace seirinki {
struct GameLib;
namespace SYSDAT {
struct StoryTime;
}

/// Points in the story at which something is unlocked or changes permanently. The values up to
/// `castle_town` are rows of `storyHensuChkTbl`.
enum class Gate : int {
    requests_of_the_day = 0,
    great_enemies = 1,
    great_finds = 2,
    dash_shoes = 19,
    avoiding_shoes = 20,
    calling_shoes = 21,
    shrine_returns = 22,
    pot = 23,
    west_laboratory = 28,
    castle_town = 29,
    break_skills_3 = 30,
    break_skills_6,
    ship_rises,
    laboratory_returns,
    ending,
    exchange_of_centria,
    exchange_of_tower,
    exchange_of_empire,
    ship,
    airship,
    second_formation,
    warps_for_good,  ///< from here until `ending`, loading a save clears `warp_locked`
};
bool has_passed(const GameLib& app, Gate gate);

/// Whether the story is currently within the period `when`.
bool is_now(const GameLib& app, const SYSDAT::StoryTime& when);

/// Whether the party can't warp away from its current place at this point in the story.
bool IsNowMapRuraLock(const GameLib& app);

/// Whether the story has passed the gate in row `gate` of `storyHensuChkTbl`. Returns false if
/// there is no such row.
bool StoryHensuChk(const GameLib& app, int gate);

/// Returns the current stage of the story as a single bit. The item tables have the same bit set
/// for items that shops sell, or that can be found, at that stage.
int StoryShopRankGet(const GameLib& app);
/// Returns the current stage of the story as the number of the bit in `StoryShopRankGet`: 0, or 2
/// to 12.
int StoryShopRankIdxGet(const GameLib& app);

}  // namespace seirinki

#pragma once

namespace seirinki {
struct GameLib;
struct StoryCheck;
namespace SYSDAT {
struct StoryPeriod;
}

/// Points in the story at which something is unlocked or changes permanently. The values up to
/// `castle_town` are rows of `storyHensuChkTbl`.
enum class StoryPoint : int {
    daily_quests = 0,
    enemy_variants = 1,
    jackpot_gear = 2,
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
    centria_exchange,
    tower_exchange,
    empire_exchange,
    ship,
    airship,
    second_formation,
    permanent_warps,  ///< from here until `ending`, loading a save clears `warp_locked`
};
bool has_reached(const GameLib& app, StoryPoint point);

/// Whether the story is currently within this period.
bool is_in_story_period(const GameLib& app, const SYSDAT::StoryPeriod& period);

/// Whether the party can't warp away from its current place at this point in the story.
bool IsNowMapRuraLock(const GameLib& app);

bool has_passed(const GameLib& app, const StoryCheck& check);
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

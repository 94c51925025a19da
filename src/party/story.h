#pragma once

namespace seirinki {
struct GameLib;
namespace SYSDAT {
struct StoryTime;
}

/// Moments of the story at which something opens, or changes for good. The first ones are rows of
/// `storyHensuChkTbl`.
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
    warps_for_good,  ///< until `ending` no saved game keeps them locked
};
bool has_passed(const GameLib& app, Gate gate);

/// Whether the story is in such a stretch of time.
bool is_now(const GameLib& app, const SYSDAT::StoryTime& when);

/// Whether the place where the party is lets nobody warp away for now.
bool IsNowMapRuraLock(const GameLib& app);

/// The same as `has_passed` for a row of the table; false for any other number.
bool StoryHensuChk(const GameLib& app, int gate);

/// How far the story is, as one bit: the goods and finds of that time carry the same one.
int StoryShopRankGet(const GameLib& app);
/// The number of that bit: 0, or 2 to 12.
int StoryShopRankIdxGet(const GameLib& app);

}  // namespace seirinki

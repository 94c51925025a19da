#pragma once

namespace seirinki {
struct GameLib;
namespace SYSDAT {
struct StoryTime;
}

/// Points of the story at which something opens, or changes for good. The first ones are rows of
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
    warps_for_good,  ///< warps stay open: up to `ending`, loading a game unlocks them
};
bool has_passed(const GameLib& app, Gate gate);

/// Whether the story is within the period `when`.
bool is_now(const GameLib& app, const SYSDAT::StoryTime& when);

/// Whether the party's present place forbids warping away for now.
bool IsNowMapRuraLock(const GameLib& app);

/// Whether the story has passed the gate in a row of `storyHensuChkTbl`; false for any other
/// number.
bool StoryHensuChk(const GameLib& app, int gate);

/// How far the story has come, as a number with a single bit set. The tables of goods and finds
/// have the same bit for the items of that time.
int StoryShopRankGet(const GameLib& app);
/// The number of that bit: 0, or 2 to 12.
int StoryShopRankIdxGet(const GameLib& app);

}  // namespace seirinki

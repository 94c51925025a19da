/*
 * Requests warps in a running game and steps it frame by frame until the party can walk again,
 * then checks the map, the cell and the vehicles in the save. One fixture starts in the village,
 * the other late in the story, when quest clients can be reached. Places share one numbering
 * across the world points, the arrival cells and the names, while last_warp holds that number plus
 * one. The last test needs no warp and reads the markers and rows of the world map at several
 * points of the story.
 */
#include "activities/warps.h"

#include <algorithm>

#include "activities/quest_book.h"
#include "activities/world_map.h"
#include "data/engine/world.h"
#include "data/texts/names.h"
#include "devtools/start_point.h"
#include "field/actors/directions.h"
#include "field/actors/steps.h"
#include "field/actors/talk.h"
#include "field/actors/terrain.h"
#include "state/save_layout.h"
#include "support/paths.h"
#include "support/whole_game.h"

using namespace seirinki;

namespace {

struct Warps : testing::Test {
    Game game;
    GameLib& app = game.app;

    void SetUp() override { game.go_to_village(); }
    /// Warps, and waits until the party can walk.
    void warp(WarpTarget kind, int destination = 0) {
        request_warp(app, kind, destination);
        // Gives the request time to leave the field phase. Without these frames, the loop below
        // could see the phase from before the warp and stop at once.
        game.run_frames(60);
        for (int i = 0; i < 600 && app.gamPha != kPhaseField; ++i) game.run_frames(1);
        game.run_frames(30);
        // A failed ASSERT leaves just this helper, not the calling test, which goes on with its
        // own checks.
        ASSERT_EQ(app.gamPha, kPhaseField);
    }
    // Converts the coordinates of the party's leader to whole cells, so an offset within a cell
    // doesn't matter.
    Position cell() const { return {app.gchr_x[0] / kCellSize, app.gchr_y[0] / kCellSize}; }
    bool is_position_free() {
        return !is_blocked(app, mov_hit_chk(app, 0, app.gchr_x[0], app.gchr_y[0], 0));
    }
};

TEST_F(Warps, ArriveBesideEveryPlaceWithVehiclesNearby) {
    constexpr int kVehicleStates[] = {0, 1, 2};  // on foot, by ship, by air
    set(app, saved::ship_parked, 1);
    set(app, saved::airship_parked, 1);
    for (int to = 0; to < SYSDAT::world_point_table.size(); ++to) {
        // Entries with a negative Hide are not tried as destinations.
        if (SYSDAT::world_point_table[to].Hide < 0) continue;
        for (const int vehicle : kVehicleStates) {
            SCOPED_TRACE(testing::Message() << to << " by " << vehicle);
            set(app, saved::vehicle_state, vehicle);
            warp(WarpTarget::place, to);
            const WarpDestination near = SYSDAT::map_escape_tbl[to];
            EXPECT_EQ(get(app, saved::map), 0);
            EXPECT_TRUE(is_position_free());
            // The parked vehicles are moved along with the party, each to its own cell near the
            // destination.
            EXPECT_EQ(get(app, saved::ship_x), near.ship_jump_pos.x * kCellSize);
            EXPECT_EQ(get(app, saved::airship_x), near.air_ship_jump_pos.x * kCellSize);
            // Whatever the party travelled in, it arrives on foot.
            EXPECT_EQ(get(app, saved::vehicle_state), 0);
            EXPECT_EQ(get(app, saved::last_warp), to + 1);
        }
    }
}

/// Warps late in the story, when the whole world is open.
struct LateWarps : Warps {
    // Replaces the start in the village: the game begins directly at a late quest and gets 300
    // frames to settle.
    void SetUp() override {
        constexpr int kLastQuest = 68;
        start_in_story(game.machine, app, {.quest = kLastQuest},
                       assets_folder() + "/story/quests.txt");
        game.run_frames(300);
    }
};

TEST_F(LateWarps, ArriveBesideEveryQuestClient) {
    for (int row = 0; row < 29; ++row) {
        if (IsNotWarpQuest(row)) continue;
        const Quest::QuestDat quest = Quest::GetInfo(app, true)[row];
        SCOPED_TRACE(quest.quest_name + ", " + quest.quest_setumei[0]);
        // The doll maker moves on after each of his requests.
        const int request = Quest::sub_quest_id(row);
        set(app, saved::save16(131), request > 71 ? 9 : 0);
        set(app, saved::save16(136), request > 76 ? 9 : 0);
        warp(WarpTarget::client, row);
        EXPECT_TRUE(is_position_free());
        EXPECT_GT(find_listener(app), 0)
            << "there should be a person to talk to in front of the party";
        // Undoes the plus one of last_warp to get an index into the place names.
        const int place = get(app, saved::last_warp) - 1;
        // The second line of the quest's description names the place, so the warp and the text
        // have to agree on where the client is.
        EXPECT_EQ(quest.quest_setumei[1], "場　所：" + std::string(MSTR::mini_map_str[place]));
    }
}

TEST_F(LateWarps, ArriveAtTheEntranceOfOccupiedTowns) {
    constexpr int kTower = 5, kKashuna = 6, kHunter = 14;
    set(app, saved::story_progress[kTower], 92);
    // With the progress of place 5 at 92, the party is put at the entrance of place 6 and not
    // beside the client.
    warp(WarpTarget::client, kHunter);
    EXPECT_EQ(cell(), SYSDAT::map_escape_tbl[kKashuna].cell);
}

TEST_F(Warps, LeavingTheCabinReturnsToTheFlyingAirship) {
    constexpr int kInAirship = 2, kCabin = 34;
    // Starts from a known place on map 0, as leaving the cabin has to lead back to the same cell
    // there.
    warp(WarpTarget::place, 1);
    const Position before = cell();
    set(app, saved::vehicle_state, kInAirship);
    warp(WarpTarget::cabin);
    EXPECT_EQ(get(app, saved::map), kCabin);
    EXPECT_TRUE(is_position_free());
    // The same request works both ways: outside it enters the cabin, and inside it leaves it.
    warp(WarpTarget::cabin);
    EXPECT_EQ(get(app, saved::map), 0);
    EXPECT_EQ(cell(), before);
    // Unlike a warp to a place, which resets the vehicle state to 0, this one keeps the party in
    // the air.
    EXPECT_EQ(get(app, saved::vehicle_state), kInAirship);
}

TEST(WorldMap, ShowsTheCurrentGoalAndOnlyUnlockedPlaces) {
    for (const int quest : {2, 7, 10, 12, 20, 25, 34, 42, 61, 62, 64}) {
        SCOPED_TRACE(quest);
        Game game;
        GameLib& app = game.app;
        start_in_story(game.machine, app, {.quest = quest}, assets_folder() + "/story/quests.txt");
        const WorldPointData goal = SYSDAT::world_point_table[get(app, saved::next_destination)];
        const std::vector<MapMarker> marks = map_markers(app);
        EXPECT_TRUE(std::ranges::any_of(marks, [&](const MapMarker& mark) {
            return mark.kind == MapMarker::goal && mark.x == goal.PosX && mark.y == goal.PosY;
        }));
        for (const WorldMapRow& place : GetWorldMapPlace(app)) {
            // Headings are skipped because their rows are not places to warp to.
            if (place.is_heading()) continue;
            EXPECT_TRUE(get(app, saved::open_warp_points[place.destination])) << place.name;
            // Compares two booleans, so the goal must be marked and other places must not be.
            EXPECT_EQ(place.is_goal, place.destination == get(app, saved::next_destination));
        }
    }
}

}  // namespace

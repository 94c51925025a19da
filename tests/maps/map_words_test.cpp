// Tests the language in which maps are written, with invented tiles.

#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <numeric>
#include <span>
#include <tuple>

#include "bake/map_compiler.h"
#include "bake/map_ground.h"
#include "support/temporary_folder.h"

using namespace bake;

namespace {

// Makes a tile from its size in half cells, so 2 x 2 covers one cell. Each part gets the number 1;
// tests that check which part is drawn replace the numbers with their own.
Tile tile(int width, int height, int land, int over = 0, bool patch = false) {
    Tile tile;
    tile.width = width;
    tile.height = height;
    tile.terrain = land;
    tile.foreground_rows = over;
    tile.is_patch = patch;
    tile.tile_ids.assign(std::size_t(width) * height, 1);
    return tile;
}

// "path" is the only patch here. The names matter as well as the sizes: the error test expects
// "gras" to be corrected to "grass".
const Tiles kGround{{"void", tile(1, 1, kWall)},          {"grass", tile(2, 2, kOpen)},
                    {"path", tile(4, 6, kOpen, 0, true)}, {"steps", tile(4, 4, kStairs)},
                    {"cliff", tile(4, 4, kWall)},         {"face", tile(4, 4, kWall)},
                    {"planks", tile(2, 2, kOpen)},        {"pit", tile(2, 2, kSea)}};
// Sizes are in half cells again: a house covers 4 x 4 cells, a tree 2 x 2.5 and a crate exactly
// one.
const Tiles kObjectTiles{{"house", tile(8, 8, kWall, 3)},
                         {"tree", tile(4, 5, kWall, 3)},
                         {"lamp", tile(2, 4, kWall, 3)},
                         {"crate", tile(2, 2, kWall)}};

const std::string kLetters =
    "letter _ void\nletter . grass\nletter = path\nletter # cliff\nletter W face\n"
    "letter o planks\nletter c path\n";

// Takes a map text through the whole path: it is written to a file, read by `read_map` and
// compiled by `compile_land`. The rows and errors are then joined into plain strings, which are
// easy to compare. `map` stays open to changes, so a test can edit it and compile it again.
struct ParsedMap {
    explicit ParsedMap(const std::string& text, const Tiles& tiles = kGround,
                       const Tiles& things = kObjectTiles) {
        // The stream is a temporary object, so the file is closed at the end of this statement and
        // complete before it is read.
        std::ofstream(folder.path() / "m0_test.map") << text;
        map = read_map(folder.path() / "m0_test.map", tiles, things);
        files = compile_land(map, tiles, things);
        for (const std::string& row : map.rows) ground += row + '\n';
        // The errors are collected only now because `compile_land` is given the map too and can
        // add to what `read_map` found.
        for (const MapError& error : map.errors) {
            errors += std::to_string(error.line) + ": " + error.message + '\n';
        }
    }
    TemporaryFolder folder;
    MapText map;
    MapFiles files;
    std::string ground, errors;
};

TEST(MapWords, DrawGround) {
    struct Case {
        const char *words, *ground;
    };
    // Numbers after a letter are x, y, width and height. The road turns at 3 1 and so covers four
    // cells of row 1 and then column 3 down to row 3. `faces` turns the lowest row of the cliff
    // into `W`. In a drawn `ground`, a space leaves the cell as it was. The block is placed twice,
    // at 0 0 and 3 2, and its crate doesn't change the ground.
    for (const auto& [words, ground] : {
             Case{"fill = 1 1 3 2", "......\n.===..\n.===..\n......\n"},
             Case{"frame = 0 0 6 4", "======\n=....=\n=....=\n======\n"},
             Case{"road = 0 1 to 3 1 to 3 3 width 1", "......\n====..\n...=..\n...=..\n"},
             Case{"blob = 1 0 4 4", "..==..\n.====.\n.====.\n..===.\n"},
             Case{"fill # 0 0 6 3\nfaces # W 1", "######\n######\nWWWWWW\n......\n"},
             Case{"at 2 1\nground\n==\n =\n\nat 0 0", "......\n..==..\n...=..\n......\n"},
             Case{"block yard\n  fill = 0 0 2 1\n  crate 0 1\n\nyard 0 0, 3 2",
                  "==....\n......\n...==.\n......\n"},
         }) {
        const ParsedMap drawn("size 6 4 .\n" + kLetters + words + '\n');
        EXPECT_EQ(drawn.ground, ground) << words;
        EXPECT_EQ(drawn.errors, "") << words;
    }
}

TEST(MapWords, PlaceObjects) {
    struct Case {
        const char* words;
        std::vector<std::pair<int, int>> places;  // in half cells
    };
    // Positions in the text are in cells, so 3.5 becomes 7. Without `every`, a row moves on by the
    // width of the thing: crates are 2 half cells wide and stand at 2, 4 and 6. With `every 2.5`
    // the step is 5, from 2 to 7. After `at 2 3`, the crate at 1 1 lands on cell 3 4, which is 6
    // 8.
    for (const auto& [words, places] : {
             Case{"lamp 1 2, 3.5 2", {{2, 4}, {7, 4}}},
             Case{"row crate 1 1 times 3", {{2, 2}, {4, 2}, {6, 2}}},
             Case{"column tree 1 1 every 2.5 times 2", {{2, 2}, {2, 7}}},
             Case{"at 2 3\ncrate 1 1", {{6, 8}}},
         }) {
        const ParsedMap drawn("size 20 12 .\n" + kLetters + words + '\n');
        std::vector<std::pair<int, int>> found;
        for (const MapObject& thing : drawn.map.objects) found.emplace_back(thing.x, thing.y);
        EXPECT_EQ(found, places) << words;
        EXPECT_EQ(drawn.errors, "") << words;
    }
}

TEST(MapWords, WoodsLeavePathsFree) {
    const std::string map =
        "size 30 20 .\n" + kLetters +
        "exit 0 9 1 2\nroad = 0 9 to 28 9\nexit 29 9 1 2\n"
        "box 0 at 20 14 anything\nscatter 30 tree crate\nwoods tree in 0 0 30 8\n";
    // The same text is read twice from two different folders. The list of things must depend on
    // neither the folder nor chance, or each bake would give another map.
    const ParsedMap drawn(map), again(map);
    // An empty list also means that the second exit and the box can be reached through the trees.
    EXPECT_EQ(drawn.errors, "");
    // `scatter` asks for only 30 things, so `woods` has to add some of its own.
    EXPECT_GT(drawn.map.objects.size(), 40u);
    const auto same = [](const MapObject& a, const MapObject& b) {
        return a.x == b.x && a.y == b.y;
    };
    EXPECT_TRUE(std::ranges::equal(drawn.map.objects, again.map.objects, same));
}

TEST(MapWords, ScatteredObjectsAvoidPeople) {
    const TemporaryFolder folder;
    const auto count_objects_near = [&](const std::string& script) {
        for (const char* name : {"maps", "scripts"})
            std::filesystem::create_directories(folder.path() / name);
        // `read_map` gets only the path of the map; the script has to be found in the `scripts`
        // folder beside `maps`. The second call replaces both files.
        std::ofstream(folder.path() / "scripts/005_test.script") << script;
        const auto file = folder.path() / "maps/m0_test.map";
        std::ofstream(file) << "map 4 Somewhere\nsize 12 9 .\n" + kLetters + "scatter 40 crate\n";
        const MapText map = read_map(file, kGround, kObjectTiles);
        return std::ranges::count_if(map.objects, [](const MapObject& thing) {
            // This counts x from 7 to 13 and y from 6 to 10, the surroundings of the places named
            // in the second script. A crate at x 6 covers half cells 6 and 7, so it ends just
            // before cell 4 and isn't counted.
            return thing.x > 6 && thing.x < 14 && thing.y > 5 && thing.y < 11;
        });
    };
    // Without people some crates must land here; otherwise the zero below would prove nothing.
    EXPECT_GT(count_objects_near("look at 4 4: nobody\n"), 0);
    EXPECT_EQ(count_objects_near(
                  "person A at 4 3 looks a · B at 5.5 3 looks b when c, at 4 4.5, at 5.5 4.5\n"
                  "person C at 5 3 looks c, at 5 4.5, at 6 4.5, at 6 3\n"),
              0);
}

TEST(MapWords, RoomsGetAPositionAndADoor) {
    const ParsedMap drawn("size 44 14 .\n" + kLetters +
                          "exit 0 12 1 1\nhouse 2.5 2 to inn icon inn\nhouse 12.5 2 to shop\n"
                          "room inn 10 6\ncrate 0 2\nroom shop 10 6\n");
    EXPECT_EQ(drawn.errors, "");
    ASSERT_EQ(drawn.map.areas.size(), 3u);
    // The outdoor map has the rows 0 to 13, and rooms are put below it.
    EXPECT_EQ(drawn.map.areas[1].y, 14);
    EXPECT_EQ(drawn.map.areas[2].x, 22) << "the second room must be beside the first";
    // The 14 outdoor rows are followed by 11 more, although the room has only 6: an area must have
    // at least 19 x 11 cells.
    EXPECT_EQ(drawn.map.height(), 25);
    // One of the two doors is at the house and the other is in the room, and they find each other
    // by name.
    EXPECT_EQ(std::ranges::count(drawn.map.doors, "inn", &Door::name), 2);
}

TEST(MapWords, DoorsAtAPlainFloorEdgeHaveAnArrow) {
    Tiles things = kObjectTiles;
    for (const char* mark : {"way-right", "way-left", "way-down"}) things[mark] = tile(2, 2, kOpen);
    // The words add only floor and doors, so all things on the map are arrows and their names can
    // simply be joined.
    const auto arrow_names = [&](const std::string& words) {
        const ParsedMap drawn("size 20 12 _\n" + kLetters + "fill o 2 2 16 8\n" + words, kGround,
                              things);
        std::string names;
        for (const MapObject& thing : drawn.map.objects) names += thing.name + ' ';
        return names;
    };
    // The floor covers the columns 2 to 17, so both doors are in its outermost columns, with void
    // behind them.
    EXPECT_EQ(arrow_names("door a 17 5 right\ndoor a 2 5 left\n"), "way-right way-left ");
    EXPECT_EQ(arrow_names("door a 9 5 right\ndoor a 9 7 left\n"), "")
        << "a door in the middle of the floor must have no arrow";
    // The added cell at 18 5 sticks out of the floor, which makes the door recognizable by its
    // shape.
    EXPECT_EQ(arrow_names("fill o 18 5 1 1\ndoor a 18 5 right\ndoor a 9 2 up\n"), "")
        << "a door that is visible anyway must have no arrow";
    // The added floor has the rows 10 and 11, and 11 is the last of the 12 rows. Looking for the
    // ground below the door must not go past the end of the map.
    EXPECT_EQ(arrow_names("fill o 9 10 3 2\ndoor a 10 11 down\ndoor a 9 2 up\n"), "way-down ")
        << "a door may be in the last row of the map";
}

TEST(MapWords, HeightDifferencesBlockPathsWithoutStairs) {
    // The rows 0 to 4 are on level 2, row 5 is a cliff, and the rows from 6 on are below it. The
    // exit at 0 10 is on the lower side.
    const std::string map = "size 20 12 .\n" + kLetters +
                            "letter S steps\nexit 0 10 1 1\nlevel 2 0 0 20 5\n"
                            "fill # 0 5 20 1\n";
    const std::string above = "box 0 at 5 2 anything\n", below = "box 0 at 5 8 anything\n";
    struct Case {
        std::string words;
        const char* trouble;
    };
    // Only steps connect the two levels: grass at 9 5 opens the cliff, yet the heights on its two
    // sides still differ. With an exit at 1 1 the same steps lead down to the lower box. Setting
    // level 0 on low ground makes no difference in height and so blocks nothing.
    for (const auto& [words, trouble] : {
             Case{above, "the party can't reach the box"},
             Case{"fill S 9 5 1 1\n" + above, ""},
             Case{"fill . 9 5 1 1\n" + above, "the party can't reach the box"},
             Case{"at 0 0\nexit 1 1 1 1\nfill S 9 5 1 1\n" + below, ""},
             Case{"level 0 2 7 18 5\n" + below, ""},
             Case{"crossing 3 8 2 2\n", "a bridge must be higher than the path below it"},
         }) {
        const ParsedMap drawn(map + words);
        // An empty text is found in any string, so for cases without trouble only the next check
        // counts.
        EXPECT_NE(drawn.errors.find(trouble), std::string::npos) << words << drawn.errors;
        EXPECT_EQ(drawn.errors.empty(), *trouble == '\0') << words << drawn.errors;
    }
}

TEST(MapWords, PeopleReportWhatTheyBlock) {
    // A wall with a gap of two cells.
    ParsedMap drawn("size 20 12 .\n" + kLetters +
                    "exit 0 0 1 1\nfill # 0 5 20 2\nfill . 9 5 2 1\nfill . 9 6 2 1\n"
                    "box 0 at 4 9 anything\n");
    ASSERT_EQ(drawn.errors, "");
    // Positions are in half cells: 18 10 is cell 9 5, and 20 11 is half a cell below the top of
    // cell 10 5. The gap consists of the cells 9 and 10. The second person leaves cell 10 free,
    // and only the third closes the way, so the order in this list decides who is reported.
    drawn.map.people = {{"beside it", 30, 4}, {"in one half", 18, 10}, {"in the other", 20, 11}};
    compile_land(drawn.map, kGround, kObjectTiles);
    EXPECT_EQ(drawn.map.people[0].blocked_place, "");
    EXPECT_EQ(drawn.map.people[1].blocked_place, "");
    EXPECT_EQ(drawn.map.people[2].blocked_place, "the box (cell 4 9)");
    drawn.map.boxes.clear();
    compile_land(drawn.map, kGround, kObjectTiles);
    // Without a box, the place is named by a cell of the ground that was cut off. The wall takes
    // the rows 5 and 6, so row 7 is the first behind it.
    EXPECT_EQ(drawn.map.people[2].blocked_place, "the open ground around 0 7");
}

TEST(MapWords, GatesReportHowTheyCanBeBypassed) {
    // Two halves of a map, connected by a gap of four cells.
    ParsedMap drawn("size 20 12 .\n" + kLetters +
                    "exit 0 0 1 1\nfill # 0 5 20 2\nfill . 8 5 4 2\n");
    ASSERT_EQ(drawn.errors, "");
    const auto find_bypass = [&](const Box& cells, std::vector<Box> shut,
                                 std::vector<Obstacle> people) {
        // Gates are stored in half cells, while the cases below give cells. `shut` and `people`
        // are passed on unchanged and must already be in half cells.
        const Box place{2 * cells.x, 2 * cells.y, 2 * cells.width, 2 * cells.height};
        drawn.map.gates = {{place, 1, std::move(shut), std::move(people)}};
        // The bypass is an outcome of compiling, so it has to be worked out again after each
        // change of the gates.
        compile_land(drawn.map, kGround, kObjectTiles);
        return drawn.map.gates[0].bypass;
    };
    // The gap has the cells 8 to 11. A gate 4 cells wide fills it; one 3 cells wide leaves cell 11
    // open, which is the bypass reported next.
    EXPECT_EQ(find_bypass({8, 5, 4, 1}, {}, {}), "");
    EXPECT_EQ(find_bypass({8, 5, 3, 1}, {}, {}), "11 5");
    // Half cell 22 10 is cell 11 5, so this person stands exactly in the part that the gate leaves
    // open.
    EXPECT_EQ(find_bypass({8, 5, 3, 1}, {}, {{"in the gap", 22, 10}}), "");
    EXPECT_EQ(find_bypass({8, 5, 3, 1}, {{22, 10, 2, 2}}, {}), "")
        << "the party must not get past the gate, because another event turns it back in the gap "
           "beside the gate";
    EXPECT_EQ(find_bypass({3, 9, 2, 2}, {}, {}), "2 9")
        << "on open ground, the party must be able to walk around the gate";
}

TEST(MapWords, GatesMustCoverEveryDoorOfARoom) {
    // A wall with two doors. Behind the upper door is a narrow strip that can only be left through
    // the gate.
    ParsedMap drawn("size 30 12 .\n" + kLetters +
                    "exit 0 0 1 1\nfill # 10 0 3 12\nfill # 13 8 3 1\n"
                    "door upper 9 5 right\ndoor upper 13 5 left\n"
                    "door lower 9 10 right\ndoor lower 13 10 left\n");
    ASSERT_EQ(drawn.errors, "");
    const auto find_bypass = [&](std::vector<Box> shut) {
        // In cells, the gate covers the columns 14 and 15 from row 0 to row 7. With the wall up to
        // column 12 and the one in row 8, it closes off a strip in column 13, where the upper door
        // arrives. The lower door arrives at 13 10, below that wall.
        drawn.map.gates = {{{28, 0, 4, 16}, 1, std::move(shut)}};
        compile_land(drawn.map, kGround, kObjectTiles);
        return drawn.map.gates[0].bypass;
    };
    EXPECT_EQ(find_bypass({}), "16 1")
        << "a party that comes through the lower door must be able to avoid the gate";
    // The second box covers the cells 14 and 15 in the rows 9 to 11, which are all the rows below
    // the short wall.
    EXPECT_EQ(find_bypass({{28, 18, 4, 6}}), "")
        << "the party must not get past the gate, because "
           "another event turns it back behind the lower door";
}

// The wall takes the rows 4 to 6, and its openings at 8 4 and 8 6 meet only under the bridge at 8
// 5. The exit is below the wall and the box above it, so the party has to pass beneath level 2.
TEST(MapWords, CrossingsAreWalkableAboveAndBelow) {
    // A wall from side to side with a bridge across it, and a path under the bridge.
    const ParsedMap drawn("size 20 12 .\n" + kLetters +
                          "letter S steps\nexit 0 10 1 1\nfill # 0 4 20 3\nlevel 2 5 5 10 1\n"
                          "fill = 5 5 10 1\nfill S 4 5 1 1\nfill . 8 4 1 1\nfill . 8 6 1 1\n"
                          "crossing 8 5 1 1\nbox 0 at 10 1 anything\n");
    EXPECT_EQ(drawn.errors, "") << "the party must reach the box by the path under the bridge";
    // The last four bytes repeat the numbers of `crossing 8 5 1 1`. The length is given so that
    // exactly five bytes are compared.
    EXPECT_EQ(drawn.files.at("_MLC_cnv_mp"), std::string("\1\x8\5\1\1", 5));
}

TEST(MapWords, WeatherStaysOutOfRooms) {
    const ParsedMap drawn("size 44 14 .\n" + kLetters +
                          "weather snow\ntint night everywhere\nexit 0 12 1 1\n"
                          "house 2.5 2 to inn\nroom inn 10 6\ntint day\n");
    EXPECT_EQ(drawn.errors, "");
    ASSERT_EQ(drawn.map.effects.size(), 5u)
        << "the room must add two entries: a wall that stops light, and a tint";
    // Effects keep the order of their lines. Snow ends with the 14 outdoor rows, while the tint
    // marked `everywhere` must also cover the rooms below them.
    EXPECT_EQ(drawn.map.effects[0].bounds.height, 14);
    EXPECT_GE(drawn.map.effects[1].bounds.height, drawn.map.height());
    for (const int room : {3, 4}) EXPECT_EQ(drawn.map.effects[room].bounds.y, 14);
}

TEST(MapWords, LampsLightOnlyDarkMaps) {
    for (const auto& [tint, lights] : {std::pair{"night", 1}, {"gold", 0}}) {
        ParsedMap drawn("size 44 14 .\n" + kLetters + "tint " + tint +
                        "\nexit 0 12 1 1\nlamp 6 6\n");
        // `ParsedMap` only reads and compiles, so the lights of lamps have to be added by a call
        // of their own.
        add_lamp_lights(drawn.map, kObjectTiles);
        EXPECT_EQ(std::ranges::count(drawn.map.effects, MapEffect::light, &MapEffect::kind), lights)
            << tint;
    }
}

TEST(MapWords, LampLightEndsAtTheEdgeOfTheFloor) {
    // In half cells, the floor covers x from 20 to 35 and y from 10 to 21, and the lamp stands at
    // 33 12, close to the right edge.
    ParsedMap drawn("size 30 20 _\n" + kLetters +
                    "fill . 10 5 8 6\nexit 10 5 1 1\ntint night\nlamp 16.5 6\n");
    add_lamp_lights(drawn.map, kObjectTiles);
    // This has to follow `add_lamp_lights`, since it limits lights that are already in the list.
    limit_lights(drawn.map, kGround);
    // An entry of the kind `light` with type 0 stops light instead of giving it.
    const auto is_light_blocked = [&](int x, int y) {
        return std::ranges::any_of(drawn.map.effects, [&](const MapEffect& spot) {
            return spot.kind == MapEffect::light && spot.type == 0 && spot.bounds.contains(x, y);
        });
    };
    EXPECT_FALSE(is_light_blocked(35, 14)) << "light must reach the last half cell of the floor";
    EXPECT_FALSE(is_light_blocked(36, 14)) << "light must reach the wall beside the floor";
    EXPECT_TRUE(is_light_blocked(37, 14));
    // The floor ends at y 21, so y 23 is still in the first cell in front of it. Behind the floor
    // light stops at once: y 9 directly borders on its first row.
    EXPECT_FALSE(is_light_blocked(32, 23)) << "light must reach the wall in front of the floor";
    EXPECT_TRUE(is_light_blocked(32, 9)) << "light must stop behind the floor";
}

TEST(MapWords, TintsAndLampsFollowTheStory) {
    ParsedMap drawn("size 44 14 .\n" + kLetters +
                    "tint day\ntint night from quest 20 until quest 41\nexit 0 12 1 1\nlamp 6 6\n");
    add_lamp_lights(drawn.map, kObjectTiles);
    ASSERT_EQ(drawn.map.effects.size(), 3u);
    // The first effect is the tint for the day, which has no limits. The night tint and the light
    // of the lamp share one period, and both quest numbers are stored one higher than written: 20
    // becomes 21 and 41 becomes 42.
    for (const MapEffect& spot : std::span(drawn.map.effects).subspan(1)) {
        EXPECT_EQ(spot.from_quest, 21);
        EXPECT_EQ(spot.until_quest, 42);
    }
}

TEST(MapWords, ReflectionsAreLimitedToTheirArea) {
    ParsedMap drawn("size 44 14 .\n" + kLetters +
                    "fill = 4 4 3 2\nfill = 20 4 3 2\nmirrors = 0 0 6 14\nexit 0 12 1 1\n");
    EXPECT_EQ(drawn.errors, "");
    // The path at 4 4 covers the columns 4 to 6, and the mirrors reach only to column 5, which
    // leaves a place 2 cells wide. The path at 20 4 is outside and must give no effect.
    split_surfaces(drawn.map, kGround);
    ASSERT_EQ(drawn.map.effects.size(), 1u);
    const Box& place = drawn.map.effects[0].bounds;
    EXPECT_EQ(std::tuple(place.x, place.y, place.width, place.height), std::tuple(4, 4, 2, 2));
}

TEST(MapWords, HolesBlockPathsButCanBeFallenInto) {
    constexpr int kHead = 140, kBorder = 1;
    // The strip of planks runs from the top to the bottom of the map, so replacing it with the pit
    // separates the exit from the box.
    const std::string sides = "exit 0 0 1 1\nfill o 8 0 2 12\nbox 0 at 15 4 anything\n";
    ParsedMap drawn("size 20 12 .\n" + kLetters + "letter O pit\n" + sides);
    EXPECT_EQ(drawn.errors, "");
    // The search starts at byte 140, so equal values before it don't count. The pit has a letter
    // here but isn't drawn, and a letter alone must not bring `kSea` into the file.
    EXPECT_EQ(drawn.files["_cel_cnv_mp"].find(kSea, kHead), std::string::npos);
    const ParsedMap hole("size 20 12 .\n" + kLetters + "letter O pit\n" + sides +
                         "fill O 8 0 2 12\n");
    EXPECT_NE(hole.errors.find("the party can't reach the box"), std::string::npos);
    const std::string& lands = hole.files.at("_cel_cnv_mp");
    EXPECT_NE(lands.find(kSea, kHead), std::string::npos);
    EXPECT_NE(lands.find(kBorder, kHead), std::string::npos)
        << "the kinds of land must include `kBorder`; otherwise the party can't fall into the hole";
}

TEST(MapWords, PatchesMayUseAPlainTileInside) {
    // The letter names two tiles: the patch for the edge and a plain one for the inside. A field
    // of 5 x 5 cells has both, with 3 x 3 cells inside.
    const ParsedMap drawn("size 8 8 .\n" + kLetters + "letter ~ path void\nfill ~ 1 1 5 5\n");
    EXPECT_EQ(drawn.errors, "");
}

TEST(MapWords, GroundHasNoEdgeAtTheEndOfItsArea) {
    // Both bytes of each number are equal, so an edge shows up as "EE" in the file whatever the
    // byte order is.
    constexpr int kEdge = 0x4545, kInner = 0x4646;
    Tiles tiles = kGround;
    Tile& rock = tiles["rock"] = tile(4, 6, kWall, 0, true);
    rock.tile_ids.assign(24, kEdge);
    // In a tile 4 parts wide, these are the two right columns of the last two rows. All other
    // parts count as edge.
    for (const int inner : {18, 19, 22, 23}) rock.tile_ids[inner] = kInner;
    const auto has_edge = [&](const std::string& words) {
        ParsedMap drawn("size 20 12 r\n" + kLetters + "letter r rock\n" + words, tiles);
        return drawn.files["_cnv_parts_mp"].find("EE") != std::string::npos;
    };
    EXPECT_TRUE(has_edge("fill . 3 3 2 2\n"));
    // The grass belongs to an area of its own, so the rock beside it must be drawn as if it went
    // on.
    EXPECT_FALSE(has_edge("part grass 19 11 .\n"));
}

TEST(MapWords, RockTilesConnectToCliffs) {
    Tiles tiles = kGround;
    const auto add = [&](const char* name, Tile made, int first) {
        // Numbering the parts row by row shows where a result comes from: it is `first` + row *
        // width + column.
        for (int& part : made.tile_ids) part = first++;
        tiles[name] = made;
    };
    add("rock", tile(4, 6, kWall, 0, true), 100);
    add("stone", tile(4, 4, kWall), 200);
    add("stone-ends", tile(4, 4, kWall), 300);
    add("stone-rim", tile(6, 1, kWall), 400);
    add("stone-meets", tile(2, 6, kWall), 500);
    const ParsedMap drawn("size 12 8 .\n" + kLetters +
                              "letter r rock\nletter S stone\nground\n"
                              "rrrrrrrr....\n"
                              "rrSSrrrr.S..\n"
                              "rrSSrrrr.S..\n"
                              "rr..rrrr.S..\n"
                              ".........S..\n"
                              "..SSSS......\n"
                              "..SSSS......\n"
                              "............\n",
                          tiles);
    const GroundTiler look(drawn.map, tiles, kObjectTiles);
    struct Case {
        int x, y, quarter, part;
    };
    // Rock to the right of a cliff uses the left column of "stone-meets": 506 is 500 + 3 * 2 + 0,
    // its fourth row. Rock to the left uses the right column, as in 501. The cliff in column 9 is
    // four cells high, more than its tile, so the third row of "stone-ends" is repeated: 308 fills
    // both the upper and the lower half of cell 9 2. The last row, 312, is kept for the foot.
    for (const auto& [x, y, quarter, part] : {
             Case{4, 1, 0, 500}, Case{4, 2, 2, 506}, Case{1, 1, 1, 501},  // rock before a cliff
             Case{2, 5, 0, 400}, Case{3, 5, 0, 401}, Case{5, 5, 1, 403},  // floor behind a cliff
             Case{2, 6, 2, 312},                                          // where the cliff ends
             Case{9, 2, 0, 308}, Case{9, 2, 2, 308}, Case{9, 4, 2, 312},  // a high cliff
         }) {
        EXPECT_EQ(look.tile_id_at(x, y, kQuarters[quarter]), part)
            << x << ' ' << y << ' ' << quarter;
    }
}

TEST(MapWords, DiagonalPathsHaveSmoothEdges) {
    Tiles tiles = kGround;
    tiles["grass"].ground = "grass";
    tiles["path"].ground = "earth";
    Tile& bends = tiles["path-bends"] = tile(4, 6, kOpen);
    bends.outer_ground = "grass";
    // The tile is 4 parts wide, so 105 is the second part of its second row and 112 the first part
    // of its fourth row.
    std::iota(bends.tile_ids.begin(), bends.tile_ids.end(), 100);
    const ParsedMap drawn("size 8 6 .\n" + kLetters +
                              "ground\n"
                              "........\n"
                              "...==...\n"
                              "..==....\n"
                              "........\n",
                          tiles);
    const GroundTiler look(drawn.map, tiles, kObjectTiles);
    // Cell 2 1 is grass with path to its right and below it. Only its lower right quarter, the one
    // between the two, is filled.
    EXPECT_EQ(look.tile_id_at(2, 1, kQuarters[3]), 105) << "the inner corner must be filled";
    EXPECT_EQ(look.tile_id_at(3, 1, kQuarters[2]), 112)
        << "the sides of a filled corner must have no edge";
    EXPECT_EQ(look.tile_id_at(2, 2, kQuarters[1]), 111);
    EXPECT_EQ(look.tile_id_at(2, 2, kQuarters[0]), 102) << "the outer corner must be cut off";
    // The upper left quarter of the same cell keeps the 1 of the plain grass tile.
    EXPECT_EQ(look.tile_id_at(2, 1, kQuarters[0]), 1) << "grass further away must not change";
}

TEST(MapWords, WornFloorTilesAvoidObjects) {
    constexpr int kWidth = 14, kHeight = 8, kWorn = 9;
    Tiles tiles = kGround;
    for (const char* name : {"planks-worn", "planks-cracked"}) {
        tiles[name] = tile(2, 2, kOpen);
        tiles[name].tile_ids.assign(4, kWorn);
    }
    // Returns one crate line for each worn cell, so the result of the first call can be used as
    // the map text of the second.
    const auto worn_cells = [&](const std::string& things) {
        const ParsedMap drawn("size 14 8 o\n" + kLetters + things, tiles);
        const GroundTiler look(drawn.map, tiles, kObjectTiles);
        std::string crates;
        for (int i = 0; i < kWidth * kHeight; ++i) {
            const int x = i % kWidth, y = i / kWidth;
            // Place the crate half a cell to the side: a crack that it only partly covers must
            // disappear completely.
            if (look.tile_id_at(x, y, kQuarters[0]) == kWorn)
                crates += "crate " + std::to_string(x) + ".5 " + std::to_string(y) + '\n';
        }
        return crates;
    };
    const std::string crates = worn_cells("");
    // At least one worn cell must exist on the empty floor, or the last check would hold without
    // testing anything.
    EXPECT_NE(crates, "");
    EXPECT_EQ(worn_cells(crates), "");
}

TEST(MapWords, ErrorsNameTheLineAndAFix) {
    struct Case {
        const char *words, *complaint;
    };
    for (const auto& [words, complaint] : {
             Case{"fill ~ 0 0 2 2",
                  "10: the letter ~ has no tile; add \"letter ~ TILE\" above this line"},
             Case{"letter ~ gras", "10: there is no ground tile gras; did you mean grass?"},
             Case{"fil = 0 0 2 2", "10: unknown word fil; did you mean fill"},
             Case{"lamb 3 3", "10: there is no thing lamb; did you mean lamp?"},
             Case{"crate 3 3 3", "10: unexpected 3"},
             Case{"crate 3", "10: this line ends too early; expected y"},
             Case{"crate 3.3 1", "10: 3.3 must be a whole number or end in .5"},
             Case{"fill = 1 1 2.3 2", "10: a width must be a whole number"},
             Case{"rail 1 1 to inn", "10: expected x, not inn"},
             Case{"crate 50 1", "10: crate would be completely outside the map"},
             Case{"tree 3 10", "10: tree reaches beyond the lower edge of its area; move it up"},
             Case{"fill = 18 0 4 4", "10: this reaches from 18 0 to 21 3, but the map has 20 x 12"},
             Case{"house 3 3 to inn", "10: its door would be between two cells"},
             Case{"house 3.5 3 to inn", "10: the door inn leads nowhere"},
             Case{"room inn 10 6", "10: no door leads to the room inn"},
             Case{"area 0 0 10 8", "10: an area must have at least 19 x 11 cells"},
             Case{"fill # 0 5 20 2\nbox 0 at 4 9 anything", "11: the party can't reach the box"},
             Case{"crate 4 4\nbox 0 at 4 4 anything", "11: this box is inside a wall or a thing"},
             Case{"fill # 0 5 20 2\nexit 4 9 1 1", "11: the party can't reach the exit"},
             Case{"exit 4 9 3 1", "10: the party can walk around this exit"},
             Case{"crate 4 4\nled 1 1 to 4 4",
                  "11: this leaves the party at a place where it is stuck"},
             Case{"fill # 0 5 20 6\nfill . 4 8 2 1\nfall 1 1 1 1 to 4 8",
                  "12: this leaves the party"},
             Case{"fill # 0 5 20 2\nwarp 1 · inside 4 5", "11: this leaves the party"},
             Case{"fill # 0 5 20 2\nwarp 1\n  inside 4 5", "12: this leaves the party"},
             Case{"crate 4 4\ncrate 4 4\ncrate 4 4", "12: crate overlaps two other things"},
             Case{"weather snw", "10: unknown weather snw; did you mean snow?"},
             Case{"block a\n  a 1 0\n\na 0 0", "11: this block contains itself"},
         }) {
        const ParsedMap drawn("size 20 12 .\n" + kLetters + "exit 0 0 1 1\n" + words + '\n');
        // Only a part of the text has to match, so a case may cause further errors and need not
        // quote the whole message.
        EXPECT_NE(drawn.errors.find(complaint), std::string::npos) << words << '\n' << drawn.errors;
    }
}

TEST(MapWords, MissingSizesAreReported) {
    const ParsedMap drawn(kLetters + "scatter 3 crate\nwoods tree\n");
    for (const char* line : {"8: ", "9: "})
        EXPECT_NE(drawn.errors.find(std::string(line) + "the map has no size yet"),
                  std::string::npos)
            << drawn.errors;
}

}  // namespace

/*
 * Checks the music against the game's tables and the source files of the pieces. The first test
 * collects, for each piece, the kinds of maps to which three tables assign it, and limits their
 * number. The second reads the files line by line, remembers the latest MIDI program and judges
 * each volume by it.
 */
#include <gtest/gtest.h>

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <map>
#include <set>
#include <string>
#include <string_view>

#include "data/engine/maps.h"
#include "data/tables/map_files.h"
#include "platform/sound_driver.h"
#include "support/paths.h"

using namespace seirinki;

/// The tile set shows what kind of place a map is: town, fort, cave, laboratory …
TEST(Music, NoTrackIsUsedForMoreThanFourKindsOfMaps) {
    std::map<int, std::set<std::string_view>> kinds;
    const auto plays = [&](int map, int music) {
        // The first two letters of a map's stem stand for its kind. The set counts a kind once,
        // however many maps share it.
        kinds[music].insert(std::string_view(GDAT::map_stems[map].stem).substr(0, 2));
    };
    for (int map = 0; map < SYSDAT::map_bgm_tbl.size(); ++map) plays(map, SYSDAT::map_bgm_tbl[map]);
    for (const AreaMusic& part : SYSDAT::map_bgm_area_chg_tbl) plays(part.map, part.music);
    for (const MusicChange& later : SYSDAT::map_bgm_chg_tbl) plays(later.map, later.music);
    for (const auto& [music, places] : kinds) EXPECT_LE(places.size(), 4u) << sound_name(music);
}

/// Strings are soft instruments and harps are loud ones: at equal levels, the tune couldn't be
/// heard.
TEST(Music, MelodiesAreLouderThanTheirAccompaniment) {
    constexpr int kHarp = 46, kStrings = 48, kSoftestStrings = 100, kLoudestHarp = 80;
    int strings = 0;
    for (const auto& file :
         std::filesystem::directory_iterator(source_folder() + "/content/music")) {
        // Jingles have no accompaniment.
        if (!file.path().filename().string().starts_with("bgm")) continue;
        std::ifstream lines(file.path());
        int program = -1, level = 0;
        for (std::string line; std::getline(lines, line);) {
            if (std::sscanf(line.c_str(), "%%%%MIDI program %d", &program) == 1) continue;
            // In the pattern, "%%%%" matches two percent signs, as in "%%MIDI control 7 110".
            // After program 48 this level passes; after program 46 it is over 80 and fails.
            if (std::sscanf(line.c_str(), "%%%%MIDI control 7 %d", &level) != 1) continue;
            if (program == kHarp) {
                EXPECT_LE(level, kLoudestHarp) << file.path();
            } else if (program == kStrings) {
                EXPECT_GE(level, kSoftestStrings) << file.path();
                ++strings;
            }
        }
    }
    // Without this, the test would pass if no volumes were found at all.
    EXPECT_GT(strings, 5);
}

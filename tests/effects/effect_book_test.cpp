/*
 * Reads the real effect files and skill tables from the assets folder through `EffectLibrary`. One
 * test loads each effect file and expects no complaint, and the other follows skills to their
 * effects, by name first and by category if there is no line for the name.
 */
#include "effects/effect_book.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "effects/skill_visuals.h"
#include "runtime/resources.h"
#include "support/paths.h"

using namespace seirinki;

/// All effect files and tables can be read. Mistakes would be reported with file and line.
TEST(EffectLibrary, AllEffectFilesAreValid) {
    rt::Resources files(assets_folder());
    // The capture starts before the library is created, so that complaints from its constructor
    // are caught too.
    testing::internal::CaptureStderr();
    EffectLibrary library(files);
    int effect_count = 0;
    for (const auto& file : std::filesystem::directory_iterator(assets_folder() + "/effects")) {
        if (file.path().extension() != ".effect") continue;
        // The name without its ending is turned into a number and then into the effect, so this
        // checks the lookup as well as the file.
        EXPECT_TRUE(library.effect(library.id_of(file.path().stem().string()))) << file.path();
        ++effect_count;
    }
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "");
    // Guards against a wrong or empty folder, with which the loop would pass without checking
    // anything.
    EXPECT_GT(effect_count, 50);
}

TEST(EffectLibrary, SkillEffectsAreFoundByNameOrElseByCategory) {
    rt::Resources files(assets_folder());
    EffectLibrary library(files);
    const auto first_effect = [&](int skill) {
        // `at` throws if a skill has no effects, so the test fails cleanly instead of reading past
        // the end.
        return library.visuals(skill).effects.at(0).effect_id;
    };
    EXPECT_EQ(first_effect(0), library.id_of("fire-1"));
    EXPECT_EQ(first_effect(161), first_effect(0))
        << "an enemy's skill should have the same effects as the party's skill of that name";
    EXPECT_EQ(first_effect(13), library.id_of("fire-sea"));
    EXPECT_EQ(library.visuals(13).effects[0].placement, SkillVisual::Placement::side);
    EXPECT_EQ(first_effect(217), library.id_of("raise-all"))
        << "a skill without a line of its own should use that of its category";
    EXPECT_TRUE(library.visuals(2).effects.empty()) << "a passive skill should have no effects";
}

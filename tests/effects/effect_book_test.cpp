#include "effects/effect_book.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "effects/skill_visuals.h"
#include "runtime/resources.h"
#include "support/paths.h"

using namespace seirinki;

/// All effect files and tables can be read. Mistakes would be reported with file and line.
TEST(EffectLibrary, EverythingThatArtistsWroteIsUnderstood) {
    rt::Resources files(baked_files());
    testing::internal::CaptureStderr();
    EffectLibrary book(files);
    int read = 0;
    for (const auto& file : std::filesystem::directory_iterator(baked_files() + "/effects")) {
        if (file.path().extension() != ".effect") continue;
        EXPECT_TRUE(book.effect(book.id_of(file.path().stem().string()))) << file.path();
        ++read;
    }
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "");
    EXPECT_GT(read, 50);
}

TEST(EffectLibrary, SkillsGoByNameAndElseByKind) {
    rt::Resources files(baked_files());
    EffectLibrary book(files);
    const auto first = [&](int skill) { return book.visuals(skill).effects.at(0).effect_id; };
    EXPECT_EQ(first(0), book.id_of("fire-1"));
    EXPECT_EQ(first(161), first(0))
        << "an enemy's skill should have the same effects as the party's skill of that name";
    EXPECT_EQ(first(13), book.id_of("fire-sea"));
    EXPECT_EQ(book.visuals(13).effects[0].placement, SkillVisual::Placement::side);
    EXPECT_EQ(first(217), book.id_of("raise-all"))
        << "a skill without a line of its own should use that of its category";
    EXPECT_TRUE(book.visuals(2).effects.empty()) << "a passive skill should have no effects";
}

#include <gtest/gtest.h>

#include "data/tables/battle_cast.h"
#include "data/texts/battle.h"
#include "data/texts/names.h"

namespace seirinki {
namespace {

TEST(Speeches, BelongToTheMonsterThatSaysThem) {
    for (const EnemySpeech& speech : GDAT::msg_tbl_idx_tbl) {
        const std::string_view line = GDAT::btl_msg_tbl[speech.speech];
        EXPECT_TRUE(line.starts_with(MSTR::monster_name_tbl[speech.monster])) << line;
    }
}

}  // namespace
}  // namespace seirinki

#include <gtest/gtest.h>

#include "activities/sub_quests.h"
#include "data/texts/names.h"
#include "data/texts/quests.h"

namespace seirinki {
namespace {

TEST(Quests, ClientsStandWhereTheirTextSays) {
    for (int position = 0; position < QDAT::sub_quest_narabi_tbl.size(); ++position) {
        const int place = QDAT::sub_quest_rura_tbl[position].place;
        const SubQuestText quest =
            QDAT::sub_quest_setumei_tbl[QDAT::sub_quest_narabi_tbl[position] - kFirstSubQuest];
        if (place == -1) continue;
        EXPECT_EQ(std::string_view(quest.place), GDAT::map_str[place])
            << "sub_quest_rura_tbl " << position;
    }
}

}  // namespace
}  // namespace seirinki

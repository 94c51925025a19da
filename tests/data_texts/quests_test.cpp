#include <gtest/gtest.h>

#include "data/texts/items.h"
#include "data/texts/names.h"
#include "data/texts/quests.h"
#include "data_texts/all_texts.h"

namespace seirinki {
namespace {

TEST(Quests, RewardsAreWhatTheTextsPromise) {
    for (int number = 0; number < QDAT::sub_quest_setumei_tbl.size(); ++number) {
        const QuestReward reward = QDAT::sub_quest_item_tbl[number];
        const std::string promised =
            reward.kind == 2
                ? std::string(ISTR::item_nam_tbl[reward.value]) + "×" + wide(reward.count)
                : wide(reward.value) + "ＧＯＬＤ";
        EXPECT_EQ(std::string_view(QDAT::sub_quest_setumei_tbl[number].reward), promised);
    }
}

TEST(Quests, EverySubQuestIsListedOnceWithAName) {
    std::vector<int> times(QDAT::sub_quest_setumei_tbl.size());
    for (const int id : QDAT::sub_quest_narabi_tbl) ++times.at(id - 69);
    for (std::size_t number = 0; number < times.size(); ++number) {
        EXPECT_EQ(times[number], 1) << number;
        EXPECT_FALSE(QDAT::quest_name_tbl[69 + number].empty()) << number;
    }
}

TEST(Quests, ClientsStandWhereTheirTextSays) {
    for (int position = 0; position < QDAT::sub_quest_narabi_tbl.size(); ++position) {
        const int place = QDAT::sub_quest_rura_tbl[position].place;
        const SubQuestText quest =
            QDAT::sub_quest_setumei_tbl[QDAT::sub_quest_narabi_tbl[position] - 69];
        if (place == -1) continue;
        EXPECT_EQ(std::string_view(quest.place), GDAT::map_str[place]);
    }
}

}  // namespace
}  // namespace seirinki

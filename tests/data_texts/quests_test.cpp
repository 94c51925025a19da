#include <gmock/gmock.h>

#include "data/texts/items.h"
#include "data/texts/names.h"
#include "data/texts/quests.h"
#include "data_texts/all_texts.h"

namespace seirinki {
namespace {

/// "table row: what" for every reward that isn't the one its quest promises.
std::vector<std::string> broken_promises(const std::vector<QuestReward>& rewards) {
    std::vector<std::string> found;
    for (int number = 0; number < QDAT::sub_quest_setumei_tbl.size(); ++number) {
        const QuestReward reward = rewards.at(number);
        const std::string paid = reward.kind == 2 ? std::string(ISTR::item_nam_tbl[reward.value]) +
                                                        "×" + wide(reward.count)
                                                  : wide(reward.value) + "ＧＯＬＤ";
        const std::string_view promised = QDAT::sub_quest_setumei_tbl[number].reward;
        if (paid == promised) continue;
        found.push_back("sub_quest_item_tbl " + std::to_string(number) + ": pays " + paid);
    }
    return found;
}

TEST(Quests, RewardsAreWhatTheTextsPromise) {
    std::vector<QuestReward> rewards(QDAT::sub_quest_item_tbl.begin(),
                                     QDAT::sub_quest_item_tbl.end());
    EXPECT_THAT(broken_promises(rewards), testing::IsEmpty());
    rewards[1].value = 20;
    EXPECT_THAT(broken_promises(rewards),
                testing::ElementsAre("sub_quest_item_tbl 1: pays ２０ＧＯＬＤ"));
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
        EXPECT_EQ(std::string_view(quest.place), GDAT::map_str[place])
            << "sub_quest_rura_tbl " << position;
    }
}

}  // namespace
}  // namespace seirinki

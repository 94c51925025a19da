/*
 * Checks that menu features open in step with the story: it marks a growing range of quests as
 * cleared in a new game and asks after each step what is available.
 */
#include "activities/feature_unlocks.h"

#include <gtest/gtest.h>

#include "activities/roulette.h"
#include "party/quest_lists.h"
#include "state/save_layout.h"
#include "support/test_game.h"

using namespace seirinki;

// The shop for star stones and the roulette are only offered once the story has shown them.
TEST(FeatureUnlocks, FollowTheStory) {
    TestGame game;
    GameLib& app = game.start_game(1).app;
    // Marks quest 0 up to and including `quest`, so 10 sets eleven states; the later call with 28
    // sets those again and adds 11 to 28.
    const auto clear_until = [&](int quest) {
        for (int i = 0; i <= quest; ++i) set(app, saved::quest_states[i], quest_state::cleared);
    };
    RouletteCntAdd(app, 1);
    EXPECT_FALSE(is_feature_unlocked(app, MenuFeature::shop));
    clear_until(10);
    EXPECT_TRUE(is_feature_unlocked(app, MenuFeature::shop));
    EXPECT_FALSE(is_feature_unlocked(app, MenuFeature::gacha));
    EXPECT_FALSE(can_play_roulette(app)) << "the roulette shouldn't be offered this early in the "
                                            "story, although there are cards for it";
    clear_until(28);
    EXPECT_TRUE(can_play_roulette(app));
    EXPECT_FALSE(is_feature_unlocked(app, MenuFeature::secret_room));
    EXPECT_EQ(feature_unlock_hint(MenuFeature::secret_room),
              "秘密のお部屋は、ストーリー３０を終えると使えます。");
}

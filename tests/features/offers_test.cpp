/*
 * Clears quests step by step and checks which offers the story has opened so far, and the sentence
 * that explains a closed one.
 */
#include "features/offers.h"

#include <gtest/gtest.h>

#include "features/roulette.h"
#include "state/save_map.h"
#include "support/test_game.h"

using namespace seirinki;

// The shop for star stones and the roulette are only offered once the story has shown them.
TEST(Offers, OpenOneAfterTheOther) {
    TestGame game;
    GameLib& app = game.begin(1).app;
    // Marks all quests up to and including the given one as cleared.
    const auto clear_until = [&](int quest) {
        for (int i = 0; i <= quest; ++i) set(app, place::quest_states[i], 2);
    };
    // The card is there from the start, so only the story can hold the roulette back.
    RouletteCntAdd(app, 1);
    EXPECT_FALSE(is_shown(app, Offer::shop));
    clear_until(10);
    EXPECT_TRUE(is_shown(app, Offer::shop));
    EXPECT_FALSE(is_shown(app, Offer::draw));
    EXPECT_FALSE(roulette_waits(app)) << "the roulette shouldn't be offered this early in the "
                                         "story, although there are cards for it";
    clear_until(28);
    EXPECT_TRUE(roulette_waits(app));
    EXPECT_FALSE(is_shown(app, Offer::secret_room));
    EXPECT_EQ(shown_when(Offer::secret_room), "秘密のお部屋は、ストーリー３０を終えると使えます。");
}

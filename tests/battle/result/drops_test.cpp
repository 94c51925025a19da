/*
 * Checks what a party gains from defeated enemies, theft and chests, and what happens if it can't
 * carry more. The fixture gives enemy 0 three prizes, and the tests call the functions for drops
 * directly instead of fighting. A drop is first noted in app, then packed into a list for display
 * and finally moved to the bag by collect_drops. For chests, the tests fill the contents by hand
 * or let the game choose them.
 */
#include "battle/result/drops.h"

#include <array>

#include "battle/actions/fight.h"
#include "battle/actions/steal.h"
#include "battle/flow/defeat.h"
#include "battle/flow/enemies.h"
#include "battle/result/chests.h"
#include "input/keys.h"
#include "messages/battle.h"
#include "party/gear.h"
#include "party/items.h"

using namespace seirinki;

namespace {

struct Drops : BattleTest {
    static constexpr int kPotion = 0, kHerb = 1, kElixir = 2, kSword = 66;

    void SetUp() override {
        BattleTest::SetUp();
        set_actor(0);
        // An ordinary fight, because battles of the story treat a full bag differently.
        app.normalBtlMode = true;
        set_drops(kPotion, kHerb, kElixir);
    }
    void set_drops(int usual, int rare, int best) {
        // A reference to the row of the first enemy, so the prizes change in the game. -1 leaves a
        // place without a prize.
        auto& row = app.monster_dat_tbl[0];
        row[enemy_row::drop] = usual;
        row[enemy_row::rare_drop] = rare;
        row[enemy_row::best_drop] = best;
    }
    /// Counts how often each of the three prizes drops in this many victories.
    std::array<int, 3> count_drops(int victories) {
        std::array<int, 3> counts{};
        for (int i = 0; i < victories; ++i) {
            // Reset each time, so that the count tells whether this very victory brought
            // something, whose rank 0, 1 or 2 is then the index of the counter.
            app.get_item_cnt = 0;
            BtlEmyDropItemSet(app, enemy);
            if (app.get_item_cnt) ++counts[app.getItemRareLv[0]];
        }
        return counts;
    }
};

TEST_F(Drops, DropRatesFollowTheChances) {
    // One enemy in five may drop something. In half of these cases, it drops the rare prize with a
    // probability of 30 %, otherwise nothing. In the other half, it drops the best prize (5 %) or
    // the usual one.
    const auto counts = count_drops(10'000);
    // Of 10,000 victories 2000 may bring something. One half gives 1000 * 30 % = 300 rare prizes,
    // the other 50 best ones and the remaining 950 usual ones.
    EXPECT_NEAR(counts[0], 950, 100);
    EXPECT_NEAR(counts[1], 300, 60);
    EXPECT_NEAR(counts[2], 50, 30);
}

TEST_F(Drops, EnemyGearIsDroppedRarely) {
    set_drops(-1, -1, kSword);
    // A piece of gear as the only prize is expected in 1.5 % of the victories, 150 of 10,000.
    EXPECT_NEAR(count_drops(10'000)[2], 150, 60);
}

TEST_F(Drops, GuaranteedDropNeverFails) {
    app.btl_drop_kakutei_flg = true;
    const auto counts = count_drops(1000);
    EXPECT_EQ(counts[0] + counts[1] + counts[2], 1000);
    // Even a guaranteed drop needs a prize to give, so three empty places still yield nothing.
    set_drops(-1, -1, -1);
    const auto none = count_drops(100);
    EXPECT_EQ(none[0] + none[1] + none[2], 0);
}

TEST_F(Drops, NothingCanBeStolenFromPaidEnemies) {
    constexpr int kThrustBash = 126, kLure = 315;
    app.selectSkillIdx = kThrustBash;
    app.mayose_btl_flg = true;
    set(app, saved::chain_group, kLure);
    BtlSkillStealSet(app, enemy, 100);
    EXPECT_FALSE(app.StealHitFlg);
    app.mayose_btl_flg = false;
    // The same attempt now succeeds, which shows that it was the paid battle that prevented the
    // theft and not the skill or its chance.
    BtlSkillStealSet(app, enemy, 100);
    EXPECT_TRUE(app.StealHitFlg);
}

TEST_F(Drops, FullBagAcceptsOnlyUniqueGear) {
    while (add_new_gear(app, GearKind::weapon, kSword) >= 0) continue;
    const FoundGear sword{.item = kSword, .enemy_level = 10, .tier = 1, .finder_slot = -1};
    // A negative result means that there was no place left.
    EXPECT_LT(add_found_gear(app, sword), 0);
    app.normalBtlMode = false;  // a fight of the story
    EXPECT_GE(add_found_gear(app, sword), 0);
    const int owned = get_have_gear_num(app, GearKind::weapon);
    item_chk(app, kSword, ItemAction::add_unique);
    EXPECT_EQ(get_have_gear_num(app, GearKind::weapon), owned + 1);
}

TEST_F(Drops, DropListMatchesCollectedItems) {
    const int before = item_get(app, kPotion);
    app.get_item_cnt = 0;
    set_drops(kPotion, kSword, -1);
    // The last argument is the rank of the prize, so this drops two potions and the next line two
    // swords.
    for (int i = 0; i < 2; ++i) BtlEmyItemDropSet(app, enemy, 0);
    for (int i = 0; i < 2; ++i) BtlEmyItemDropSet(app, enemy, 1);
    DropItemPack(app);
    // Equal items share one line of the list, but each piece of gear keeps its own: one line for
    // both potions and two for the swords.
    ASSERT_EQ(app.getItem_pack_cnt, 3);
    EXPECT_EQ(app.getItem_pack_num[0], 2);
    collect_drops(app);
    EXPECT_EQ(item_get(app, kPotion), before + 2);
    EXPECT_GE(app.getWepSetIdx[2], 0);
    // The index is the position among the drops, where the swords follow the two potions. Each
    // needs a place of its own in the bag.
    EXPECT_NE(app.getWepSetIdx[2], app.getWepSetIdx[3]);
    item_set(app, kPotion, kMaxItemCount);
    collect_drops(app);
    EXPECT_EQ(app.getItemCount[0], 0);  // the party can't carry more
}

TEST_F(Drops, ChestOpensOnceAndMimicAwakes) {
    constexpr int kChest = 1004, kMimic = 999;
    app.btl_emy_no[0] = kChest;
    BtlEmyTakaraItemSet(app, 0);
    // Counted before the chest is opened, since -1 marks the places without contents.
    const int contents = static_cast<int>(
        std::ranges::count_if(app.takara_item_idx[0], [](int item) { return item != -1; }));
    BtlEmyHakoOpen(app, enemy);
    EXPECT_EQ(app.takara_get_set_idx, contents);
    EXPECT_TRUE(app.btl_chr_flg[enemy] & battler_flag::chest_opened);

    app.btl_emy_no[0] = kMimic;
    app.btl_chr_agl[enemy] = 0;
    app.takara_spd[0] = 77;
    app.takara_num = 1;
    BtlEmyMimikkuOpen(app, enemy);
    // The second call must change nothing: the count stays at 0 instead of falling to -1, and the
    // enemy keeps the speed of 77 that was stored for it.
    BtlEmyMimikkuOpen(app, enemy);
    EXPECT_EQ(app.btl_chr_agl[enemy], 77);
    EXPECT_EQ(app.takara_num, 0);
}

TEST_F(Drops, DefeatedChestShowsItsContentsAndThenDisappears) {
    app.monster_dat_tbl[0][enemy_row::traits] |= enemy_trait::chest;
    app.btl_emy_no[0] = 1004;
    app.takara_non_kara_flg[0] = true;
    app.takara_item_idx[0] = {kPotion, kHerb, -1};
    app.takara_num = 1;
    // With the potions at their limit, the first message has to report that there is no room,
    // while the herb can still be taken.
    item_set(app, kPotion, kMaxItemCount);
    BtlDeathSet(app, enemy, DefeatReason::defeated);
    // The chest keeps 1 HP for now, so that it stays visible until its contents have been shown.
    EXPECT_EQ(app.btl_chr_hp[enemy], 1);
    ASSERT_TRUE(start_chest_display(app));
    EXPECT_EQ(app.btl_msg_log_tbl, message::no_room_for_found(GetItemName(kPotion)));
    app.joyTrg = kSelect;
    // Even with the key pressed, a message stays for some frames, and the display only moves on to
    // the herb within these eleven.
    for (int frame = 0; frame < 11; ++frame) EXPECT_FALSE(update_chest_display(app));
    EXPECT_EQ(app.btl_msg_log_tbl, message::found(GetItemName(kHerb)));
    for (int frame = 0; frame < 11; ++frame) update_chest_display(app);
    // Only after the last message does the chest really count as defeated.
    EXPECT_EQ(app.btl_chr_hp[enemy], 0);
}

}  // namespace

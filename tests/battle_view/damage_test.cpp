// Damage numbers over battlers, and how they change the HP on the screen.

#include <gtest/gtest.h>

#include <utility>

#include "battle/actions/ailment_kinds.h"
#include "battle/actions/damage_request_update.h"
#include "battle/actions/damage_requests.h"
#include "battle/flow/battlers.h"
#include "battle/flow/phases.h"
#include "battle/view/battler_icons.h"
#include "battle/view/damage_numbers.h"
#include "battle/view/enemy_description.h"
#include "battle/view/intent_icons.h"
#include "battle/view/total_damage.h"
#include "battle_view/arena.h"
#include "render/patterns.h"
#include "state/battler_flags.h"
#include "state/save_layout.h"
#include "support/reference_picture.h"

using namespace seirinki;

namespace {

// Each test gets a new fixture, and with it a freshly placed battle with everybody at 1000 HP.
struct Damage : testing::Test, RenderedBattle {
    // Negative amounts are damage and positive ones healing. Wait is the number of updates that
    // pass before the request takes effect.
    void hit(int idx, std::int64_t amount, int kind = damage_kind::hp_loss, int wait = 0) {
        BtlDamageReq(app, idx, {.amount = amount, .kind = kind, .wait = wait, .source = 0});
    }
    // Advances the requests only. Nothing is drawn, so tests of plain values need no images.
    void update(int frames) {
        for (int i = 0; i < frames; ++i) update_damage_requests(app);
    }
};

}  // namespace

TEST_F(Damage, NumbersAppearOverTheirTargets) {
    load_stage_images(app);
    hit(kFirstEnemy, -12345);
    hit(kFirstEnemy + 1, -870, damage_kind::critical);
    hit(kFirstEnemy + 2, 0, damage_kind::weakness_marker);
    hit(2, 420);
    hit(4, -99);
    hit(5, 0, damage_kind::hit);
    rt::Image frame;
    for (int i = 0; i < 9; ++i) {
        // Requests and view advance together, one step per frame, so the picture shows the numbers
        // after nine steps.
        update_damage_requests(app);
        frame = run_frames();
    }
    expect_reference_image("battle_view", "damage", frame);
}

TEST_F(Damage, LowersDisplayedHpAfterItsDelay) {
    hit(kFirstEnemy, -300, damage_kind::hp_loss, 5);
    // A wait of 5 holds the damage back for five updates, and the sixth applies it: 1000 - 300 =
    // 700. The number counts as pending during the wait, too.
    update(5);
    EXPECT_EQ(app.btl_chr_hp_write[kFirstEnemy], 1000);
    EXPECT_TRUE(app.draw_dam_num_chk);
    update(1);
    EXPECT_EQ(app.btl_chr_hp_write[kFirstEnemy], 700);
    EXPECT_EQ(app.btl_chr_hp[kFirstEnemy], 1000);  // the damage is applied later
    // The record is kept as a positive number, although the request was negative.
    EXPECT_EQ(get(app, saved::max_damage_dealt), 300);
    // Long enough for the number to finish. The displayed HP must not change a second time.
    update(40);
    EXPECT_FALSE(app.draw_dam_num_chk);
    EXPECT_EQ(app.btl_chr_hp_write[kFirstEnemy], 700);
    EXPECT_EQ(app.btlTotalDamage, 300);
}

TEST_F(Damage, NonLethalDamageLeavesOneHp) {
    // Both hits far exceed the 1000 HP. The non-lethal one stops at 1 and the ordinary one at 0,
    // not at -4000.
    hit(0, -5000, damage_kind::non_lethal);
    hit(1, -5000);
    update(1);
    EXPECT_EQ(app.btl_chr_hp_write[0], 1);
    EXPECT_EQ(app.btl_chr_hp_write[1], 0);
}

TEST_F(Damage, HealingStopsAtMaxHp) {
    app.btl_chr_hp_write[0] = 900;
    app.btl_chr_sp_max[1] = 50;
    // 900 + 300 would be 1200 and is cut to the maximum of 1000. In the same way 80 EP are cut to
    // 50.
    hit(0, 300, damage_kind::hp);
    hit(1, 80, damage_kind::ep);
    update(1);
    EXPECT_EQ(app.btl_chr_hp_write[0], 1000);
    EXPECT_EQ(app.btl_chr_sp_write[1], 50);
}

TEST_F(Damage, TotalsCountUpInSteps) {
    EXPECT_EQ(GetTotalDamageBunkatuValue(app, 5'000'000), 8);
    // With three targets the 100 points are queued in three parts. The first adds 34, which leaves
    // 66 for the others.
    app.tag_set_idx_max = 3;
    AddTotalDamageReq(app, 100);
    EXPECT_EQ(app.addBtlTotalDamageReqIdx, 3);
    AddTotalDamageReqCtrl(app);
    EXPECT_EQ(app.btlTotalDamage, 34);
    // More calls than there are parts left: the total must stop at exactly 100.
    for (int i = 0; i < 12; ++i) AddTotalDamageReqCtrl(app);
    EXPECT_EQ(app.btlTotalDamage, 100);
}

// Samples the height at four moments: on the ground, high in the first bounce, low in the second,
// and at rest again by 0.9.
TEST(DamageNumbers, BounceTwiceAndLand) {
    EXPECT_EQ(BezieDamageMoveGet(0), 0);
    EXPECT_EQ(BezieDamageMoveGet(0.25f), 40);
    EXPECT_NEAR(BezieDamageMoveGet(0.65f), 8, 0.01);
    EXPECT_EQ(BezieDamageMoveGet(0.9f), 0);
}

TEST_F(Damage, StatusIconsMatchTheReferenceImage) {
    load_stage_images(app);
    app.btl_pha = battle_phase::change_row;
    app.btl_chr_stat[kFirstEnemy] = ailment::atk_up | ailment::mnd_down | ailment::poison;
    app.btl_chr_add_str[kFirstEnemy] = 30;
    app.btl_chr_add_mnd[kFirstEnemy] = -15;
    app.btl_chr_flg3[kFirstEnemy] = battler_flag3::resists_sleep | battler_flag3::heals_each_turn;
    app.btl_chr_stat[kFirstEnemy + 2] = ailment::sleep;
    app.btl_chr_hp_write[kFirstEnemy + 1] = 400;
    constexpr int kRowOfFire = 3;
    // Plans are indexed by enemy, not by battler, so entry 0 belongs to kFirstEnemy. The action
    // comes first, then the skill.
    app.btl_emy_act_keep[0] = {action::skill, kRowOfFire, 1};
    app.btl_emy_act_keep[1] = app.btl_emy_act_keep[2] = {action::attack, 0, 1};
    EXPECT_EQ(GetBtlStatUpdownRank(app, kFirstEnemy, 2), 2);
    expect_reference_image("battle_view", "icons", run_frames(2));
}

TEST_F(Damage, StatesWithoutIconsTakeNoRoom) {
    app.btl_chr_stat[kFirstEnemy] |= ailment::atk_up;
    // Taken with one visible state already present, so the checks don't depend on how many icons
    // an enemy has anyway.
    const int icons = icon_count(app, kFirstEnemy);
    // This state is real but has no icon, so it must not leave a gap in the row. The next one has
    // an icon and adds exactly one.
    app.btl_chr_stat[kFirstEnemy] |= ailment::mdef_up;
    EXPECT_EQ(icon_count(app, kFirstEnemy), icons);
    app.btl_chr_stat[kFirstEnemy] |= ailment::mnd_up;
    EXPECT_EQ(icon_count(app, kFirstEnemy), icons + 1);
}

TEST_F(Damage, DescriptionMentionsDoubleActions) {
    // A copy of the text without the flag. Only a difference is required, not a certain wording.
    const std::string plan = enemy_description(app, kFirstEnemy);
    app.btl_chr_flg2[kFirstEnemy] |= battler_flag2::two_actions;
    EXPECT_NE(enemy_description(app, kFirstEnemy), plan);
}

TEST_F(Damage, EveryEnemyIconHasADescription) {
    // Bits tried while one of these states is set are left out of the check for descriptions.
    constexpr int kUnseen = ailment::mdef_up | ailment::mdef_down;
    constexpr int kSheet = 262;
    load_stage_images(app);
    // The number of states before any is added. Whatever raises it counts as shown to the player.
    const int icons = state_count(app, kFirstEnemy);
    for (const AilmentKind& kind : kAilmentKinds) {
        if (kind.icon) {
            // An icon number of 0 means that there is none. For the others, a width above 1 shows
            // that a picture was loaded.
            EXPECT_GT(get_ptn_width(app, kSheet + kind.icon), 1)
                << "there should be a picture for icon " << kind.icon;
        }
        // Replaces all ailments by this single one and keeps the old value, which is put back
        // below.
        const int previous = std::exchange(app.btl_chr_stat[kFirstEnemy], kind.bit());
        // Only kinds with an effect must raise the count. The others may do so or not.
        EXPECT_TRUE(state_count(app, kFirstEnemy) > icons || !kind.effect)
            << "there should be an icon for ailment " << kind.id;
        app.btl_chr_stat[kFirstEnemy] = previous;
    }
    int described_count = 0;
    // Takes the word by reference, so the same check can switch bits on in four different fields
    // and restore each of them.
    const auto check_all_bits = [&](const char* word, int& bits) {
        for (int bit = 0; bit < 32; ++bit) {
            // The shift is done unsigned because bit 31 doesn't fit into a positive int.
            const int previous = std::exchange(bits, bits | static_cast<int>(1u << bit));
            // Bits that add no state are skipped, as there is nothing to describe.
            if (state_count(app, kFirstEnemy) > icons &&
                !(app.btl_chr_stat[kFirstEnemy] & kUnseen)) {
                ++described_count;
                EXPECT_NE(enemy_description(app, kFirstEnemy), "") << word << " bit " << bit;
            }
            bits = previous;
        }
    };
    check_all_bits("btl_chr_stat", app.btl_chr_stat[kFirstEnemy]);
    check_all_bits("btl_chr_flg", app.btl_chr_flg[kFirstEnemy]);
    check_all_bits("btl_chr_flg2", app.btl_chr_flg2[kFirstEnemy]);
    check_all_bits("btl_chr_flg3", app.btl_chr_flg3[kFirstEnemy]);
    // Guards against a loop that skips nearly every bit and so passes without checking much.
    EXPECT_GT(described_count, 30);
}

TEST_F(Damage, StrongAttackIconDependsOnlyOnThePlan) {
    constexpr int kGreatBlow = 275, kClaw = 256;
    // Returns the icon for a plan, after checking that it stays the same when the first party
    // member has only 1 HP left. The icon must not reveal whether a blow would be deadly.
    const auto displayed_icon = [&](int act, int skill) {
        app.btl_emy_act_keep[0] = {act, skill, 1};
        const int healthy = enemy_intent(app, kFirstEnemy)->action_icon;
        const auto hp = std::exchange(app.btl_chr_hp[0], 1);
        EXPECT_EQ(enemy_intent(app, kFirstEnemy)->action_icon, healthy);
        app.btl_chr_hp[0] = hp;
        return healthy;
    };
    EXPECT_EQ(displayed_icon(action::attack, 0), intent_icon::physical_hit);
    EXPECT_EQ(displayed_icon(action::skill, kClaw), intent_icon::physical_skill);
    EXPECT_EQ(displayed_icon(action::skill, kGreatBlow), intent_icon::strong_physical_hit);
    // Comes last because nothing clears the flag again. With it, even a plain attack counts as
    // strong.
    app.btl_chr_flg3[kFirstEnemy] |= battler_flag3::next_damage_up;
    EXPECT_EQ(displayed_icon(action::attack, 0), intent_icon::strong_physical_hit);
}

TEST_F(Damage, EnemyIconsAreInRowsOfThree) {
    // Position of one of five icons, which fill a row of three and a row of two.
    const auto at = [&](int number) {
        return GetStatusIconPos(app, kFirstEnemy, 100, 100, 5, number);
    };
    EXPECT_EQ(at(0), Vec2(43, 100));
    EXPECT_EQ(at(2), Vec2(43 + 76, 100));
    // Icons are 38 apart. The second row is 28 higher and starts half a step further right, 43 +
    // 19 = 62, so its two icons are centred over the three.
    EXPECT_EQ(at(3), Vec2(62, 72));
    // A party member's icons aren't broken into rows of three: number 6 of seven still has the y
    // of the start, 20.
    EXPECT_EQ(GetStatusIconPos(app, 0, 10, 20, 7, 6), Vec2(48, 20));
}

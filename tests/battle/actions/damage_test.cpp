/*
 * These tests follow damage from the bare formula to the loss of HP. `BtlBaceDamageGet` works out
 * a hit from the actor's stats, the chosen command and the target's element. The request functions
 * queue signed HP changes, redirecting or weakening them where flags say so, and `apply_damage`
 * carries them out and returns what one battler lost. The actor and command must therefore be set
 * before a hit is calculated or requested.
 */
#include "battle/actions/damage.h"

#include "battle/actions/damage_modifiers.h"
#include "battle/actions/damage_requests.h"
#include "battle/actions/death_effects.h"
#include "battle/actions/fight.h"
#include "battle/actions/status_counters.h"
#include "common/random.h"
#include "data/tables/elements.h"
#include "data/tables/skills.h"

using namespace seirinki;

namespace {

constexpr int kWaterSkill = 17;

TEST(DamageFormula, AppliesModifiersInAFixedOrder) {
    struct Case {
        std::int64_t damage;
        DamageModifiers changes;
        std::int64_t result;
    };
    // Percentages multiply in turn, then guarding and companions each halve: 1000 * 1.5 / 2 = 750,
    // and 1000 * 2 * 0.5 / 2 = 500. The result stays between 1, even at -150 percent, and
    // 999,999,999. The last case passes through values too large for 32 bits.
    for (const auto& [damage, changes, result] : {
             Case{1000, {}, 1000},
             Case{1000, {.bonus_percent = 50}, 1500},
             Case{1000, {.bonus_percent = -150}, 1},
             Case{1000, {.element_percent = 50, .guarded = true}, 750},
             Case{1000, {.bonus_percent = 100, .element_percent = -50, .by_companion = true}, 500},
             Case{999'999'999, {.bonus_percent = 400}, 999'999'999},
         }) {
        EXPECT_EQ(modified_damage(damage, changes), result);
    }
    EXPECT_EQ(base_damage(300, 100), 900);
    EXPECT_EQ(base_damage(300, 0), 0);
    // A tenth of 9 rounds down to 0, so small damage doesn't vary. For 1000 the spread is 100 each
    // way: a roll of 0 gives 900 and 200 gives 1100.
    EXPECT_EQ(vary_damage(9, 12345), 9);
    EXPECT_EQ(vary_damage(1000, 0), 900);
    EXPECT_EQ(vary_damage(1000, 200), 1100);
}

struct Damage : BattleTest {
    void SetUp() override {
        BattleTest::SetUp();
        set_actor(0);
        app.btl_chr_mnd[0] = app.btl_chr_atk[0] = 500;
        app.btl_chr_mdef[enemy] = app.btl_chr_def[enemy] = 50;
        // Element entries are numbered by enemy, starting at 0, unlike the `btl_chr_` arrays,
        // which use the battler index.
        app.btl_emy_zoku[0] = element::none;
    }
    /// Returns the average damage of a hit, always from the same random numbers.
    double average_energy_damage() {
        constexpr int kHits = 500;
        // Reseeding on each call gives two averages the same rolls, so their ratio shows just the
        // effect of the element.
        set_seed(app, RandomStream::game, 7);
        std::int64_t sum = 0;
        for (int i = 0; i < kHits; ++i) sum += BtlBaceDamageGet(app, 0, enemy, AttackKind::energy);
        return static_cast<double>(sum) / kHits;
    }
    bool is_requested(int kind) const {
        return std::ranges::any_of(app.req_dam_tbl, [&](const auto& row) {
            return row[request_column::target] == enemy && row[request_column::kind] == kind;
        });
    }
};

TEST_F(Damage, WaterDealsHalfAgainMoreToFire) {
    app.btl_com_dat = command::energy_skill;
    app.selectSkillIdx = kWaterSkill;
    const double neutral = average_energy_damage();
    // This must come before the fire hits: calculating a hit on a weakness queues the marker by
    // itself, and nothing here empties the table.
    EXPECT_FALSE(is_requested(damage_kind::weakness_marker));
    app.btl_emy_zoku[0] = element::fire;
    EXPECT_NEAR(average_energy_damage() / neutral, 1.5, 0.02);
    EXPECT_TRUE(is_requested(damage_kind::weakness_marker));
    app.btl_emy_zoku[0] = element::earth;  // halves damage by water
    EXPECT_NEAR(average_energy_damage() / neutral, 0.5, 0.02);
}

TEST_F(Damage, DamageVariesByTenPercent) {
    app.btl_com_dat = command::energy_skill;
    app.selectSkillIdx = kWaterSkill;
    // The extremes start at the opposite ends of the range, so the first hit replaces both.
    std::int64_t min_damage = kMaxDamage, max_damage = 0, sum = 0;
    constexpr int kHits = 10'000;
    for (int i = 0; i < kHits; ++i) {
        const auto damage = BtlBaceDamageGet(app, 0, enemy, AttackKind::energy);
        min_damage = std::min(min_damage, damage);
        max_damage = std::max(max_damage, damage);
        sum += damage;
    }
    const double mean = static_cast<double>(sum) / kHits;
    EXPECT_NEAR(static_cast<double>(min_damage), mean * 0.9, mean * 0.01);
    EXPECT_NEAR(static_cast<double>(max_damage), mean * 1.1, mean * 0.01);
}

TEST_F(Damage, MetalEnemiesTakeOneDamageOrNone) {
    app.btl_com_dat = command::attack;
    app.btl_chr_def[enemy] = -1;
    int missed = 0;
    for (int i = 0; i < 1000; ++i) {
        const auto damage = BtlBaceDamageGet(app, 0, enemy, AttackKind::physical);
        ASSERT_TRUE(damage == 0 || damage == 1);
        missed += damage == 0;
    }
    // About 70 percent of hits miss. The tolerance of 60 is roughly four standard deviations for
    // 1000 tries, so chance alone rarely fails the test.
    EXPECT_NEAR(missed, 700, 60);
}

TEST_F(Damage, ComboBonusGrowsWithHits) {
    // The bonus reaches its ceiling of 250 at 104 hits or sooner, and 999 hits add nothing more.
    for (const auto& [hits, percent] :
         {std::pair{0, 0}, {1, 1}, {24, 25}, {99, 240}, {104, 250}, {999, 250}}) {
        EXPECT_EQ(BtlComboDamageUpGet(hits, {}), percent) << hits;
    }
}

struct DamageRequests : Damage {
    // Takes damage as a positive number and negates it, because a request holds the change in HP.
    // The actor is set first so that a mirror has someone to send the hit back to.
    void hit(int from, int target, std::int64_t damage, int kind = damage_kind::hit) {
        set_actor(from);
        app.btl_com_dat = command::attack;
        BtlDamageReqCtrl_O(app, target, {.amount = -damage, .kind = kind});
    }
};

TEST_F(DamageRequests, TwoMirrorsReflectAHitOnce) {
    app.btl_chr_flg2[0] |= battler_flag2::physical_mirror;
    app.btl_chr_flg2[enemy] |= battler_flag2::physical_mirror;
    const int attacker_hp = app.btl_chr_hp[0];
    // The enemy's mirror returns the hit to member 0, whose own mirror must not return it again:
    // the enemy loses 0 and the attacker the full 10.
    hit(0, enemy, 10);
    EXPECT_EQ(apply_damage(enemy), 0);
    EXPECT_EQ(attacker_hp - app.btl_chr_hp[0], 10);
}

TEST_F(DamageRequests, CoveringMemberTakesTheHit) {
    app.btl_chr_flg[1] |= battler_flag::covers_all;
    const int covered_hp = app.btl_chr_hp[0];
    hit(enemy, 0, 10);
    EXPECT_EQ(apply_damage(1), 10);
    EXPECT_EQ(app.btl_chr_hp[0], covered_hp);
    // A hit aimed at the covering member itself must still land just once.
    hit(enemy, 1, 10);
    EXPECT_EQ(apply_damage(1), 10);
}

TEST_F(DamageRequests, SingleHitGuardNeverHeals) {
    for (int i = 0; i < 20; ++i) {
        // Each hit uses up the guard, so it is set again on every pass. A hit of 10 shrinks to 0
        // or 1; a negative loss would mean healing.
        app.btl_chr_flg3[0] |= battler_flag3::physical_guard_once;
        hit(enemy, 0, 10);
        const int loss = apply_damage(0);
        EXPECT_TRUE(loss == 0 || loss == 1) << loss;
        EXPECT_FALSE(app.btl_chr_flg3[0] & battler_flag3::physical_guard_once);
    }
}

TEST_F(DamageRequests, PoisonLeavesOneHpButHitsCanKill) {
    // Damage far above the enemy's HP stops at 1 when it is non-lethal. An ordinary hit then takes
    // that last point, and the defeated enemy's area becomes -1.
    hit(0, enemy, 1'000'000, damage_kind::non_lethal);
    apply_damage(enemy);
    EXPECT_EQ(app.btl_chr_hp[enemy], 1);
    hit(0, enemy, 1);
    apply_damage(enemy);
    EXPECT_EQ(app.btl_chr_hp[enemy], 0);
    EXPECT_EQ(app.btl_chr_area[enemy], -1);
}

TEST_F(DamageRequests, HitsWakeSleepers) {
    app.btl_chr_stat[enemy] |= ailment::sleep;
    // The flag is written directly, so its counter is set to match.
    BtlStatusCounterSet(app, enemy, counter::sleep, 3, 3);
    hit(0, enemy, 1);
    apply_damage(enemy);
    EXPECT_FALSE(app.btl_chr_stat[enemy] & ailment::sleep);
    // Being woken by a hit leaves the target resistant to sleep.
    EXPECT_TRUE(app.btl_chr_flg3[enemy] & battler_flag3::resists_sleep);
}

TEST_F(DamageRequests, AFullQueueTakesNothingMore) {
    // Requests of 0 fill the queue without touching HP, so a final loss of 0 shows that the -10
    // was never added.
    for (int i = 0; i < 500; ++i) BtlDamageReq(app, enemy, {.amount = 0});
    EXPECT_EQ(BtlDamageReqCtrl(app, enemy, {.amount = -10}), 0);
    EXPECT_EQ(apply_damage(enemy), 0);
}

using DeathEffects = BattleTest;

TEST_F(DeathEffects, CounterAndExplosionTriggerOnce) {
    set_actor(enemy);
    app.keep_act_chr_idx = static_cast<std::int8_t>(enemy);
    app.btl_chr_hp[0] = 0;
    app.btl_chr_flg2[0] |= battler_flag2::counter_on_death;
    EXPECT_TRUE(trigger_death_effects(app));
    // Asked again before the queued damage is applied, so a repeated trigger would show up here.
    EXPECT_FALSE(trigger_death_effects(app));
    EXPECT_GT(apply_damage(enemy), 0);

    app.btl_chr_hp[enemy] = 0;
    app.btl_chr_flg2[enemy] |= battler_flag2::explodes_on_death;
    EXPECT_TRUE(trigger_death_effects(app));
    // Member 0 is already down, so the explosion is measured on member 1.
    EXPECT_GT(apply_damage(1), 0);
}

}  // namespace

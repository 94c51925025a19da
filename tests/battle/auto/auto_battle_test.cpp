/*
 * Tests how party members choose their actions when they fight by themselves. Most tests arrange a
 * situation through HP, flags, items, skills and a tactic, put one member at the head of the
 * queue, call auto_brain_set and then read the chosen action or target. Others play long battles,
 * in which choose_action sends party members through the same function. The fixture teaches skills
 * before the battle starts and strengthens the party afterwards, so a test that needs a narrow
 * choice has to take skills away again.
 */
#include "battle/auto/auto_battle.h"

#include <set>

#include "battle/actions/whole_battle.h"
#include "battle/auto/party_needs.h"
#include "battle/auto/skill_choice.h"
#include "battle/flow/enemy_actions.h"
#include "data/tables/auto_battle.h"
#include "data/tables/growth.h"
#include "party/elements.h"
#include "party/items.h"
#include "party/roster.h"
#include "party/skills.h"
#include "party/tactics.h"
#include "support/table_override.h"

using namespace seirinki;

namespace {

/// Battles in which the party fights by its tactics and the enemies only use normal attacks.
struct AutoBattle : SimulatedBattle {
    void SetUp() override {
        learn_skills();
        start_long_battle(5);
    }

    void start_long_battle(int group) {
        start_battle(group);
        // This has to follow start_battle, which sets up the battlers and the slot of the first
        // enemy.
        for (int idx = 0; idx < enemy; ++idx) strengthen(idx);
    }

    /// Makes a party member strong enough for a battle of many turns.
    void strengthen(int idx) {
        constexpr int kHp = 2000, kEp = 300, kStat = 200;
        app.btl_chr_hp[idx] = app.btl_chr_hp_write[idx] = app.btl_chr_hp_max[idx] = kHp;
        app.btl_chr_sp[idx] = app.btl_chr_sp_write[idx] = app.btl_chr_sp_max[idx] = kEp;
        app.btl_chr_atk[idx] = app.btl_chr_def[idx] = app.btl_chr_mdef[idx] = kStat;
    }

    // Gives all characters a rank of 30 in each element and the first 150 skills, so that neither
    // ranks nor missing skills narrow the choice.
    void learn_skills() {
        constexpr int kSkills = 150;
        for (int character = 0; character < kCharacters; ++character) {
            for (int element = 0; element < kElements; ++element) {
                set(app, saved::element_rank(element, character), 30);
            }
            for (int skill = 0; skill < kSkills; ++skill) {
                SetCharaSkill(app, character, skill, true);
            }
        }
    }

    // Takes a slot in the battle, while skills belong to characters, hence the conversion with
    // GetCharaID.
    void forget_skills(int idx) {
        for (int skill = 0; skill < kPartySkills; ++skill)
            SetCharaSkill(app, GetCharaID(app, idx), skill, false);
    }

    // Tactics are saved for each character, so they are set for all of them, whoever is in the
    // party.
    void set_tactic(int tactic) {
        for (int i = 0; i < kCharacters; ++i) set(app, saved::tactics_type[i], tactic);
    }

    void choose_action() override {
        const int actor = acting_battler(app);
        if (actor < enemy) return auto_brain_set(app, actor);
        // Draws until it finds a party member who still stands. At least one has to be left, or
        // the loop won't end.
        for (int target = random_below(enemy);; target = random_below(enemy)) {
            if (app.btl_chr_hp[target] < 1) continue;
            return BtlNormalAttackDataSet(app, actor, app.btl_chr_area[target]);
        }
    }

    /// Runs a battle and returns how many turns it took, or -1 if it hangs or isn't over after
    /// `max_turns` turns.
    int run_battle(int max_turns) {
        for (int i = 0; i < max_turns; ++i) {
            if (!run_turn()) return -1;
            // Once a side has fallen, the turn isn't closed, as there is no next battler to
            // prepare for.
            if (!is_undecided()) return i;
            end_turn();
        }
        return -1;
    }

    /// Returns the EP used in 600 turns of a battle in which no member can be defeated.
    int measure_ep_use(int tactic) {
        start_long_battle(5);
        set_tactic(tactic);
        int spent = 0;
        for (int i = 0; i < 600; ++i) {
            // Refills the HP of both sides before each turn, so that the battle goes on for all
            // 600 turns.
            app.btl_chr_hp = app.btl_chr_hp_write = app.btl_chr_hp_max;
            // What is missing now was spent since the last refill. The first pass adds 0, as the
            // party starts with full EP. The sum has to be taken before the EP are refilled below.
            for (int idx = 0; idx < enemy; ++idx)
                spent += app.btl_chr_sp_max[idx] - app.btl_chr_sp[idx];
            app.btl_chr_sp = app.btl_chr_sp_write = app.btl_chr_sp_max;
            EXPECT_TRUE(run_turn());
            end_turn();
        }
        return spent;
    }
};

TEST_F(AutoBattle, EveryBattleEndsWithEveryTactic) {
    for (int battle = 0; battle < 120; ++battle) {
        start_long_battle(1 + battle);
        // The remainder runs through the tactics numbered below custom, so the battles use each of
        // them in turn.
        set_tactic(battle % tactic::custom);
        EXPECT_NE(run_battle(1000), -1) << "group " << 1 + battle;
    }
}

TEST_F(AutoBattle, EconomySpendsLessThanAttack) {
    // Both runs begin with a new battle and the same strengthened party, so that only the tactic
    // differs.
    EXPECT_LT(measure_ep_use(tactic::economy), measure_ep_use(tactic::attack));
}

TEST_F(AutoBattle, MemberWithoutAllowedActionsDefends) {
    set_tactic(tactic::custom);
    // With all actions from attack to item ruled out, guarding is what remains.
    for (int action = tactic_action::attack; action <= tactic_action::item; ++action)
        set(app, saved::custom_tactics(action, GetCharaID(app, 0)), kNeverRating);
    set_actor(0);
    auto_brain_set(app, 0);
    EXPECT_TRUE(app.btl_chr_flg[0] & battler_flag::guarding);
}

TEST_F(AutoBattle, SealedMemberDoesNotCast) {
    set_tactic(tactic::support);
    app.btl_chr_stat[0] |= ailment::seal;
    // Repeated, as a single choice without a skill could be chance.
    for (int i = 0; i < 20; ++i) {
        set_actor(0);
        auto_brain_set(app, 0);
        EXPECT_FALSE(app.btl_chr_flg[0] & battler_flag::skill_prepared);
    }
}

TEST_F(AutoBattle, SupportersAttackWhenNobodyNeedsHelp) {
    // Without skills and with everybody at full HP, a supporter has nothing to heal or to
    // strengthen. The member should then attack and not waste the turn on guarding.
    forget_skills(0);
    set_tactic(tactic::support);
    set_actor(0);
    auto_brain_set(app, 0);
    EXPECT_FALSE(app.btl_chr_flg[0] & battler_flag::guarding);
}

TEST_F(AutoBattle, GroupHealingItemsAreUsedLast) {
    constexpr int kPlain = 0, kForAll = 13;
    // Two members at 100 of 2000 HP are far below the limit of 30%, so an item for the whole group
    // would be tempting.
    for (int idx = 0; idx < 2; ++idx) app.btl_chr_hp[idx] = app.btl_chr_hp_write[idx] = 100;
    item_set(app, kPlain, 1);
    item_set(app, kForAll, 1);
    EXPECT_EQ(best_heel_item_get(app, 0, 30, RestoredPoints::hp), kPlain);
    // With the plain item gone, the one for the whole group is chosen after all.
    item_set(app, kPlain, 0);
    EXPECT_EQ(best_heel_item_get(app, 0, 30, RestoredPoints::hp), kForAll);
}

TEST_F(AutoBattle, SupportersHealTheWeakestMember) {
    set_tactic(tactic::support);
    set_actor(0);
    // Slot 2 has 500 of 2000 HP, or 25%, and slot 3 has 200, or 10%. Both are under 30%, so two
    // members count as low, and slot 3 is the weakest.
    app.btl_chr_hp[2] = app.btl_chr_hp_write[2] = app.btl_chr_hp_max[2] / 4;
    app.btl_chr_hp[3] = app.btl_chr_hp_write[3] = app.btl_chr_hp_max[3] / 10;
    EXPECT_EQ(find_lowest_hp(app, 30), 3);
    EXPECT_EQ(count_low_hp(app, 30), 2);
    for (int item = 0; item < 6; ++item) item_add(app, item, 5);
    auto_brain_set(app, 0);
    // Healing with an item and healing with a skill are both fine here. What matters is that the
    // help goes to slot 3.
    const bool heals =
        app.btlAction == action::item || app.btl_chr_flg[0] & battler_flag::skill_prepared;
    EXPECT_TRUE(heals);
    EXPECT_EQ(app.Attack_Target, 3);
}

TEST_F(AutoBattle, SupporterWithoutEpToReviveHealsInstead) {
    constexpr int kHealer = 1, kFallen = 2, kFriend = 3, kForHealingOnly = 50;
    set_tactic(tactic::support);
    // This marks a story battle, as `guards` below also shows.
    app.normalBtlMode = false;
    app.btl_chr_hp[kFallen] = app.btl_chr_hp_write[kFallen] = 0;
    // 900 of 2000 HP: hurt enough to be healed, but not in such danger that healing would come
    // before a revival anyway.
    app.btl_chr_hp[kFriend] = app.btl_chr_hp_write[kFriend] =
        app.btl_chr_hp_max[kFriend] * 45 / 100;
    // Enough EP for a healing skill, but not for a revival.
    app.btl_chr_sp[kHealer] = app.btl_chr_sp_write[kHealer] = kForHealingOnly;
    set_actor(kHealer);
    auto_brain_set(app, kHealer);
    EXPECT_TRUE(app.btl_chr_flg[kHealer] & battler_flag::skill_prepared);
    EXPECT_EQ(app.Attack_Target, kFriend);
}

TEST_F(AutoBattle, MembersWhoBlockEnergyAreHealedWithItems) {
    constexpr int kPotion = 2, kHealer = 1, kFriend = 3;
    set_tactic(tactic::support);
    item_set(app, kPotion, 9);
    app.btl_chr_hp[kFriend] = app.btl_chr_hp_write[kFriend] = 200;
    // The pass without the flag has to come first, since the flag is only added and never removed.
    // In that pass the healer shouldn't use an item, although potions are at hand.
    for (const int guard : {0, int{battler_flag::blocks_energy}}) {
        app.btl_chr_flg[kFriend] |= guard;
        set_actor(kHealer);
        // Clears the action of the previous pass, which could otherwise be mistaken for the new
        // choice.
        app.btlAction = action::none;
        auto_brain_set(app, kHealer);
        EXPECT_EQ(app.btlAction == action::item, guard != 0);
    }
}

TEST_F(AutoBattle, HealingComesBeforeAttackingUnlessDisabled) {
    constexpr int kPotion = 2, kRevival = 20;
    // Returns the item chosen for a member with these HP, or -1 if the actor does something else.
    const auto chosen = [&](int hp) {
        app.btl_chr_hp[3] = app.btl_chr_hp_write[3] = hp;
        set_actor(0);
        auto_brain_set(app, 0);
        return app.btlAction == action::item ? int{app.have_item_list[0]} : -1;
    };
    forget_skills(0);
    item_set(app, kPotion, 1);
    item_set(app, kRevival, 1);
    set_tactic(tactic::attack);
    // 1500 of 2000 HP are 75%, which isn't worth a potion to an attacker; 200 are 10%, and 0 calls
    // for a revival.
    EXPECT_EQ(chosen(1500), -1);
    EXPECT_EQ(chosen(200), kPotion);
    EXPECT_EQ(chosen(0), kRevival);
    // Makes sure that a potion is in stock, so that the last check can't pass merely for want of
    // one.
    item_set(app, kPotion, 1);
    set_tactic(tactic::custom);
    // Starts one after attack, so that attacking is the only one of these actions left to the
    // member.
    for (int action = tactic_action::attack + 1; action <= tactic_action::item; ++action)
        set(app, saved::custom_tactics(action, GetCharaID(app, 0)), kNeverRating);
    EXPECT_EQ(chosen(200), -1);
}

TEST_F(AutoBattle, EveryTacticCuresAilmentsInStoryBattles) {
    constexpr int kRemedy = 17;
    forget_skills(0);
    item_set(app, kRemedy, 1);
    app.btl_chr_stat[3] |= ailment::paralysis;
    app.normalBtlMode = false;
    for (const int tactic : {tactic::balance, tactic::attack, tactic::support, tactic::economy}) {
        set_tactic(tactic);
        set_actor(0);
        // Set to something other than an item, so that the check below sees the choice of this
        // round and not of the one before.
        app.btlAction = action::attack;
        auto_brain_set(app, 0);
        EXPECT_EQ(app.btlAction, action::item) << tactic;
        EXPECT_EQ(app.Attack_Target, 3) << tactic;
    }
}

TEST_F(AutoBattle, MembersGuardOnlyAgainstStrongHitsInStoryBattles) {
    // Returns whether the member guards. The size of the enemy's bonus is the same in each case;
    // only the flag decides whether the blow is charged.
    const auto guards = [&](bool story, bool breath) {
        app.normalBtlMode = !story;
        // Removes the guard of the previous call, which would otherwise count as a new one.
        app.btl_chr_flg[0] = 0;
        app.btl_chr_flg3[enemy] = breath ? int{battler_flag3::next_damage_up} : 0;
        app.BtlNextDamUpValue[enemy] = 150;
        set_actor(0);
        auto_brain_set(app, 0);
        return (app.btl_chr_flg[0] & battler_flag::guarding) != 0;
    };
    set_tactic(tactic::attack);
    // A blow takes more than half of a member's HP if the enemy has charged it before.
    app.btl_chr_atk[enemy] = 600;
    // Leaves the enemy as the only entry in the order of turns. Its plan to attack is set as well,
    // so the member has a coming blow to predict.
    app.btl_act_order_tbl.fill(-1);
    app.btl_act_order_tbl[1] = static_cast<std::int16_t>(enemy);
    app.btl_emy_act_keep[0][enemy_plan::action] = action::attack;
    EXPECT_TRUE(guards(true, true));
    EXPECT_FALSE(app.BtlNextDamUpFlg[enemy])
        << "predicting a blow shouldn't use up the enemy's damage bonus";
    // Each of these two cases takes away one condition: first the charge, then the story battle.
    // Without either of them the member doesn't guard.
    EXPECT_FALSE(guards(true, false));
    EXPECT_FALSE(guards(false, true));
}

constexpr int kSlows = 55, kHastens = 41;
/// Values of `SupportChoice::test`.
enum Test { lacks_state = 2, ep_below = 4, in_state = 6, is_waiting = 7, is_other = 8 };
// A list with a single choice: slow a random enemy that isn't slowed yet. As a target must lack
// the state, no enemy is slowed twice.
constexpr List<SupportChoice> kWeakening{
    "stat_skill_tbl", {{kSlows, ailment::agl_down, target_order::random, lacks_state}}};

TEST_F(AutoBattle, WeakeningSkillsTargetEachEnemyOnce) {
    constexpr int kFolk = 2;
    forget_skills(kFolk);
    // The only skill this member has left, so any prepared skill must be this one.
    SetCharaSkill(app, GetCharaID(app, kFolk), kSlows, true);
    set_tactic(tactic::attack);
    // Collects the targets of 100 choices. The choice is partly random, so a single one wouldn't
    // show which enemies can be picked.
    const auto choose_targets = [&] {
        std::set<int> targets;
        for (int i = 0; i < 100; ++i) {
            // Without this, a skill prepared in an earlier round would be counted again.
            app.btl_chr_flg[kFolk] = 0;
            set_actor(kFolk);
            auto_brain_set(app, kFolk);
            if (app.btl_chr_flg[kFolk] & battler_flag::skill_prepared)
                targets.insert(app.Attack_Target);
        }
        return targets;
    };
    const int last = app.btl_chr_max - 1;
    // Leaves the last enemy as the only one that can still be slowed.
    for (int idx = enemy; idx < last; ++idx) app.btl_chr_stat[idx] = ailment::agl_down;
    // This check runs before the table is replaced, and the member doesn't cast the skill here
    // even though one enemy could be slowed.
    EXPECT_EQ(choose_targets(), std::set<int>{});
    const TableOverride weakening(GDAT::stat_skill_tbl, kWeakening);
    EXPECT_EQ(choose_targets(), std::set{last});
    app.btl_chr_stat[last] = ailment::agl_down;
    // With all enemies slowed, the list offers no target any more.
    EXPECT_EQ(choose_targets(), std::set<int>{});
}

constexpr int kAtLastHp = 1;  ///< a value for `in_state`
// Each list has one choice for the same skill, so that the outcome depends only on the target
// rule. The second number is the value its test compares with: 50 for the EP, kAtLastHp for the
// state.
constexpr List<SupportChoice> kFewEp{"few EP", {{kHastens, 50, target_order::random, ep_below}}},
    kOneHp{"one HP", {{kHastens, kAtLastHp, target_order::random, in_state}}},
    kNobody{"only for the caster, but not for oneself: nobody",
            {{kHastens, 0, target_order::only_caster, is_other}}},
    kOnlyCaster{"the caster", {{kHastens, 0, target_order::only_caster, is_waiting}}};

TEST_F(AutoBattle, SupportSkillsFollowTheirTargetRule) {
    constexpr int kCaster = 1, kTired = 2, kDying = 3;
    set_actor(kCaster);
    // Only the _write values are lowered, so the rules have to read these: btl_chr_sp of the tired
    // member is still full.
    app.btl_chr_sp_write[kTired] = 10;
    app.btl_chr_hp_write[kDying] = 1;
    // Gives the caster a wait above 0, which the rule for kOnlyCaster looks for.
    app.btl_act_que_time_cnt[kCaster] = 1;
    for (const auto& [choices, receiver] :
         {std::pair{&kFewEp, kTired}, {&kOneHp, kDying}, {&kNobody, -1}, {&kOnlyCaster, kCaster}}) {
        // The override is local to the loop, so each pass creates one for its own list.
        const TableOverride support(GDAT::sup_skill_tbl, *choices);
        EXPECT_EQ(skill_all_up_kouka_tag_chk(app, {kHastens}).target, receiver) << choices->name;
    }
}

TEST_F(AutoBattle, AbsorbedOrBlockedSkillsAreNotCastInStoryBattles) {
    constexpr int kFire = 0;
    forget_skills(0);
    SetCharaSkill(app, GetCharaID(app, 0), kFire, true);
    set_tactic(tactic::attack);
    app.normalBtlMode = false;
    // Marks all enemies alike, so that no unmarked one remains as a target, and returns how many
    // of 50 choices led to a skill.
    const auto casts = [&](int marks, int marks3) {
        for (int idx = enemy; idx < app.btl_chr_max; ++idx) {
            // Assigned and not added, so the marks of the previous call are gone.
            app.btl_chr_flg[idx] = marks;
            app.btl_chr_flg3[idx] = marks3;
        }
        int count = 0;
        for (int i = 0; i < 50; ++i) {
            app.btl_chr_flg[0] = 0;
            set_actor(0);
            auto_brain_set(app, 0);
            count += (app.btl_chr_flg[0] & battler_flag::skill_prepared) != 0;
        }
        return count;
    };
    // Shows first that the skill is cast at all without marks. Otherwise the two zeros below would
    // prove nothing.
    EXPECT_GT(casts(0, 0), 0);
    EXPECT_EQ(casts(0, battler_flag3::absorbs_fire), 0);
    EXPECT_EQ(casts(battler_flag::blocks_energy, 0), 0);
}

}  // namespace

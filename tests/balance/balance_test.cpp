// The simulation behind docs/balance.md has simplified rules of its own, for speed. These tests
// compare them with the game's.
#include "balance/fight.h"

#include <gtest/gtest.h>

#include <fstream>
#include <iterator>

#include "balance/story/tactics.h"
#include "battle/battle_game.h"
#include "battle/flow/battlers.h"
#include "battle/flow/field_transition.h"
#include "battle/flow/phases.h"
#include "data/tables/encounters.h"
#include "input/keys.h"
#include "party/items.h"
#include "state/battler_flags.h"
#include "state/phase.h"
#include "state/save_layout.h"
#include "support/by_tactics.h"
#include "support/paths.h"

using namespace seirinki;

namespace {

// Reads the whole file in binary mode, because a translation of line ends would shift the packed
// values.
std::vector<EnemyStats> enemy_stats() {
    std::ifstream file(assets_folder() + "/data/set1_023.bin", std::ios::binary);
    return unpack_enemy_stats(std::string{std::istreambuf_iterator<char>(file), {}});
}

// Takes a snapshot of a battler in the form that the simulation uses. HP and EP start at their
// maximum, whatever the battler has at the moment.
balance::Fighter fighter(const GameLib& app, int idx) {
    balance::Fighter one;
    one.level = app.btl_chr_lv[idx];
    one.hp = one.max_hp = app.btl_chr_hp_max[idx];
    one.ep = one.max_ep = app.btl_chr_sp_max[idx];
    one.atk = app.btl_chr_atk[idx];
    one.def = app.btl_chr_def[idx];
    one.mnd = app.btl_chr_mnd[idx];
    one.mdef = app.btl_chr_mdef[idx];
    one.agl = app.btl_chr_agl[idx];
    return one;
}

TEST(Balance, MonsterStatsMatchTheGame) {
    const std::vector<EnemyStats> stats = enemy_stats();
    BattleGame game;
    GameLib& app = game.app;
    set(app, saved::difficulty, kNormal);
    // Samples every sixth group, from 1 to 139, which makes 24 battles.
    for (int group = 1; group < 140; group += 6) {
        game.start_battle(group);
        // Enemies follow the party in the battler arrays, while btl_emy_no counts enemies from 0.
        // With btl_ply_max = 6, battler 7 is enemy 1.
        for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
            const int monster = app.btl_emy_no[idx - app.btl_ply_max];
            const balance::Fighter met = fighter(app, idx),
                                   made = balance::make_monster(monster, stats.at(monster));
            EXPECT_EQ(made.max_hp, met.max_hp) << "monster " << monster;
            EXPECT_EQ(made.atk, met.atk) << "monster " << monster;
            EXPECT_EQ(made.def, met.def) << "monster " << monster;
            EXPECT_EQ(made.mnd, met.mnd) << "monster " << monster;
            EXPECT_EQ(made.mdef, met.mdef) << "monster " << monster;
        }
    }
}

// Lives outside fight_in_game because the command callback captures nothing and receives just the
// game.
int command_count = 0;

/// What a battle costs: turns of the party, and HP.
struct Cost {
    double turns = 0, hp = 0;
};

// Plays a started battle to its end with the game's own rules and adds up its cost. The caller has
// to start the battle and set the stats first, since they are used as they stand.
Cost fight_in_game(BattleGame& game) {
    constexpr int kMaxFrames = 200'000;
    GameLib& app = game.app;
    // Stands in for the player's menu: each call counts as one turn of the party and chooses a
    // command by tactics.
    game.sys.BtlPlyCommandCtrl = [](GameLib& a) {
        ++command_count;
        choose_by_tactics(a);
    };
    command_count = 0;
    app.gamPha = kPhaseBattle;
    Cost cost;
    const auto party_hp = [&] {
        double hp = 0;
        for (int idx = 0; idx < app.btl_ply_max; ++idx) hp += app.btl_chr_hp[idx];
        return hp;
    };
    double before = party_hp();
    // The limit on frames ends a battle that never finishes, and the check after the loop then
    // reports it.
    for (int i = 0; i < kMaxFrames && app.gamPha == kPhaseBattle; ++i) {
        app.joyTrg = kSelect;  // to continue
        PhaBtlMain(app);
        const double now = party_hp();
        // Adds up losses and ignores healing: HP of 500, 450, 480 and 460 cost 50 + 20 = 70. A
        // frame that ends the battle isn't counted, so a change of HP on leaving it is not taken
        // for damage.
        if (app.gamPha == kPhaseBattle) cost.hp += std::max(0.0, before - now);
        before = now;
    }
    EXPECT_NE(app.gamPha, kPhaseBattle);
    cost.turns = command_count;
    return cost;
}

/// The party in a certain area: its level, skill rank and equipment.
struct PartySetup {
    int area, level, rank;
    balance::Gear gear;
};

/// Gives a battler of the party the values of the simulated member.
void copy_stats(GameLib& app, int idx, const balance::Fighter& member) {
    // The current, written and maximum HP are set together, so the member starts unhurt and the
    // copies agree.
    app.btl_chr_hp[idx] = app.btl_chr_hp_write[idx] = app.btl_chr_hp_max[idx] = member.max_hp;
    // Writes one value to each array passed, at the same battler. The arrays for kept values have
    // to match the working one, or the simulated and the real member could differ during the
    // fight.
    const auto put = [idx](int value, auto&... places) {
        ((places[idx] = static_cast<std::int16_t>(value)), ...);
    };
    put(member.atk, app.btl_chr_atk, app.btl_chr_atk_keep, app.btl_chr_atk_keep2);
    put(member.def, app.btl_chr_def, app.btl_chr_def_keep, app.btl_chr_def_keep2);
    put(member.mnd, app.btl_chr_mnd, app.btl_chr_mnd_keep, app.btl_chr_mnd_keep2);
    put(member.mdef, app.btl_chr_mdef, app.btl_chr_mdef_keep, app.btl_chr_mdef_keep2);
    put(member.agl, app.btl_chr_agl, app.btl_chr_agl_keep);
}

TEST(Balance, SimulatedFightsCostAsMuchAsRealOnes) {
    constexpr int kFights = 30, kMembers = 6;
    const std::vector<EnemyStats> stats = enemy_stats();
    // A fixed seed gives the simulation the same random numbers on each run.
    balance::Random random(1);
    BattleGame game;
    GameLib& app = game.app;
    set(app, saved::difficulty, kNormal);
    // Each row holds the area, the level, the skill rank and the gear.
    constexpr PartySetup kVisits[] = {{7, 45, 24, {5, 215}},
                                      {9, 58, 31, {6, 219}},
                                      {51, 75, 40, {7, 223}},
                                      {40, 90, 50, {12, 239}}};
    for (const PartySetup& visit : kVisits) {
        const auto groups = GDAT::map_monster_group_tbl[visit.area];
        Cost game_cost, simulated_cost;
        for (int i = 0; i < kFights; ++i) {
            game.set_party_level(visit.level);
            // Goes through the groups of the area in turn. With four groups, the sixth fight (i =
            // 5) takes groups[1].
            game.start_battle(groups[i % groups.size()]);
            std::vector<balance::Fighter> party, enemies;
            for (int idx = 0; idx < kMembers; ++idx) {
                party.push_back(balance::make_member(idx, visit.level, visit.gear));
                // Must follow start_battle, which sets up the battlers; the copied values would
                // otherwise be replaced. Both fights then begin with the same party.
                copy_stats(app, idx, party.back());
            }
            for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
                const int monster = app.btl_emy_no[idx - app.btl_ply_max];
                enemies.push_back(balance::make_monster(monster, stats.at(monster)));
            }
            const balance::Outcome outcome =
                balance::fight(party, enemies, stats, visit.rank, random);
            simulated_cost.turns += outcome.party_actions;
            simulated_cost.hp += outcome.hp_lost;
            const Cost cost = fight_in_game(game);
            game_cost.turns += cost.turns;
            game_cost.hp += cost.hp;
        }
        // The game's party knows no skills in this test, so it needs more turns than the simulated
        // one.
        SCOPED_TRACE("level " + std::to_string(visit.level));
        // The totals of 30 fights are compared with wide limits, as the two sides draw different
        // random numbers. If the game needs 100 turns, the simulation must need more than 50 and
        // fewer than 150; for 300 HP lost, it must lose between 100 and 450.
        EXPECT_GT(simulated_cost.turns, game_cost.turns / 2);
        EXPECT_LT(simulated_cost.turns, game_cost.turns * 1.5);
        EXPECT_GT(simulated_cost.hp, game_cost.hp / 3);
        EXPECT_LT(simulated_cost.hp, game_cost.hp * 1.5);
    }
}

TEST(Balance, BestActionForAWeakMemberWithoutSkillsIsAnHpPotion) {
    constexpr int kHpPotion = 1, kEpPotion = 6, kWeakMember = 2;
    BattleGame game;
    GameLib& app = game.app;
    game.start_battle(1);
    // Empties the bag below the first weapon, so that the two potions added next are the whole
    // choice.
    for (int item = 0; item < kFirstWeapon; ++item) item_set(app, item, 0);
    item_set(app, kHpPotion, 1);
    item_set(app, kEpPotion, 1);
    app.btl_chr_hp[kWeakMember] = app.btl_chr_hp_write[kWeakMember] = 1;
    balance::choose_best_action(app);
    EXPECT_EQ(app.btl_com_dat, command::item);
    EXPECT_EQ(app.Attack_Target, kWeakMember);
    // The potion leaves the bag when the action is chosen, before it takes effect.
    EXPECT_EQ(item_get(app, kHpPotion), 0);
    EXPECT_EQ(item_get(app, kEpPotion), 1);
}

}  // namespace

/*
 * Prepares a game for battles and starts them by calling the battle's set-up functions directly,
 * in a fixed order.
 */
#include "battle/battle_game.h"

#include "battle/flow/enemy_groups.h"
#include "battle/flow/start.h"
#include "battle/flow/timeline.h"
#include "common/random.h"
#include "party/roster.h"
#include "party/stats.h"
#include "state/save_layout.h"

using namespace seirinki;

BattleGame::BattleGame(int members, int seed) {
    sys.download = std::make_shared<DownloadState>(DownloadState{resources_, ""});
    start_game(members);
    hen_player_reset(app);
    app.player_max = static_cast<std::int8_t>(members);
    set_seed(app, RandomStream::game, seed);
}

void BattleGame::set_party_level(int level) {
    // Covers all six characters, even in a smaller party. Levels are stored from zero, so level 20
    // becomes 19.
    for (int c = 0; c < 6; ++c) {
        set(app, saved::level_index[c], level - 1);
        lvup_dat_set(app, c, NextExp::set);
    }
}

void BattleGame::start_battle(int group) {
    set(app, saved::monster_group, group);
    // These steps receive only the game state, so the group must be stored first.
    BtlInit(app);
    PhaBtlInitPlyMake(app);
    PhaBtlInitEmyMake(app);
    BtlChrPosSet(app);
    BtlActQueInit(app);
    BtlActQueCtrl(app);
}

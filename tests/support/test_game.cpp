/*
 * Prepares the game's state without a window; start_game then begins a new game on top of it and
 * fills the party.
 */
#include "support/test_game.h"

#include "activities/battle_pass.h"
#include "activities/milestones.h"
#include "activities/missions.h"
#include "party/new_game.h"
#include "party/party.h"
#include "party/roster.h"

TestGame::TestGame() {
    app.width = 1136;
    app.height = 640;
    seirinki::party_init(app);
    seirinki::missions_init();
    seirinki::milestones_init();
    seirinki::battle_pass_init(app);
}

TestGame& TestGame::start_game(int members) {
    // A second start keeps the folder of the first, and a path set by the test is left alone.
    if (sys.mem_path.empty()) {
        saves_folder_ = std::make_unique<TemporaryFolder>();
        sys.mem_path = saves_folder_->path().string() + "/";
    }
    seirinki::game_data_init(app);
    app.scr_msg_idx = -1;  // no message runs
    for (int i = 0; i < members; ++i) seirinki::SetCharaID(app, i, i);
    return *this;
}

/*
 * Lets random battles run for up to 200 turns each and checks after every turn that it came to an
 * end and that all HP are within their limits.
 */
#include "battle/actions/whole_battle.h"

using namespace seirinki;

namespace {

using WholeBattles = SimulatedBattle;

TEST_F(WholeBattles, RandomActionsNeverBlockATurn) {
    constexpr int kBattles = 150, kMaxTurns = 200;
    for (int battle = 0; battle < kBattles; ++battle) {
        // Goes through the groups 1 to 120 and then starts over, so battle 120 uses group 1 again.
        start_battle(1 + battle % 120);
        for (int i = 0; i < kMaxTurns && is_undecided(); ++i) {
            ASSERT_TRUE(run_turn()) << "battle " << battle << ", turn " << i << ", skill "
                                    << app.selectSkillIdx << ", phase " << app.btl_pha;
            for (int idx = 0; idx < app.btl_chr_max; ++idx) {
                ASSERT_GE(app.btl_chr_hp[idx], 0) << "skill " << app.selectSkillIdx;
                ASSERT_LE(app.btl_chr_hp[idx], std::max(1, app.btl_chr_hp_max[idx]));
            }
            if (is_undecided()) end_turn();
        }
    }
}

}  // namespace

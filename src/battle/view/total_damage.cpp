/*
 * Splits each amount of damage into steps and adds them to a displayed total over several frames.
 * `AddTotalDamageReq` appends the steps to a shared array, and `AddTotalDamageReqCtrl` takes them
 * off its end again, so the newest ones come first. The number of waiting steps sets the pace: a
 * long queue shortens the wait and, for actions with several hits, enlarges the batches.
 */
#include "battle/view/total_damage.h"

#include <algorithm>

#include "battle/actions/skill_properties.h"
#include "battle/flow/messages.h"
#include "data/tables/battle_items.h"
#include "render/numbers.h"
#include "state/battler_flags.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

constexpr std::int64_t kMaxTotal = 999'999'999;
constexpr int kMaxStepWait = 3;

/// Returns the number of frames between two steps in which the displayed total grows. The more
/// steps are waiting, the faster they follow each other.
int wait_after_step(int waiting_steps) {
    // 30 waiting steps give a wait of 2 frames, 90 give 1 and 270 give 0.
    constexpr int kLimits[] = {29, 89, 269};  // each of them shortens the wait by one frame
    return kMaxStepWait - static_cast<int>(std::ranges::count_if(
                              kLimits, [&](int limit) { return waiting_steps > limit; }));
}

}  // namespace

void TotalDamageWorkRefresh(GameLib& app) {
    app.btlTotalDamage = 0;
    app.addBtlTotalDamageReqIdx = app.addBtlTotalDamageWait = 0;
    app.addBtlTotalDamageWaitMax = kMaxStepWait;
    app.btl_total_dam_roop_cnt = 1;
}

bool IsBtlMultiAttackType(const GameLib& app) {
    constexpr int kManyHits = 0x20000000;  // in no item so far
    switch (app.btl_com_dat) {
        case command::energy_skill:
        case command::physical_skill:
            return IsBtlSkillMultiAttackType(app.selectSkillIdx);
        case command::item:
            return GDAT::btlItemDataTbl[selected_item(app)].effects & kManyHits;
        default:
            return false;
    }
}

int GetTotalDamageBunkatuValue(const GameLib& app, std::int64_t amount) {
    constexpr int kSteps[] = {1, 2, 3, 4, 6, 7, 8, 10};  // indexed by the number of digits - 1
    constexpr int kStepsPerHit = 2;                      // if an action hits several times
    if (IsBtlMultiAttackType(app)) return kStepsPerHit;
    const int steps = kSteps[std::min(kazu_keta_get(amount), 8) - 1];
    const int targets = app.tag_set_idx_max;
    // With the table's maximum of 10 steps, two targets get 6 steps each, three get 5, and four or
    // more also get 5.
    if (targets >= 4) return steps / 4 + 3;
    return targets >= 2 ? steps / targets + targets - 1 : steps;
}

void AddTotalDamageReq(GameLib& app, std::int64_t amount) {
    if (amount < 1) return;
    const int steps = GetTotalDamageBunkatuValue(app, amount);
    // A single hit of 1,234 on one target makes four steps: three of 308 and a last one of 310.
    const std::int64_t step = amount / steps;
    int& waiting_steps = app.addBtlTotalDamageReqIdx;
    for (int i = 0; i < steps && waiting_steps < std::ssize(app.addBtlTotalDamageReq); ++i) {
        const bool is_last = i == steps - 1;  // the last step also contains the remainder
        app.addBtlTotalDamageReq[waiting_steps] = is_last ? amount - step * i : step;
        ++waiting_steps;
    }
    // Taking the minimum means that a later, shorter queue doesn't lengthen the wait again.
    app.addBtlTotalDamageWaitMax =
        std::min(app.addBtlTotalDamageWaitMax, wait_after_step(waiting_steps));
}

void AddTotalDamageReqCtrl(GameLib& app) {
    constexpr int kShownFrames = 3, kRounds = 7;
    int& waiting_steps = app.addBtlTotalDamageReqIdx;
    if (waiting_steps == 0) return;
    if (app.addBtlTotalDamageWait > 0) {
        // The frame that uses up the wait adds nothing, so at a battle speed of 1 a wait of 3 puts
        // the steps four frames apart.
        app.addBtlTotalDamageWait -= battle_speed(app);
        return;
    }
    if (IsBtlMultiAttackType(app) && !app.draw_dam_draw_taiki_chk &&
        app.btl_total_dam_roop_cnt == 1) {
        // Aims to empty the queue in about seven rounds: 70 waiting steps at speed 1 give 10 per
        // round. Once the value is above 1, the condition keeps it from being recalculated while
        // the queue shrinks.
        app.btl_total_dam_roop_cnt = std::max(1, waiting_steps / kRounds);
    }
    const int step_count = std::max(1, battle_speed(app) * app.btl_total_dam_roop_cnt);
    for (int i = 0; i < step_count && waiting_steps > 0; ++i) {
        --waiting_steps;
        const std::int64_t step = app.addBtlTotalDamageReq[waiting_steps];
        app.btlTotalDamage = std::min(kMaxTotal, app.btlTotalDamage + step);
    }
    app.addBtlTotalDamageWait = app.addBtlTotalDamageWaitMax;
    app.tdamFadeTime = kShownFrames;
}

}  // namespace seirinki

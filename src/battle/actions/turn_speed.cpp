#include "battle/actions/turn_speed.h"

#include <algorithm>
#include <cstdint>

#include "battle/actions/skill_rows.h"
#include "battle/flow/battler_effects.h"
#include "battle/flow/battlers.h"
#include "battle/flow/messages.h"
#include "battle/flow/timeline.h"
#include "data/tables/skills.h"
#include "say/battle.h"
#include "state/battler_marks.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

constexpr int kTold = 45;  ///< frames of the messages

int part_of_turn(const GameLib& app, int percent) {
    return static_cast<int>(std::int64_t{turn_length(app)} * percent / 100);
}

void tell_sooner(GameLib& app, int idx, int wait, int aside) {
    BtlMessageReq(app, say::turn_comes_sooner, {}, kTold);
    show_on_battler(app, kEffectSooner, idx,
                    {.wait = wait, .aside = aside, .silent = app.kasokuEfeReqFlg});
    app.kasokuEfeReqFlg = true;
}

void tell_later(GameLib& app, int idx) {
    const bool party = IsBtlChr(app, idx);
    BtlMessageReq(app, party ? say::own_turn_comes_later : say::turn_put_off, {}, kTold);
    show_on_battler(app, kEffectLater, idx, {.silent = app.chienEfeReqFlg});
    app.chienEfeReqFlg = true;
}

}  // namespace

void BtlKasokuSet(GameLib& app, int idx, int percent, bool tells, int wait, int aside) {
    int& counter = app.btl_act_que_time_cnt[idx];
    counter = std::max(0, counter - part_of_turn(app, percent));
    if (tells) tell_sooner(app, idx, wait, aside);
}

void BtlQuickSet(GameLib& app, int idx, bool tells) {
    app.btl_act_que_time_cnt[idx] = -1;
    if (tells) tell_sooner(app, idx, 0, 0);
    app.btl_chr_flg[idx] |= mark::quick;
}

void give_quick_turn(GameLib& app, int idx) {
    if (IsBtlActiveChr(app, idx)) {
        app.two_active_flg_renzoku = true;
    } else {
        BtlQuickSet(app, idx, true);
    }
}

void BtlKouchokuSet(GameLib& app, int idx, const Stiffness& stiffness) {
    int& counter = app.btl_act_que_time_cnt[idx];
    if (counter < stiffness.most) {
        const bool boss = !IsBtlChr(app, idx) && !app.normalBtlMode;
        const bool variant = app.btl_chr_flg2[idx] & (mark2::large | mark2::rapid);
        const int part = stiffness.by_break ? 1 : boss ? 4 : variant ? 2 : 1;
        counter = std::min(counter + stiffness.more / part, stiffness.most);
    }
    if (stiffness.tells) tell_later(app, idx);
}

void BtlSoubiKouchokuSet(GameLib& app, int idx, int percent, bool tells) {
    BtlKouchokuSet(app, idx,
                   {.more = part_of_turn(app, percent), .most = turn_length(app), .tells = tells});
}

void BtlBreakKouchokuSet(GameLib& app, int idx) {
    const int two_turns = 2 * turn_length(app);
    BtlKouchokuSet(app, idx, {.more = two_turns, .most = two_turns, .by_break = true});
}

void BtlSkillKasokuSet(GameLib& app, int idx, int skill, SkillCode effect, bool tells) {
    const SkillRow row = skill_row(skill);
    BtlKasokuSet(app, idx, row.effect1 == effect ? row.param1 : row.param2, tells);
}

void BtlSkillQuickSet(GameLib& app, int idx, int skill, bool tells) {
    constexpr int kOnlyWhenNear = 1;
    const bool near = app.btl_act_que_time_cnt[idx] <= turn_length(app) / 2;
    if (skill_row(skill).power != kOnlyWhenNear || near) BtlQuickSet(app, idx, tells);
}

void BtlSkillKouchokuSet(GameLib& app, int idx, int skill, bool tells) {
    constexpr int kThreeTurns = 98, kHalf = 99, kByValue = 97;
    const SkillRow row = skill_row(skill);
    const int turn = turn_length(app);
    Stiffness stiffness{.more = turn, .most = turn, .tells = tells};
    if (row.param3 == kThreeTurns) {
        stiffness.more = stiffness.most = 3 * turn;
    } else if (row.param3 == kByValue) {
        stiffness.more =
            part_of_turn(app, row.effect1 == SkillCode::delays ? row.param1 : row.param2);
    } else if (row.param3 == kHalf || row.effect1 == SkillCode::pushes) {
        stiffness.more = turn / 2;
    }
    BtlKouchokuSet(app, idx, stiffness);
}

}  // namespace seirinki

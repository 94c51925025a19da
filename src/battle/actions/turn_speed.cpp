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

constexpr int kTold = 45;  ///< frames for which the messages are shown

int part_of_turn(const GameLib& app, int percent) {
    return static_cast<int>(std::int64_t{turn_length(app)} * percent / 100);
}

void bring_forward(const GameLib& app, Timeline& line, int idx, int percent) {
    int& counter = line.btl_act_que_time_cnt[idx];
    counter = std::max(0, counter - part_of_turn(app, percent));
}

void delay(const GameLib& app, Timeline& line, int idx, const Stiffness& stiffness) {
    int& counter = line.btl_act_que_time_cnt[idx];
    if (counter >= stiffness.most) return;
    const bool boss = !IsBtlChr(app, idx) && !app.normalBtlMode;
    const bool variant = app.btl_chr_flg2[idx] & (mark2::large | mark2::rapid);
    const int part = stiffness.by_break ? 1 : boss ? 4 : variant ? 2 : 1;
    counter = std::min(counter + stiffness.more / part, stiffness.most);
}

Stiffness by_gear(const GameLib& app, int percent) {
    return {part_of_turn(app, percent), turn_length(app)};
}

Stiffness by_skill(const GameLib& app, int skill) {
    constexpr int kThreeTurns = 98, kHalf = 99, kByValue = 97;
    const SkillRow row = skill_row(skill);
    const int turn = turn_length(app);
    if (row.param3 == kThreeTurns) return {3 * turn, 3 * turn};
    if (row.param3 == kByValue)
        return by_gear(app, row.effect1 == SkillCode::delays ? row.param1 : row.param2);
    const bool half = row.param3 == kHalf || row.effect1 == SkillCode::pushes;
    return {half ? turn / 2 : turn, turn};
}

int hastening(int skill, SkillCode effect) {
    const SkillRow row = skill_row(skill);
    return row.effect1 == effect ? row.param1 : row.param2;
}

/// Whether a skill makes the battler act next. Some skills only do so if the battler has to wait
/// for half a turn or less.
bool comes_next(const GameLib& app, const Timeline& line, int idx, int skill) {
    constexpr int kOnlyWhenNear = 1;
    return skill_row(skill).power != kOnlyWhenNear ||
           line.btl_act_que_time_cnt[idx] <= turn_length(app) / 2;
}

void tell_sooner(GameLib& app, int idx) {
    BtlMessageReq(app, say::turn_comes_sooner, {}, kTold);
    show_on_battler(app, kEffectSooner, idx, {.silent = app.kasokuEfeReqFlg});
    app.kasokuEfeReqFlg = true;
}

void tell_later(GameLib& app, int idx) {
    const bool party = IsBtlChr(app, idx);
    BtlMessageReq(app, party ? say::own_turn_comes_later : say::turn_put_off, {}, kTold);
    show_on_battler(app, kEffectLater, idx, {.silent = app.chienEfeReqFlg});
    app.chienEfeReqFlg = true;
}

}  // namespace

void BtlKasokuSet(GameLib& app, int idx, int percent) {
    bring_forward(app, app, idx, percent);
    tell_sooner(app, idx);
}

void BtlQuickSet(GameLib& app, int idx) {
    app.btl_act_que_time_cnt[idx] = -1;
    tell_sooner(app, idx);
    app.btl_chr_flg[idx] |= mark::quick;
}

void give_quick_turn(GameLib& app, int idx) {
    if (IsBtlActiveChr(app, idx)) {
        app.two_active_flg_renzoku = true;
    } else {
        BtlQuickSet(app, idx);
    }
}

void BtlKouchokuSet(GameLib& app, int idx, const Stiffness& stiffness) {
    delay(app, app, idx, stiffness);
    tell_later(app, idx);
}

void BtlSoubiKouchokuSet(GameLib& app, int idx, int percent) {
    BtlKouchokuSet(app, idx, by_gear(app, percent));
}

void BtlBreakKouchokuSet(GameLib& app, int idx) {
    const int two_turns = 2 * turn_length(app);
    BtlKouchokuSet(app, idx, {.more = two_turns, .most = two_turns, .by_break = true});
}

void BtlSkillKasokuSet(GameLib& app, int idx, int skill, SkillCode effect) {
    BtlKasokuSet(app, idx, hastening(skill, effect));
}

void BtlSkillQuickSet(GameLib& app, int idx, int skill) {
    if (comes_next(app, app, idx, skill)) BtlQuickSet(app, idx);
}

void BtlSkillKouchokuSet(GameLib& app, int idx, int skill) {
    BtlKouchokuSet(app, idx, by_skill(app, skill));
}

void delay_by_gear(const GameLib& app, Timeline& line, int idx, int percent) {
    delay(app, line, idx, by_gear(app, percent));
}

void move_by_skill(const GameLib& app, Timeline& line, int idx, int skill, SkillCode effect) {
    if (effect == SkillCode::delays) {
        delay(app, line, idx, by_skill(app, skill));
    } else if (effect != SkillCode::gives_turn) {
        bring_forward(app, line, idx, hastening(skill, effect));
    } else if (comes_next(app, line, idx, skill)) {
        line.btl_act_que_time_cnt[idx] = -1;
    }
}

}  // namespace seirinki

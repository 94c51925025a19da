#include "battle/flow/escape.h"

#include <algorithm>

#include "battle/actions/isolation.h"
#include "battle/actions/living.h"
#include "battle/commands/lists.h"
#include "battle/commands/way.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemies.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/messages.h"
#include "battle/flow/phases.h"
#include "battle/flow/target_cursor.h"
#include "battle/flow/timeline.h"
#include "battle/keys.h"
#include "battle/motions.h"
#include "battle/positions.h"
#include "battle/result/formation_experience.h"
#include "common/clear.h"
#include "common/random.h"
#include "effects/requests.h"
#include "menu/question.h"
#include "party/names.h"
#include "party/roster.h"
#include "platform/sound.h"
#include "say/battle.h"
#include "state/battler_marks.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

constexpr int kFadeFrames = 48;

int plain_speed_of(const GameLib& app, int idx) {
    return app.btl_chr_agl[idx] + app.btl_chr_add_agl[idx];
}

/// Decides at random whether the party escapes, based on the speed of the acting member and the
/// average speed of the living enemies.
bool gets_away(GameLib& app) {
    int enemies = 0;
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        if (IsBtlAliveChr(app, idx)) enemies += plain_speed_of(app, idx);
    }
    if (app.btl_emy_max) enemies /= app.btl_emy_max;
    const int roll = srnd(app) % std::max(1, enemies + enemies / 2 + 10) + 1;
    const bool fast = roll < plain_speed_of(app, acting_battler(app));
    return app.normalBtlMode && (fast || app.SupportEscapeFlg);
}

/// Whether the battler in a slot escapes with the party. Members and living companions do, empty
/// slots don't.
bool goes_along(const GameLib& app, int idx) {
    return IsBtlPlayer(app, idx) || (is_summoned(app, idx) && app.btl_chr_hp[idx] > 0);
}

/// Turns a battler of the party around and makes it run off to the right.
void run_off(GameLib& app, int idx) {
    constexpr float kFar = 12;
    constexpr int kFrames = 40;
    if (app.btl_chr_hp[idx] < 1 || !goes_along(app, idx)) return;
    app.btl_chr_vector[idx] = 1;
    const auto& place = app.btl_chr_pos_dat[idx];
    app.sys->stage.move(app, idx, {place[0] - kFar, place[1], place[2]}, kFrames);
    app.sys->stage.animate_party(app, idx, party_motion::start);
}

void leave(GameLib& app) {
    constexpr int kKept =
        kTopBit | mark2::metal_like | mark2::summoned | mark2::large | mark2::rapid;
    clear(app.btl_emy_max, app.get_item_cnt, app.get_jinkei_cnt, app.mayose_btl_num,
          app.btl_get_exp, app.btl_get_gold, app.btl_get_skill_point, app.btl_get_skill_point_bonus,
          app.btl_get_gold_bonus, app.btl_get_exp_bonus, app.battle_flg);
    bring_back_isolated(app);
    for (int idx = 0; idx < app.btl_chr_max; ++idx) {
        app.btl_chr_flg[idx] = 0;
        app.btl_chr_flg2[idx] &= kKept;
    }
    const int actor = acting_battler(app);
    for (int idx = 0; idx < app.btl_ply_max; ++idx) run_off(app, idx);
    const bool alone = app.btl_ply_max - app.btl_ply_kara_num == 1;
    const std::string who = get_chr_name(app, GetCharaID(app, actor));
    BtlMessageReq(app, (alone ? say::ran_away : say::all_ran_away)(who), {}, 60);
    snd_req_sub(app, sound::running_away, kChannelEffect);
    BtlEscapeJinkeiExpReset(app);
    efe_all_reset(app);
    app.battle_end_flg = true;
    app.btl_chr_flg[actor] |= mark::escaped;
    app.btlCountTime = kFadeFrames;
    app.moji_time = kFadeFrames;
}

void stay(GameLib& app) {
    app.btl_chr_flg[acting_battler(app)] |= mark::escape_failed;
    BtlMessageReq(app, {}, say::way_is_barred, 60);
    app.btlCountTime = static_cast<std::int16_t>(--app.moji_time);
}

/// Fades out the party: fallen members immediately, the others later, so that the player sees them
/// running.
void fade_party(GameLib& app) {
    const float gone = 2 * static_cast<float>(kFadeFrames - app.btlCountTime) / kFadeFrames;
    for (int idx = 0; idx < app.btl_ply_max; ++idx) {
        if (!goes_along(app, idx)) continue;
        const float seen = app.btl_chr_hp[idx] < 1 ? 1 - gone : 2 - gone;
        app.sys->stage.show(app, idx, std::clamp(seen, 0.0f, 1.0f));
    }
}

void enemy_leaves(GameLib& app, int idx) {
    constexpr int kKept = mark2::metal_like | mark2::large | mark2::rapid;
    if (app.com_set_selUse == idx - app.btl_ply_max) forget_aim(app);
    BtlEmyAreaDataDelete(app, idx);
    clear(app.btl_chr_hp[idx], app.btl_chr_hp_write[idx], app.btl_chr_flg[idx],
          app.btl_chr_flg3[idx], app.btl_chr_stat[idx], app.btl_chr_alpha[idx],
          app.dam_bar_write_flg[idx]);
    app.btl_chr_flg2[idx] &= kKept;
    app.sys->stage.show(app, idx, 0);
    BtlActQueTblIdxDelete(app, idx);
    --app.btl_emy_max;
    ++app.btl_chr_death;
}

}  // namespace

void BtlPlyEscapeAskCtrl(GameLib& app) {
    enum { none = -1, stays, flees };
    int cursor = app.genFlg;
    int answer = chosen_answer(app, 2, cursor, battle_key::escape_answer);
    if (app.joyTrg & (kLeft | kRight)) {
        snd_req_sub(app, sound::cursor, kChannelEffect);
        cursor = cursor == stays ? flees : stays;
    } else if (answer == none && ((app.joyTrg & kSelect) || asks_back(app))) {
        snd_req_sub(app, sound::confirm, kChannelEffect);
        answer = app.joyTrg & kSelect ? cursor : stays;
    }
    app.genFlg = static_cast<decltype(app.genFlg)>(cursor);
    if (answer == stays) {
        // Clear the confirm key. Otherwise, the list that opens again would handle the same key
        // press.
        app.joyCnt &= ~kSelect;
        go_back(app);
    }
    if (answer != flees) return;
    if (came_by(app, battle_phase::skill_list)) return use_skill_that_flees(app);
    app.btl_pha = battle_phase::escape;
}

void BtlPlyEscapeCtrl(GameLib& app) {
    const int actor = acting_battler(app);
    int& marks = app.btl_chr_flg[actor];
    if (!(marks & (mark::escaped | mark::escape_failed))) {
        return gets_away(app) ? leave(app) : stay(app);
    }
    app.btlCountTime = static_cast<std::int16_t>(std::max(0, app.btlCountTime - speed_step(app)));
    if (marks & mark::escaped) fade_party(app);
    if (app.btlCountTime) return;
    if (marks & mark::escaped) {
        app.btl_pha = battle_phase::over;
    } else {
        marks &= ~(mark::escape_failed | mark::prepared);
        close_action(app);
    }
}

void BtlActionEscapeEmy(GameLib& app) {
    if (app.btlCountTime) return;
    const int actor = acting_battler(app);
    if (app.btl_chr_hp[actor] > 0) enemy_leaves(app, actor);
    if (app.btl_emy_max == app.takara_num && IsBtlEmyZenmetu(app)) {
        close_action(app);
        app.renzoku_koudou_cnt = 0;
        app.other_flg |= action_mark::no_wait_change;
    } else {
        app.btl_pha = battle_phase::turn_start;
        app.act_chr_flg = false;
    }
    BtlActQueCtrl(app, true, false);
    BtlActOrderTblSet(app);
}

}  // namespace seirinki

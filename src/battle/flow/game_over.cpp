#include "battle/flow/game_over.h"

#include <algorithm>
#include <utility>

#include "battle/auto/auto_battle.h"
#include "battle/flow/battlers.h"
#include "battle/flow/chains.h"
#include "battle/flow/end_of_action.h"
#include "battle/flow/messages.h"
#include "battle/flow/phases.h"
#include "battle/flow/retry.h"
#include "battle/flow/warnings.h"
#include "common/clear.h"
#include "common/random.h"
#include "common/text.h"
#include "data/tables/difficulty.h"
#include "data/tables/enemy_behaviour.h"
#include "data/texts/battle.h"
#include "data/texts/names.h"
#include "data/texts/premium.h"
#include "effects/requests.h"
#include "features/arena.h"
#include "party/items.h"
#include "party/names.h"
#include "party/roster.h"
#include "platform/adverts.h"
#include "platform/purse.h"
#include "platform/saves.h"
#include "platform/sound.h"
#include "say/battle.h"
#include "script/transitions.h"
#include "state/battler_marks.h"
#include "state/game_system.h"
#include "state/phase.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kRevivalStone = 376, kPrice = 120;

/// Whether giving up returns to the last automatic save, so that everything since then is lost.
/// Story battles that the party is allowed to lose simply end instead.
bool goes_back_to_save(const GameLib& app) {
    constexpr int kStoryDefeat = 2;
    const bool story = get(app, place::feature_state);
    return app.normalBtlMode || (story && get(app, place::feature_kind) != kStoryDefeat);
}

bool holds_stone(const GameLib& app) { return get_have_item_num(app, kRevivalStone, true) > 0; }

/// Returns how many star stones are left. Those spent in this battle are deducted from the player's
/// balance only after the battle.
int points_left(const GameLib& app) { return kakin_dat_get(app) + app.btl_shouhi_agp_num; }

/// Whether the party can pay for its revival. It must keep enough star stones for the price of a
/// precious lure, which is due after the battle.
bool can_pay(const GameLib& app) {
    return holds_stone(app) || points_left(app) >= kPrice + price_of_lure(app);
}

void pay(GameLib& app) {
    if (holds_stone(app)) return item_add(app, kRevivalStone, -1);
    app.btl_shouhi_agp_num -= kPrice;
}

void settle_points(GameLib& app) {
    if (const int spent = std::exchange(app.btl_shouhi_agp_num, 0)) kakin_dat_add(app, spent, true);
}

/// Revives the whole party and continues the battle where it was.
void begin_revival(GameLib& app) {
    constexpr int kFrames = 60;
    const int actor = acting_battler(app);
    const bool acts_again = (app.btl_chr_flg2[actor] & mark2::two_actions) || app.two_active_flg;
    if (acts_again && !(app.other_flg & action_mark::skill_wait)) {
        // End the turn as if after a second action, so that the battler has two actions again in
        // its next turn.
        app.action_two_flg[actor] = app.chr_act_two_chk_flg[actor] = true;
    }
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        app.btl_act_que_time_cnt[idx] = std::max(1, app.btl_act_que_time_cnt[idx]);
    }
    for (int slot = 0; slot < leader_num_get(app); ++slot) {
        app.btl_chr_flg3[slot] |= mark3::reraise;
    }
    pay(app);
    clear(app.doubleMagicFlg, app.zenmetu_flg, app.battle_end_flg, app.btl_auto_flg_keep);
    app.repeat_flg = app.battle_flg = true;
    set(app, place::battle_lost, 0);
    BtlMessageReq(app, say::all_revived, {}, kFrames);
    BtlAutoChangeChk(app);
    app.sys->stage.put_back(app);
    bgm_stop(app);
    bgm_req(app, app.keep_bgm_no);
    close_action(app);
    app.gamPha = kPhaseBattle;
    app.not_flip_cnt = 1;
}

/// What fighting again means in this battle: the text on the button, and the text of the
/// confirmation.
struct Again {
    std::string_view button, meaning;
};
Again again(const GameLib& app) {
    if (is_arena_series(app)) return {"最初の試合から再挑戦", say::first_match_again};
    if (is_first_of_trial(app)) return {"最初の敵チームから再挑戦", say::first_team_again};
    if (app.mayose_btl_flg && app.mayose_btl_chk > 0)
        return {"最初の戦闘から再挑戦", say::first_fight_again};
    return {GDAT::retry_str[1], say::this_fight_again};
}

/// Returns the clue that the enemies of a story battle gave on how to win it, or an empty string if
/// there is none.
std::string clue_of_battle(const GameLib& app) {
    for (int number = 0; number < app.btl_emy_all_max && !app.normalBtlMode; ++number) {
        for (const BehaviourEntry& entry : GDAT::btl_emy_thk_tbl[app.btl_emy_thk[number]].entries) {
            const bool told = entry.action == behaviour::speak &&
                              (is_warning(entry) || entry.condition == behaviour::turn_is ||
                               entry.condition == behaviour::battle_turn);
            if (told) return get_pname_chg(app, GDAT::btl_msg_tbl[entry.argument]);
        }
    }
    return {};
}

void forget_gains(GameLib& app) {
    clear(app.skl_combo_num, app.skl_combo_draw_num, app.skl_combo_draw_num_sub,
          app.btl_get_skill_point_bonus, app.btl_get_gold_bonus, app.btl_get_exp_bonus,
          app.btl_get_exp, app.btl_get_gold, app.get_item_cnt);
    efe_all_reset(app);
}

void give_up(GameLib& app) {
    constexpr int kFadeFrames = 5;
    if (goes_back_to_save(app)) {
        app.gamPha = kPhaseTitleSetUp;
        RequestShowGameAds(app, TypeGameAds::TitleRet);
        app.isAutoSaveRestart = quick_save_chk(app);
    } else {
        app.gamPha = kPhaseBattleEnd;
        BtlChrHpHensuuKousin(app);
    }
    app.fade_cnt = kFadeFrames;
}

void carry_out(GameLib& app) {
    switch (app.selAsk) {
        case after_defeat::revive:
            // The screen doesn't offer this choice if the party can't pay. If it is selected
            // anyway, ask again.
            if (IsGameOverGrayDown(app, after_defeat::revive)) return PhaBtlGameOverInit(app);
            return begin_revival(app);
        case after_defeat::retry:
            settle_points(app);
            BtlRetry(app);
            break;
        default:
            give_up(app);
            settle_points(app);
            break;
    }
    forget_gains(app);
}

}  // namespace

void PhaBtlGameOverInit(GameLib& app) {
    constexpr int kFadeFrames = 20;
    clear(app.genCnt, app.selView, app.selAsk);
    app.gamPha = kPhaseGameOver;
    efe_set(app, kFadeIn, kFadeFrames);
}

void BtlGameOverCtrl(GameLib& app) {
    if (!app.efe_draw_flg) return;
    disp_efe_ctrl(app);
    if (!(app.efe_draw_flg & kEffectEnded)) return;
    app.efe_draw_flg = 0;
    set(app, place::screen_fill, 0);
    if (app.genCnt) carry_out(app);
}

std::array<std::string, 3> GetBtlGameOverHintText(GameLib& app) {
    constexpr int kHardest = 3;
    int pool = 0;  // number of hints to pick from, which grows with progress in the story
    for (const HintCount& row : GDAT::zenmetuHintMsgMaxTbl) {
        if (!pool || get(app, place::save16(row.element)) >= row.threshold) pool += row.count;
    }
    std::array<std::string, 3> hints;
    auto& drawn = app.btlGameOverHintIdx;
    // Pick each hint from the remaining ones: skip the hints that have already been picked.
    for (std::size_t i = 0; i < hints.size(); ++i) {
        int hint = srnd(app) % (pool - static_cast<int>(i));
        std::array<int, 3> before{};
        std::ranges::copy(drawn.begin(), drawn.begin() + i, before.begin());
        std::ranges::sort(before.begin(), before.begin() + i);
        for (std::size_t k = 0; k < i; ++k) hint += hint >= before[k];
        drawn[i] = hint;
        hints[i] = MSTR::zenmetuHintMsgTbl[hint];
    }
    if (std::string clue = clue_of_battle(app); !clue.empty()) hints.front() = std::move(clue);
    // In the first battle, the menu with options such as the difficulty is still locked.
    if (get(app, place::difficulty) == kHardest && !get(app, place::menu_locked))
        hints.back() = say::difficulty_can_be_changed;
    return hints;
}

std::array<std::string_view, 3> GetGameOverButtonText(const GameLib& app) {
    constexpr int kByStone = 3;
    const auto& names = goes_back_to_save(app) ? GDAT::retry_str : GDAT::retry_str2;
    const bool lost = goes_back_to_save(app) && !quick_save_chk(app);
    return {names[holds_stone(app) ? kByStone : 0], again(app).button,
            lost ? "タイトルへ戻る" : names[2]};
}

std::string GetGameOverItemText(const GameLib& app) {
    if (!holds_stone(app)) return "現在の所持星晶石：" + std::to_string(points_left(app));
    return "「全快復活の秘石」の所持数：" + full_width(get_have_item_num(app, kRevivalStone, true));
}

bool IsGameOverGrayDown(const GameLib& app, int choice) {
    return choice == after_defeat::revive && (IsNoRestartBtl(app) || !can_pay(app));
}

std::string_view GetGrayDownDialog(const GameLib& app) {
    if (IsNoRestartBtl(app)) return say::no_revival_here;
    return can_pay(app) ? "" : say::too_few_stones_to_revive;
}

std::array<std::string_view, 2> GetGameOverSelectText(GameLib& app, int choice) {
    app.selAsk = choice;
    const auto meaning = [&]() -> std::string_view {
        switch (choice) {
            case after_defeat::revive:
                return holds_stone(app) ? say::revive_by_stone : say::revive_for_stones;
            case after_defeat::retry:
                return again(app).meaning;
            default:
                if (!goes_back_to_save(app)) return say::end_this_fight;
                return quick_save_chk(app) ? say::back_to_automatic_save : say::all_is_lost;
        }
    };
    return {meaning(), say::are_you_sure};
}

void SetGameOverFadeOut(GameLib& app) {
    app.genCnt = 1;
    efe_set(app, kFadeOut, 10);
}

}  // namespace seirinki

#include "battle/flow/game_over.h"

#include <algorithm>
#include <numeric>
#include <utility>

#include "activities/arena.h"
#include "battle/auto/auto_battle.h"
#include "battle/flow/after_action_phase.h"
#include "battle/flow/battle_series.h"
#include "battle/flow/battlers.h"
#include "battle/flow/dialogue.h"
#include "battle/flow/messages.h"
#include "battle/flow/phases.h"
#include "battle/flow/retry.h"
#include "battle/flow/start.h"
#include "common/clear.h"
#include "common/random.h"
#include "common/text.h"
#include "data/tables/difficulty.h"
#include "data/tables/enemy_behaviour.h"
#include "data/texts/battle.h"
#include "data/texts/names.h"
#include "data/texts/premium.h"
#include "effects/requests.h"
#include "messages/battle.h"
#include "party/items.h"
#include "party/names.h"
#include "party/roster.h"
#include "platform/adverts.h"
#include "platform/purse.h"
#include "platform/saves.h"
#include "platform/sound.h"
#include "script/transitions.h"
#include "state/battler_flags.h"
#include "state/features.h"
#include "state/game_system.h"
#include "state/phase.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kRevivalStone = 376, kRevivalPrice = 120;

/// Whether giving up returns to the last automatic save, so that everything since then is lost.
/// Story battles that the party is allowed to lose simply end instead.
bool returns_to_last_save(const GameLib& app) {
    return app.normalBtlMode || (get(app, saved::feature_request_state) &&
                                 !is_story_battle(app, feature::losable_battle));
}

bool has_revival_stone(const GameLib& app) { return item_get(app, kRevivalStone) > 0; }

/// Returns how many star stones are left. Those spent in this battle are deducted from the player's
/// balance only after the battle.
int available_star_stones(const GameLib& app) {
    return kakin_dat_get(app) + app.btl_shouhi_agp_num;
}

/// Whether the party can pay for its revival. It must keep enough star stones for the price of a
/// precious lure, which is due after the battle.
bool can_pay_for_revival(const GameLib& app) {
    return has_revival_stone(app) ||
           available_star_stones(app) >= kRevivalPrice + active_lure_price(app);
}

void pay_for_revival(GameLib& app) {
    if (has_revival_stone(app)) return item_add(app, kRevivalStone, -1);
    app.btl_shouhi_agp_num -= kRevivalPrice;
}

void deduct_spent_stones(GameLib& app) {
    const int change = std::exchange(app.btl_shouhi_agp_num, 0);  // negative if stones were spent
    if (change) kakin_dat_add(app, change, kStoreNow);
}

/// Skips the second action of the current turn, if there is one. The turn ends as if the action had
/// been used, so that the battler has two actions again in its next turn.
void skip_second_action(GameLib& app) {
    const int actor = acting_battler(app);
    const bool has_second_action =
        (app.btl_chr_flg2[actor] & battler_flag2::two_actions) || app.two_active_flg;
    if (has_second_action && !(app.other_flg & action_flag::skill_wait))
        app.action_two_flg[actor] = app.chr_act_two_chk_flg[actor] = true;
}

/// Revives the whole party and continues the battle where it was.
void revive_party(GameLib& app) {
    constexpr int kFrames = 60;
    skip_second_action(app);
    // The revived party acts before all enemies.
    for (int idx = app.btl_ply_max; idx < app.btl_chr_max; ++idx) {
        app.btl_act_que_time_cnt[idx] = std::max(1, app.btl_act_que_time_cnt[idx]);
    }
    for (int slot = 0; slot < leader_num_get(app); ++slot) {
        app.btl_chr_flg3[slot] |= battler_flag3::will_revive_with_full_hp_and_ep;
    }
    pay_for_revival(app);
    clear(app.doubleMagicFlg, app.zenmetu_flg, app.battle_end_flg, app.btl_auto_flg_keep);
    app.repeat_flg = app.battle_flg = true;
    set(app, saved::battle_lost, 0);
    BtlMessageReq(app, message::all_revived, {}, kFrames);
    BtlAutoChangeChk(app);
    app.sys->stage.reset_positions(app);
    bgm_stop(app);
    bgm_req(app, app.keep_bgm_no);
    start_after_action_phase(app);
    app.gamPha = kPhaseBattle;
    app.not_flip_cnt = 1;
}

/// What fighting again means in this battle: the text on the button, and the text of the
/// confirmation.
struct RetryTexts {
    std::string_view button, meaning;
};
RetryTexts retry_texts(const GameLib& app) {
    if (is_arena_series(app)) return {"最初の試合から再挑戦", message::first_match_again};
    if (is_first_trial_battle(app)) return {"最初の敵チームから再挑戦", message::first_team_again};
    if (app.mayose_btl_flg && app.mayose_btl_chk > 0)
        return {"最初の戦闘から再挑戦", message::first_fight_again};
    return {GDAT::retry_str[game_over_choice::retry], message::this_fight_again};
}

/// Returns the clue that the enemies of a story battle gave on how to win it, or an empty string if
/// there is none.
std::string battle_clue(const GameLib& app) {
    if (app.normalBtlMode) return {};
    for (int enemy_index = 0; enemy_index < app.btl_emy_all_max; ++enemy_index) {
        for (const BehaviourEntry& entry :
             GDAT::btl_emy_thk_tbl[app.btl_emy_thk[enemy_index]].entries) {
            const bool is_clue = entry.action == behaviour::speak &&
                                 (is_warning(entry) || entry.condition == behaviour::turn_is ||
                                  entry.condition == behaviour::battle_turn);
            if (is_clue) return get_pname_chg(app, GDAT::btl_msg_tbl[entry.argument]);
        }
    }
    return {};
}

/// Returns how many hints are available, which grows with progress in the story.
int available_hint_count(const GameLib& app) {
    int count = 0;
    for (const HintCount& row : GDAT::zenmetuHintMsgMaxTbl) {
        const bool is_first_row = count == 0;  // these hints are always available
        if (is_first_row || get(app, saved::save16(row.variable)) >= row.threshold)
            count += row.count;
    }
    return count;
}

void clear_hits_and_rewards(GameLib& app) {
    clear(app.skl_combo_num, app.skl_combo_draw_num, app.skl_combo_draw_num_sub,
          app.btl_get_skill_point_bonus, app.btl_get_gold_bonus, app.btl_get_exp_bonus,
          app.btl_get_exp, app.btl_get_gold, app.get_item_cnt);
}

void give_up(GameLib& app) {
    constexpr int kFadeFrames = 5;
    if (returns_to_last_save(app)) {
        app.gamPha = kPhaseTitleSetUp;
        RequestShowGameAds(app, TypeGameAds::TitleRet);
        app.isAutoSaveRestart = quick_save_chk(app);
    } else {
        app.gamPha = kPhaseBattleEnd;
        BtlChrHpHensuuKousin(app);
    }
    app.fade_cnt = kFadeFrames;
}

void apply_choice(GameLib& app) {
    switch (app.selAsk) {
        case game_over_choice::revive:
            // The screen doesn't offer this choice if the party can't pay. If it is selected
            // anyway, ask again.
            if (IsGameOverGrayDown(app, game_over_choice::revive)) return PhaBtlGameOverInit(app);
            return revive_party(app);
        case game_over_choice::retry:
            deduct_spent_stones(app);
            BtlRetry(app);
            break;
        default:
            give_up(app);
            deduct_spent_stones(app);
            break;
    }
    clear_hits_and_rewards(app);
    efe_all_reset(app);
}

}  // namespace

void PhaBtlGameOverInit(GameLib& app) {
    constexpr int kFadeTime = 20;
    clear(app.genCnt, app.selView, app.selAsk);
    app.gamPha = kPhaseGameOver;
    efe_set(app, kFadeIn, kFadeTime);
}

void BtlGameOverCtrl(GameLib& app) {
    if (!app.efe_draw_flg) return;
    disp_efe_ctrl(app);
    if (!(app.efe_draw_flg & kEffectEnded)) return;
    app.efe_draw_flg = 0;
    set(app, saved::screen_fill, 0);
    if (app.genCnt) apply_choice(app);
}

std::array<std::string, 3> GetBtlGameOverHintText(GameLib& app) {
    std::vector<int> hint_pool(available_hint_count(app));
    std::iota(hint_pool.begin(), hint_pool.end(), 0);
    std::array<std::string, 3> hints;
    for (std::size_t i = 0; i < hints.size(); ++i) {
        const auto picked = hint_pool.begin() + srnd(app) % std::ssize(hint_pool);
        app.btlGameOverHintIdx[i] = *picked;
        hints[i] = MSTR::zenmetuHintMsgTbl[*picked];
        hint_pool.erase(picked);
    }
    if (std::string clue = battle_clue(app); !clue.empty()) hints.front() = std::move(clue);
    // In the first battle, the menu with options such as the difficulty is still locked.
    if (get(app, saved::difficulty) == kVeryHard && !get(app, saved::menu_locked))
        hints.back() = message::difficulty_can_be_changed;
    return hints;
}

std::array<std::string_view, 3> GetGameOverButtonText(const GameLib& app) {
    constexpr int kReviveWithStone = 3;  // replaces the text of `game_over_choice::revive`
    const auto& names = returns_to_last_save(app) ? GDAT::retry_str : GDAT::retry_str2;
    const bool has_no_save = returns_to_last_save(app) && !quick_save_chk(app);
    return {names[has_revival_stone(app) ? kReviveWithStone : int{game_over_choice::revive}],
            retry_texts(app).button,
            has_no_save ? "タイトルへ戻る" : names[game_over_choice::give_up]};
}

std::string GetGameOverItemText(const GameLib& app) {
    if (!has_revival_stone(app))
        return "現在の所持星晶石：" + std::to_string(available_star_stones(app));
    return "「全快復活の秘石」の所持数：" + full_width(item_get(app, kRevivalStone));
}

bool IsGameOverGrayDown(const GameLib& app, int choice) {
    return choice == game_over_choice::revive && (IsNoRestartBtl(app) || !can_pay_for_revival(app));
}

std::string_view GetGrayDownDialog(const GameLib& app) {
    if (IsNoRestartBtl(app)) return message::no_revival_here;
    return can_pay_for_revival(app) ? "" : message::too_few_stones_to_revive;
}

std::array<std::string_view, 2> GetGameOverSelectText(GameLib& app, int choice) {
    app.selAsk = choice;
    const auto meaning = [&]() -> std::string_view {
        switch (choice) {
            case game_over_choice::revive:
                return has_revival_stone(app) ? message::revive_by_stone
                                              : message::revive_for_stones;
            case game_over_choice::retry:
                return retry_texts(app).meaning;
            default:
                if (!returns_to_last_save(app)) return message::end_this_fight;
                return quick_save_chk(app) ? message::back_to_automatic_save : message::all_is_lost;
        }
    };
    return {meaning(), message::are_you_sure};
}

void SetGameOverFadeOut(GameLib& app) {
    constexpr int kFadeTime = 10;
    app.genCnt = 1;  // `BtlGameOverCtrl` applies the choice when the screen is black
    efe_set(app, kFadeOut, kFadeTime);
}

}  // namespace seirinki

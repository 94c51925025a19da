#include "battle/result/result_steps.h"

#include <algorithm>
#include <cstdint>
#include <utility>

#include "battle/commands/phase_history.h"
#include "battle/flow/messages.h"
#include "battle/keys.h"
#include "battle/result/formation_experience.h"
#include "battle/result/levels.h"
#include "common/clear.h"
#include "party/elements.h"
#include "party/roster.h"
#include "party/stats.h"
#include "platform/sound.h"
#include "state/game_system.h"
#include "ui/framework/bridge.h"

namespace seirinki {
namespace {

using namespace XdGUI;

using namespace result_step;

constexpr int kSlideDistance = 270;  ///< distance that the banner of a learned skill slides in

bool is_confirmed(const GameLib& app) {
    return (app.joyTrg & kSelect) || (app.joyOldOffTrg & key_bits(battle_key::tap_after_battle));
}

/// Clears the lists of learned skills and formations, which still contain those of the last battle.
void clear_learned_lists(GameLib& app) {
    InitGetSkillTable(app);
    clear(app.sys->get_jinkei_list, app.sys->get_jinkei_max, app.get_jinkei_cnt);
}

/// Gives the experience and skill points won in the battle to the characters.
void pay_out_points(GameLib& app) {
    const int exp = std::exchange(app.btl_get_exp, 0) + std::exchange(app.btl_get_exp_bonus, 0);
    for (int character = 0; character < kCharacters; ++character) exp_dat_set(app, character, exp);
    give_skill_points(app, std::exchange(app.btl_get_skill_point, 0) +
                               std::exchange(app.btl_get_skill_point_bonus, 0));
}

void raise_element_ranks(GameLib& app, CharacterId character) {
    const int learned = app.sys->get_skill_max[character];
    for (int element = 0; element < kElements; ++element) {
        for (auto& ranks = app.role_lvup_cnt[character][element]; ranks > 0; --ranks) {
            ResultSkillLvUp(app, character, element);
        }
    }
    if (app.sys->get_skill_max[character] != learned) all_stat_add(app, character);
}

/// Plays the fanfare for a new level, at most once a second.
void play_level_sound(GameLib& app) {
    constexpr std::int8_t kCooldownFrames = 60;
    if (app.result_wait > 0) return;
    snd_req_sub(app, sound::level_gained, kChannelEffect);
    app.result_wait = kCooldownFrames;
}

/// Raises a character by one of the levels that it has earned. If the character is on the screen,
/// the new level is highlighted for a short time before the next one follows.
void gain_level(GameLib& app, CharacterId character) {
    constexpr std::int8_t kHighlightFrames = 12;
    ResultLvUp(app, character);
    const bool is_visible = hen_tairetu_idx_get(app, character) >= 0;
    if (is_visible) play_level_sound(app);
    app.lvup_wait[character] = is_visible ? kHighlightFrames : std::int8_t{0};
    --pending_levels(app, character);
}

/// Runs one frame in which characters level up, one level at a time. Returns false when all have
/// reached their new levels.
bool run_level_ups(GameLib& app) {
    if (app.result_wait > 0) --app.result_wait;
    bool is_any_rising = false;
    for (int character = 0; character < kCharacters; ++character) {
        if (app.lvup_wait[character] > 0) {
            --app.lvup_wait[character];
            is_any_rising = true;
            continue;
        }
        if (pending_levels(app, character) > 0) {
            gain_level(app, character);
            is_any_rising = true;
        }
        raise_element_ranks(app, character);
    }
    return is_any_rising;
}

/// Teaches all characters the skills and formations that they have earned so far.
void learn_all(GameLib& app) {
    for (int character = 0; character < kCharacters; ++character) {
        for (int element = 0; element < kElements; ++element) {
            magic_master_chk(app, character, element);
        }
        fukugou_skill_set(app, character);
        break_skill_set(app, character);
        jinkei_master_chk(app, character);
        all_stat_add(app, character);
    }
}

void go_to_items(GameLib& app) {
    constexpr int kSlideFrames = 10;
    app.selPha = finished;
    if (app.get_item_cnt < 1 || !Bridge::has_screen(app, EPrefab::Btl07_Result01)) return;
    app.selPha = found_items;
    app.ResultDropWinMove = kSlideFrames;
}

void go_to_formations(GameLib& app) {
    if (app.get_jinkei_cnt < 1) return go_to_items(app);
    app.selPha = new_formations;
    app.SyousaiSel = 0;
}

/// Passed to `advance_shown_skills` to start with the first new skill, and to continue.
constexpr int kFirstSkill = 0, kNextSkill = 1;

/// Continues with the next new skill of every character who has one. Returns false when all have
/// been shown.
bool advance_shown_skills(GameLib& app, int step) {
    bool has_more = false;
    for (int character = 0; character < kCharacters; ++character) {
        auto& shown_count = app.sys->get_skill_cnt[character];
        if (hen_tairetu_idx_get(app, character) < 0) continue;
        shown_count = std::min(shown_count + step, app.sys->get_skill_max[character]);
        has_more |= shown_count < app.sys->get_skill_max[character];
    }
    app.ResultSkillWinMove = kSlideDistance;
    app.result_wait = 0;
    if (has_more) snd_req_sub(app, sound::learned, kChannelEffect);
    return has_more;
}

void show_skills(GameLib& app) {
    constexpr int kSlideSpeed = 27, kMinFrames = 10;
    app.ResultSkillWinMove = std::max(0, app.ResultSkillWinMove - kSlideSpeed);
    if (app.ResultSkillWinMove > 0) return;
    ++app.result_wait;
    if (app.result_wait < kMinFrames) return;
    app.result_wait = kMinFrames;
    if (is_confirmed(app) && !advance_shown_skills(app, kNextSkill)) go_to_formations(app);
}

void show_formations(GameLib& app) {
    // The screen handles taps itself, so only the confirm key has to be forwarded.
    if (app.joyTrg & kSelect) {
        Bridge::SendCommand(app, ECommand::BtlResulrJinkeiUpdate, EPrefab::Btl07_Result_Jinkei, 0);
    }
    if (std::exchange(app.SyousaiSel, 0) == result_answer::all_shown) go_to_items(app);
}

void show_items(GameLib& app) {
    const int answer = std::exchange(app.SyousaiSel, 0);
    if (app.ResultDropWinMove > 0) {
        --app.ResultDropWinMove;
    } else if (answer == result_answer::details || app.selView) {
        // The same button opens and closes the details. The back key closes them, too.
        if (answer != result_answer::details && !is_back_pressed(app)) return;
        snd_req_sub(app, sound::confirm, kChannelEffect);
        app.selView = !app.selView;
    } else if (answer == result_answer::close || (app.joyTrg & (kSelect | kCancel))) {
        snd_req_sub(app, sound::confirm, kChannelEffect);
        app.selPha = finished;
    }
}

}  // namespace

bool start_result(GameLib& app) {
    if (!app.sys->screens || !Bridge::has_screen(app, EPrefab::Btl07_Result)) return false;
    clear(app.selView, app.selPha, app.result_wait, app.SyousaiSel);
    return true;
}

bool BtlResultCtrl(GameLib& app) {
    constexpr int kBaseFrames = 30, kFramesPerMember = 3;
    sys_key_req(app, battle_key::tap_after_battle, -app.sys->screen_ofx, -app.sys->screen_ofy,
                app.sys->screen_width, app.sys->screen_height);
    switch (app.selPha) {
        case rewards:
            if (app.result_wait < kBaseFrames + kFramesPerMember * app.player_max) {
                ++app.result_wait;
            } else if (is_confirmed(app)) {
                clear_learned_lists(app);
                pay_out_points(app);
                app.result_wait = 0;
                app.selPha = levelling;
            }
            return false;
        case levelling:
            if (run_level_ups(app)) return false;
            learn_all(app);
            app.selPha = levelled;
            return false;
        case levelled:
            if (!is_confirmed(app)) return false;
            app.selPha = new_skills;
            if (!advance_shown_skills(app, kFirstSkill)) go_to_formations(app);
            return false;
        case new_skills:
            show_skills(app);
            return false;
        case new_formations:
            show_formations(app);
            return false;
        case found_items:
            show_items(app);
            return false;
        default:
            return true;
    }
}

void apply_result(GameLib& app) {
    clear_learned_lists(app);
    pay_out_points(app);
    while (run_level_ups(app)) {
    }
    learn_all(app);
}

}  // namespace seirinki

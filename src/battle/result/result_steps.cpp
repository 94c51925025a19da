#include "battle/result/result_steps.h"

#include <algorithm>
#include <cstdint>
#include <utility>

#include "battle/commands/way.h"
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

constexpr int kSlide = 270;  ///< distance that the banner of a learned skill slides in

bool confirmed(const GameLib& app) {
    return (app.joyTrg & kSelect) || (app.joyOldOffTrg & key_bits(battle_key::after_battle));
}

void pay_out(GameLib& app) {
    InitGetSkillTable(app);
    clear(app.sys->get_jinkei_list, app.sys->get_jinkei_max, app.get_jinkei_cnt);
    const int exp = std::exchange(app.btl_get_exp, 0) + std::exchange(app.btl_get_exp_bonus, 0);
    for (int character = 0; character < kCharacters; ++character) exp_dat_set(app, character, exp);
    give_skill_points(app, std::exchange(app.btl_get_skill_point, 0) +
                               std::exchange(app.btl_get_skill_point_bonus, 0));
}

void rise_in_elements(GameLib& app, CharacterNo character) {
    const int learned = app.sys->get_skill_max[character];
    for (int element = 0; element < kElements; ++element) {
        for (auto& ranks = app.role_lvup_cnt[character][element]; ranks > 0; --ranks) {
            ResultSkillLvUp(app, character, element);
        }
    }
    if (app.sys->get_skill_max[character] != learned) all_stat_add(app, character);
}

/// Plays the fanfare for a new level, at most once a second.
void sound_level(GameLib& app) {
    constexpr std::int8_t kSecond = 60;
    if (app.result_wait > 0) return;
    snd_req_sub(app, sound::level_gained, kChannelEffect);
    app.result_wait = kSecond;
}

/// Runs one frame in which characters level up, one level at a time. Returns false when all have
/// reached their new levels.
bool rise(GameLib& app) {
    constexpr std::int8_t kSeen = 12;  // frames for which the screen highlights a new level
    if (app.result_wait > 0) --app.result_wait;
    bool any = false;
    for (int character = 0; character < kCharacters; ++character) {
        if (app.lvup_wait[character] > 0) {
            --app.lvup_wait[character];
            any = true;
            continue;
        }
        if (app.lvup_cnt[0][character] > 0) {
            ResultLvUp(app, character);
            const bool shown = hen_tairetu_idx_get(app, character, -1) >= 0;
            if (shown) sound_level(app);
            app.lvup_wait[character] = shown ? kSeen : std::int8_t{0};
            --app.lvup_cnt[0][character];
            any = true;
        }
        rise_in_elements(app, character);
    }
    return any;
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

void to_items(GameLib& app) {
    constexpr int kSlideFrames = 10;
    app.selPha = ends;
    if (app.get_item_cnt < 1 || !Bridge::has_screen(app, EPrefab::Btl07_Result01)) return;
    app.selPha = shows_items;
    app.ResultDropWinMove = kSlideFrames;
}

void to_formations(GameLib& app) {
    if (app.get_jinkei_cnt < 1) return to_items(app);
    app.selPha = shows_formations;
    app.SyousaiSel = 0;
}

/// Continues with the next new skill of every character who has one. Returns false when all have
/// been shown.
bool next_skills(GameLib& app, int step) {
    bool any = false;
    for (int character = 0; character < kCharacters; ++character) {
        auto& shown = app.sys->get_skill_cnt[character];
        if (hen_tairetu_idx_get(app, character, -1) < 0) continue;
        shown = std::min(shown + step, app.sys->get_skill_max[character]);
        any |= shown < app.sys->get_skill_max[character];
    }
    app.ResultSkillWinMove = kSlide;
    app.result_wait = 0;
    if (any) snd_req_sub(app, sound::learned, kChannelEffect);
    return any;
}

void show_skills(GameLib& app) {
    constexpr int kPerFrame = 27, kLeast = 10;
    app.ResultSkillWinMove = std::max(0, app.ResultSkillWinMove - kPerFrame);
    if (app.ResultSkillWinMove > 0 || ++app.result_wait < kLeast) return;
    app.result_wait = kLeast;
    if (confirmed(app) && !next_skills(app, 1)) to_formations(app);
}

void show_formations(GameLib& app) {
    // The screen handles taps itself, so only the confirm key has to be forwarded.
    if (app.joyTrg & kSelect) {
        Bridge::SendCommand(app, ECommand::BtlResulrJinkeiUpdate, EPrefab::Btl07_Result_Jinkei, 0);
    }
    if (std::exchange(app.SyousaiSel, 0) == result_answer::all_shown) to_items(app);
}

void show_items(GameLib& app) {
    const int answer = std::exchange(app.SyousaiSel, 0);
    if (app.ResultDropWinMove > 0) {
        --app.ResultDropWinMove;
    } else if (answer == result_answer::details || app.selView) {
        if (answer != result_answer::details && !asks_back(app)) return;
        snd_req_sub(app, sound::confirm, kChannelEffect);
        app.selView = !app.selView;
    } else if (answer == result_answer::close || (app.joyTrg & (kSelect | kCancel))) {
        snd_req_sub(app, sound::confirm, kChannelEffect);
        app.selPha = ends;
    }
}

}  // namespace

bool begin_result(GameLib& app) {
    if (!app.sys->screens || !Bridge::has_screen(app, EPrefab::Btl07_Result)) return false;
    clear(app.selView, app.selPha, app.result_wait, app.SyousaiSel);
    return true;
}

bool BtlResultCtrl(GameLib& app) {
    constexpr int kLeast = 30, kPerMember = 3;
    sys_key_req(app, battle_key::after_battle, -app.sys->screen_ofx, -app.sys->screen_ofy,
                app.sys->screen_width, app.sys->screen_height);
    switch (app.selPha) {
        case pays:
            if (app.result_wait < kLeast + kPerMember * app.player_max) {
                ++app.result_wait;
            } else if (confirmed(app)) {
                pay_out(app);
                app.result_wait = 0;
                app.selPha = rises;
            }
            return false;
        case rises:
            if (rise(app)) return false;
            learn_all(app);
            app.selPha = has_risen;
            return false;
        case has_risen:
            if (!confirmed(app)) return false;
            app.selPha = shows_skills;
            if (!next_skills(app, 0)) to_formations(app);
            return false;
        case shows_skills:
            show_skills(app);
            return false;
        case shows_formations:
            show_formations(app);
            return false;
        case shows_items:
            show_items(app);
            return false;
        default:
            return true;
    }
}

void settle_result(GameLib& app) {
    pay_out(app);
    while (rise(app)) {
    }
    learn_all(app);
}

}  // namespace seirinki

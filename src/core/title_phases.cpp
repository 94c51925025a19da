#include "core/title_phases.h"

#include <utility>

#include "core/host_state.h"
#include "core/list_cursor.h"
#include "core/phases.h"
#include "core/title_background.h"
#include "core/title_screen.h"
#include "effects/bloom.h"
#include "effects/map_lights.h"
#include "effects/requests.h"
#include "effects/screen_effects.h"
#include "field/actors/character_table.h"
#include "field/map/map_names.h"
#include "input/cursor.h"
#include "input/gamepad.h"
#include "input/keys.h"
#include "platform/adverts.h"
#include "platform/clock.h"
#include "platform/purse.h"
#include "platform/quality_and_language.h"
#include "platform/saves.h"
#include "platform/sound.h"
#include "render/images.h"
#include "script/triggers.h"
#include "state/game_system.h"
#include "state/save_layout.h"
#include "state/window_flags.h"
#include "ui/framework/bridge.h"

namespace seirinki {
namespace {

constexpr int kFadeInFrames = 90, kLayerFrames = 360;

/// Resets the state that a game, its menus and its battles may have left behind.
void reset_game_state(GameLib& app) {
    gameSystem& sys = *app.sys;
    app.battle_flg = app.battle_end_flg = app.btl_auto_flg_keep = false;
    app.titleDataLoadErr = app.game_load_tap = false;
    app.keep_data_chk_start = 0;
    app.clr_save_flg = app.kakin_shop_flg = 0;
    app.selectWait = app.ippoEncWait = app.selOpt = 0;
    app.mini_map_draw_wait = app.mini_map_draw_time = app.bk_layer_zoom = 0;
    app.startGameTime = app.suspendTime = 0;
    app.menuBackFadeTime = 0;
    app.startOptionIdx = 0;
    app.joyTrg = 0;
    app.joy_wait = 6;
    app.escapePosChgTblIdx = -1;
    app.msgIcon = app.returnPadCursor = app.keep_btl_field = -1;
    app.fldNum = app.plaNum = -1;
    app.mini_map_alpha = 255;
    app.logo_cnt = 0;
    app.fade_cnt = kFadeInFrames;
    sys.chr_draw_scale_half_flg = 0;
    sys.ply_speed = sys.old_ply_speed = 1;
    sys.game_btl_flg = false;
}

/// Removes the map, its events and its light.
void reset_field(GameLib& app) {
    constexpr int kMapImages[]{5, 6};
    delete_eve_field_map_tbl(app);
    for (const int image : kMapImages) image_delete(app, image);
    efe_all_reset(app);
    ImageEffectOff(app);
    ResetVortex(app);
    MapLightCtrl::Clear(app);
    MapNameEffectClear(app);
    gctrl_game_init(app);
}

/// Returns the first of these choices that is possible:
/// - the automatic save, if the player has just left a game that can continue from it
/// - loading, if there are saves
/// - the automatic save
/// - a new game
int default_choice(GameLib& app) {
    const bool has_left_game = app.sys->host->phase_run_counts[kPhaseField] > 0;
    const bool can_resume = has_left_game && has_current_autosave(app);
    if (app.ttlDsp && !can_resume) return title_choice::load;
    return quick_save_chk(app) ? title_choice::automatic_save : title_choice::new_game;
}

/// Puts the cursor on the choice from which the player has returned, or on the default choice.
void place_cursor(GameLib& app) {
    int& selected_item = app.sys->shared_data._selNum;
    selected_item = -1;
    app.selNum = default_choice(app);
    if (app.returnPadCursor != -1) {
        app.selNum = selected_item = std::exchange(app.returnPadCursor, -1);
        check_dem_key_csr_pos_set(app, app.selNum, -1);
    }
    app.selMax = title_choice::count - 1;
    app.selVec = kVerticalList;
    app.selLoopMode = 0;
    app.selXlen = 1;
}

/// Whether the list of saves contains anything, even if it can't be loaded.
bool has_listed_save(const GameLib& app) {
    for (int slot = 0; slot < kSaveSlots; ++slot) {
        const auto& entry = app.sav_tmp_dat[slot];
        if (entry[slot_entry::state] || entry[slot_entry::load_error]) return true;
    }
    return false;
}

/// Continues from the automatic save without showing the title. Returns false if the save can't be
/// loaded.
bool resume_autosave(GameLib& app) {
    if (game_load(app, kAutoSlot) != SlotState::saved) {
        // `init_title` skipped the images because the game was going to continue.
        load_title_pictures(app);
        return false;
    }
    snd_stop(app, kChannelMusic);
    app.not_flip_cnt = 2;
    return true;
}

}  // namespace

int enter_title(GameLib& app) {
    app.gamPha = kPhaseTitleSetUp;
    app.genCnt = 0;
    // This number isn't used for anything yet. It cycles through 2, 1 and 0.
    const int entries = get(app, saved::title_entries);
    if (entries <= 2) set(app, saved::title_entries, entries == 0 ? 2 : entries - 1);
    return kPhaseTitleSetUp;
}

int init_title(GameLib& app) {
    gameSystem& sys = *app.sys;
    if (XdGUI::Bridge::IsActive(app)) XdGUI::Bridge::XdGUIEnd(app);
    set(app, saved::terms_accepted, 1);
    CHK_GSYS::setQuality(app, get(app, saved::option_quality));
    ScreenResolutionReset(app);
    kakin_dat_read(app);
    snd_stop(app, kChannelMusic);
    snd_stop(app, kChannelEffect);
    play_ambience(app, -1);
    reset_game_state(app);
    reset_field(app);
    if (gpad_btn_data_init_chk(app)) gpad_btn_data_init(app);
    sys.game_q_save_data = -1;
    sys.shared_data.sys_window_flg = window_flag::title_loading;
    if (!app.isAutoSaveRestart) {
        load_title_pictures(app);
        app.titleAnimTime = app.tapStartFlg ? kLayerFrames : 0;
    }
    sys.layer_zoom.fill(1);
    sys.back_enable_flg = 1;
    sys.isCamChkStart = true;
    CreateGameAds(app);
    return kPhaseTitleReturn;
}

int reset_title_menu(GameLib& app) {
    gameSystem& sys = *app.sys;
    sys.game_q_save_flg = 1;
    sys.game_q_save_data = -1;
    save_item_make(app);
    app.ttlDsp = has_listed_save(app);
    place_cursor(app);
    app.worpWalk = app.mini_map_wait = 0;
    app.mini_map_pos = 255;
    app.efe_wait_worp_x = -1;
    app.efe_wait_pha = app.efe_end_next_pha = 0;
    app.genFlg = 0;
    app.genCnt = 0;
    app.fairy_end_flg = 0;
    app.scr_msg_skip_disp_flg = 0;
    app.sftKeyChg = app.sftKeyChg2 = 0;
    app.bk_gamPha = kPhaseTitleReturn;
    app.bk_bgm = 0;
    app.mnuFlg = 0;
    app.gamPha = kPhaseTitle;
    sys.m_MapInEveTyp = EMapInEveTyp::Null;
    sys.m_IsEnableAutoEveFadeOutStart = false;
    sys.daily_bonus_flg = 0;
    app.RouletteDayResetFlg = false;
    if (!sys.date_request && !is_time_verified(app)) keepUtcTimeReset(app);
    sys.indexAutoSaveKakinShop = -1;  // forget the value of the previous game
    sys.shared_data.sys_window_flg = window_flag::title;
    sys.shared_data.key_spr_not_draw = 1;

    const bool should_resume = std::exchange(app.isAutoSaveRestart, false);
    const bool has_resumed = should_resume && resume_autosave(app);
    return has_resumed ? kNoNextPhase : kPhaseTitle;
}

int run_title(GameLib& app) {
    TitleDraw(app);
    TitleCtrl(app);
    return kNoNextPhase;
}

}  // namespace seirinki

#include "core/phases.h"

#include <array>
#include <string>

#include "core/battle_phases.h"
#include "core/boot_phases.h"
#include "core/data_phases.h"
#include "core/device_phases.h"
#include "core/ending.h"
#include "core/field_frame.h"
#include "core/field_phases.h"
#include "core/frame_start.h"
#include "core/host_work.h"
#include "core/menu_frame.h"
#include "core/screen_commands.h"
#include "core/selection.h"
#include "core/sharing.h"
#include "core/system_dialog.h"
#include "core/title_menus.h"
#include "core/title_phases.h"
#include "data/texts/interface.h"
#include "input/masks.h"
#include "menu/soft_keys.h"
#include "menu/walk_mode.h"
#include "party/worn.h"
#include "render/event_patterns.h"
#include "render/images.h"
#include "render/shapes.h"
#include "render/tweened_images.h"
#include "runtime/log.h"
#include "state/game_system.h"
#include "ui/framework/common.h"

namespace seirinki {
namespace {

using Handler = int (*)(GameLib&);

/// Returns to the title from a phase without a handler, which would freeze the game.
int unknown_phase(GameLib& app) {
    rt::log_once("the game has no phase " + std::to_string(app.gamPha) +
                 ", so the game returns to the title screen");
    app.gamPha = kPhaseTitleSetUp;
    return kWait;
}

constexpr std::array<Handler, kPhases> kHandlers = [] {
    std::array<Handler, kPhases> table{};
    table[kPhaseBoot] = boot;
    table[kPhaseVersion] = version;
    table[kPhaseTitleEntry] = title_entry;
    table[kPhaseLogoHold] = logo_hold;
    table[kPhaseTitleSetUp] = title_set_up;
    table[kPhaseTitleAgain] = title_again;
    table[kPhaseTitle] = title;
    table[kPhaseLogo] = logo;
    table[kPhaseDownloadSetUp] = data_set_up;
    table[kPhaseDownload] = data_check;
    table[kPhaseAgreementEntry] = agreement_set_up;
    table[kPhaseAgreement] = agreement;
    table[kPhaseHelp] = table[kPhaseOptions] = table[kPhaseLoad] = open_title_menu;
    table[kPhaseHelpShown] = table[kPhaseOptionsShown] = table[kPhaseLoadShown] = title_menu;
    table[kPhaseReview] = review_set_up;
    table[kPhaseReviewShown] = review;
    table[kPhaseSharing] = share_post_ctrl;
    table[kPhaseWebPage] = table[kPhaseOpenWebPage] = web_page;
    table[kPhaseSupportMail] = table[kPhaseOpenSupportMail] = support_mail;
    table[kPhaseNewGame] = start_settings;
    table[kPhaseMapChange] = map_change;
    table[kPhaseMapLoad] = map_load;
    table[kPhaseField] = field;
    table[kPhaseBattleStart] = battle_start;
    table[kPhaseFieldMenu] = field_menu_set_up;
    table[kPhaseFieldMenuShown] = field_menu;
    table[kPhaseBattleAgain] = battle_again;
    table[kPhaseBattleScene] = battle_scene;
    table[kPhaseBattleData] = battle_data;
    table[kPhasePartyModels] = party_models;
    table[kPhasePartyBattlers] = party_battlers;
    table[kPhaseEnemies] = enemies;
    table[kPhaseFirstTurn] = first_turn;
    table[kPhaseBattle] = battle;
    table[kPhaseGameOverEntry] = game_over_set_up;
    table[kPhaseGameOver] = game_over;
    table[kPhaseBattleEnd] = battle_end;
    table[kPhaseBattleLeft] = battle_left;
    table[kPhaseFieldAgain] = field_again;
    table[kPhaseStaffRoll] = staff_roll;
    table[kPhaseStaffRollAgain] = staff_roll_again;
    table[kPhaseClearNoticeEntry] = clear_notice_entry;
    table[kPhaseClearNotice] = clear_notice;
    table[kPhaseClearData] = open_clear_save;
    table[kPhaseClearDataShown] = clear_save;
    table[kPhaseBlackHold] = black_hold;
    table[kPhaseBlackHolding] = black_holding;
    return table;
}();

/// Loads images that many phases need. Returns true while the current phase has to wait for them.
bool load_resources(GameLib& app) {
    constexpr int kAtStart = 1, kLoading = 0x20;
    if (!app.get_res_mode) return false;
    int& window = app.sys->shared_data.sys_window_flg;
    window = kLoading;
    if (app.get_res_mode == kAtStart) {
        char_font_set(app, kMainSheet);
    } else {
        fill_between_maps(app);
        if (app.sys->host_load_pha == 1) return true;
    }
    window = app.get_res_mode = 0;
    return true;
}

/// Gives a soft key the label that a phase has requested, if any.
void change_soft_key(GameLib& app, int side, int& wanted, int& shown) {
    if (wanted == -1) return;
    if (wanted != shown && wanted >= 0 && wanted < GDAT::sftKeyTbl.size()) {
        _setSoftLabel(app, side, GDAT::sftKeyTbl[wanted], wanted);
        shown = wanted;
    }
    wanted = -1;
}

void run_clocks(GameLib& app) {
    if (!app.not_flip_cnt) ++app.sysTim;
    if (!app.menuBackDrawFlg) ++app.mapTim;
    app.curMov = XdGUI::Common::BezieCursorMoveGet(4, running_seconds(app));
}

/// Runs the handler of the current phase, and of any phases that follow in the same frame. Returns
/// false if a handler has ended the frame (`kEndFrame`).
bool run_phase(GameLib& app) {
    if (const auto& guest = app.sys->host->guest) {
        guest();
        return true;
    }
    notice_left_battle(app);
    for (int phase = app.gamPha; phase >= 0 && phase < kPhases;) {
        ++app.sys->host->phase_runs[phase];
        const Handler handler = kHandlers[phase];
        phase = handler ? handler(app) : unknown_phase(app);
        if (phase == kEndFrame) return false;
    }
    return true;
}

}  // namespace

void paint_sub(GameLib& app) {
    run_down_counters(app);
    if (!app.init_flg) {
        app.init_flg = 1;
        return;
    }
    gameSystem& sys = *app.sys;
    sys.font_size = sys.old_font_size = 18;
    key_proc(app);
    if (app.keep_data_chk_start) chr_soubi_keep(app);
    sys.zoom_normal_flg = 0;
    if (app.dialogAniTime < 5) ++app.dialogAniTime;
    if (!sys.dialog_draw_out && drawDialog(app)) return;
    if (load_resources(app)) return;
    run_clocks(app);
    reset_touch_route(app);
    share_post_req(app);
    if (!run_phase(app)) return;

    SoftKeyDraw(app);
    GuiCommandProc(app);
    pad_chg_chk(app);
    if (app.efe_end_next_pha == -1) app.efe_end_next_pha = 0;
    change_soft_key(app, 0, app.sftKeyChg, app.sftKeyNum);
    change_soft_key(app, 1, app.sftKeyChg2, app.sftKeyNum2);
    if (app.keep_data_chk_start) ijyou_soubi_chk(app);
    if (app.gamPha != kPhaseBattle) {
        execImgCtrl(app);
        EvePtnCtrl::Update(app);
    }
    if (sys.dialog_draw_out && app.dialogFlg) drawDialog(app);
    if (!app.dialogFlg) sys.dialog_draw_out = 0;
}

}  // namespace seirinki

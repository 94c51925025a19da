#include "core/title_phases.h"

#include "core/phases.h"
#include "core/title_screen.h"
#include "input/cursor.h"
#include "input/keys.h"
#include "platform/adverts.h"
#include "platform/records.h"
#include "platform/saves.h"
#include "platform/sound.h"
#include "render/images.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

/// Picture slots of the title and the sheets that lie in them.
struct TitlePicture {
    int image;
    int sheet;
};
constexpr TitlePicture kPictures[] = {{10, 1}, {21, 5}, {20, 17}, {35, 29}, {36, 30}, {4, 10}};
constexpr int kBackdrop = 3, kFirstBackdrop = 3, kOtherBackdrop = 32;
constexpr int kTapPrompt = 14, kTapPromptSheet = 9, kTapPromptPattern = 1049;
constexpr int kFadeInFrames = 90, kLayerFrames = 360;

void load_pictures(GameLib& app) {
    const bool other = !get(app, place::game_cleared) && get(app, place::title_variant);
    image_ptn_set_name_png(app, "set", kBackdrop, "", -1, other ? kOtherBackdrop : kFirstBackdrop);
    for (const TitlePicture& picture : kPictures) {
        image_ptn_set_name_png(app, "set", picture.image, "", -1, picture.sheet);
    }
    load_title_logo(app);
    app.titleAnimTime = 0;
    if (!app.tapStartFlg) return;
    image_ptn_set_name_png(app, "set", kTapPrompt, "tap_start_ptn", kTapPromptPattern,
                           kTapPromptSheet);
    app.titleAnimTime = kLayerFrames;
}

/// What play, menus and battles may have left behind.
void forget_play(GameLib& app) {
    app.battle_flg = app.battle_end_flg = false;
    app.titleDataLoadErr = app.menuOpenFlg = app.isMenuKyouka = false;
    app.selectWait = 0;
    app.startGameTime = app.suspendTime = 0;
    app.menuBackFadeTime = 0;
    app.joyTrg = 0;
    app.joy_wait = 6;
    app.selOpt = app.selOptSta = 0;
    app.msgIcon = -1;
    app.logo_cnt = 0;
    app.fade_cnt = kFadeInFrames;
}

}  // namespace

int title_entry(GameLib& app) {
    app.gamPha = kPhaseTitleSetUp;
    app.genCnt = 0;
    const int entries = get(app, place::title_entries);
    if (entries > 2) return kPhaseTitleSetUp;
    set(app, place::title_entries, entries == 0 ? 2 : entries - 1);
    store_system_record(app);
    return kPhaseTitleSetUp;
}

int title_set_up(GameLib& app) {
    gameSystem& sys = *app.sys;
    set(app, place::terms_accepted, 1);
    snd_stop(app, 0);
    snd_stop(app, 1);
    sys.ply_speed = sys.old_ply_speed = 1;
    sys.game_q_save_data = -1;
    sys.shared_data.sys_window_flg = 4;
    forget_play(app);
    app.returnPadCursor = -1;
    if (!app.isAutoSaveRestart) load_pictures(app);
    sys.layer_zoom.fill(1);
    sys.back_enable_flg = 1;
    sys.isCamChkStart = true;
    CreateGameAds(app);
    return kPhaseTitleAgain;
}

int title_again(GameLib& app) {
    gameSystem& sys = *app.sys;
    sys.game_q_save_data = -1;
    save_item_make(app);
    app.ttlDsp = 0;
    for (int slot = 0; slot < kSlots; ++slot) {
        if (app.sav_tmp_dat[slot][slot_entry::state]) app.ttlDsp = 1;
    }
    constexpr int kLoadItem = 2;
    int cursor = app.ttlDsp ? kLoadItem : 0;
    sys.shared_data._selNum = -1;
    if (app.returnPadCursor != -1) {
        cursor = app.returnPadCursor;
        app.returnPadCursor = -1;
        sys.shared_data._selNum = cursor;
        check_dem_key_csr_pos_set(app, cursor, -1);
    }
    app.selNum = cursor;
    app.selMax = 5;
    app.selVec = app.selLoopMode = 0;
    app.selXlen = 1;
    app.genFlg = 0;
    app.genCnt = 0;
    app.sftKeyChg = app.sftKeyChg2 = 0;
    app.bk_gamPha = kPhaseTitleAgain;
    app.bk_bgm = 0;
    app.mnuFlg = 0;
    app.gamPha = kPhaseTitle;
    sys.shared_data.sys_window_flg = 16;
    sys.shared_data.key_spr_not_draw = 1;

    if (!app.isAutoSaveRestart) return kPhaseTitle;
    app.isAutoSaveRestart = false;
    game_load(app, kAutoSlot);
    app.not_flip_cnt = 2;
    return kWait;
}

int title(GameLib& app) {
    TitleDraw(app);
    TitleCtrl(app);
    return kWait;
}

}  // namespace seirinki

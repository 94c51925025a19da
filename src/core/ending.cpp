#include "core/ending.h"

#include <algorithm>
#include <string_view>
#include <utility>

#include "core/battle_phases.h"
#include "core/menu_frame.h"
#include "core/phases.h"
#include "core/staff_roll.h"
#include "data/texts/notices.h"
#include "field/map/map_music.h"
#include "input/keys.h"
#include "input/masks.h"
#include "menu/menu_ground.h"
#include "party/second_round.h"
#include "platform/adverts.h"
#include "platform/clock.h"
#include "platform/records.h"
#include "platform/saves.h"
#include "platform/sound.h"
#include "render/colours.h"
#include "render/images.h"
#include "render/layers.h"
#include "render/patterns.h"
#include "render/shapes.h"
#include "render/sprites.h"
#include "render/text.h"
#include "render/windows.h"
#include "script/story_picture.h"
#include "script/transitions.h"
#include "state/game_system.h"
#include "state/save_map.h"
#include "ui/framework/bridge.h"
#include "ui/framework/item_phase.h"

namespace seirinki {
namespace {

namespace Bridge = XdGUI::Bridge;

/// Steps of the staff roll (`proPha`).
enum { kBegins = 0, kFadesIn = 5, kRolls = 6, kFadesOut = 7, kAgain = 16 };

void go_on(GameLib& app, int step) {
    app.proPha = static_cast<std::int8_t>(step | (app.proPha & kAgain));
}

void black(GameLib& app) { fillRectRGB(app, 0, 0, kPictureWidth, kPictureHeight, 0xff000000); }

/// A tap anywhere counts as the confirm key.
void touch_anywhere(GameLib& app) {
    sys_key_req(app, KEY_DIR_SELECT, 0, 0, kPictureWidth, kPictureHeight);
}

/// Resets the zoom of the room in which the last scene took place, so that it doesn't affect the
/// following screens.
void leave_room(GameLib& app) { app.sys->layer_zoom.fill(1); }

// In the notice, タミー explains what a cleared game offers. She stands at the table where the
// cleared game will continue.
constexpr int kTeller = 5, kTellerSheet = 77, kTable = 54;  // image slot, sheet, story picture

void show_teller(GameLib& app) {
    image_ptn_set_name_png(app, "set1", kTeller, "", -1, kTellerSheet + app.credit_idx);
}

/// Replaces the state of the game with the one in which it continues after the ending
/// (`clear_save_make`). From now on, this new state is saved.
void begin_clear_data(GameLib& app) {
    clear_save_make(app);
    app.clr_save_flg = 1;
    app.title_jump = 1;
    set(app, place::game_cleared, 1);
    set(app, place::title_variant, 1);
}

void go_to_save(GameLib& app) {
    end_story_picture(app);
    image_delete(app, kTeller);
    begin_clear_data(app);
    store_system_record(app);
    app.gamPha = kPhaseClearData;
}

void begin_notice(GameLib& app) {
    leave_room(app);
    constexpr int kFramesWithoutKeys = 30;
    app.credit_idx = 0;
    app.genCnt = kFramesWithoutKeys;
    app.sftKeyChg2 = 0;
    app.gamPha = kPhaseClearNotice;
    show_story_picture(app, kTable, kFramesWithoutKeys);
    show_teller(app);
}

/// Returns to the place on the field where the player opened the staff roll.
void back_to_field(GameLib& app) {
    constexpr int kCameraFrames = 5;
    app.sys->layer_zoom[1] = std::exchange(app.bk_layer_zoom, 0.0F);
    cameraReset(app);
    app.sys->camResetCount = kCameraFrames;
    map_bgm_req_set(app);
    clearKeyData(app);
    efe_set(app, kFadeIn, 20);
    app.gamPha = kPhaseField;
}

void after_roll(GameLib& app) {
    black(app);
    end_roll(app);
    app.efe_draw_flg = 0;
    bgm_stop(app);
    if (is_seen_again(app)) return back_to_field(app);
    get(app, place::clear_count) ? go_to_save(app) : begin_notice(app);
}

/// Advances the transition (a fade in or out) by one frame. Returns true once it has finished.
bool fade_out(GameLib& app) {
    disp_efe_ctrl(app);
    if (app.efe_draw_flg & kEffectEnded) return true;
    efe_draw(app);
    return false;
}

void draw_ending_lines(GameLib& app, const List<std::string_view>& lines, int top, int step) {
    for (int i = 0; i < lines.size(); ++i)
        drawString_sub(app, lines[i], kMiddleX, static_cast<float>(top + i * step),
                       kPlain | kCentred);
}

}  // namespace

void begin_clear_notice(GameLib& app) {
    get(app, place::clear_count) ? go_to_save(app) : begin_notice(app);
}

bool is_seen_again(const GameLib& app) {
    return app.gamPha == kPhaseStaffRoll && app.proPha & kAgain;
}

bool cleared_unsaved(const GameLib& app) {
    return (app.gamPha == kPhaseStaffRoll && !is_seen_again(app)) ||
           app.gamPha == kPhaseClearNotice || app.clr_save_flg == 1;
}

void keep_what_was_done(GameLib& app) {
    const bool cleared = cleared_unsaved(app);
    if (!cleared && !settle_won_battle(app)) return keep_visit_of_menu(app);
    if (cleared && !app.clr_save_flg) begin_clear_data(app);
    game_save(app, now_get_game_time(app), kAutoSlot);
}

int staff_roll(GameLib& app) {
    constexpr int kMusic = 0, kFast = 8;
    black(app);
    touch_anywhere(app);
    const int speed = (app.joy | app.joyPad) & kSelect ? kFast : 1;
    app.genCnt += speed;
    switch (app.proPha & ~kAgain) {
        case kBegins:
            leave_room(app);
            bgm_req(app, kMusic);
            air_req(app, -1);
            go_on(app, kFadesIn);
            efe_set(app, kFadeIn, 20);
            break;
        case kFadesIn:
            if (!fade_out(app)) break;
            begin_roll(app);
            go_on(app, kRolls);
            break;
        case kRolls:
            draw_way_home(app, speed);
            if (draw_names(app) && !(is_seen_again(app) && app.joyTrg & (kSoft1 | kCancel))) break;
            go_on(app, kFadesOut);
            efe_set(app, kFadeOut, 20);
            break;
        case kFadesOut:
            draw_way_home(app, speed);
            if (fade_out(app)) after_roll(app);
            break;
    }
    return kWait;
}

int staff_roll_again(GameLib& app) {
    app.bk_layer_zoom = app.sys->layer_zoom[1];
    app.proPha = kAgain | kBegins;
    app.gamPha = kPhaseStaffRoll;
    return kPhaseStaffRoll;
}

int clear_notice_entry(GameLib& app) {
    black(app);
    bgm_stop(app);
    begin_notice(app);
    return kWait;
}

int clear_notice(GameLib& app) {
    constexpr int kArrow = 141, kPages = 2;
    black(app);
    draw_menu_back(app, 100, false);
    draw_story_picture(app);
    window_draw(app, 18, 20, 1100, 600, kWindowPanel, {.alpha = 80});
    SprReqSub(app, app.sys->shared_data.all_img[kTeller], 22, 276, kWhole);
    setFont(app, 24);
    setColor(app, 0xffffff);
    app.credit_idx == 0 ? draw_ending_lines(app, GDAT::clear_save_str, 210, 40)
                        : draw_ending_lines(app, GDAT::clear_news_str, 92, 36);
    setFont(app, 18);
    draw_ptn(app, kArrow, 970, 552 + app.curMov);
    touch_anywhere(app);
    if (app.genCnt > 0) {
        --app.genCnt;
    } else if (app.joyTrg & kSelect) {
        snd_req_sub(app, sound::confirm, kChannelEffect);
        ++app.credit_idx == kPages ? go_to_save(app) : show_teller(app);
    }
    return kWait;
}

int open_clear_save(GameLib& app) {
    constexpr int kFadeSpeed = 10;
    black(app);
    if (Bridge::IsActive(app)) return kWait;
    Bridge::SetFadeSpeed(app, kFadeSpeed);
    Bridge::XdGUIBegin(app, {.screen = XdGUI::EPrefab::MenuSystemTab,
                             .layer = 4,
                             .phase = XdGUI::SystemTabPha::SaveOnly,
                             .trans = XdGUI::ETransition::FadeLayer});
    app.gamPha = kPhaseClearDataShown;
    return kPhaseClearDataShown;
}

int clear_save(GameLib& app) {
    black(app);
    draw_menu_back(app, 100);
    if (Bridge::IsActive(app)) return kWait;
    keep_what_was_done(app);
    app.efe_draw_flg = 0;
    app.gamPha = kPhaseTitleSetUp;
    RequestShowGameAds(app, TypeGameAds::TitleRet);
    return kWait;
}

}  // namespace seirinki

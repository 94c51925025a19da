#include "core/host.h"

#include <algorithm>
#include <cstdlib>
#include <iterator>
#include <optional>
#include <span>
#include <utility>

#include "battle/view/connect.h"
#include "common/notify.h"
#include "common/sjis.h"
#include "core/back_key.h"
#include "core/boot_phases.h"
#include "core/ending.h"
#include "core/frame_body.h"
#include "core/host_loads.h"
#include "core/host_work.h"
#include "core/startup.h"
#include "core/upgrades.h"
#include "effects/screen_effects.h"
#include "features/battle_pass.h"
#include "features/milestones.h"
#include "features/missions.h"
#include "features/secret_room.h"
#include "field/actors/script_links.h"
#include "field/map/views.h"
#include "input/devices.h"
#include "input/keys.h"
#include "input/pad.h"
#include "menu/notices.h"
#include "party/party.h"
#include "platform/bundles.h"
#include "platform/clock.h"
#include "platform/data_files.h"
#include "platform/device.h"
#include "platform/device_services.h"
#include "platform/download.h"
#include "platform/quality.h"
#include "platform/records.h"
#include "platform/saves.h"
#include "platform/screenshots.h"
#include "platform/sound.h"
#include "render/images.h"
#include "render/layers.h"
#include "render/models.h"
#include "render/requests.h"
#include "render/shapes.h"
#include "render/stage.h"
#include "render/text.h"
#include "runtime/machine.h"
#include "runtime/memory.h"
#include "runtime/ui/field.h"
#include "say/system.h"
#include "script/field_lock.h"
#include "script/set_up.h"
#include "state/game_system.h"
#include "state/phase.h"
#include "state/picture_quality.h"
#include "state/save_map.h"
#include "ui/framework/bridge.h"
#include "ui/framework/driver_fades.h"
#include "ui/framework/key_input.h"
#include "ui/framework/start.h"
#include "ui/screens/screens.h"

namespace seirinki {
namespace {

constexpr int kStartNotice = 12;
constexpr int kRunning = 2;
constexpr int kMusicWait = 5, kStillFrames = 3, kScreensWait = 20;
// Frames per second while the window is active, and while it isn't.
constexpr int kPicturesInFront = 60, kPicturesAway = 10;

bool asks_for_picture(const GameLib& app, const rt::Devices& devices) {
    const bool by_pad = uses_pad(app) && devices.button(rt::PadButton::select).pressed;
    return by_pad || devices.key(rt::Key::f6).pressed || devices.middle_button().pressed;
}

/// Lets the engine run several times before the next frame is displayed, if a phase has requested
/// this (`not_flip_cnt`).
void not_flip_cnt_ctrl(GameLib& app) {
    if (app.not_flip_cnt >= 1) {
        app.not_flip_cnt_w = static_cast<int16_t>(app.not_flip_cnt + 1);
        app.not_flip_cnt = 0;
    }
    app.sys->not_render_flg = app.not_flip_cnt_w >= 1;
    if (app.not_flip_cnt_w >= 1) --app.not_flip_cnt_w;
}

/// Reads the Shift-JIS table, which is needed for the messages of event scripts.
void read_character_table(GameLib& app) {
    const rt::FileContent table = read_data_file(app, "sjis");
    sjis_tbl_set(app, {reinterpret_cast<const char*>(table.bytes.data()), table.bytes.size()});
}

/// Enables the on-screen back key only after the menu has finished fading.
void watch_back_key(GameLib& app) {
    Wk& wk = app.sys->wk;
    const int fading = app.title_jump ? app.menuBackFadeTime : app.menuFadeTime2;
    if (!wk.menu_soft_key_draw || fading == 0)
        wk.menu_soft_key_draw_onetime = wk.menu_soft_key_draw;
}

void begin_pass(GameLib& app) {
    req_init(app);
    g2d_req_init(app, app.sys->layer_zoom[app.sys->cam_layer], -1);
}

void end_pass(GameLib& app) {
    req_flush(app, true, 0);
    req_end(app, XdGUI::Driver::IsRunning(app));
    XdGUI::Bridge::place_camera(app);
}

/// Darkens the last frame, which stays on the screen while the game is paused.
void darken_picture(GameLib& app) {
    if (std::exchange(app.sys->host->darkened, true)) return;
    constexpr int kTopLayer = 11;
    g2d_req_init(app, 1, kTopLayer);
    fill_screen(app, 0x80000000);
    req_flush(app, true, 0);
}

/// Makes the screens ignore input until `release_screens` enables it again, shortly after the
/// player returns.
void hold_screens(GameLib& app) {
    GSYS& state = app.sys->gsys;
    state.XD_pause = true;
    state.XD_pause_wait = kScreensWait;
    XdGUI::Driver::DisableFrameInteractable(app, true);
}

void release_screens(GameLib& app) {
    GSYS& state = app.sys->gsys;
    if (!state.XD_pause || --state.XD_pause_wait > 0) return;
    state.XD_pause = false;
    XdGUI::Driver::DisableFrameInteractable(app, false);
}

/// Whether key presses belong to a text field. Stays true until the key that ended the typing is
/// released, so that this key has no other effect.
bool is_typing(const rt::Machine& machine, bool before) {
    if (rt::ui::TextField::edited_in(machine.scene)) return true;
    if (!before) return false;
    for (int key = 0; key < static_cast<int>(rt::Key::count); ++key) {
        const rt::Press& press = machine.devices.key(static_cast<rt::Key>(key));
        if (press.held || press.released) return true;
    }
    return false;
}

/// Runs one engine pass. The very first pass only loads the picture that is shown at startup.
/// Returns the next mode.
int system_exec(GameLib& app, int mode, float seconds) {
    if (mode == kRunning) game_exec(app, seconds);
    if (mode != 0) return mode;
    image_set_tbl(app, kStartNotice);
    return kRunning;
}

void engine_pass(GameLib& app, float seconds) {
    if (app.msg_not_clr_cnt > 0) --app.msg_not_clr_cnt;
    release_marked_objects(app);
    begin_pass(app);
    watch_back_key(app);
    int& mode = app.sys->wk.GameMode;
    mode = system_exec(app, mode, seconds);
    not_flip_cnt_ctrl(app);
    end_pass(app);
}

/// Loads the sheets at half their size unless the window is larger than the virtual screen. Most
/// sheets have twice the resolution of that screen.
void fit_pictures(rt::Machine& machine) {
    constexpr int kMostWidth = 1200, kMostHeight = 700;
    machine.set_fine_pictures(machine.width() > kMostWidth && machine.height() > kMostHeight);
}

/// Adapts the virtual screen, the zoom and the views to the new size of the window.
void fit_window(GameLib& app, rt::Machine& machine) {
    float& zoom = app.sys->layer_zoom[1];
    const bool usual = app.gamPha == kPhaseField && zoom == GetMapCameraZoom(app);
    set_screen_size(app, machine.width(), machine.height());
    if (usual) zoom = GetMapCameraZoom(app);
    fit_layers(app);
    fit_views(app);
    fit_pictures(machine);
}

/// Called when the window size has changed. While the game is paused, the last frame is only scaled
/// as a whole. The next frame is drawn to fit the window.
void note_new_shape(GameLib& app, rt::Machine& machine) {
    HostWork& work = *app.sys->host;
    work.reshaped = work.away || work.still_frames > 0;
    work.reshaped ? fit_layers(app) : fit_window(app, machine);
}

/// Tells a player whose frame rate is low about the quality option. Does so only once, and only if
/// the quality isn't low already. Waits until the party can walk, because in a scene, a menu or a
/// question the notice would swallow the next press.
void offer_speed(GameLib& app) {
    constexpr Place kOffered = place::sys_byte(355);
    const bool plays = !app.sys->host->away && app.gamPha == kPhaseField && !scene_runs(app) &&
                       !map_is_covered(app);
    if (!plays || get(app, kOffered) || picture_quality(app) == PictureQuality::low) return;
    set(app, kOffered, 1);
    store_system_record(app);
    notify_req(app, say::pictures_come_slowly, say::speed_can_be_chosen, true);
}

GameLib* playing = nullptr;

/// Saves the game if the program ends in the middle of a frame, for example because the user logs
/// out and the display closes.
void watch_for_exit(GameLib& app) {
    playing = &app;
    [[maybe_unused]] static const int registered = std::atexit([] {
        if (!playing) return;
        keep_what_was_done(*playing);
        playing->sys->records.reset();  // waits for pending writes
    });
}

}  // namespace

void quit_game(GameLib& app) { app.sys->host->machine->quit(); }

double running_seconds(const GameLib& app) { return app.sys->host->machine->scene.clock.real_now; }

void ScreenResolutionReset(GameLib& app) {
    const bool fast = CHK_GSYS::getQuality(app) == CHK_GSYS::low;
    app.sys->host->machine->set_full_screen_detail(fast ? 2.0F / 3 : 1);
}

Host::Host(rt::Machine& machine, const Settings& settings)
    : machine_(machine), sys_(std::make_unique<gameSystem>()) {
    sys_->host = std::make_shared<HostWork>();
    sys_->host->machine = &machine;
    sys_->devices = &machine.devices;
    sys_->mem_path = (settings.storage / "").string();
    sys_->host->storage = std::make_unique<rt::FolderLock>(settings.storage);
    sys_->wk.GameMode = 0;

    fit_pictures(machine);
    machine.set_margin_light(kDimMargins);
    bundles_init(app(), machine.resources, game_folder(settings.game));
    begin_digests(app());
    SndDrv::snd_init(app(), machine.mixer, machine.resources);
    set_screen_size(app(), machine.width(), machine.height());
    g2d_init(app(), machine.scene, machine.resources, sys_->screen_width, sys_->screen_height);
    ScreenResolutionReset(app());
    if (CHK_GSYS::getLanguage(app()) == CHK_GSYS::unknown) CHK_GSYS::setLanguage(app(), 0);
    screen_effects_init(app());
    start_screens(app(), machine.scene, machine.resources, game_font(app()));
    add_game_screens(app());
    appCanvas(app(), settings.seed);
    if (machine.has_chip()) {
        set(app(), place::option_quality, static_cast<int>(PictureQuality::standard));
    }
    app().shadow_use_flg = hard_shadow_chk(machine.chip());
    connect_upgrades(app());
    party_init(app());
    missions_init();
    milestones_init();
    pass_init(app());
    secret_room_init(app());
    scripts_init(app());
    connect_actors(*sys_);
    connect_battle_view(*sys_);
    sys_->back_pressed = onKeyEventBack;
    device_init(app(), settings.game, desktop_device());
    read_character_table(app());

    watch_for_exit(app());
    machine.host.frame = [this] { frame(); };
    machine.host.focus = [this](bool on) { focus(on); };
    machine.host.pause = [this](bool paused) { focus(!paused); };
    machine.host.resized = [this] { note_new_shape(app(), machine_); };
    machine.host.slow = [this] { offer_speed(app()); };
    // Most of the engine object consists of map grids, which are empty until a map is loaded.
    rt::give_empty_memory_back(std::as_writable_bytes(std::span(sys_.get(), 1)));
}

/// Objects in the scene refer to the game, so the scene is cleared first.
Host::~Host() {
    playing = nullptr;
    keep_what_was_done(app());
    machine_.host = {};
    machine_.scene.clear();
}

GameLib& Host::app() { return sys_->gameLibWork; }

void Host::frame() {
    read_clocks(app(), running_seconds(app()), machine_.scene.clock.utc);
    watch_date_request(app());
    watch_automatic_save(app());
    if (played_elsewhere(app()) && app().gamPha != kPhaseBoot) start_anew(app());
    if (sys_->host->storage->called()) machine_.come_forward();
    HostWork& work = *sys_->host;
    work.loading_frames = work.loading ? work.loading_frames + 1 : 0;
    work.loading = false;
    if (work.away) return;
    if (work.music_wait >= 0 && --work.music_wait < 0) SndDrv::snd_resume(app());
    if (work.still_frames > 0) {
        // The click that activates the window must not affect the game.
        if (!machine_.devices.left_button().held && --work.still_frames == 0) GKEY::init(app());
        return;
    }
    work.darkened = false;
    if (std::exchange(work.reshaped, false)) fit_window(app(), machine_);
    release_screens(app());
    // The press that closes a notice has no other effect.
    if (notice_waits(app()) && machine_.devices.take_presses()) let_notice_go(app());
    if (std::exchange(app().qualityLevelSetFlg, false)) ScreenResolutionReset(app());
    sys_->typing = is_typing(machine_, sys_->typing);
    const bool keeps_picture =
        std::exchange(work.picture_wanted, asks_for_picture(app(), machine_.devices));
    // The frame for a screenshot is drawn without notices.
    std::optional<NoticeBoard> aside;
    if (work.picture_wanted) aside = std::exchange(sys_->notices, {});
    do {
        engine_pass(app(), machine_.scene.clock.delta);
        XdGUI::Bridge::KeyInput::keep_presses(app());
    } while (sys_->not_render_flg);
    if (aside) {
        std::ranges::move(sys_->notices.waiting, std::back_inserter(aside->waiting));
        sys_->notices = std::move(*aside);
    }
    machine_.loading = work.loading;
    host_load_start(app());
    if (keeps_picture)
        save_screenshot(app(), machine_.capture());  // the frame that was drawn for the screenshot
}

void Host::focus(bool on) {
    HostWork& work = *sys_->host;
    if (work.away == !on) return;
    work.away = !on;
    on ? come_back() : go_away();
}

void Host::go_away() {
    sys_->host->music_wait = -1;
    SndDrv::snd_pause(app());
    suspendTimeSave(app());
    if (!app().suspendTime) app().suspendTime = currentTimeMillis(app());
    hold_screens(app());
    darken_picture(app());
    machine_.set_frame_rate(kPicturesAway);
}

void Host::come_back() {
    hold_screens(app());  // again, for a screen that was still opening when the pause started
    machine_.set_frame_rate(kPicturesInFront);
    sys_->host->music_wait = kMusicWait;
    sys_->host->still_frames = kStillFrames;
    // `keepUtcTimeReset` stores the system record if the clock was changed. This must not happen
    // before the record has been read.
    if (app().gamPha != kPhaseBoot) keepUtcTimeReset(app());
    look_for_play_elsewhere(app());
    // If no game was running, there is no pause to subtract from the play time.
    if (!app().startGameTime) app().suspendTime = 0;
    app().RouletteDayResetFlg = false;  // check again whether a new day has begun
}

}  // namespace seirinki

#include "core/host.h"

#include <algorithm>
#include <cstdlib>
#include <iterator>
#include <span>
#include <utility>

#include "activities/battle_pass.h"
#include "activities/milestones.h"
#include "activities/missions.h"
#include "activities/secret_room.h"
#include "battle/view/stage_callbacks.h"
#include "common/notify.h"
#include "common/sjis.h"
#include "core/back_key.h"
#include "core/boot_phases.h"
#include "core/ending.h"
#include "core/engine_pass.h"
#include "core/host_loads.h"
#include "core/host_state.h"
#include "core/save_upgrades.h"
#include "core/startup.h"
#include "effects/screen_effects.h"
#include "field/actors/script_interface.h"
#include "field/map/views.h"
#include "input/devices.h"
#include "input/gamepad.h"
#include "input/keys.h"
#include "menu/notices.h"
#include "messages/system.h"
#include "party/party.h"
#include "platform/bundles.h"
#include "platform/clock.h"
#include "platform/data_files.h"
#include "platform/device.h"
#include "platform/device_services.h"
#include "platform/download.h"
#include "platform/quality_and_language.h"
#include "platform/records.h"
#include "platform/saves.h"
#include "platform/screenshots.h"
#include "platform/sound.h"
#include "render/images.h"
#include "render/layers.h"
#include "render/model_layers.h"
#include "render/models.h"
#include "render/requests.h"
#include "render/shapes.h"
#include "render/text.h"
#include "runtime/machine.h"
#include "runtime/memory.h"
#include "runtime/ui/field.h"
#include "script/field_lock.h"
#include "script/set_up.h"
#include "state/game_system.h"
#include "state/phase.h"
#include "state/picture_quality.h"
#include "state/save_layout.h"
#include "ui/framework/bridge.h"
#include "ui/framework/driver_fades.h"
#include "ui/framework/key_input.h"
#include "ui/framework/start.h"
#include "ui/screens/screens.h"

namespace seirinki {
namespace {

constexpr int kStartNoticeImage = 12;
constexpr int kMusicDelayFrames = 5, kResumeDelayFrames = 3, kInputDelayFrames = 20;
// Frames per second while the window is active, and while it isn't.
constexpr int kActiveFrameRate = 60, kInactiveFrameRate = 10;

bool is_screenshot_requested(const GameLib& app, const rt::Devices& devices) {
    const bool by_pad = is_pad_enabled(app) && devices.button(rt::PadButton::select).pressed;
    return by_pad || devices.key(rt::Key::f6).pressed || devices.middle_button().pressed;
}

/// Lets the engine run several times before the next frame is displayed, if a phase has requested
/// this (`not_flip_cnt`).
void not_flip_cnt_ctrl(GameLib& app) {
    if (app.not_flip_cnt >= 1) {
        app.not_flip_cnt_w = static_cast<int16_t>(app.not_flip_cnt + 1);  // includes this pass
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
void update_back_key(GameLib& app) {
    Wk& wk = app.sys->wk;
    const int fading = app.title_jump ? app.menuBackFadeTime : app.menuFadeTime2;
    if (!wk.menu_soft_key_draw || fading == 0)
        wk.menu_soft_key_draw_onetime = wk.menu_soft_key_draw;
}

void begin_pass(GameLib& app) {
    req_init(app);
    g2d_req_init(app, app.sys->layer_zoom[app.sys->cam_layer], -1);
}

constexpr bool kForceFlush = true;

void end_pass(GameLib& app) {
    req_flush(app, kForceFlush, 0);
    req_end(app, XdGUI::Driver::IsRunning(app));
    XdGUI::Bridge::update_camera_depth(app);
}

/// Darkens the last frame, which stays on the screen while the game is paused.
void darken_screen(GameLib& app) {
    if (std::exchange(app.sys->host->is_darkened, true)) return;
    constexpr int kTopLayer = 11;
    g2d_req_init(app, 1, kTopLayer);
    fill_screen(app, 0x80000000);
    req_flush(app, kForceFlush, 0);
}

/// Makes the screens ignore input until `update_screen_input` enables it again, shortly after the
/// player returns.
void disable_screen_input(GameLib& app) {
    GSYS& state = app.sys->gsys;
    state.XD_pause = true;
    state.XD_pause_wait = kInputDelayFrames;
    XdGUI::Driver::DisableFrameInteractable(app, true);
}

void update_screen_input(GameLib& app) {
    GSYS& state = app.sys->gsys;
    if (!state.XD_pause) return;
    --state.XD_pause_wait;
    if (state.XD_pause_wait > 0) return;
    state.XD_pause = false;
    XdGUI::Driver::DisableFrameInteractable(app, false);
}

/// Whether key presses belong to a text field. Stays true until the key that ended the typing is
/// released, so that this key has no other effect.
bool is_typing(const rt::Machine& machine, bool was_typing) {
    if (rt::ui::TextField::find_edited(machine.scene)) return true;
    if (!was_typing) return false;
    for (int key = 0; key < static_cast<int>(rt::Key::count); ++key) {
        const rt::Press& press = machine.devices.key(static_cast<rt::Key>(key));
        if (press.held || press.released) return true;
    }
    return false;
}

/// Runs one engine pass. The very first pass only loads the picture that is shown at startup.
/// Returns the next mode.
int system_exec(GameLib& app, int mode, float seconds) {
    if (mode == host_mode::running) game_exec(app, seconds);
    if (mode != host_mode::starting) return mode;
    image_set_tbl(app, kStartNoticeImage);
    return host_mode::running;
}

void engine_pass(GameLib& app, float seconds) {
    if (app.msg_not_clr_cnt > 0) --app.msg_not_clr_cnt;
    release_marked_objects(app);
    begin_pass(app);
    update_back_key(app);
    int& mode = app.sys->wk.GameMode;
    mode = system_exec(app, mode, seconds);
    not_flip_cnt_ctrl(app);
    end_pass(app);
}

/// Runs the game until it shows the next frame.
void run_passes(GameLib& app, float seconds) {
    do {
        engine_pass(app, seconds);
        XdGUI::Bridge::KeyInput::buffer_presses(app);
    } while (app.sys->not_render_flg);
}

/// Like `run_passes`, but the frame doesn't show any notices.
void run_passes_without_notices(GameLib& app, float seconds) {
    NoticeQueue& notices = app.sys->notices;
    NoticeQueue hidden = std::exchange(notices, {});
    run_passes(app, seconds);
    std::ranges::move(notices.waiting, std::back_inserter(hidden.waiting));
    notices = std::move(hidden);
}

/// Resumes the music and the game a few frames after a pause. Returns whether the game runs again.
bool resume_after_pause(GameLib& app, const rt::Devices& devices) {
    HostState& state = *app.sys->host;
    if (state.in_background) return false;
    const bool is_music_paused = state.music_delay_frames >= 0;
    if (is_music_paused) {
        --state.music_delay_frames;
        if (state.music_delay_frames < 0) SndDrv::snd_resume(app);
    }
    if (state.resume_delay_frames <= 0) return true;
    // The click that activates the window must not affect the game.
    if (devices.left_button().held) return false;
    --state.resume_delay_frames;
    if (state.resume_delay_frames == 0) GKEY::init(app);
    return false;
}

/// Loads the sheets at half their size unless the window is larger than the virtual screen. Most
/// sheets have twice the resolution of that screen.
void choose_image_detail(rt::Machine& machine) {
    constexpr int kMaxHalfDetailWidth = 1200, kMaxHalfDetailHeight = 700;
    machine.set_full_size_images(machine.width() > kMaxHalfDetailWidth &&
                                 machine.height() > kMaxHalfDetailHeight);
}

/// Adapts the virtual screen, the zoom and the views to the new size of the window.
void fit_window(GameLib& app, rt::Machine& machine) {
    float& zoom = app.sys->layer_zoom[kMapLayer];
    const bool has_default_zoom = app.gamPha == kPhaseField && zoom == GetMapCameraZoom(app);
    set_screen_size(app, machine.width(), machine.height());
    if (has_default_zoom) zoom = GetMapCameraZoom(app);
    fit_layers(app);
    fit_views(app);
    choose_image_detail(machine);
}

/// Called when the window size has changed. While the game is paused, the last frame is only scaled
/// as a whole. The next frame is drawn to fit the window.
void on_window_resized(GameLib& app, rt::Machine& machine) {
    HostState& state = *app.sys->host;
    state.resize_pending = state.in_background || state.resume_delay_frames > 0;
    state.resize_pending ? fit_layers(app) : fit_window(app, machine);
}

/// Tells a player whose frame rate is low about the quality option. Does so only once, and only if
/// the quality isn't low already. Waits until the party can walk, because in a scene, a menu or a
/// question the notice would swallow the next press.
void suggest_low_quality(GameLib& app) {
    constexpr SavedValue kQualitySuggested = saved::sys_byte(355);
    const bool can_notify = !app.sys->host->in_background && app.gamPha == kPhaseField &&
                            !is_scene_running(app) && !is_map_covered(app);
    if (!can_notify || get(app, kQualitySuggested) || graphics_quality(app) == GraphicsQuality::low)
        return;
    set(app, kQualitySuggested, 1);
    store_system_record(app);
    notify_req(app, message::pictures_come_slowly, message::speed_can_be_chosen,
               NoticeTime::until_touch);
}

GameLib* running_game = nullptr;

/// Saves the game if the program ends in the middle of a frame, for example because the user logs
/// out and the display closes.
void register_exit_save(GameLib& app) {
    running_game = &app;
    [[maybe_unused]] static const int registered = std::atexit([] {
        if (!running_game) return;
        save_on_exit(*running_game);
        running_game->sys->records.reset();  // waits for pending writes
    });
}

}  // namespace

void quit_game(GameLib& app) { app.sys->host->machine->quit(); }

double running_seconds(const GameLib& app) { return app.sys->host->machine->scene.clock.real_now; }

void ScreenResolutionReset(GameLib& app) {
    const bool fast = CHK_GSYS::getQuality(app) == CHK_GSYS::low;
    app.sys->host->machine->set_full_screen_scale(fast ? 2.0F / 3 : 1);
}

Host::Host(rt::Machine& machine, const Settings& settings)
    : machine_(machine), sys_(std::make_unique<gameSystem>()) {
    sys_->host = std::make_shared<HostState>();
    sys_->host->machine = &machine;
    sys_->devices = &machine.devices;
    sys_->mem_path = (settings.storage / "").string();
    sys_->host->storage_lock = std::make_unique<rt::FolderLock>(settings.storage);
    sys_->wk.GameMode = host_mode::starting;

    choose_image_detail(machine);
    machine.set_margin_brightness(kMarginBrightness);
    bundles_init(app(), machine.resources, game_folder(settings.game));
    start_digests(app());
    SndDrv::snd_init(app(), machine.mixer, machine.resources);
    set_screen_size(app(), machine.width(), machine.height());
    g2d_init(app(), machine.scene, machine.resources, sys_->screen_width, sys_->screen_height);
    ScreenResolutionReset(app());
    if (CHK_GSYS::getLanguage(app()) == CHK_GSYS::unknown) CHK_GSYS::setLanguage(app(), 0);
    screen_effects_init(app());
    start_screens(app(), machine.scene, machine.resources, game_font(app()));
    add_game_screens(app());
    appCanvas(app(), settings.seed);
    if (machine.has_gpu()) {
        set(app(), saved::option_quality, static_cast<int>(GraphicsQuality::standard));
    }
    app().shadow_use_flg = hard_shadow_chk(machine.gpu_name());
    register_upgrades(app());
    party_init(app());
    missions_init();
    milestones_init();
    battle_pass_init(app());
    secret_room_init(app());
    scripts_init(app());
    register_actor_callbacks(*sys_);
    connect_battle_view(*sys_);
    sys_->on_back_pressed = onKeyEventBack;
    device_init(app(), settings.game, desktop_device());
    read_character_table(app());

    register_exit_save(app());
    machine.host.on_frame = [this] { run_frame(); };
    machine.host.on_focus = [this](bool on) { on_focus_changed(on); };
    machine.host.on_pause = [this](bool paused) { on_focus_changed(!paused); };
    machine.host.on_resize = [this] { on_window_resized(app(), machine_); };
    machine.host.on_slow = [this] { suggest_low_quality(app()); };
    // Most of the engine object consists of map grids, which are empty until a map is loaded.
    rt::release_zero_pages(std::as_writable_bytes(std::span(sys_.get(), 1)));
}

/// Objects in the scene refer to the game, so the scene is cleared first.
Host::~Host() {
    running_game = nullptr;
    save_on_exit(app());
    machine_.host = {};
    machine_.scene.clear();
}

GameLib& Host::app() { return sys_->gameLibWork; }

void Host::run_frame() {
    read_clocks(app(), running_seconds(app()), machine_.scene.clock.utc);
    update_date_request(app());
    update_autosave_status(app());
    if (was_played_elsewhere(app()) && app().gamPha != kPhaseBoot) restart_game(app());
    if (sys_->host->storage_lock->was_focus_requested()) machine_.bring_to_front();
    HostState& state = *sys_->host;
    state.loading_frames = state.is_loading ? state.loading_frames + 1 : 0;
    state.is_loading = false;
    if (!resume_after_pause(app(), machine_.devices)) return;
    state.is_darkened = false;
    if (std::exchange(state.resize_pending, false)) fit_window(app(), machine_);
    update_screen_input(app());
    // The press that closes a notice has no other effect.
    if (can_dismiss_notice(app()) && machine_.devices.consume_presses_except_arrows())
        dismiss_notice(app());
    if (std::exchange(app().qualityLevelSetFlg, false)) ScreenResolutionReset(app());
    sys_->is_typing = is_typing(machine_, sys_->is_typing);
    // A screenshot takes two frames: the first one is drawn without notices, the second one saves
    // it.
    const bool is_screenshot_ready = state.screenshot_requested;
    state.screenshot_requested = is_screenshot_requested(app(), machine_.devices);
    const float seconds = machine_.scene.clock.delta;
    state.screenshot_requested ? run_passes_without_notices(app(), seconds)
                               : run_passes(app(), seconds);
    machine_.loading = state.is_loading;
    host_load_start(app());
    if (is_screenshot_ready)
        save_screenshot(app(), machine_.capture());  // the frame that was drawn for the screenshot
}

void Host::on_focus_changed(bool focused) {
    HostState& state = *sys_->host;
    if (state.in_background == !focused) return;
    state.in_background = !focused;
    focused ? resume() : pause();
}

void Host::pause() {
    sys_->host->music_delay_frames = -1;
    SndDrv::snd_pause(app());
    suspendTimeSave(app());
    if (!app().suspendTime) app().suspendTime = currentTimeMillis(app());
    disable_screen_input(app());
    darken_screen(app());
    machine_.set_frame_rate(kInactiveFrameRate);
}

void Host::resume() {
    disable_screen_input(
        app());  // again, for a screen that was still opening when the pause started
    machine_.set_frame_rate(kActiveFrameRate);
    sys_->host->music_delay_frames = kMusicDelayFrames;
    sys_->host->resume_delay_frames = kResumeDelayFrames;
    // `keepUtcTimeReset` stores the system record if the clock was changed. This must not happen
    // before the record has been read.
    if (app().gamPha != kPhaseBoot) keepUtcTimeReset(app());
    check_played_elsewhere(app());
    // If no game was running, there is no pause to subtract from the play time.
    if (!app().startGameTime) app().suspendTime = 0;
    app().RouletteDayResetFlg = false;  // check again whether a new day has begun
}

}  // namespace seirinki

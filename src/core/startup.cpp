/*
 * Prepares the engine before the first frame: the geometry of the virtual screen, the state that
 * other modules expect at the start, the system record and the random streams. `set_screen_size`
 * only turns the window's proportions into a width and side margins at a fixed height, so the size
 * in pixels doesn't matter. `appCanvas` fills the shared state, then resets the record and seeds
 * the streams.
 */
#include "core/startup.h"

#include <chrono>
#include <cmath>
#include <utility>

#include "common/random.h"
#include "input/gamepad.h"
#include "input/key_masks.h"
#include "input/keys.h"
#include "platform/sound.h"
#include "render/text.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

/// Defaults of the system record for a new player. `reset_system_record` sets a few more values.
/// Everything else is 0.
constexpr std::pair<SavedValue, int> kDefaultOptions[] = {
    {saved::option_music_volume, kDefaultVolume},
    {saved::option_effect_volume, kDefaultVolume},
    {saved::option_vibration, 1},
    {saved::option_text_speed, 2},
    {saved::option_battle_effects, 1},
    {saved::option_difficulty, 1},
    {saved::title_entries, 1},
    {saved::pad_opacity, 100},
    {saved::option_tap_effect, 1},
    {saved::option_encounter_rate, 2},
    {saved::option_save_button, 1},
    {saved::option_remember_command, 1},
    {saved::option_mini_map_steps, 1},
    {saved::option_sharing, 1},
    {saved::button_opacity, 100},
    {saved::roulette_cap, 99},
    {saved::option_keep_menu_bar, 1},
    {saved::option_accept_daily, 1},
    {saved::mini_map_size, 1},
    {saved::option_mini_map_opacity, 6},
};

// Clears the record first, since the fill would otherwise erase the defaults written after it.
void reset_system_record(GameLib& app) {
    app.sys_save.fill(0);
    for (const auto& [option, value] : kDefaultOptions) set(app, option, value);
    for (int i = 0; i < saved::always_one.count; ++i) set(app, saved::always_one[i], 1);
    gpad_btn_data_init(app);
}

// The same seed gives the same numbers again. The second stream gets the seed plus 1, so that the
// two don't run in step.
void seed_random(GameLib& app, std::optional<std::uint32_t> seed) {
    if (seed) {
        set_seed(app, RandomStream::game, static_cast<int>(*seed));
        set_seed(app, RandomStream::prize_draws, static_cast<int>(*seed) + 1);
        return;
    }
    using namespace std::chrono;
    const auto day = system_clock::now().time_since_epoch() % hours(24);
    // The hour is left out, so the same three numbers come round again every hour.
    seed_random_streams(app, static_cast<int>(duration_cast<minutes>(day).count() % 60),
                        static_cast<int>(duration_cast<seconds>(day).count() % 60),
                        static_cast<int>(duration_cast<milliseconds>(day).count() % 1000));
}

}  // namespace

// For 1920 by 1080, 640 lines need 1137.8 columns, rounded up to 1138, which leaves a margin of 1
// on each side.
void set_screen_size(GameLib& app, int width, int height) {
    constexpr float kMaxAspect = 2.1653333F;
    constexpr int kMaxAspectPercent = 217;
    VirtualScreen& screen = *app.sys;
    // Margins and flags of an earlier, wider window must not survive the early return below.
    screen = {};
    app.sys->draw_ofx = 0;
    float aspect = static_cast<float>(width) / static_cast<float>(height);
    // The percentage is truncated, so the limit applies from an aspect of about 2.18. 2400 by 1080
    // gives 222 and is cut to 1386 columns.
    if (static_cast<int>(aspect * 100) > kMaxAspectPercent) {
        screen.frame_flg = screen.frame_flg_wide = true;
        aspect = kMaxAspect;
    }
    const int columns = static_cast<int>(std::ceil(aspect * kCanvasHeight));
    // A 4:3 window would get only 854 columns, so it keeps the full canvas without margins.
    if (columns < kCanvasWidth) {
        screen.frame_flg = true;
        return;
    }
    screen.screen_width = (columns + 1) & ~1;  // an even number, so that both margins are equal
    const int margin = (screen.screen_width - kCanvasWidth) / 2;
    screen.screen_ofx = screen.disp_size_ofs = margin;
    app.sys->draw_ofx = static_cast<float>(margin);
    constexpr float kStandardAspect = 16.0F / 9;
    const bool wider = aspect > kStandardAspect;
    screen.kadomaruFlg = wider;
    // Up to 16:9 the margin is 0 or 1.
    if (!wider && margin > 0) screen.limit_1136_screen_ofx = margin;
}

void appCanvas(GameLib& app, std::optional<std::uint32_t> seed) {
    gameSystem& sys = *app.sys;
    app.sftKeyChg = app.sftKeyChg2 = -1;
    _setSoftLabel(app, 0, "", 0);
    _setSoftLabel(app, 1, "", 0);
    sys_key_work_init(app);

    constexpr int kFontHeight = 15, kDefaultFontSize = 18, kLargeFont = 0;
    app.fontHeight = kFontHeight;
    sys.old_font_size = kDefaultFontSize;
    set_font_type(app, kLargeFont);
    // Depends on the font type set just before.
    app.kazuSmallSize = static_cast<std::uint8_t>(str_getWidth(app, "1"));
    app.draw_req_alpha = 100;
    app.item_chk_cnt = 1;
    app.tapStartFlg = true;
    // -1 means none here, because 0 would count as an icon in the message box, and as gold in the
    // next field.
    app.msgIcon = -1;
    app.dia_sub_str_col_num = -1;
    sys.shared_data.bgm_no = -1;
    sys.shared_data.key_deg = -1;
    sys.shared_data._selNum = -1;

    reset_system_record(app);
    seed_random(app, seed);
    app._init_flg = 1;
}

}  // namespace seirinki

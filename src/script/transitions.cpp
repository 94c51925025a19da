#include "script/transitions.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

#include "common/random.h"
#include "data/engine/scripts.h"
#include "effects/requests.h"
#include "effects/star_wheel.h"
#include "field/actors/warps.h"
#include "field/map/views.h"
#include "render/render_state.h"
#include "render/shapes.h"
#include "runtime/scene.h"
#include "script/message.h"
#include "script/story_picture.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kBands = 32, kStripeHeight = 40;
/// In `efe_para_fix`, a zoom is stored in units of 1/65536.
constexpr int kZoomUnit = 65536;
/// Elements of `efe_para_fix` for an iris: how far each edge of the screen moves inwards.
enum IrisEdge { kIrisTop, kIrisBottom, kIrisLeft, kIrisRight };
constexpr std::uint32_t kBlack = 0, kWhiteFill = 0xffffff;

bool is_fade(int kind) { return kind >= kFadeIn && kind <= kWhiteOut; }
bool is_opening(int kind) {
    constexpr int kinds[]{kBarsOpen, kRaggedOpen, kFrameOpen,  kIrisOpen,
                          kFadeIn,   kWhiteIn,    kStripesOpen};
    return std::ranges::find(kinds, kind) != std::end(kinds);
}
bool is_closing(int kind) {
    constexpr int kinds[]{kBarsClose, kRaggedClose, kBlinds,     kFrameClose,   kIrisClose,
                          kFadeOut,   kWhiteOut,    kWhitePulse, kStripesClose, kCurtain};
    return std::ranges::find(kinds, kind) != std::end(kinds);
}

void fill_area(GameLib& app, float x, float y, float w, float h, std::uint32_t rgb = kBlack,
               float alpha = 255) {
    const int a = std::clamp(static_cast<int>(alpha), 0, 255);
    if (w <= 0 || h <= 0 || a == 0) return;
    fillRectRGB(app, static_cast<int>(x), static_cast<int>(y), static_cast<int>(std::ceil(w)),
                static_cast<int>(std::ceil(h)), static_cast<std::uint32_t>(a) << 24 | rgb);
}
void fill_canvas(GameLib& app, std::uint32_t rgb, float alpha) {
    fill_area(app, 0, 0, kCanvasWidth, kCanvasHeight, rgb, alpha);
}

/// Returns the progress of the effect, from 0 to 1.
float progress(const GameLib& app) {
    const int total = std::max(app.efe_draw_st_time, 1);
    return static_cast<float>(total - app.efe_draw_time) / static_cast<float>(total);
}

/// The edges of the whole screen, which may be larger than the 1136 × 640 picture. Transitions
/// cover all of it.
struct ScreenEdges {
    explicit ScreenEdges(const GameLib& app)
        : left(static_cast<float>(-app.sys->screen_ofx)),
          top(static_cast<float>(-app.sys->screen_ofy)),
          right(kCanvasWidth - left),
          bottom(kCanvasHeight - top) {}
    float left, top, right, bottom;
    float width() const { return right - left; }
    float height() const { return bottom - top; }
};

void draw_flash(GameLib& app, float) {
    constexpr int kVisibleFrames = 4;  // at the beginning of each period
    const int elapsed_frames = app.efe_draw_st_time - app.efe_draw_time;
    const int period = std::max(4 * app.efe_draw_spd, 1);
    if (elapsed_frames % period >= kVisibleFrames) return;
    fill_canvas(app, static_cast<std::uint32_t>(SYSDAT::col_tbl[app.efe_draw_next_bg]), 255);
}

void draw_bars(GameLib& app, float closed_fraction) {
    const ScreenEdges s(app);
    const int fixed_height = app.efe_draw_next_bg;  // 0 = the bars move
    const float height =
        fixed_height ? static_cast<float>(fixed_height) : s.height() / 2 * closed_fraction;
    fill_area(app, s.left, s.top, s.width(), height);
    fill_area(app, s.left, s.bottom - height, s.width(), height);
}

/// Fills the screen with black up to a ragged edge, or from that edge on. In each band the edge
/// moves at its own speed.
void draw_ragged_edge(GameLib& app, float fraction, bool closing) {
    const ScreenEdges s(app);
    const float height = s.height() / kBands;
    for (int i = 0; i < kBands; ++i) {
        const float start = app.efe_draw_slide_x[i];
        const float distance = s.width() - start;
        const float edge = s.left + start + distance * fraction;
        const float y = s.top + height * static_cast<float>(i);
        closing ? fill_area(app, s.left, y, edge - s.left, height)
                : fill_area(app, edge, y, s.right - edge, height);
    }
}

void draw_blinds(GameLib& app, float fraction) {
    constexpr int kBlindHeight = 20;
    const ScreenEdges s(app);
    const int count = static_cast<int>(s.height()) / kBlindHeight + 1;
    for (int i = 0; i < count; ++i) {
        // Each blind is one pixel behind the one that is closer to the edge of the screen.
        const int from_edge = std::min(i, count - 1 - i);
        const float height =
            fraction * static_cast<float>(count / 2 + kBlindHeight) - static_cast<float>(from_edge);
        fill_area(app, s.left, s.top + static_cast<float>(i * kBlindHeight), s.width(),
                  std::clamp(height, 0.f, static_cast<float>(kBlindHeight)));
    }
}

void draw_screen_border(GameLib& app, float closed_fraction) {
    constexpr float kMaxThickness = 120;
    const ScreenEdges s(app);
    const float border = kMaxThickness * closed_fraction;
    fill_area(app, s.left, s.top, s.width(), border);
    fill_area(app, s.left, s.bottom - border, s.width(), border);
    fill_area(app, s.left, s.top, border, s.height());
    fill_area(app, s.right - border, s.top, border, s.height());
}

/// Draws black from the four edges of the screen towards the opening of the iris, whose position
/// `efe_set` has computed.
void draw_iris(GameLib& app, float closed_fraction) {
    const ScreenEdges s(app);
    const auto distance = [&](IrisEdge edge) {
        return static_cast<float>(app.efe_para_fix[edge]) * closed_fraction;
    };
    const float top = distance(kIrisTop), bottom = distance(kIrisBottom),
                left = distance(kIrisLeft), right = distance(kIrisRight);
    fill_area(app, s.left, s.top, s.width(), top);
    fill_area(app, s.left, s.bottom - bottom, s.width(), bottom);
    fill_area(app, s.left, s.top, left, s.height());
    fill_area(app, s.right - right, s.top, right, s.height());
}

/// Draws a colour that fades in and out once. The effect ends after that.
void draw_pulse(GameLib& app, std::uint32_t colour) {
    const float strength = std::sin(std::numbers::pi_v<float> * progress(app));
    fill_canvas(app, colour, strength * static_cast<float>(app.efe_draw_spd));
}

/// Draws rows that slide to the right and to the left alternately, each a little later than the
/// previous one. They slide over the picture, or off it when the transition opens the screen.
void draw_stripes(GameLib& app, float fraction, bool closing) {
    constexpr float kMaxDelay = .3f, kRowDuration = .7f;  // as parts of the whole transition
    const ScreenEdges s(app);
    const int rows = static_cast<int>(s.height()) / kStripeHeight + 1;
    for (int i = 0; i < rows; ++i) {
        const float delay = kMaxDelay * static_cast<float>(i) / static_cast<float>(rows);
        const float row_progress = std::clamp((fraction - delay) / kRowDuration, 0.f, 1.f);
        const float width = s.width() * (closing ? row_progress : 1 - row_progress);
        const bool slides_right = i % 2 == 0;
        const bool is_at_left_edge = closing ? slides_right : !slides_right;
        const float x = is_at_left_edge ? s.left : s.right - width;
        fill_area(app, x, s.top + static_cast<float>(i * kStripeHeight), width, kStripeHeight);
    }
}

/// Draws the curtain, which has closed a little before the transition ends.
void draw_curtain(GameLib& app, float fraction) {
    constexpr float kSpeed = 1.15f;
    draw_star_wheel(app, kSpeed * fraction);
}

void draw_zoom(GameLib& app, float fraction) {
    const float from = static_cast<float>(app.efe_para_fix[0]) / kZoomUnit;
    const float to = static_cast<float>(app.efe_draw_spd) / 100;
    app.sys->layer_zoom[kMapLayer] = from + (to - from) * fraction;
}

/// Draws an effect at the progress `fraction`, from 0 to 1.
using DrawTransition = void (*)(GameLib& app, float fraction);
struct TransitionKind {
    int kind;
    DrawTransition draw;
};
constexpr TransitionKind kTransitions[] = {
    {kFlash, draw_flash},
    {kFlash2, draw_flash},
    {kBarsOpen, [](GameLib& app, float fraction) { draw_bars(app, 1 - fraction); }},
    {kBarsClose, [](GameLib& app, float fraction) { draw_bars(app, fraction); }},
    {kRaggedOpen, [](GameLib& app, float fraction) { draw_ragged_edge(app, fraction, false); }},
    {kRaggedClose, [](GameLib& app, float fraction) { draw_ragged_edge(app, fraction, true); }},
    {kBlinds, draw_blinds},
    {kFrameOpen, [](GameLib& app, float fraction) { draw_screen_border(app, 1 - fraction); }},
    {kFrameClose, [](GameLib& app, float fraction) { draw_screen_border(app, fraction); }},
    {kIrisOpen, [](GameLib& app, float fraction) { draw_iris(app, 1 - fraction); }},
    {kIrisClose, [](GameLib& app, float fraction) { draw_iris(app, fraction); }},
    {kFadeIn, [](GameLib& app, float fraction) { fill_canvas(app, kBlack, 255 * (1 - fraction)); }},
    {kFadeOut, [](GameLib& app, float fraction) { fill_canvas(app, kBlack, 255 * fraction); }},
    {kWhiteIn,
     [](GameLib& app, float fraction) { fill_canvas(app, kWhiteFill, 255 * (1 - fraction)); }},
    {kWhiteOut, [](GameLib& app, float fraction) { fill_canvas(app, kWhiteFill, 255 * fraction); }},
    {kPulse, [](GameLib& app,
                float) { draw_pulse(app, static_cast<std::uint32_t>(app.efe_draw_next_bg)); }},
    {kWhitePulse, [](GameLib& app, float) { draw_pulse(app, kWhiteFill); }},
    {kStripesOpen, [](GameLib& app, float fraction) { draw_stripes(app, fraction, false); }},
    {kStripesClose, [](GameLib& app, float fraction) { draw_stripes(app, fraction, true); }},
    {kZoom, draw_zoom},
    {kCurtain, draw_curtain},
};

void efe_draw_sub(GameLib& app) {
    const int kind = app.efe_draw_flg & ~kEffectEnded;
    const auto* found = std::ranges::find(kTransitions, kind, &TransitionKind::kind);
    if (found != std::end(kTransitions)) found->draw(app, progress(app));
}

/// Returns the position on the screen of the player's character.
Point player_screen_position(const GameLib& app) {
    constexpr int kHalfCell = 30;
    const auto c = static_cast<std::size_t>(app.plyIdx);
    if (c >= app.gchr_x.size()) return {kCanvasWidth / 2, kCanvasHeight / 2};
    return {std::max(app.gchr_x[c] - app.scr_now_x + kHalfCell, 0),
            std::max(app.gchr_y[c] - app.scr_now_y + kHalfCell, 0)};
}

/// Computes how far the edges of an iris move. If the iris only takes a few frames, it doesn't
/// close completely.
void prepare_iris(GameLib& app, int frames, int x, int y) {
    const Point viewed = player_screen_position(app);
    if (x == kViewedCharacter) x = viewed.x;
    if (y == kViewedCharacter) y = viewed.y;
    if (x == kScreenCentre) x = kCanvasWidth / 2;
    if (y == kScreenCentre) y = kCanvasHeight / 2;
    constexpr int kMaxFramesWithHole = 8;
    const bool leaves_hole = frames <= kMaxFramesWithHole;
    constexpr int kHoleWidth = 96, kHoleHeight = 80;
    const int half_width = leaves_hole ? kHoleWidth / 2 : 0,
              half_height = leaves_hole ? kHoleHeight / 2 : 0;
    const int margin_x = app.sys->screen_ofx, margin_y = app.sys->screen_ofy;
    app.efe_para_fix[kIrisTop] = y - half_height + margin_y;
    app.efe_para_fix[kIrisBottom] = kCanvasHeight - y - half_height + margin_y;
    app.efe_para_fix[kIrisLeft] = x - half_width + margin_x;
    app.efe_para_fix[kIrisRight] = kCanvasWidth - x - half_width + margin_x;
}

/// Keeps the screen black or white after a closing effect.
void keep_screen_filled(GameLib& app, int kind) {
    if (!is_closing(kind)) return;
    set(app, saved::screen_fill, kind == kWhiteOut ? fill::white : fill::black);
    app.not_flip_cnt = 1;
}

/// Ends a step of the iris that hides a warp. When the iris has closed, the party is moved. The
/// next frame of the field opens the iris again, after the view has followed the party.
void finish_map_iris(GameLib& app) {
    if (app.efe_wait_pha == iris_step::opening) {
        app.efe_wait_pha = iris_step::none;
        app.efe_draw_flg = 0;
    } else if (app.efe_wait_pha == iris_step::closing) {
        app.efe_wait_pha = iris_step::closed;
        if (app.efe_wait_worp_x != -1) {
            chara_worp(app, app.efe_wait_worp_x, app.efe_wait_worp_y, app.efe_wait_worp_muki);
            app.efe_wait_worp_x = -1;
        }
    }
}

/// Starts the game phase that was waiting for the end of the effect, if there is one. After a
/// fade-out, this phase fades in.
void begin_next_phase(GameLib& app, int kind) {
    if (!app.efe_end_next_pha) return;
    app.gamPha = std::exchange(app.efe_end_next_pha, 0);
    constexpr int kFadeInTime = 10;
    if (kind == kFadeOut) efe_set(app, kFadeIn, kFadeInTime);
}

/// Removes what has covered the screen before an effect that opens it.
void uncover_screen(GameLib& app) {
    constexpr int kBlockedUntilOpening = 2;
    if (get(app, saved::screen_fill)) finish_story_picture_fade(app);
    set(app, saved::screen_fill, fill::none);
    if (get(app, saved::log_blocked) == kBlockedUntilOpening) set(app, saved::log_blocked, 0);
}

/// Starts a zoom of the field from the current zoom to `percent`.
void start_zoom(GameLib& app, int frames, int percent) {
    // A zoom of at most this many frames is applied at once. Otherwise the player would see the
    // view jump before the zoom begins.
    constexpr int kMaxInstantFrames = 2;
    float& zoom = app.sys->layer_zoom[kMapLayer];
    if (frames <= kMaxInstantFrames) zoom = static_cast<float>(percent) / 100;
    app.efe_para_fix[0] = static_cast<int>(zoom * kZoomUnit);
}

/// Makes each band of a ragged edge start at a different distance outside the screen.
void prepare_ragged_edge(GameLib& app) {
    constexpr int kMinDistance = 40, kStepWidth = 5, kSteps = 30;
    for (auto& start : app.efe_draw_slide_x) {
        const int distance = kMinDistance + kStepWidth * (srnd(app) % kSteps);
        start = static_cast<std::int16_t>(-distance);
    }
}

/// Runs the main effect for one frame. Returns whether it has ended in this frame.
bool disp_efe_ctrl_sub(GameLib& app) {
    const int kind = app.efe_draw_flg;
    const bool is_first_frame = app.efe_draw_time == app.efe_draw_st_time;
    if (is_first_frame && is_opening(kind)) uncover_screen(app);
    if (app.efe_draw_time <= 0) return false;
    app.efe_draw_time = get(app, saved::is_skipping_text) ? 0 : app.efe_draw_time - 1;
    if (app.efe_draw_time > 0) return false;
    keep_screen_filled(app, kind);
    if (kind == kZoom) app.sys->layer_zoom[kMapLayer] = static_cast<float>(app.efe_draw_spd) / 100;
    app.efe_draw_flg |= kEffectEnded;
    if (app.game_end_flg >= kQuitOpening) return true;
    finish_map_iris(app);
    begin_next_phase(app, kind);
    return true;
}

/// Exchanges the main effect (`efe_draw_…`) and the second one that runs beside it
/// (`efe_fade_draw_…`). Most functions only work on the main effect.
void swap_transitions(GameLib& app) {
    std::swap(app.efe_draw_flg, app.efe_fade_draw_flg);
    std::swap(app.efe_draw_time, app.efe_fade_draw_time);
    std::swap(app.efe_draw_st_time, app.efe_fade_draw_st_time);
    std::swap(app.efe_draw_next_bg, app.efe_fade_draw_next_bg);
}

}  // namespace

bool is_transition_running(const GameLib& app) {
    return app.efe_draw_flg && !(app.efe_draw_flg & kEffectEnded);
}

bool is_screen_covered(const GameLib& app) {
    return get(app, saved::screen_fill) || app.after_battle_fade_frames >= kBattleFadeInFrames ||
           (is_transition_running(app) && is_opening(app.efe_draw_flg));
}

void efe_set(GameLib& app, int kind, int time, int spd, int bg, int key_wait) {
    constexpr int kStoredColour = 9;
    constexpr int kFramesPerTimeUnit = 2;
    const int frames = kFramesPerTimeUnit * time;
    if (kind == kIrisOpen || kind == kIrisClose) prepare_iris(app, frames, spd, bg);
    if (is_transition_running(app) && !is_fade(app.efe_draw_flg)) {  // start a second one beside it
        app.efe_fade_draw_flg = kind;
        app.efe_fade_draw_time = app.efe_fade_draw_st_time = frames;
        app.efe_fade_draw_next_bg = bg;
        return;
    }
    app.efe_draw_flg = kind;
    app.efe_draw_time = app.efe_draw_st_time = frames;
    app.efe_draw_spd = spd;
    app.efe_draw_next_bg = bg == kStoredColour ? get(app, saved::automatic_event_map) : bg;
    app.efe_draw_key_wait = key_wait;
    if (kind == kZoom) start_zoom(app, frames, spd);
    if (kind == kRaggedOpen || kind == kRaggedClose) prepare_ragged_edge(app);
}

void efe_wait_set(GameLib& app, int step) {
    constexpr int kFrames = 8;
    const bool closes = step == iris_step::closing || step == iris_step::closing_without_warp;
    if (!closes && step != iris_step::opening) return;
    efe_set(app, closes ? kIrisClose : kIrisOpen, kFrames, kViewedCharacter, kViewedCharacter);
    if (step != iris_step::closing_without_warp) app.efe_wait_pha = static_cast<std::int8_t>(step);
}

bool disp_efe_ctrl(GameLib& app) {
    const bool main_ended = disp_efe_ctrl_sub(app);
    if (app.efe_fade_draw_flg & kEffectEnded) app.efe_fade_draw_flg = 0;
    if (!app.efe_fade_draw_flg) return main_ended;
    swap_transitions(app);
    const bool second_ended = disp_efe_ctrl_sub(app);
    // The main effect is in the second place now. If it has ended, the other one replaces it.
    if (app.efe_fade_draw_flg & kEffectEnded)
        app.efe_fade_draw_flg = 0;
    else
        swap_transitions(app);
    return main_ended || second_ended;
}

void efe_draw(GameLib& app) {
    if (app.efe_draw_flg) efe_draw_sub(app);
    if (!app.efe_fade_draw_flg) return;
    swap_transitions(app);
    efe_draw_sub(app);
    swap_transitions(app);
}

void begin_scene_effect(GameLib& app, int effect, int x, int y, int slot, CharacterId character) {
    const auto c = static_cast<std::size_t>(character);
    const bool by_character = character >= 0 && c < app.gchr_x.size();
    constexpr float kDepth = 1000;
    const int left = x + (by_character ? app.gchr_x[c] : 0) - app.scr_x;
    const int top = y + (by_character ? app.gchr_y[c] : 0) - app.scr_y;
    const rt::Object* object = efe_particle_set_sub(
        app, effect, {static_cast<float>(left), static_cast<float>(top), kDepth}, {.is_2d = true});
    const auto s = static_cast<std::size_t>(slot);
    if (s >= app.tefe_lock_tbl.size() || !object) return;
    app.tefe_lock_tbl[s] = object->id();
    app.tefe_chr_chase[s] = static_cast<std::int16_t>(by_character ? int{character} : -1);
    app.tefe_chr_chase_vec[s] = {static_cast<float>(x), static_cast<float>(y), 0};
}

void end_scene_effect(GameLib& app, int slot) {
    const auto s = static_cast<std::size_t>(slot);
    if (s >= app.tefe_lock_tbl.size()) return;
    if (rt::Object* object = app.sys->draw->scene->find(app.tefe_lock_tbl[s])) object->destroy();
    app.tefe_lock_tbl[s] = {};
    app.tefe_chr_chase[s] = -1;
}

}  // namespace seirinki

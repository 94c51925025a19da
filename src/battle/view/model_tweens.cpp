/*
 * Animates the colour, opacity, removal, position, rotation and scale of battle models, and moves
 * the camera. Request functions put a row with target, duration and wait into a list in GameLib.
 * update_model_tweens passes each list to advance_tweens, which reports the progress to a callback
 * and frees finished rows. Moves, turns and resizes keep their end and start values in a parallel
 * array at the same index, and keep chr_move_flg set while they have rows. Separately, objects can
 * be requested to be drawn for a limited number of frames.
 */
#include "battle/view/model_tweens.h"

#include <algorithm>
#include <cstdlib>

#include "battle/flow/battlers.h"
#include "battle/positions.h"
#include "battle/view/colours.h"
#include "common/easing.h"
#include "render/layers.h"
#include "render/model_layers.h"
#include "render/models.h"
#include "runtime/scene.h"
#include "state/battler_flags.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

// Each list of pending tweens has its own columns, but in all of them, the first column is the
// target, and the duration is followed by the wait and the elapsed frames.
namespace colour_column {  // btl_chr_color_req
enum { target, red, green, blue, duration, wait, elapsed };
}
namespace opacity_column {  // btl_chr_alpha_req
enum { target, opacity, duration, wait, elapsed };
}
namespace tween_column {  // all other lists; the last three columns only exist for moves
enum { target, duration, wait, elapsed, end_field_of_view, start_field_of_view, ease };
}
constexpr std::size_t kTarget = 0;         ///< column of the target in all lists
constexpr std::int16_t kUnusedRow = -1;    ///< target of a row without a tween
constexpr float kFieldOfViewFactor = 100;  ///< fields of view are stored in hundredths of a degree

std::int16_t to_int16(int value) { return static_cast<std::int16_t>(value); }

bool is_battler(const GameLib& app, int target) { return target >= 0 && target < app.btl_chr_max; }

/// Returns by how many frames a tween advances in one displayed frame. This is more than 1 if the
/// battle runs faster.
int frame_step(const GameLib& app) { return std::max(1, static_cast<int>(app.sys->ply_speed)); }

/// Puts a tween into the first free row. Returns the row's index, or -1 if there is none.
template <class Rows>
int add_tween(Rows& rows, const typename Rows::value_type& tween) {
    // Only the target column tells whether a row is free. The other columns may still hold values
    // of an ended tween.
    const auto free =
        std::ranges::find(rows, kUnusedRow, [](const auto& row) { return row[kTarget]; });
    // A full list drops the request. Callers that also fill a parallel array must check for -1
    // before they use the index.
    if (free == rows.end()) return -1;
    *free = tween;
    return static_cast<int>(free - rows.begin());
}

/// The progress of a tween in this frame.
struct TweenProgress {
    // The frames that had elapsed before this update, so the first callback sees 0 and the last
    // one sees the whole duration.
    int elapsed, duration;
    bool is_start() const { return elapsed == 0; }
    bool is_finished() const { return elapsed >= duration; }
    float fraction() const {
        // The division only happens while elapsed is below the duration, so a duration of 0 gives
        // 1 and never divides by 0.
        return is_finished() ? 1 : static_cast<float>(elapsed) / static_cast<float>(duration);
    }
    /// Returns the progress of a tween that becomes slower and slower. It only reaches about 0.5,
    /// and jumps to 1 in the last frame.
    float slowing_fraction() const {
        if (is_finished()) return 1;
        const auto p = static_cast<float>(elapsed), t = static_cast<float>(duration);
        // With a duration of 10, frame 5 gives 0.5 - 20 / 200 = 0.4, and frame 9 gives 0.9 - 72 /
        // 200 = 0.54.
        return p / t - p * (p - 1) / (2 * t * t);
    }
};

/// Advances all tweens of a list whose wait is over, and frees the rows of those that have ended.
/// `duration_column` is the position of the duration in a row. Returns whether the list had any
/// tweens.
template <class Rows, class TweenCallback>
bool advance_tweens(const GameLib& app, Rows& rows, std::size_t duration_column,
                    TweenCallback on_update) {
    const int step = frame_step(app);
    bool has_tweens = false;
    for (std::size_t i = 0; i < rows.size(); ++i) {
        auto& row = rows[i];
        if (row[kTarget] == kUnusedRow) continue;
        has_tweens = true;
        const int duration = row[duration_column];
        std::int16_t &wait = row[duration_column + 1], &elapsed = row[duration_column + 2];
        // With a wait of 3 and a step of 2, the wait becomes 1, then -1, and the tween starts in
        // the third frame. The surplus frame isn't credited to the tween.
        if (wait > 0) {
            wait = to_int16(wait - step);
            continue;
        }
        // Taken before the counter advances. At a step of 1, a duration of 2 therefore leads to
        // three callbacks, with the fractions 0, 0.5 and 1.
        const TweenProgress current{elapsed, duration};
        // The cap makes the last callback see exactly the duration: a duration of 5 with a step of
        // 2 gives 0, 2, 4, 5.
        elapsed = to_int16(std::min(elapsed + step, duration));
        on_update(i, row, current);
        // This tests the progress that the callback saw, not the advanced counter. Otherwise the
        // row would be freed before the callback was told that the tween is finished, and the end
        // values would never be stored.
        if (current.is_finished()) row[kTarget] = kUnusedRow;
    }
    // Also true if tweens are only waiting or have ended in this very call, so a list counts as
    // idle one update after its last tween.
    return has_tweens;
}

Colour colour_of(const GameLib& app, BattlerIndex battler, float opacity) {
    const auto& [red, green, blue] = app.btl_chr_col[battler];
    return {red, green, blue, opacity};
}

void change_colours(GameLib& app) {
    advance_tweens(app, app.btl_chr_color_req, colour_column::duration,
                   [&](std::size_t, const auto& row, const TweenProgress& tween) {
                       const int target = row[kTarget];
                       if (!is_battler(app, target)) return;
                       // btl_chr_col keeps the start colour until the tween ends, so each frame
                       // blends from the same start and not from the previous frame's result.
                       Colour colour = colour_of(
                           app, target, static_cast<float>(app.btl_chr_alpha[target]) / 100);
                       for (int component = 0; component < 3; ++component) {
                           // Requests use 0 to 255, but stored colours use 0 to 1. A requested 51
                           // becomes 0.2, and half way from 1 the component is 1 + 0.5 * (0.2 - 1)
                           // = 0.6.
                           const float end =
                               static_cast<float>(row[colour_column::red + component]) / 255;
                           colour[component] += tween.fraction() * (end - colour[component]);
                           if (tween.is_finished()) app.btl_chr_col[target][component] = end;
                       }
                       g3d_col_set_chr_sub(app, target, colour);
                   });
}

void change_opacities(GameLib& app) {
    advance_tweens(app, app.btl_chr_alpha_req, opacity_column::duration,
                   [&](std::size_t, const auto& row, const TweenProgress& tween) {
                       const int target = row[kTarget], end = row[opacity_column::opacity];
                       if (!is_battler(app, target)) return;
                       int opacity = end;
                       if (tween.is_finished()) {
                           app.btl_chr_alpha[target] = to_int16(end);
                       } else {
                           const int start = app.btl_chr_alpha[target];
                           // The stored opacity remains the start value until the last frame. From
                           // 100 to 0 in 4 frames, this gives 100, 75, 50 and 25 before the end
                           // value is used. Multiplying first matters, because elapsed / duration
                           // alone would be 0 in integers.
                           opacity = start + (end - start) * tween.elapsed / tween.duration;
                       }
                       g3d_col_set_chr_sub(
                           app, target, colour_of(app, target, static_cast<float>(opacity) / 100));
                   });
}

void remove_models(GameLib& app) {
    advance_tweens(app, app.btl_chr_destroy_req, tween_column::duration,
                   [&](std::size_t, const auto& row, const TweenProgress& tween) {
                       const int target = row[kTarget];
                       // The tween only serves as a timer here: nothing happens before its last
                       // frame.
                       if (!tween.is_finished() || !is_battler(app, target)) return;
                       // Battlers that weren't summoned keep their models. Since the flag is
                       // cleared below, a second request for the same battler has no effect unless
                       // it has been summoned again.
                       if (!(app.btl_chr_flg2[target] & battler_flag2::summoned)) return;
                       deleteSceneObjectRec(app, BtlChrObjIdxGet(app, target));
                       deleteSceneObjectRec(app, BtlChrObjIdxGetKage(app, target));
                       app.btl_chr_flg2[target] &= ~battler_flag2::summoned;
                   });
}

/// Returns how much of its path a move has covered, from 0 to 1. With `Ease::quick_start`, the move
/// arrives early and then stays there.
float moved_fraction(const TweenProgress& tween, Ease ease) {
    const float fraction = tween.fraction();
    if (tween.is_finished()) return 1;
    if (ease == Ease::out) return Easing::CubicOut(fraction, 1, 0, 1);
    if (ease == Ease::in) return Easing::SineIn(fraction, 1, 0, 1);
    // Half of the time covers 0.5 + 0.125 = 0.625 of the path. The sum reaches 1 at a fraction of
    // about 0.73, and the cap prevents the model from overshooting.
    return std::min(fraction + fraction * fraction / 2, 1.0f);
}

Vec3 position_on_path(const Vec3& start, const Vec3& end, float fraction) {
    // Returning the end itself avoids rounding errors in the final position.
    return fraction < 1 ? start + (end - start) * fraction : end;
}

void move_model(GameLib& app, BattlerIndex battler, Vec3& start, const Vec3& end,
                const TweenProgress& tween, Ease ease) {
    const int slot = BtlChrObjIdxGet(app, battler);
    const rt::Object* model = model_object(app, slot);
    // The start is read when the move begins, not when it is requested, so a move that had to wait
    // continues from wherever earlier moves have left the model.
    if (tween.is_start() && model) start = model->position();
    const Vec3 position = position_on_path(start, end, moved_fraction(tween, ease));
    M_postTranslate2(app, slot, position.x, position.y, position.z);
}

int to_stored_field_of_view(float degrees) {
    // 45.5 degrees become 4550. Callers narrow the result to 16 bits, so the angle must stay below
    // about 327 degrees.
    return static_cast<int>(degrees * kFieldOfViewFactor);
}

/// Moves the camera and changes its field of view, whose start and end are stored in `row`.
void move_camera(gameSystem& sys, auto& row, Vec3& start, const Vec3& end,
                 const TweenProgress& tween, Ease ease) {
    std::int16_t& start_view = row[tween_column::start_field_of_view];
    const int end_view = row[tween_column::end_field_of_view];
    // This must come before the assignments below, which overwrite the values saved here. A move
    // with duration 0 starts and finishes in the same call.
    if (tween.is_start()) {
        start = sys._cam;
        start_view = to_int16(to_stored_field_of_view(sys.field_of_view));
    }
    sys._cam = position_on_path(start, end, moved_fraction(tween, ease));
    // The field of view changes linearly, whatever ease the position has. Half way from 4000 to
    // 3000, it is 3500 / 100 = 35 degrees.
    sys.field_of_view =
        (start_view + static_cast<float>(end_view - start_view) * tween.fraction()) /
        kFieldOfViewFactor;
}

bool move_objects(GameLib& app) {
    return advance_tweens(app, app.btl_chr_trans_req, tween_column::duration,
                          [&](std::size_t i, auto& row, const TweenProgress& tween) {
                              // Entry i belongs to row i of the list. It is bound by reference
                              // because the first frame of a move writes the start.
                              auto& [end, start] = app.btl_chr_trans_reqf[i];
                              const Ease ease{row[tween_column::ease]};
                              if (row[kTarget] == kCameraTarget) {
                                  move_camera(*app.sys, row, start, end, tween, ease);
                              } else {
                                  move_model(app, row[kTarget], start, end, tween, ease);
                              }
                          });
}

bool turn_objects(GameLib& app) {
    return advance_tweens(
        app, app.btl_chr_rotate_req, tween_column::duration,
        [&](std::size_t i, const auto& row, const TweenProgress& tween) {
            rt::Object* model = model_object(app, BtlChrObjIdxGet(app, row[kTarget]));
            // Without a model, nothing is turned, but advance_tweens still counts the row down and
            // frees it.
            if (!model) return;
            auto& [end, start] = app.btl_chr_rotate_reqf[i];
            if (tween.is_start()) start = model->world_rotation();
            model->set_world_rotation(rt::blend(start, end, tween.slowing_fraction()));
        });
}

bool resize_objects(GameLib& app) {
    return advance_tweens(app, app.btl_chr_scale_req, tween_column::duration,
                          [&](std::size_t i, const auto& row, const TweenProgress& tween) {
                              const int target = row[kTarget];
                              const auto& [end, start] = app.btl_chr_scale_reqf[i];
                              // Unlike moves and turns, a resize gets its start from the request,
                              // so it doesn't notice if another resize ends while it waits.
                              const Vec3 scale = start + (end - start) * tween.slowing_fraction();
                              auto& standard = app.btl_chr_scale[target];
                              M_postScale(app, BtlChrObjIdxGet(app, target), scale.x, scale.y,
                                          standard[2]);
                              // A negative width only mirrors the model of a battler that is turned
                              // round. Its standard scale is always positive.
                              if (tween.is_finished())
                                  standard = {std::abs(end.x), end.y, standard[2]};
                          });
}

}  // namespace

// Doesn't set chr_move_flg, which only covers moves, turns and resizes. The colour components
// range from 0 to 255.
void BtlObjColorChangeReq(GameLib& app, int target, int red, int green, int blue, int duration,
                          int wait) {
    add_tween(app.btl_chr_color_req, {to_int16(target), to_int16(red), to_int16(green),
                                      to_int16(blue), to_int16(duration), to_int16(wait), 0});
}

// The opacity is a percentage. As with colours, a request doesn't replace an earlier one for the
// same target; both rows run.
void BtlObjAlphaChangeReq(GameLib& app, int target, int opacity, int duration, int wait) {
    add_tween(app.btl_chr_alpha_req,
              {to_int16(target), to_int16(opacity), to_int16(duration), to_int16(wait), 0});
}

void BtlObjDestroyReq(GameLib& app, int target, int duration, int wait) {
    add_tween(app.btl_chr_destroy_req, {to_int16(target), to_int16(duration), to_int16(wait), 0});
}

void BtlObjPositionChgReq(GameLib& app, int target, const Vec3& to, int duration, int wait,
                          Ease ease, float field_of_view) {
    constexpr std::int16_t kElapsed = 0, kStartFieldOfView = 0;  // both are set during the move
    const int row = add_tween(app.btl_chr_trans_req,
                              {to_int16(target), to_int16(duration), to_int16(wait), kElapsed,
                               to_int16(to_stored_field_of_view(field_of_view)), kStartFieldOfView,
                               to_int16(static_cast<int>(ease))});
    if (row < 0) return;
    // The zero vector is only a placeholder. The first frame of the move replaces it with the
    // current position.
    app.btl_chr_trans_reqf[row] = {to, Vec3(0)};
    // Set at once, so that code which checks the flag before the next update already knows about
    // the move. A dropped request leaves the flag alone.
    app.chr_move_flg = true;
}

// Among the target's moves that are still waiting, finds the one with the longest wait and raises
// that wait to at least the given one. With waits of 10 and 30, a value of 50 gives 10 and 50,
// while 20 changes nothing. Moves that have already started aren't touched, and the result is
// false if none is waiting.
bool delay_last_move(GameLib& app, int target, int wait) {
    std::int16_t* last = nullptr;
    for (auto& row : app.btl_chr_trans_req) {
        std::int16_t& row_wait = row[tween_column::wait];
        const bool is_pending = row[tween_column::target] == target && row_wait > 0;
        if (is_pending && (!last || row_wait > *last)) last = &row_wait;
    }
    if (last) *last = std::max(*last, to_int16(wait));
    return last != nullptr;
}

void BtlObjRotationChgReq(GameLib& app, int target, const Vec3& angles, int duration, int wait) {
    BtlObjRotationChgReq(app, target, rt::quat_of_euler(angles), duration, wait);
}

void BtlObjRotationChgReq(GameLib& app, int target, const Quat& to, int duration, int wait) {
    const int row = add_tween(app.btl_chr_rotate_req,
                              {to_int16(target), to_int16(duration), to_int16(wait), 0});
    if (row < 0) return;
    // The identity rotation is a placeholder until the first frame reads the model's rotation.
    app.btl_chr_rotate_reqf[row] = {to, Quat(1, 0, 0, 0)};
    app.chr_move_flg = true;
}

void BtlObjScaleChgReq(GameLib& app, int target, const Vec3& scale, int duration, int wait) {
    const int row =
        add_tween(app.btl_chr_scale_req, {to_int16(target), to_int16(duration), to_int16(wait), 0});
    if (row < 0) return;
    const auto& current_scale = app.btl_chr_scale[target];
    // The stored width is positive even for a turned battler, so the start needs the sign
    // restored. With a stored width of 1, the tween starts at -1. The requested width must be
    // negative too if the model is to stay mirrored; otherwise the width crosses 0 on the way.
    const bool is_turned = app.btl_chr_vector[target] != 0;  // drawn with a negative width
    const auto& [width, height, depth] = current_scale;
    app.btl_chr_scale_reqf[row] = {scale, Vec3(is_turned ? -width : width, height, depth)};
    app.chr_move_flg = true;
}

// Frees all rows without applying their end values: models stay as they were last drawn, and the
// stored colours, opacities and scales keep their values from before the unfinished tweens.
// Objects that were to be drawn for a short time are dropped too.
void cancel_model_tweens(GameLib& app) {
    for (auto& row : app.btl_chr_color_req) row[kTarget] = kUnusedRow;
    for (auto& row : app.btl_chr_alpha_req) row[kTarget] = kUnusedRow;
    for (auto& row : app.btl_chr_destroy_req) row[kTarget] = kUnusedRow;
    for (auto& row : app.btl_chr_scale_req) row[kTarget] = kUnusedRow;
    app.isSTDrawObjLoad.fill(false);
    BtlTransformChangeReqInit(app);
}

void BtlTransformChangeReqInit(GameLib& app) {
    for (auto& row : app.btl_chr_trans_req) row[kTarget] = kUnusedRow;
    for (auto& row : app.btl_chr_rotate_req) row[kTarget] = kUnusedRow;
}

void BtlChrAlphaReset(GameLib& app) {
    // After an instant win, the enemies' opacities are left alone.
    const int end = is_instant_win(app) ? app.btl_ply_max : app.btl_chr_max;
    for (int idx = 0; idx < end; ++idx) {
        const bool can_disappear =
            idx >= app.btl_ply_max || app.btl_chr_flg2[idx] & battler_flag2::summoned;
        constexpr int kOpaque = 100, kFrames = 1, kNoWait = 0;
        // Enemies and summoned battlers without HP keep their opacity, so those that have faded
        // out don't reappear. Other party members become opaque even with 0 HP.
        if (!can_disappear || app.btl_chr_hp[idx] > 0)
            BtlObjAlphaChangeReq(app, idx, kOpaque, kFrames, kNoWait);
    }
}

void update_model_tweens(GameLib& app) {
    change_colours(app);
    change_opacities(app);
    remove_models(app);
    // The three results are stored before they are combined. Calling the functions within the ||
    // expression would skip turns and resizes whenever something moves.
    const bool is_moving = move_objects(app), is_turning = turn_objects(app),
               is_resizing = resize_objects(app);
    app.chr_move_flg = is_moving || is_turning || is_resizing;
}

void ShortTimeDrawObjectReq(GameLib& app, ObjectRef object, int frames) {
    constexpr int kMaxFrames = 127;
    const auto free = std::ranges::find(app.isSTDrawObjLoad, false);
    // The request is ignored if all entries are in use or the reference is empty. This check must
    // precede the write through the iterator.
    if (free == app.isSTDrawObjLoad.end() || object == ObjectRef{}) return;
    const auto entry = free - app.isSTDrawObjLoad.begin();
    *free = true;
    app.shortTimeDrawObject[entry] = object;
    // The counter has 8 bits, so longer times are cut to 127 frames.
    app.shortTimeDrawObjectValue[entry] = static_cast<std::int8_t>(std::min(frames, kMaxFrames));
}

void draw_short_time_objects(GameLib& app) {
    constexpr int kSceneLayer = 1;
    const rt::Object* camera = layer_camera(app, kSceneLayer);
    // Without a camera, the function returns before it counts, so the objects keep their remaining
    // time.
    if (!camera) return;
    for (std::size_t i = 0; i < app.isSTDrawObjLoad.size(); ++i) {
        if (!app.isSTDrawObjLoad[i]) continue;
        std::int8_t& remaining_frames = app.shortTimeDrawObjectValue[i];
        g3d_req(app, camera->scene().find(app.shortTimeDrawObject[i]));
        // Counting follows drawing, so each request is drawn at least once. With 3 frames and a
        // step of 2, the counter goes to 1 and then to -1, which makes two draws.
        remaining_frames = static_cast<std::int8_t>(remaining_frames - frame_step(app));
        if (remaining_frames <= 0) app.isSTDrawObjLoad[i] = false;
    }
}

}  // namespace seirinki

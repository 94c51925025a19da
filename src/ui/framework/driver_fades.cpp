/*
 * Fades screens and layers, replaces or closes screens in the course of a fade, and sets the input
 * and position of layers. A screen fade darkens everything with one black overlay, while a layer
 * fade changes the opacity of the layers' own groups. The transitions run as routines: they lock
 * the input of the whole frame, await their fades, change the layers while these are hidden, and
 * unlock the input at the end. They take their speed from `FadeSpeed` in the shared state, which
 * has to be set before the start and returns to its default afterwards.
 */
#include "ui/framework/driver_fades.h"

#include <algorithm>

#include "runtime/ui/group.h"
#include "runtime/ui/image.h"
#include "ui/framework/input_focus.h"

namespace seirinki::XdGUI::Driver {
namespace {

rt::ui::Image* overlay(GameLib& app) { return state(app).elements.get<rt::ui::Image>("Overlap"); }

rt::ui::Group* frame_group(GameLib& app) { return state(app).elements.get<rt::ui::Group>("Frame"); }

rt::ui::Group* group_of(GameLib& app, int layer) {
    rt::Object* root = LayerRoot(app, layer);
    return root ? root->get<rt::ui::Group>() : nullptr;
}

// Opacity to add or remove per frame. A `FadeSpeed` of 10 at a `FadeSpeedRate` of 2 gives 5 steps
// of 0.2. The screen fades ask again in each frame, so a change of either value affects a running
// fade. With a `FadeSpeed` of 0, the step is 1 and a single frame is enough.
float overlay_opacity_step(GameLib& app) {
    const float steps = static_cast<float>(state(app).FadeSpeed) / state(app).FadeSpeedRate;
    return steps > 0 ? 1 / steps : 1;
}

// The fraction is dropped, so 5 / 2 gives 2 steps. A result of 0 makes `fade_layers` jump to its
// target in one step.
int layer_fade_steps(GameLib& app) {
    return static_cast<int>(static_cast<float>(state(app).FadeSpeed) / state(app).FadeSpeedRate);
}

void set_fading(GameLib& app, int layer, bool is_fading) {
    // The parameter `layer` hides the function of the same name, so the call has to be qualified.
    if (LayerInfo* info = Driver::layer(app, layer)) info->IsFade = is_fading;
}

/// Starts a transition of a layer. No screen takes input until `finish_transition` is called.
void begin_transition(GameLib& app, int layer) {
    DisableFrameInteractable(app, true);
    set_fading(app, layer, true);
}

void finish_transition(GameLib& app, int layer) {
    set_fading(app, layer, false);
    DisableFrameInteractable(app, false);
    InputFocus::UiChangeEnd(app);
}

constexpr int kNoWait = 0;

// The routines take their requests, lists and callbacks by value, because they go on running after
// the function that started them has returned.
rt::Routine change_with_screen_fade(GameLib& app, ScreenRequest screen) {
    begin_transition(app, screen.layer);
    co_await FadeOut(app, kNoWait, kTransparent);
    // The overlay is opaque at this point, so the exchange of the screens can't be seen. The
    // queued screens are created before the requested one.
    UiChangeStack(app);
    UiChange(app, screen);
    co_await FadeIn(app, kOpaque);
    finish_transition(app, screen.layer);
}

rt::Routine change_with_layer_fade(GameLib& app, ScreenRequest screen, bool isChange) {
    begin_transition(app, screen.layer);
    // Calculated once, so that both fades have the same length even if `FadeSpeed` changes in
    // between.
    const int steps = layer_fade_steps(app);
    if (isChange && screen.layer >= 0) {
        // The parentheses matter: this is one element with the value `screen.layer`.
        const std::vector<int> changing_layer(1, screen.layer);
        co_await CanvasFadeOut(app, changing_layer, steps, kOpaque);
    }
    // Collects the layers of the queued screens as well as that of the requested one, so that they
    // all fade in together.
    std::vector<int> new_layers;
    UiChangeStack(app, [&](int layer) { new_layers.push_back(layer); });
    new_layers.push_back(UiChange(app, screen));
    co_await CanvasFadeIn(app, new_layers, steps, kTransparent);
    // `FadeIn` resets the speed at the end of a screen fade. A layer fade doesn't call it, so the
    // reset has to be done here, or the next transition would inherit this speed.
    state(app).FadeSpeed = FADE_DEFAULT_SPEED;
    finish_transition(app, screen.layer);
}

rt::Routine close_with_screen_fade(GameLib& app, int layer, std::function<void()> on_finished) {
    begin_transition(app, layer);
    co_await FadeOut(app, kNoWait, kTransparent);
    EndLayer(app, layer);
    co_await FadeIn(app, kOpaque);
    finish_transition(app, layer);
    // Called last, because it may start another transition. If it ran before `finish_transition`,
    // that call would unlock the input in the middle of the new transition.
    if (on_finished) on_finished();
}

/// Returns the layer that is being closed or, for `kAllLayers`, all layers that hold a screen.
std::vector<int> layers_to_close(GameLib& app, int layer) {
    if (layer >= 0) return {layer};
    std::vector<int> layers;
    for (int i = 0; i < AllLayerCount; ++i) {
        const LayerInfo* info = Driver::layer(app, i);
        if (info && info->Controller) layers.push_back(i);
    }
    return layers;
}

rt::Routine close_with_layer_fade(GameLib& app, int layer, std::function<void()> on_finished) {
    begin_transition(app, layer);
    // The list of layers is made before `EndLayer`, while the controllers still show which layers
    // are in use.
    co_await CanvasFadeOut(app, layers_to_close(app, layer), layer_fade_steps(app), kOpaque);
    EndLayer(app, layer);
    state(app).FadeSpeed = FADE_DEFAULT_SPEED;
    finish_transition(app, layer);
    if (on_finished) on_finished();
}

/// Fades the layers from `opacity` to `target_opacity` (0 or 1), one step per frame.
rt::Routine fade_layers(GameLib& app, std::vector<int> layers, int steps, float opacity,
                        float target_opacity) {
    const float step = steps > 0 ? 1 / static_cast<float>(steps) : 1;
    while (true) {
        // The limits make the opacity end at exactly 0 or 1 despite rounding errors, which the
        // comparison below relies on. From 0 with 4 steps, it becomes 0.25, 0.5, 0.75 and 1.
        opacity =
            target_opacity > 0 ? std::min(opacity + step, 1.0f) : std::max(opacity - step, 0.0f);
        for (const int layer : layers) {
            // The group is looked up again in each frame, and a layer without one is skipped.
            if (rt::ui::Group* group = group_of(app, layer)) group->opacity = opacity;
        }
        // Waiting before the check leaves the final opacity in place for one frame before the
        // caller continues.
        co_await rt::next_frame();
        if (opacity == target_opacity) co_return;
    }
}

}  // namespace

// Fades

rt::Routine FadeOut(GameLib& app, int wait, float alpha) {
    // The colour is set before the overlay is shown, so that it doesn't appear with the opacity
    // left over from an earlier fade.
    SetOverlapColor(app, {0, 0, 0, alpha});
    SetOverlapImage(app, true);
    while (true) {
        alpha = std::min(alpha + overlay_opacity_step(app), 1.0f);
        SetOverlapColor(app, {0, 0, 0, alpha});
        co_await rt::next_frame();
        if (alpha == 1) break;
    }
    for (int frame = 0; frame < wait; ++frame) co_await rt::next_frame();
}

// Doesn't switch the overlay on, so it has to follow `FadeOut` or a call of `SetOverlapImage`. It
// hides the overlay when the black has gone.
rt::Routine FadeIn(GameLib& app, float alpha) {
    while (true) {
        alpha = std::max(alpha - overlay_opacity_step(app), 0.0f);
        SetOverlapColor(app, {0, 0, 0, alpha});
        co_await rt::next_frame();
        if (alpha == 0) break;
    }
    SetOverlapImage(app, false);
    state(app).FadeSpeed = FADE_DEFAULT_SPEED;
}

rt::Routine CanvasFadeIn(GameLib& app, std::vector<int> layers, int steps, float alpha) {
    return fade_layers(app, std::move(layers), steps, alpha, 1);
}

rt::Routine CanvasFadeOut(GameLib& app, std::vector<int> layers, int steps, float alpha) {
    return fade_layers(app, std::move(layers), steps, alpha, 0);
}

void StartCanvasFadeIn(GameLib& app, int layer, int steps, float alpha) {
    start_routine(app, CanvasFadeIn(app, {layer}, steps, alpha));
}

void StartCanvasFadeOut(GameLib& app, int layer, int steps, float alpha) {
    start_routine(app, CanvasFadeOut(app, {layer}, steps, alpha));
}

// Makes a layer invisible at once, for instance to prepare it for a fade-in that starts later.
void CanvasFadeInit(GameLib& app, int layer) {
    if (rt::ui::Group* group = group_of(app, layer)) group->opacity = 0;
}

// Judges by the opacity alone: a layer that has never been faded but is opaque also counts as
// finished. For a layer without a group, both this function and `IsCanvasFadeOutEnd` return false.
bool IsCanvasFadeInEnd(GameLib& app, int layer) {
    const rt::ui::Group* group = group_of(app, layer);
    return group && group->opacity >= 1;
}

bool IsCanvasFadeOutEnd(GameLib& app, int layer) {
    const rt::ui::Group* group = group_of(app, layer);
    return group && group->opacity <= 0;
}

void SetOverlapImage(GameLib& app, bool visible) {
    if (rt::ui::Image* image = overlay(app)) image->object().set_active(visible);
}

void SetOverlapColor(GameLib& app, rt::Colour colour) {
    if (rt::ui::Image* image = overlay(app)) image->colour = colour;
}

// Transitions

void UiChangeFade(GameLib& app, ScreenRequest screen) {
    start_routine(app, change_with_screen_fade(app, std::move(screen)));
}

void UiChangeFadeLayer(GameLib& app, ScreenRequest screen, bool isChange) {
    start_routine(app, change_with_layer_fade(app, std::move(screen), isChange));
}

void UiDeleteFade(GameLib& app, int layer, std::function<void()> on_finished) {
    start_routine(app, close_with_screen_fade(app, layer, std::move(on_finished)));
}

void UiDeleteFadeLayer(GameLib& app, int layer, std::function<void()> on_finished) {
    start_routine(app, close_with_layer_fade(app, layer, std::move(on_finished)));
}

// Input

void SetInteractable(GameLib& app, int layer, bool interactable) {
    rt::ui::Group* group = group_of(app, layer);
    if (!group) return;
    // Both flags change together, so a locked layer also stops blocking pointers.
    group->accepts_input = group->blocks_pointers = interactable;
    // The special keys of a sleeping screen stay off until it wakes up.
    if (!IsSleepLayer(app, layer)) InputFocus::SetSpecialKeyDisable(app, layer, !interactable);
}

void SetInteractableOtherLayer(GameLib& app, int layer, bool interactable) {
    for (int i = 0; i < AllLayerCount; ++i) {
        if (i != layer) SetInteractable(app, i, interactable);
    }
}

void SetInteractableNotDialogLayer(GameLib& app, bool interactable) {
    SetInteractableOtherLayer(app, DialogLayer, interactable);
    SetInteractable(app, DialogLayer, !interactable);
}

// Locks all screens at once without touching the flags of the single layers, which apply again
// unchanged after unlocking. This is a flag and not a counter: the first call with false unlocks
// the input, however many calls have locked it.
void DisableFrameInteractable(GameLib& app, bool disable) {
    if (rt::ui::Group* group = frame_group(app)) group->accepts_input = !disable;
}

void SetFrameBlockRaycasts(GameLib& app, bool block) {
    if (rt::ui::Group* group = frame_group(app)) group->blocks_pointers = block;
}

// Looks at the layer's own flag only. During a transition this can be true although the frame
// takes no input; `IsFrameInteractable` tells that.
bool IsInteractable(GameLib& app, int layer) {
    const rt::ui::Group* group = group_of(app, layer);
    return group && group->accepts_input;
}

bool IsFrameInteractable(GameLib& app) {
    const rt::ui::Group* group = frame_group(app);
    return group && group->accepts_input;
}

// Position

namespace {

// Returns the box of the screen in the layer, not that of the layer's root. An offset therefore
// belongs to the current screen, and an empty layer has nothing to move.
rt::ui::Box* box_on(GameLib& app, int layer) {
    const LayerInfo* info = Driver::layer(app, layer);
    return info && info->Obj ? info->Obj->get<rt::ui::Box>() : nullptr;
}

}  // namespace

void SetLayerOffsetX(GameLib& app, int layer, float x) {
    if (rt::ui::Box* box = box_on(app, layer)) box->position.x = x;
}

void SetLayerOffsetY(GameLib& app, int layer, float y) {
    if (rt::ui::Box* box = box_on(app, layer)) box->position.y = y;
}

void SetLayerOffset(GameLib& app, int layer, float x, float y) {
    SetLayerOffsetX(app, layer, x);
    SetLayerOffsetY(app, layer, y);
}

void ClearLayerOffset(GameLib& app, int layer) { SetLayerOffset(app, layer, 0, 0); }

void SetWindow(GameLib& app, int layer, const rt::Rect& area) {
    rt::ui::Box* box = box_on(app, layer);
    if (!box) return;
    // The backdrop "Back" gets the same area as the screen. If the layer is empty, neither of them
    // is moved.
    for (rt::ui::Box* moved : {state(app).elements.get<rt::ui::Box>("Back"), box}) {
        if (!moved) continue;
        moved->position = {area.x, area.y};
        // Joining the anchors in one point keeps the box from stretching with its parent, so that
        // the size set below is the full size.
        moved->anchor_max = moved->anchor_min;
        moved->size_offset = {area.w, area.h};
    }
}

}  // namespace seirinki::XdGUI::Driver

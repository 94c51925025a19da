#pragma once

#include <functional>
#include <vector>

#include "runtime/routine.h"
#include "ui/framework/driver.h"

// Fades and transitions of screens, the input of layers, and the position of layers. A fade makes
// one step per frame, starting in the current frame.
namespace seirinki::XdGUI::Driver {

// Fades. They start at the opacity `alpha`.

inline constexpr float kTransparent = 0, kOpaque = 1;

/// Covers the screens with black, and then waits for `wait` frames. `FadeIn` removes the black.
rt::Routine FadeOut(GameLib& app, int wait, float alpha);
rt::Routine FadeIn(GameLib& app, float alpha);
rt::Routine CanvasFadeIn(GameLib& app, std::vector<int> layers, int steps, float alpha);
rt::Routine CanvasFadeOut(GameLib& app, std::vector<int> layers, int steps, float alpha);
/// Starts a fade of one layer and returns at once. The fade continues in the background.
void StartCanvasFadeIn(GameLib& app, int layer, int steps, float alpha);
void StartCanvasFadeOut(GameLib& app, int layer, int steps, float alpha);
void CanvasFadeInit(GameLib& app, int layer);
bool IsCanvasFadeInEnd(GameLib& app, int layer);
bool IsCanvasFadeOutEnd(GameLib& app, int layer);
void SetOverlapImage(GameLib& app, bool visible);
void SetOverlapColor(GameLib& app, rt::Colour colour);

// Transitions. These functions start a transition and return at once.

void UiChangeFade(GameLib& app, ScreenRequest screen);
/// With `isChange`, the old contents of the layer fade out first.
void UiChangeFadeLayer(GameLib& app, ScreenRequest screen, bool isChange);
/// Closes a layer, or all layers with -1, and then calls `on_finished`.
void UiDeleteFade(GameLib& app, int layer, std::function<void()> on_finished);
void UiDeleteFadeLayer(GameLib& app, int layer, std::function<void()> on_finished);

// Input

void SetInteractable(GameLib& app, int layer, bool interactable);
void SetInteractableOtherLayer(GameLib& app, int layer, bool interactable);
/// With true, the screens take input and the dialog doesn't. With false, the dialog takes input and
/// the screens don't.
void SetInteractableNotDialogLayer(GameLib& app, bool interactable);
void DisableFrameInteractable(GameLib& app, bool disable);
void SetFrameBlockRaycasts(GameLib& app, bool block);
bool IsInteractable(GameLib& app, int layer);
bool IsFrameInteractable(GameLib& app);

// Position

void SetLayerOffsetX(GameLib& app, int layer, float x);          ///< not called yet
void SetLayerOffsetY(GameLib& app, int layer, float y);          ///< not called yet
void SetLayerOffset(GameLib& app, int layer, float x, float y);  ///< not called yet
void ClearLayerOffset(GameLib& app, int layer);                  ///< not called yet
void SetWindow(GameLib& app, int layer, const rt::Rect& area);   ///< not called yet

}  // namespace seirinki::XdGUI::Driver

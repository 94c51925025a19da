#pragma once

#include <functional>
#include <vector>

#include "runtime/routine.h"
#include "ui/framework/driver.h"

// Fades and transitions of screens, which layers take input, and where a layer lies. A fade makes
// one step per frame, the first one at once.
namespace seirinki::XdGUI::Driver {

// Fades

rt::Routine FadeOut(GameLib& app, int wait, float alpha);
rt::Routine FadeIn(GameLib& app, float alpha);
rt::Routine CanvasFadeIn(GameLib& app, std::vector<int> layers, int count, float alpha);
rt::Routine CanvasFadeOut(GameLib& app, std::vector<int> layers, int count, float alpha);
/// Starts such a fade of one layer and returns; the fade goes on by itself.
void StartCanvasFadeIn(GameLib& app, int layer, int count, float alpha);
void StartCanvasFadeOut(GameLib& app, int layer, int count, float alpha);
void CanvasFadeInit(GameLib& app, int layer);
bool IsCanvasFadeInEnd(GameLib& app, int layer);
bool IsCanvasFadeOutEnd(GameLib& app, int layer);
void SetOverlapImage(GameLib& app, bool shown);
void SetOverlapColor(GameLib& app, rt::Colour colour);

// Transitions. These functions only start them; they go on by themselves.

void UiChangeFade(GameLib& app, Opening screen);
/// With `isChange` the layer's old contents fade out first.
void UiChangeFadeLayer(GameLib& app, Opening screen, bool isChange);
/// Ends a layer, or all with -1, and then calls `finish`.
void UiDeleteFade(GameLib& app, int layer, std::function<void()> finish);
void UiDeleteFadeLayer(GameLib& app, int layer, std::function<void()> finish);

// Input

void SetInteractable(GameLib& app, int layer, bool interactable);
void SetInteractableOtherLayer(GameLib& app, int layer, bool interactable);
/// With true the screens take input and the dialog doesn't; with false it is the other way round.
void SetInteractableNotDialogLayer(GameLib& app, bool interactable);
void DisableFrameInteractable(GameLib& app, bool disable);
void SetFrameBlockRaycasts(GameLib& app, bool block);
bool IsInteractable(GameLib& app, int layer);
bool IsFrameInteractable(GameLib& app);

// Position

void SetLayerOffsetX(GameLib& app, int layer, float x);          ///< nobody calls it yet
void SetLayerOffsetY(GameLib& app, int layer, float y);          ///< nobody calls it yet
void SetLayerOffset(GameLib& app, int layer, float x, float y);  ///< nobody calls it yet
void ClearLayerOffset(GameLib& app, int layer);                  ///< nobody calls it yet
void SetWindow(GameLib& app, int layer, const rt::Rect& place);  ///< nobody calls it yet

}  // namespace seirinki::XdGUI::Driver

#pragma once

#include <functional>
#include <string>
#include <vector>

#include "runtime/ui/box.h"

namespace seirinki {
struct GameLib;
}

namespace seirinki::XdGUI::Driver {

// A captured copy of the last frame covers the screens while they are rebuilt.

/// Keeps the current frame on the screen for `count` frames, including the current one. From the
/// next frame on, a copy of it covers the screens. Another call before the end restarts the count.
/// With `count` below 1, the copy is removed immediately.
void SetNotFlip(GameLib& app, int count);
/// Like `SetNotFlip`, but also calls `action` in the next frame. Until then, the screens take no
/// input.
void SetNotFlipWait(GameLib& app, int count, std::function<void()> action);
void CancelNotFlip(GameLib& app);  ///< not called yet
int NotFlipCount(GameLib& app);    ///< not called yet
/// Counts down by one frame. Call once per frame, after all other updates.
void UpdateNotFlip(GameLib& app);

/// Turns an image into a backdrop that catches presses. `upAction` is called when a press on the
/// backdrop is released. `m_isNextSelect` is then true if the press began on the backdrop and never
/// left it; the code that handles the press has to clear it.
void SetBorderOutTapArea(GameLib& app, rt::Object& object, std::function<void()> upAction);
/// Makes an object cover the whole screen including the margins.
void SetRectTransformWindow(GameLib& app, rt::Object& object);
/// Aligns the captions of all buttons in an object on the same line, whatever their font size.
void SetButtonFont(rt::Object& object);  ///< not called yet
/// Returns how far to move an element of a new window up (negative = down), so that it isn't at the
/// point that the player pressed last. Otherwise, an accidental second press would press this
/// element. Returns 0 if the element isn't at that point, or if keys are in use.
float offset_to_avoid_press(GameLib& app, rt::Object& element);
std::string ChangeTextLine(const std::vector<std::string>& lines);  ///< not called yet

}  // namespace seirinki::XdGUI::Driver

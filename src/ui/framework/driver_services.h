#pragma once

#include <functional>
#include <string>
#include <vector>

#include "runtime/ui/box.h"

namespace seirinki {
struct GameLib;
}

namespace seirinki::XdGUI::Driver {

// A still picture of the last frame covers the screens while they are rebuilt.

/// Shows the still picture for `count` frames, beginning with the next one. Another call before the
/// end restarts the count. With less than 1 the picture disappears at once.
void SetNotFlip(GameLib& app, int count);
/// Like `SetNotFlip`, but also calls `action` in the next frame; until then screens take no input.
void SetNotFlipWait(GameLib& app, int count, std::function<void()> action);
void CancelNotFlip(GameLib& app);  ///< nobody calls it yet
int NotFlipCount(GameLib& app);    ///< nobody calls it yet
/// Counts down by one frame. To be called after all updates of a frame.
void UpdateNotFlip(GameLib& app);

/// Makes an image a backdrop that takes presses: `upAction` runs when a press on it is released.
/// `m_isNextSelect` then tells whether the press began on the backdrop and never left it; the code
/// that reacts to the press has to clear it.
void SetBorderOutTapArea(GameLib& app, rt::Object& object, std::function<void()> upAction);
/// Makes an object cover the whole screen including the margins.
void SetRectTransformWindow(GameLib& app, rt::Object& object);
/// Aligns the captions of all buttons in an object, so that they stand on the same line whatever
/// their font size.
void SetButtonFont(rt::Object& object);  ///< nobody calls it yet
/// Returns how far an element has to move up (or down, if negative) so that it doesn't lie where
/// the player last pressed; 0 if it doesn't lie there or keys are in use. A second press at that
/// place was meant for what was there before, not for a window that has just opened.
float way_from_press(GameLib& app, rt::Object& element);
std::string ChangeTextLine(const std::vector<std::string>& lines);  ///< nobody calls it yet

}  // namespace seirinki::XdGUI::Driver

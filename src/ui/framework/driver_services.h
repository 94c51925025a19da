#pragma once

#include <functional>
#include <string>
#include <vector>

#include "runtime/ui/box.h"

namespace seirinki {
struct GameLib;
}

namespace seirinki::XdGUI::Driver {

// A still of the last picture lies over the screens while they are rebuilt.

/// Shows it for `count` frames from the next one on; again before it is over, it counts anew. Below
/// 1 it goes at once.
void SetNotFlip(GameLib& app, int count);
/// The same, and calls `action` in the next frame; until then screens take no input.
void SetNotFlipWait(GameLib& app, int count, std::function<void()> action);
void CancelNotFlip(GameLib& app);  ///< nobody calls it yet
int NotFlipCount(GameLib& app);    ///< nobody calls it yet
/// One step of the countdown, after all updates of a frame.
void UpdateNotFlip(GameLib& app);

/// Makes an image a backdrop: `upAction` runs when a press on it is let go. `m_isNextSelect` then
/// tells whether it began there and never left; who acts on it clears it.
void SetBorderOutTapArea(GameLib& app, rt::Object& object, std::function<void()> upAction);
/// Lets an object cover the whole screen with its margins.
void SetRectTransformWindow(GameLib& app, rt::Object& object);
/// Captions of buttons stand on the same line whatever their size.
void SetButtonFont(rt::Object& object);  ///< nobody calls it yet
/// How far up an element would have to lie so that it isn't where the last press was; 0 when it
/// isn't there, or keys are in use. Whoever clicks on there means something else than what has just
/// opened.
float way_from_press(GameLib& app, rt::Object& element);
std::string ChangeTextLine(const std::vector<std::string>& lines);  ///< nobody calls it yet

}  // namespace seirinki::XdGUI::Driver

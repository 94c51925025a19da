#pragma once

#include <cstdint>
#include <span>
#include <string>

/// Small sums and habits that all screens share.
namespace seirinki::XdGUI::Common {

/// Place of an entry, and the first row to show so that it is in view.
struct ScrollPlace {
    int selected = 0, scrollPos = 0;
};
/// Nobody calls it yet.
ScrollPlace CalcScrollSelected(std::span<const int> itemList, int selectedItem, int itemInView);
int CalcScrollPos(int selected, int itemInView, int itemMax);

// Movements; `time` in seconds.

/// The nudge of cursors and arrows: out in half a second, back in another, then a short rest.
float BezieCursorMoveGet(float endValue, double time);
float BezieCurveValue(float val, float val2, float val3, float t);
/// How bright a cursor is: it pulses once in 60 frames.
float pulse(int frameCount);
/// `expValue` to the power `nowTime` / `maxTime`; 0 at the start.
float ExponentValueGet(float expValue, float nowTime, float maxTime);

// Numbers in full width

/// With at least `zketa` digits.
std::string GetLargeNumber(std::int64_t chgNumber, int zketa = 0);
int GetValueKeta(std::int64_t value);  ///< nobody calls it yet

/// Colour of a character's HP, 0xRRGGBB: grey at 0, red below a fifth.
int GetCharaHpRgb(int hpPoint, int hpMax);

/// From `num` up to `max` and back in `spd` seconds. Nobody calls it yet.
float GetPingPongValue(float max, float num, float spd, double time);

}  // namespace seirinki::XdGUI::Common

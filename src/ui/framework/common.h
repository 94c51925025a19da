#pragma once

#include <cstdint>
#include <span>
#include <string>

/// Small calculations that all screens share.
namespace seirinki::XdGUI::Common {

/// The row of an entry, and the first row to show so that the entry is in view.
struct ScrollPlace {
    int selected = 0, scrollPos = 0;
};
/// Nobody calls it yet.
ScrollPlace CalcScrollSelected(std::span<const int> itemList, int selectedItem, int itemInView);
int CalcScrollPos(int selected, int itemInView, int itemMax);

// Animations; `time` in seconds.

/// The offset of a cursor or arrow that nudges: out in half a second, back in another half, then a
/// short rest.
float BezieCursorMoveGet(float endValue, double time);
float BezieCurveValue(float val, float val2, float val3, float t);
/// The opacity of a cursor, which pulses once in 60 frames.
float pulse(int frameCount);
/// `expValue` to the power `nowTime` / `maxTime`; 0 at the start.
float ExponentValueGet(float expValue, float nowTime, float maxTime);

// Numbers in full-width characters

/// Writes a number in full-width digits, at least `zketa` of them.
std::string GetLargeNumber(std::int64_t chgNumber, int zketa = 0);
int GetValueKeta(std::int64_t value);  ///< nobody calls it yet

/// Colour of a character's HP, 0xRRGGBB: grey at 0, red below a fifth.
int GetCharaHpRgb(int hpPoint, int hpMax);

/// Returns a value that rises from `num` to `max` and falls back in `spd` seconds.
/// Nobody calls it yet.
float GetPingPongValue(float max, float num, float spd, double time);

}  // namespace seirinki::XdGUI::Common

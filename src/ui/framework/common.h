#pragma once

#include <cstdint>
#include <span>
#include <string>

/// Helper functions for all screens.
namespace seirinki::XdGUI::Common {

/// The row of an entry, and the first row to show so that the entry is in view.
struct ScrollPosition {
    int selected = 0, scrollPos = 0;
};
/// Not called yet.
ScrollPosition CalcScrollSelected(std::span<const int> itemList, int selectedItem, int itemInView);
/// Returns the first row to show so that the row `selected` is in view.
int CalcScrollPos(int selected, int itemInView, int itemMax);

// Animations. `time` is in seconds.

inline constexpr float kArrowTravel = 4;  ///< how far the arrows on screens move, in pixels
/// Returns the offset of a cursor or arrow that moves back and forth: out for half a second, back
/// for half a second, then a short pause.
float BezieCursorMoveGet(float endValue, double time);
float BezieCurveValue(float val, float val2, float val3, float t);
/// Returns the opacity of a cursor, which pulses once every 60 frames.
float pulse_opacity(int frameCount);
/// Returns `expValue` to the power of `nowTime` / `maxTime`, or 0 if `nowTime` is 0.
float ExponentValueGet(float expValue, float nowTime, float maxTime);

// Numbers in full-width characters

/// Returns a number in full-width digits, padded with zeros to at least `zketa` digits.
std::string GetLargeNumber(std::int64_t chgNumber, int zketa = 0);
int GetValueKeta(std::int64_t value);  ///< not called yet

/// Returns the colour for a character's HP as 0xRRGGBB: grey at 0, red below a fifth of the
/// maximum, otherwise white.
int GetCharaHpRgb(int hpPoint, int hpMax);

/// Returns a value that rises from `num` to `max` and falls back in `spd` seconds.
/// Not called yet.
float GetPingPongValue(float max, float num, float spd, double time);

}  // namespace seirinki::XdGUI::Common

/*
 * Calculates scroll offsets, animation values, and full-width text or colours for numbers. Nothing
 * here keeps state, so the time or frame count that the caller passes in drives an animation. The
 * row search leaves the offset to the scroll calculation, and the cursor movement takes its way
 * out from the quadratic curve.
 */
#include "ui/framework/common.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace seirinki::XdGUI::Common {

ScrollPosition CalcScrollSelected(std::span<const int> itemList, int selectedItem, int itemInView) {
    const auto found = std::ranges::find(itemList, selectedItem);
    // A missing entry gives row 0 and scroll position 0, the same as the first entry. With
    // duplicates the first match counts.
    if (selectedItem < 0 || found == itemList.end()) return {};
    const int row = static_cast<int>(found - itemList.begin());
    return {row, CalcScrollPos(row, itemInView, static_cast<int>(itemList.size()))};
}

int CalcScrollPos(int selected, int itemInView, int itemMax) {
    if (selected < itemInView) return 0;
    // With 20 rows and 5 in view, row 7 goes to the top, while row 18 gives 15, so that the last
    // page stays full.
    return std::min(selected, std::max(0, itemMax - itemInView));
}

float BezieCursorMoveGet(float endValue, double time) {
    constexpr double kPeriod = 1.1;        // seconds for moving out, moving back and the pause
    constexpr float kMoveSeconds = 0.5f;   // for each of the two moves
    constexpr float kControlPoint = 0.1f;  // makes the move out start slowly
    const auto elapsed = static_cast<float>(std::fmod(time, kPeriod));
    if (elapsed <= kMoveSeconds) {
        const float distance = BezieCurveValue(0, kControlPoint, 1, elapsed / kMoveSeconds);
        return std::clamp(distance, 0.0f, 1.0f) * endValue;
    }
    // The way back is linear. The fraction passes 1 after a full second, and the clamp then holds
    // the offset at 0 during the pause.
    const float returned_distance = (elapsed - kMoveSeconds) / kMoveSeconds;
    return endValue - std::clamp(returned_distance, 0.0f, 1.0f) * endValue;
}

float BezieCurveValue(float val, float val2, float val3, float t) {
    return (1 - t) * (1 - t) * val + 2 * (1 - t) * t * val2 + t * t * val3;
}

float pulse_opacity(int frameCount) {
    constexpr int kPeriod = 60;
    const float phase = static_cast<float>(frameCount % kPeriod) / kPeriod;
    return 0.75f + 0.25f * std::sin(phase * 2 * std::numbers::pi_v<float>);
}

float GetPingPongValue(float max, float num, float spd, double time) {
    const float range = max - num;
    if (range <= 0 || spd <= 0) return num;
    // `spd` covers the whole round trip: from 2 to 6 in 2 seconds, time 0.5 gives 4 and time 1
    // gives 6.
    const double fraction = time / spd - std::floor(time / spd);
    const double distance_from_max = std::abs(2 * fraction * range - range);
    return num + range - static_cast<float>(distance_from_max);
}

float ExponentValueGet(float expValue, float nowTime, float maxTime) {
    if (nowTime == 0) return 0;
    return static_cast<float>(std::pow(static_cast<double>(expValue), nowTime / maxTime));
}

std::string GetLargeNumber(std::int64_t chgNumber, int zketa) {
    std::string digits = std::to_string(std::abs(chgNumber));
    if (zketa > static_cast<int>(digits.size())) {
        digits.insert(0, static_cast<std::size_t>(zketa) - digits.size(), '0');
    }
    // The sign doesn't count towards `zketa`: -7 with 3 digits becomes －００７.
    std::string full_width = chgNumber < 0 ? "－" : "";
    for (const char digit : digits) {
        full_width += "\xef\xbc";  // in UTF-8 the digits ０ to ９ differ only in the last byte
        full_width += static_cast<char>(0x90 + (digit - '0'));
    }
    return full_width;
}

int GetValueKeta(std::int64_t value) {
    return static_cast<int>(std::to_string(std::abs(value)).size());
}

int GetCharaHpRgb(int hpPoint, int hpMax) {
    constexpr int kGrey = 0x808080, kRed = 0xff7d7d, kWhite = 0xffffff, kLowPercent = 20;
    if (hpPoint < 1) return kGrey;
    // The limit is rounded down: for a maximum of 99 it is 19, so 18 is red and 19 is white.
    return hpPoint < hpMax * kLowPercent / 100 ? kRed : kWhite;
}

}  // namespace seirinki::XdGUI::Common

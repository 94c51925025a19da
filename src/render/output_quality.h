#pragma once

namespace seirinki {
struct GameLib;

/// Two settings are wanted before the first record can be read, so each has a file with a single
/// byte of its own.
namespace CHK_GSYS {

inline constexpr int kUnset = 99;

/// 0 Japanese, 1 English; `kUnset` without a file.
int getLanguage(const GameLib& app);
void setLanguage(const GameLib& app, int language);

/// Quality as the file has it: 1 low, 0 standard, 2 high; `kUnset` without a file.
int getQuality(const GameLib& app);
/// Stores the quality option: 0 low, 1 standard, 2 high.
void setQuality(const GameLib& app, int option);

/// At low quality a full screen is drawn with two thirds of its lines, and stretched.
void ScreenResolutionReset(GameLib& app);

}  // namespace CHK_GSYS
}  // namespace seirinki

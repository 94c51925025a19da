#pragma once

namespace seirinki {
struct GameLib;

/// Quality and language lie in files of their own beside the records, a byte each, so that the
/// program knows them before it reads anything else.
namespace CHK_GSYS {

/// Quality levels as the file stores them. The option counts differently: 0 low, 1 standard, 2
/// high.
enum Quality : int { standard = 0, low = 1, high = 2, unknown = 99 };

/// Stores the level of an option value, 0 to 2. False when it could not be written.
bool setQuality(const GameLib& app, int option);
/// `unknown` when there is no file yet.
int getQuality(const GameLib& app);

/// 0 Japanese, 1 English; `unknown` when there is no file yet.
bool setLanguage(const GameLib& app, int language);
int getLanguage(const GameLib& app);

}  // namespace CHK_GSYS
}  // namespace seirinki

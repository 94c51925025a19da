#pragma once

namespace seirinki {
struct GameLib;

/// Quality and language are stored in separate files of one byte next to the records, so that the
/// program knows them before it reads anything else.
namespace CHK_GSYS {

/// Quality levels as stored in the file. The option uses other numbers: 0 = low, 1 = standard, 2 =
/// high.
enum Quality : int { standard = 0, low = 1, high = 2, unknown = 99 };

/// Stores the quality level for an option value from 0 to 2. Returns false if it could not be
/// written.
bool setQuality(const GameLib& app, int option);
/// Returns `unknown` if there is no file yet.
int getQuality(const GameLib& app);

/// 0 = Japanese, 1 = English, `unknown` = there is no file yet.
bool setLanguage(const GameLib& app, int language);
int getLanguage(const GameLib& app);

}  // namespace CHK_GSYS
}  // namespace seirinki

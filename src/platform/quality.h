#pragma once

namespace seirinki {
struct GameLib;

/// The quality level lies in a file of its own beside the records, "/Quality", so that the program
/// knows it before it reads anything else.
namespace CHK_GSYS {

/// Levels as the file has them; the option counts from low over standard to high.
enum Quality : int { standard = 0, low = 1, high = 2, unknown = 99 };

/// Stores the level of an option value, 0 to 2. False when it could not be written.
bool setQuality(const GameLib& app, int option);
/// `unknown` when there is no file yet.
int getQuality(const GameLib& app);

}  // namespace CHK_GSYS
}  // namespace seirinki

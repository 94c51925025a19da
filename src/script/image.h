#pragma once

#include <string>

// The event script of a map: byte code, event tables and messages in one image, `scr_data`. The
// common script comes first, the map's own right behind it. Labels (0 to 199) name positions; the
// two bytes at a label also serve as a variable that lasts until the next map. Reads outside the
// image always give 0, and writes there do nothing.

namespace seirinki {
struct GameLib;

/// How the two bytes of an operand are meant.
enum class Operand {
    operation,  ///< one byte, or the byte at a label
    value,      ///< a number, or the variable at a label
    address,    ///< the position of a label, -1 for a plain number
    raw,        ///< a plain number, even if it looks like a label
};

/// Reads the common script and the map's own, if it has one, and starts them at their first label.
/// False, with an empty image, when there is no common script.
bool load_map_script(GameLib& app);
/// Starts the script that is in the first `scr_size` bytes of the image: finds its labels and
/// resets everything that messages have left behind.
void scr_init(GameLib& app, int scr_size);
/// Call it before an event: forgets the speakers and the names to insert in texts.
void event_init(GameLib& app);

int get_scr_code(const GameLib& app, int idx, Operand mode);
int get_byte_code(const GameLib& app, int idx);
/// A number in two bytes.
int getScrShortData(const GameLib& app, int idx);
/// Whether a label begins here.
bool isScrLabelData(const GameLib& app, int idx);

/// Writes the variable at a position.
void set_scr_work(GameLib& app, int idx, int num);

/// Whether a byte is the first of a two-byte character.
constexpr bool begins_pair(int byte) {
    return (byte >= 0x80 && byte <= 0x9f) || (byte >= 0xe0 && byte <= 0xff);
}
/// The text in `length` bytes.
std::string script_text(const GameLib& app, int idx, int length);

}  // namespace seirinki

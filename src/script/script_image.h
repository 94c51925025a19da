#pragma once

#include <string>

// The event script of a map: byte code, event tables and messages in one image, `scr_data`. The
// common script comes first, directly followed by the map's own script. Labels (0 to 199) name
// positions. The two bytes at a label also serve as a variable that lasts until the next map. Reads
// outside the image return 0, and writes there do nothing.

namespace seirinki {
struct GameLib;

/// How the two bytes of an operand are interpreted.
enum class Operand {
    operation,  ///< one byte, or the byte at a label
    value,      ///< a number, or the variable at a label
    address,    ///< the position of a label, -1 for a plain number
    raw,        ///< a plain number, even if it looks like a label
};

/// Loads the common script and the map's own script, and starts them at the first label. Returns
/// false if a script that the map needs is missing. Without the common script, the image is empty.
bool load_map_script(GameLib& app);
/// Starts the script in the first `scr_size` bytes of the image: finds its labels and resets
/// everything that earlier messages have left behind.
void scr_init(GameLib& app, int scr_size);
/// Clears the speakers and the names to insert into texts. Call before an event.
void event_init(GameLib& app);

int get_scr_code(const GameLib& app, int idx, Operand mode);
int get_byte_code(const GameLib& app, int idx);
/// Returns the two-byte number at a position.
int getScrShortData(const GameLib& app, int idx);
/// Whether a label begins at this position.
bool isScrLabelData(const GameLib& app, int idx);

/// Writes the two-byte variable at a position.
void set_scr_work(GameLib& app, int idx, int num);

/// Whether a byte is the first of a two-byte character.
constexpr bool is_lead_byte(int byte) {
    return (byte >= 0x80 && byte <= 0x9f) || (byte >= 0xe0 && byte <= 0xff);
}
/// Returns the text in the `length` bytes that begin at a position.
std::string script_text(const GameLib& app, int idx, int length);

}  // namespace seirinki

#pragma once

#include <string_view>

namespace seirinki {
struct GameLib;
struct VersionData;

// A short text on the file server with labelled numbers, "LABEL=1,2,3" a line. To get one:
// `file_down_set`, then `file_down_get_state` in every frame until it has ended, then
// `ver_text_chk` with `download_text`.

enum class FileDown { none, running, done, failed };

void file_down_set(GameLib& app, std::string_view file_name);
/// How the download is going. After a failure it tries again a second later, four times in all.
FileDown file_down_get_state(GameLib& app);

/// The first entry with this label, or none. Nobody calls it yet.
const VersionData* get_VersionData(const GameLib& app, std::string_view label);

// Nobody calls these yet; each says what it is for.

/// Reads a text that holds the lines "[START]" and "[END]" into `ver_data`: at most 30 entries of
/// 16 numbers. Any other text changes nothing.
void ver_text_chk(GameLib& app, std::string_view text);

}  // namespace seirinki

#pragma once

#include <string_view>

namespace seirinki {
struct GameLib;
struct VersionData;

// Downloads and reads a short text from the file server (see download.h). Each line contains a
// label and numbers: "LABEL=1,2,3". To download the text, call `file_down_set`, then
// `file_down_get_state` in every frame until the download has ended, then `ver_text_chk` with
// `download_text`.

enum class FileDown { none, running, done, failed };

void file_down_set(GameLib& app, std::string_view file_name);
/// Returns the state of the download. After a failure it tries again one second later, up to four
/// times in total.
FileDown file_down_get_state(GameLib& app);

/// Returns the first entry with this label, or null. Not called yet.
const VersionData* get_VersionData(const GameLib& app, std::string_view label);

// Not called yet.

/// Reads a text into `ver_data`: at most 30 entries of 16 numbers. A text without the lines
/// "[START]" and "[END]" changes nothing.
void ver_text_chk(GameLib& app, std::string_view text);

}  // namespace seirinki

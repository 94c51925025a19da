/*
 * Requests a text from the host, follows the request frame by frame, and turns a finished text
 * into labelled rows of numbers. Progress is kept in fields of `app.sys`: `file_down_set` resets
 * them and sends the first request. `file_down_get_state` must then run once per frame, because
 * its calls count down the pause before a retry. Parsing is a separate step that fills `ver_data`
 * from its first entry on.
 */
#include "platform/version_text.h"

#include <algorithm>
#include <charconv>
#include <string>

#include "platform/download.h"
#include "runtime/text/utf8.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

constexpr int kMaxDownloadTries = 4, kFramesBetweenTries = 60;

// Sets the flag back to running, so that the result of an earlier attempt isn't read as the result
// of this one.
void request_text(GameLib& app) {
    app.sys->data_download_end_flg = kDownloadRunning;
    app.sys->host_load_req = kFetchText;
}

/// Returns only the relevant characters of a line: letters, digits, "=" and ",". Full-width
/// characters are converted to plain ones.
std::string plain_characters(std::string_view line) {
    // The full-width characters mirror ASCII at a fixed distance: U+FF21 minus 0xFEE0 is 0x41, a
    // plain A.
    constexpr char32_t kFullWidthFirst = 0xff01, kFullWidthLast = 0xff5e, kFullWidthOffset = 0xfee0;
    std::string result;
    while (!line.empty()) {
        char32_t c = rt::next_character(line);
        if (c >= kFullWidthFirst && c <= kFullWidthLast) c -= kFullWidthOffset;
        const auto between = [c](char32_t first, char32_t last) { return first <= c && c <= last; };
        if (between('0', '9') || between('A', 'Z') || between('a', 'z') || c == '=' || c == ',') {
            result += static_cast<char>(c);
        }
    }
    return result;
}

// The whole text must be a number that fits an int. Empty text, 12A and overflowing numbers give
// 0.
int parse_number(std::string_view text) {
    int value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    return error == std::errc() && end == text.data() + text.size() ? value : 0;
}

void read_numbers(std::string_view text, VersionData& entry) {
    entry.value_cnt = 0;
    // An empty field counts as 0, so 5,,7 stores three values. A comma at the very end adds none.
    while (!text.empty() && entry.value_cnt < static_cast<int>(entry.value.size())) {
        const std::size_t comma = std::min(text.find(','), text.size());
        entry.value[entry.value_cnt] = parse_number(text.substr(0, comma));
        ++entry.value_cnt;
        text.remove_prefix(std::min(comma + 1, text.size()));
    }
}

}  // namespace

void file_down_set(GameLib& app, std::string_view file_name) {
    gameSystem& sys = *app.sys;
    sys.data_download_max = 1;
    sys.data_download_idx = sys.data_download_retry_cnt = 0;
    app.download_file_name = file_name;
    app.download_text.clear();
    sys.data_download_progress_time_out = 0;
    start_wait_timer(app);
    request_text(app);
}

/// Also counts down the frames until the next attempt, and starts it.
FileDown file_down_get_state(GameLib& app) {
    gameSystem& sys = *app.sys;
    int16_t& wait = sys.data_download_progress_time_out;  // frames until the next attempt
    if (sys.data_download_max < 1) return FileDown::none;
    // The pause is checked before the flag, which still holds the failure meanwhile. Otherwise
    // each frame of the pause would count as another failed attempt.
    if (wait > 0) {
        --wait;
        if (wait == 0) request_text(app);
        return FileDown::running;
    }
    if (sys.data_download_end_flg == kDownloadRunning) return FileDown::running;
    if (sys.data_download_end_flg == kDownloadDone) {
        sys.data_download_max = 0;
        return FileDown::done;
    }
    // Failures 1 to 3 start a pause; the 4th ends the download.
    ++sys.data_download_retry_cnt;
    if (sys.data_download_retry_cnt >= kMaxDownloadTries) return FileDown::failed;
    wait = kFramesBetweenTries;
    return FileDown::running;
}

void ver_text_chk(GameLib& app, std::string_view text) {
    constexpr std::string_view kStart = "[START]", kEnd = "[END]";
    if (text.find(kStart) == text.npos || text.find(kEnd) == text.npos) return;
    auto entry = app.sys->ver_data.begin();
    while (!text.empty() && entry != app.sys->ver_data.end()) {
        const std::size_t end = std::min(text.find_first_of("\r\n"), text.size());
        const std::string_view line = text.substr(0, end);
        // Removes one line break character. Between \r and \n this leaves an empty line, which has
        // no equals sign and is skipped.
        text.remove_prefix(std::min(end + 1, text.size()));
        if (line == kStart || line == kEnd) continue;
        const std::string entry_text = plain_characters(line);
        // Equals signs before the label are ignored.
        const std::size_t label = std::min(entry_text.find_first_not_of('='), entry_text.size());
        const std::size_t equals = entry_text.find('=', label);
        if (equals == entry_text.npos) continue;
        entry->label = entry_text.substr(label, equals - label);
        read_numbers(std::string_view(entry_text).substr(equals + 1), *entry);
        ++entry;
    }
}

// `ver_text_chk` drops spaces and underscores from labels, so leave them out of `label` here too.
const VersionData* get_VersionData(const GameLib& app, std::string_view label) {
    const auto& entries = app.sys->ver_data;
    const auto found = std::ranges::find(entries, label, &VersionData::label);
    return found != entries.end() ? &*found : nullptr;
}

}  // namespace seirinki

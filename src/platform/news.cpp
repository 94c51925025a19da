/*
 * Fetches a text from the server and shows it in pages if it differs from the text last shown.
 * `news_flg` carries the progress between frames: the first call requests the download, later
 * calls poll it, and once it has ended, calls return at once until the release resets the step.
 * The text last shown is kept in a file, so the whole text decides whether it counts as new.
 */
#include "platform/news.h"

#include <algorithm>
#include <string>
#include <vector>

#include "platform/device_services.h"
#include "platform/download.h"
#include "platform/version_text.h"
#include "runtime/files/files.h"
#include "runtime/text/utf8.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

/// Values of `news_flg`.
enum NewsStep : int { kNotRequested, kRequested, kFinished };

constexpr std::size_t kLineLength = 44, kLinesPerPage = 10, kMaxPages = 5;

/// Splits a text into pages of lines that fit the window, without control characters.
std::vector<std::vector<std::string>> split_into_pages(std::string_view text) {
    std::vector<std::vector<std::string>> pages{{}};
    std::u32string line;
    const auto end_line = [&] {
        // A page is only added when a line needs it, so exactly 10 lines give one page and no
        // empty second one.
        if (pages.back().size() == kLinesPerPage) pages.emplace_back();
        pages.back().push_back(rt::to_utf8(line));
        line.clear();
    };
    // Stops once a sixth page has begun, so a huge download isn't split to its end. The resize
    // below drops that page.
    while (!text.empty() && pages.size() <= kMaxPages) {
        const char32_t c = rt::next_character(text);
        if (c >= ' ' && c != 0x7f) line += c;
        if (c == '\n' || line.size() == kLineLength) end_line();
    }
    if (!line.empty()) end_line();
    if (pages.size() > kMaxPages) pages.resize(kMaxPages);
    return pages;
}

}  // namespace

void news_window_ctrl(GameLib& app) {
    int& step = app.sys->news_flg;
    if (step == kFinished) return;
    if (step == kNotRequested) {
        step = has_file_server(app) ? kRequested : kFinished;
        if (step == kRequested) file_down_set(app, "news.txt");
        return;
    }
    const FileDown state = file_down_get_state(app);
    if (state == FileDown::running) return;
    // Set before the result is examined, so a failed download isn't repeated in every frame.
    step = kFinished;
    if (state != FileDown::done || app.download_text.empty()) return;
    const std::string seen_news_file = app.sys->mem_path + "news_seen.txt";
    if (rt::as_text(rt::read_file(seen_news_file).bytes) == app.download_text) return;
    rt::write_file(seen_news_file, app.download_text);
    show_pages(app, split_into_pages(app.download_text));
}

void news_window_release(GameLib& app) { app.sys->news_flg = kNotRequested; }

}  // namespace seirinki

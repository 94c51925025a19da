#include "runtime/log.h"

#include <algorithm>
#include <cstdio>
#include <mutex>
#include <set>
#include <string>

#include "runtime/text/utf8.h"

namespace rt {

void log(std::string_view message) {
    // Messages can quote the content of files. Control characters from a corrupted file must not
    // reach the terminal, which would interpret them as commands.
    std::u32string text = to_utf32(message);
    const auto is_control = [](char32_t c) {
        return (c < 0x20 && c != U'\n' && c != U'\t') || (c >= 0x7f && c < 0xa0);
    };
    std::ranges::replace_if(text, is_control, U'\ufffd');
    std::fprintf(stderr, "%s\n", to_utf8(text).c_str());
}

void log_once(std::string_view message) {
    static std::mutex lock;
    static std::set<std::string, std::less<>> logged;
    const std::lock_guard hold(lock);
    if (logged.contains(message)) return;
    logged.emplace(message);
    log(message);
}

}  // namespace rt

#include "runtime/log.h"

#include <cstdio>
#include <mutex>
#include <set>
#include <string>

namespace rt {

void log(std::string_view message) {
    std::fprintf(stderr, "%.*s\n", static_cast<int>(message.size()), message.data());
}

void log_once(std::string_view message) {
    static std::mutex lock;
    static std::set<std::string, std::less<>> told;
    const std::lock_guard hold(lock);
    if (told.contains(message)) return;
    told.emplace(message);
    log(message);
}

}  // namespace rt

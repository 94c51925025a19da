#pragma once

#include <future>

namespace rt {

/// Runs `work` on another thread. If the system refuses to start another thread, `work` runs on the
/// calling thread when its result is requested. `work` is copied, not moved, because a failed
/// attempt to start a thread would already have moved it away.
template <class Work>
auto run_async(const Work& work) {
    return std::async(std::launch::async | std::launch::deferred, work);
}

}  // namespace rt

#pragma once

#include <future>

namespace rt {

/// Runs `work` on another thread, in the background. If the user may not start any more threads,
/// `work` runs when its result is asked for, on the thread that asks. `work` is passed as a copy: a
/// failed attempt to start a thread would already have moved it away.
template <class Work>
auto beside(const Work& work) {
    return std::async(std::launch::async | std::launch::deferred, work);
}

}  // namespace rt

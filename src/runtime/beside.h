#pragma once

#include <future>

namespace rt {

/// Does `work` beside the game. An account may have too many processes for one more thread: then it
/// is done by whoever asks for its result. It is copied, for the thread that didn't begin has taken
/// its own with it.
template <class Work>
auto beside(const Work& work) {
    return std::async(std::launch::async | std::launch::deferred, work);
}

}  // namespace rt

#include "runtime/routine.h"

#include <algorithm>

#include "runtime/clock.h"

namespace rt {

bool RoutineHandle::running() const {
    const auto running = running_.lock();
    return running && !running->done;
}

void RoutineHandle::stop() {
    if (const auto running = running_.lock()) running->done = true;
    running_.reset();
}

RoutineHandle Routines::start(Routine routine) {
    const auto running = std::make_shared<RunningRoutine>(std::move(routine));
    running->innermost.promise().running = running.get();
    running_.push_back(running);
    go_on(running);
    return RoutineHandle(running);
}

void Routines::run_frame() {
    run([this](const RunningRoutine& running) {
        if (clock_.frame <= running.since) return false;
        switch (running.wait.reason) {
            case Wait::For::next_frame:
                return true;
            case Wait::For::seconds:
                return clock_.now >= running.due;
            case Wait::For::after_present:
                return false;
        }
        return false;
    });
}

void Routines::run_after_present() {
    run([](const RunningRoutine& running) {
        return running.wait.reason == Wait::For::after_present;
    });
}

void Routines::go_on(const std::shared_ptr<RunningRoutine>& running) {
    running->innermost.resume();
    const Routine::Frame whole = running->routine.frame_;
    if (whole.done()) {
        running->done = true;
        if (whole.promise().failure) std::rethrow_exception(whole.promise().failure);
    }
    running->since = clock_.frame;
    running->due = clock_.now + static_cast<double>(running->wait.seconds);
}

/// Resumes all routines that are due. Routines started during this call are skipped, because
/// `start` has already run them up to their first wait.
template <class Due>
void Routines::run(Due due) {
    const std::size_t count = running_.size();
    for (std::size_t i = 0; i < count; ++i) {
        const std::shared_ptr<RunningRoutine> running = running_[i];
        if (!running->done && due(*running)) go_on(running);
    }
    std::erase_if(running_, [](const auto& running) { return running->done; });
}

}  // namespace rt

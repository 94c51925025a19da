/*
 * Runs coroutines in slices, one slice per due wait. The scheduler shares ownership of each
 * `RunningRoutine`; handles only observe it. A `co_await` stores its condition in that record, and
 * `resume_if` checks it on later passes. Stopped or ended routines are marked `done` and erased at
 * the end of a pass.
 */
#include "runtime/routine.h"

#include <algorithm>

#include "runtime/clock.h"

namespace rt {

bool RoutineHandle::running() const {
    const auto running = running_.lock();
    return running && !running->done;
}

void RoutineHandle::stop() {
    // Only marks the routine; its coroutine is destroyed when a later pass erases the entry. A
    // routine can therefore stop itself while it is executing.
    if (const auto running = running_.lock()) running->done = true;
    running_.reset();
}

RoutineHandle RoutineScheduler::start(Routine routine) {
    const auto running = std::make_shared<RunningRoutine>(std::move(routine));
    // Must be set before the first resume, because `await_transform` writes the wait through this
    // pointer.
    running->innermost.promise().running = running.get();
    running_.push_back(running);
    resume(running);
    return RoutineHandle(running);
}

void RoutineScheduler::run_frame() {
    resume_if([this](const RunningRoutine& running) {
        // A wait that began in frame 10 ends in frame 11 at the earliest, even for `seconds(0)`.
        if (clock_.frame <= running.wait_start_frame) return false;
        switch (running.wait.reason) {
            case Wait::For::next_frame:
                return true;
            case Wait::For::seconds:
                return clock_.now >= running.resume_time;
            case Wait::For::after_present:
                return false;
        }
        return false;
    });
}

void RoutineScheduler::run_after_present() {
    resume_if([](const RunningRoutine& running) {
        return running.wait.reason == Wait::For::after_present;
    });
}

void RoutineScheduler::resume(const std::shared_ptr<RunningRoutine>& running) {
    running->innermost.resume();
    // A nested routine that ends passes control to its caller within the same resume, so only the
    // outermost one shows whether everything has ended.
    const Routine::Coroutine outermost = running->routine.coroutine_;
    if (outermost.done()) {
        running->done = true;
        if (outermost.promise().failure) std::rethrow_exception(outermost.promise().failure);
    }
    running->wait_start_frame = clock_.frame;
    running->resume_time = clock_.now + static_cast<double>(running->wait.seconds);
}

/// Resumes all routines that are due. Routines started during this call are skipped, because
/// `start` has already run them up to their first wait.
template <class Due>
void RoutineScheduler::resume_if(Due is_due) {
    const std::size_t count = running_.size();
    for (std::size_t i = 0; i < count; ++i) {
        // Holds its own reference, because the resumed routine may start others and reallocate
        // `running_`.
        const std::shared_ptr<RunningRoutine> running = running_[i];
        if (!running->done && is_due(*running)) resume(running);
    }
    std::erase_if(running_, [](const auto& running) { return running->done; });
}

}  // namespace rt

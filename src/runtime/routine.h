#pragma once

#include <coroutine>
#include <exception>
#include <memory>
#include <utility>
#include <vector>

namespace rt {

struct Clock;

/// The condition that a routine waits for.
struct Wait {
    enum class For { next_frame, seconds, after_present } reason = For::next_frame;
    float seconds = 0;
};

/// co_await next_frame(): continues in the next frame.
inline Wait next_frame() { return {}; }
/// co_await seconds(t): continues in the first frame after `t` scaled seconds.
inline Wait seconds(float t) { return {Wait::For::seconds, t}; }
/// co_await after_present(): continues in the same frame, after it has been drawn and shown.
inline Wait after_present() { return {Wait::For::after_present, 0}; }

/// A coroutine that runs over several frames: any function that returns `Routine` and uses
/// co_await. Pass it to `RoutineScheduler::start`, or co_await it from another routine, which then
/// continues in the frame in which this one ends.
///
/// Take parameters by value, and don't use lambdas with captures: references and captures would be
/// invalid after the first wait.
class [[nodiscard]] Routine {
  public:
    struct promise_type;
    using Coroutine = std::coroutine_handle<promise_type>;

    Routine(Routine&& other) noexcept : coroutine_(std::exchange(other.coroutine_, nullptr)) {}
    Routine& operator=(Routine&&) = delete;
    ~Routine() {
        if (coroutine_) coroutine_.destroy();
    }

  private:
    friend class RoutineScheduler;
    friend struct RunningRoutine;
    explicit Routine(Coroutine coroutine) : coroutine_(coroutine) {}

    Coroutine coroutine_;
};

/// A started routine: the condition it waits for, and the innermost coroutine, which is resumed
/// next.
struct RunningRoutine {
    explicit RunningRoutine(Routine&& routine);

    Routine routine;
    Routine::Coroutine innermost;
    Wait wait;
    double resume_time = 0;  ///< for `seconds`: the time at which it continues
    /// The frame in which the wait began; `run_frame` doesn't resume the routine in that frame.
    long wait_start_frame = 0;
    bool done = false;
};

struct Routine::promise_type {
    RunningRoutine* running = nullptr;
    Coroutine caller;
    std::exception_ptr failure;

    struct WaitAwaiter {
        bool await_ready() const noexcept { return false; }
        void await_suspend(Coroutine) const noexcept {}
        void await_resume() const noexcept {}
    };
    struct CallAwaiter {
        Coroutine inner;
        bool await_ready() const noexcept { return false; }
        Coroutine await_suspend(Coroutine caller) const noexcept {
            inner.promise().running = caller.promise().running;
            inner.promise().running->innermost = inner;
            inner.promise().caller = caller;
            return inner;
        }
        void await_resume() const {
            if (inner.promise().failure) std::rethrow_exception(inner.promise().failure);
        }
    };
    struct ReturnAwaiter {
        bool await_ready() const noexcept { return false; }
        std::coroutine_handle<> await_suspend(Coroutine ended) const noexcept {
            const Coroutine caller = ended.promise().caller;
            if (!caller) return std::noop_coroutine();
            ended.promise().running->innermost = caller;
            return caller;
        }
        void await_resume() const noexcept {}
    };

    Routine get_return_object() { return Routine(Coroutine::from_promise(*this)); }
    std::suspend_always initial_suspend() const noexcept { return {}; }
    ReturnAwaiter final_suspend() const noexcept { return {}; }
    void return_void() const noexcept {}
    void unhandled_exception() noexcept { failure = std::current_exception(); }
    WaitAwaiter await_transform(Wait wait) const noexcept {
        running->wait = wait;
        return {};
    }
    CallAwaiter await_transform(const Routine& inner) const noexcept { return {inner.coroutine_}; }
};

inline RunningRoutine::RunningRoutine(Routine&& started)
    : routine(std::move(started)), innermost(routine.coroutine_) {}

/// Refers to a started routine. Destroying the handle doesn't stop the routine.
class RoutineHandle {
  public:
    RoutineHandle() = default;

    bool running() const;
    /// Ends the routine at the point where it is waiting. Has no effect if the routine has already
    /// ended.
    void stop();

  private:
    friend class RoutineScheduler;
    explicit RoutineHandle(std::weak_ptr<RunningRoutine> running) : running_(std::move(running)) {}

    std::weak_ptr<RunningRoutine> running_;
};

/// Runs all routines of a scene.
class RoutineScheduler {
  public:
    explicit RoutineScheduler(const Clock& clock) : clock_(clock) {}
    RoutineScheduler(const RoutineScheduler&) = delete;
    RoutineScheduler& operator=(const RoutineScheduler&) = delete;

    /// Starts the routine and runs it up to its first wait.
    RoutineHandle start(Routine routine);
    /// Resumes all routines that were waiting for this frame or whose waiting time is over.
    void run_frame();
    /// Resumes all routines that were waiting until the frame was shown.
    void run_after_present();

  private:
    void resume(const std::shared_ptr<RunningRoutine>& running);
    template <class Due>
    void resume_if(Due is_due);

    const Clock& clock_;
    std::vector<std::shared_ptr<RunningRoutine>> running_;
};

}  // namespace rt

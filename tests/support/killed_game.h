#pragma once

#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>
#include <functional>

/// Returns the number of rounds to play: the environment variable KILLS, or `default_count` if it
/// isn't set.
inline int kill_round_count(int default_count) {
    const char* value = std::getenv("KILLS");
    return value ? std::atoi(value) : default_count;
}

/// Runs `action` in a separate process and kills that process while it is running. The process runs
/// `step_microseconds` microseconds longer from round to round. After every twelve rounds, the
/// times start again from the shortest one, plus 137 µs.
inline void run_and_kill(int round, const std::function<void()>& action,
                         int step_microseconds = 1500) {
    const pid_t child = fork();
    if (child == 0) {
        action();
        _exit(0);
    }
    usleep(static_cast<useconds_t>(700 + step_microseconds * (round % 12) + 137 * (round / 12)));
    kill(child, SIGKILL);
    waitpid(child, nullptr, 0);
}

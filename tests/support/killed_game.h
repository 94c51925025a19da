#pragma once

#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>
#include <functional>

/// Returns the number of rounds to play: the environment variable KILLS, or `usual` if it isn't
/// set.
inline int rounds_of_kills(int usual) {
    const char* asked = std::getenv("KILLS");
    return asked ? std::atoi(asked) : usual;
}

/// Runs `play` in a separate process and kills that process while it is running. The process runs
/// `step` microseconds longer from round to round. After every twelve rounds, the times start again
/// from the shortest one, plus 137 µs.
inline void play_until_killed(int round, const std::function<void()>& play, int step = 1500) {
    const pid_t player = fork();
    if (player == 0) {
        play();
        _exit(0);
    }
    usleep(static_cast<useconds_t>(700 + step * (round % 12) + 137 * (round / 12)));
    kill(player, SIGKILL);
    waitpid(player, nullptr, 0);
}

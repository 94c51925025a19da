#pragma once

#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>
#include <functional>

/// How many rounds to play: `usual`, or the value of KILLS in the environment.
inline int rounds_of_kills(int usual) {
    const char* asked = std::getenv("KILLS");
    return asked ? std::atoi(asked) : usual;
}

/// Runs `play` in a process of its own and kills that in the middle. Each of twelve rounds lets it
/// live for `step` microseconds longer than the one before; the next twelve do the same, each 137
/// µs later.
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

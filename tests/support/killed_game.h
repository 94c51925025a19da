#pragma once

#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <functional>

/// Plays in a process of its own, which is killed in the middle: a step of microseconds later in
/// each round.
inline void play_until_killed(int round, const std::function<void()>& play, int step = 1500) {
    const pid_t player = fork();
    if (player == 0) {
        play();
        _exit(0);
    }
    usleep(static_cast<useconds_t>(step * round + 700));
    kill(player, SIGKILL);
    waitpid(player, nullptr, 0);
}

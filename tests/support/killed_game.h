#pragma once

#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>
#include <functional>

/// KILLS=200 in the environment tries more often.
inline int rounds_of_kills(int usual) {
    const char* asked = std::getenv("KILLS");
    return asked ? std::atoi(asked) : usual;
}

/// Plays in a process of its own, which is killed in the middle: a step of microseconds later in
/// each of twelve rounds, and then a little later again.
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

#include <gtest/gtest.h>
#include <pthread.h>

#include <atomic>
#include <chrono>
#include <thread>

/// A graphics driver may destroy a lock that one of its threads still holds.
/// `pthread_mutex_destroy` then has to wait until the lock is released.
TEST(Lock, CanBeDestroyedOnlyWhenReleased) {
    pthread_mutex_t lock = PTHREAD_MUTEX_INITIALIZER;
    std::atomic<bool> held = false, let_go = false;
    std::thread other([&] {
        pthread_mutex_lock(&lock);
        held = true;
        std::this_thread::sleep_for(std::chrono::milliseconds(30));
        let_go = true;
        pthread_mutex_unlock(&lock);
    });
    while (!held) std::this_thread::yield();
    EXPECT_EQ(pthread_mutex_destroy(&lock), 0);
    EXPECT_TRUE(let_go);
    other.join();
}

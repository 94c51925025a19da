/*
 * Captures what the logger writes to the standard error stream and compares it byte for byte.
 */
#include "runtime/log.h"

#include <gtest/gtest.h>

TEST(Log, LogOnceWritesAMessageOnlyOnce) {
    testing::internal::CaptureStderr();
    rt::log_once("a row is missing");
    rt::log_once("a row is missing");
    rt::log_once("another row is missing");
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "a row is missing\nanother row is missing\n");
}

TEST(Log, ControlCharactersAreRemoved) {
    testing::internal::CaptureStderr();
    // The tab stays, while the escape character and the incomplete UTF-8 sequence each become
    // U+FFFD. The logger adds its own line end after the given one.
    rt::log("色\t\x1b[2J\xd4!\n");
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "色\t\ufffd[2J\ufffd!\n\n");
}

#include "runtime/log.h"

#include <gtest/gtest.h>

TEST(Log, OnceTellsAMessageOnlyTheFirstTime) {
    testing::internal::CaptureStderr();
    rt::log_once("a row is missing");
    rt::log_once("a row is missing");
    rt::log_once("another row is missing");
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "a row is missing\nanother row is missing\n");
}

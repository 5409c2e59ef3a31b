/*
 * Lets two jobs throw, one a std::exception and one a plain int, and expects both callbacks to
 * come.
 */
#include "engine/files/BackgroundWork.h"
#include <gtest/gtest.h>
#include <stdexcept>

TEST(BackgroundWork, WhatFailsEndsNothingAndIsTold) {
    int told = 0;
    BackgroundWork::run([] { throw std::runtime_error("a broken file"); }, bind([&] { ++told; }));
    BackgroundWork::run([] { throw 1; }, bind([&] { ++told; }));
    BackgroundWork::finish();
    EXPECT_EQ(told, 2);
}

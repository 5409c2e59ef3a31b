#pragma once
#include <exception>
#include <string>

/// Where an exception was thrown: a line for each call, the innermost first. A `catch` far up has nothing else that tells.
std::string getThrownStack(const std::exception& error);

/// The same for the addresses of any stack.
std::string describeStack(void** frames, int count);

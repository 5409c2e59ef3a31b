#pragma once
#include <exception>
#include <string>

/// The one error that the clip runtime throws: a broken clip document, or a call without what it needs.
class Exception : public std::exception {
public:
    explicit Exception(std::string message) : msg(std::move(message)) {}
    const char* what() const noexcept override { return msg.c_str(); }
    std::string msg;
};

#pragma once

#include <exception>
#include <functional>
#include <string>

/// The message of what it throws.
inline std::string ErrorOf(const std::function<void()>& action) {
    try {
        action();
    } catch (const std::exception& error) {
        return error.what();
    }
    return "no error";
}

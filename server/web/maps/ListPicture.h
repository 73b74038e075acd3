#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>

/// The pictures of a map that lists show by the hundred, which is why they have to be small.
struct ListPicture {
    static constexpr std::size_t Largest = 512 << 10;

    static bool IsOne(std::string_view part) { return part == "thumbnail" || part == "minimap"; }

    /// The same picture as a JPEG of that size at most. None when it can't be read, or not with little memory
    /// and in a moment.
    static std::optional<std::string> Shrink(std::string_view bytes);
};

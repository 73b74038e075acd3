#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// Reliable messages that travel as one. A battle makes thousands a second, and each would otherwise be
/// numbered, acknowledged and sent again by itself.
class Bundle {
public:
    /// It would no longer fit into one packet with this.
    bool IsTooFullFor(std::string_view message) const;
    void Add(std::string_view message);
    /// All that was added, as one message; none when nothing was.
    std::optional<std::string> Take();

    static bool IsOne(std::string_view message);
    /// What is in it, or the message itself when it is no bundle. Throws `BadMessage`.
    static std::vector<std::string_view> Open(std::string_view message);

private:
    std::string bytes;
    int count = 0;
};

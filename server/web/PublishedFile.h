#pragma once

#include <filesystem>
#include <functional>
#include <nlohmann/json.hpp>
#include <string>

/// A JSON file that the makers may change while the service runs.
class PublishedFile {
public:
    /// Throws what is wrong with a text that is JSON, but not what this file should be.
    using Check = std::function<void(const nlohmann::json&)>;

    explicit PublishedFile(std::string path, Check check = {});

    /// The newest version that was sound, or null while there has been none. A faulty one is reported once,
    /// and changes nothing.
    const nlohmann::json& Get();

private:
    using Stamp = std::pair<std::filesystem::file_time_type, std::uintmax_t>;

    std::string path;
    Check check;
    /// Of the version that was read last, sound or not.
    Stamp stamp;
    nlohmann::json content;
};

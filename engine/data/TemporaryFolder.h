#pragma once

#include <cerrno>
#include <cstdlib>
#include <filesystem>
#include <string>
#include <system_error>

/// An empty folder that goes again with this, and with all that is in it.
class TemporaryFolder {
public:
    TemporaryFolder() {
        path = (std::filesystem::temp_directory_path() / "keltars-test-XXXXXX").string();
        if (!mkdtemp(path.data()))
            throw std::system_error(errno, std::generic_category(), "Cannot create " + path);
    }
    ~TemporaryFolder() {
        std::error_code ignored;
        std::filesystem::remove_all(path, ignored);
    }
    TemporaryFolder(const TemporaryFolder&) = delete;
    TemporaryFolder& operator=(const TemporaryFolder&) = delete;

    const std::string& Path() const { return path; }

private:
    std::string path;
};

#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <unordered_set>

#include "server/web/OpenFile.h"

/// A folder whose files are named by the hash of what is in them, so that none ever changes, and equal ones
/// are kept once. All but `Keep` is for one thread at a time.
class FilesByHash {
public:
    using Name = std::string;

    /// Creates the folder if it is missing.
    explicit FilesByHash(std::string folder);

    /// It is on the disk when this returns.
    Name Keep(std::string_view bytes) const;
    bool Has(const Name& name) const;
    /// Throws when it isn't there.
    std::shared_ptr<const OpenFile> Open(const Name& name) const;
    std::string Read(const Name& name) const;
    void Delete(const Name& name) const;
    /// What a killed service has left behind.
    void DeleteAllBut(const std::unordered_set<Name>& wanted) const;
    bool IsDiskFull() const;

private:
    std::string PathOf(const Name& name) const { return folder + "/" + name; }

    std::string folder;
};

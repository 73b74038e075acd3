#pragma once

#include <string>

// A guest who has built along keeps the host's map as one of its own once the host is gone. When they have
// met again, that copy gives way to the newer one, unless its owner has changed or published it since.

/// The id for the copy that is to be kept of the host's map.
std::string IdToKeep(const std::string& uidOfHost);
/// That copy is saved as this version.
void NoteKept(const std::string& uidOfHost, const std::string& uid, int version);

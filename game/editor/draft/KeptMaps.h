#pragma once

#include <string>

struct WholeMap;

// A guest who has built along keeps the host's map as one of its own once the host is gone. When they have
// met again, that copy gives way to the newer one, unless its owner has changed or published it since, or it
// has something that was deleted meanwhile (`HasLostWork`): then both stay.

/// The id for the copy that is to be kept of the host's map as it is now.
std::string IdToKeep(const WholeMap& mapOfHost);
/// That copy is saved as this version.
void NoteKept(const std::string& uidOfHost, const std::string& uid, int version);

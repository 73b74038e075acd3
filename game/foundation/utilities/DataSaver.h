#pragma once

#include <string>

#include "engine/data/Records.h"

/// Keeps records as files in the folder "data" of the player's folder.
class DataSaver {
public:
    /// In plain ASCII, with "?" for all else. A failure is logged, and the old file stays.
    template <class T>
    static void saveData(const T& record, const std::string& name) {
        Write(ToJson(record, Layout::Indented), name);
    }

private:
    static void Write(const std::string& json, const std::string& name);
};

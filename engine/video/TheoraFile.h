#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/data/Image.h"

/// Reads the pictures of an Ogg Theora file, one after the other. Its sound is skipped.
class TheoraFile {
public:
    /// Throws when the file is missing, is no such clip, or is larger than a screen.
    explicit TheoraFile(const std::string& path);
    ~TheoraFile();

    double FrameSeconds() const;
    /// None at the end. What is damaged is skipped.
    std::optional<Image> Next();

private:
    struct State;
    std::unique_ptr<State> state;
};

#pragma once

#include <filesystem>

#include "engine/models/Mesh.h"

/// Reads a binary glTF file (.glb) into one mesh; parts of the same paint are joined, in their rest pose.
/// `enough` is for its pictures, as in `Image::Decode`. Throws `std::runtime_error` that names the file and
/// its fault.
Mesh ReadModelFile(const std::filesystem::path& file, int enough = Image::LongestSide);
/// The same without its pictures, for who only wants to know what it is like to touch: most of the work is
/// theirs.
Mesh ReadModelShape(const std::filesystem::path& file);

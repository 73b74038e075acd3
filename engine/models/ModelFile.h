#pragma once

#include <filesystem>

#include "engine/models/Mesh.h"

/// Reads a binary glTF file (.glb) into one mesh; parts of the same paint are joined, in their rest pose.
/// Throws `std::runtime_error` that names the file and its fault.
Mesh ReadModelFile(const std::filesystem::path& file);

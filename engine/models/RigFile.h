#pragma once

#include <filesystem>

#include "engine/models/Rig.h"

/// Reads what can move from a binary glTF file (.glb): all its nodes as bones, and its clips. Its pictures
/// and triangles are left alone. Throws `std::runtime_error` that names the file and its fault.
Rig ReadRigFile(const std::filesystem::path& file);

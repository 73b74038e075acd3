#pragma once

#include <string>

/// The bytes of a thumbnail or minimap as they are sent and kept: those of a smaller JPEG in place of more
/// than `MapLimits::SmallPictureBytes`. What is no picture stays as it is, for whoever reads it.
std::string SmallPicture(const std::string& bytes);

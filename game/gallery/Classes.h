#pragma once

class ClassList;

/// The components of the gallery scenes.
void AddGalleryClasses(ClassList& classes);

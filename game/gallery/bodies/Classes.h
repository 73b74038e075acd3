#pragma once

class ClassList;

/// What keeps the scene "gallery/bodies" moving.
void AddBodiesGalleryClasses(ClassList& classes);

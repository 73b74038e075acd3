#pragma once

class ClassList;

/// The map and the radar.
void AddMapClasses(ClassList& classes);

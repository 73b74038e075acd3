#pragma once

class ClassList;

/// The parts of worlds that are built from maps.
void AddWorldClasses(ClassList& classes);

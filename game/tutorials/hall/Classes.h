#pragma once

class ClassList;

/// The training hall.
void AddHallClasses(ClassList& classes);

#pragma once

class ClassList;

/// What follows the end of a match.
void AddResultClasses(ClassList& classes);

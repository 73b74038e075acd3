#pragma once

class ClassList;

/// What particular structures do beyond standing there.
void AddStructureClasses(ClassList& classes);

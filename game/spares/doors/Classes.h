#pragma once

class ClassList;

/// Doors that open by a button or for whoever comes, and a chest.
void AddSpareDoorClasses(ClassList& classes);

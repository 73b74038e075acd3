#pragma once

class ClassList;

/// What plays the rig with keys and mouse.
void AddFlatScreenClasses(ClassList& classes);

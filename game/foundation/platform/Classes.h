#pragma once

class ClassList;

/// What differs between stores, headsets and the flat screen.
void AddPlatformClasses(ClassList& classes);

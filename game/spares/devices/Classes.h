#pragma once

class ClassList;

/// What differs between stores and devices.
void AddSpareDeviceClasses(ClassList& classes);

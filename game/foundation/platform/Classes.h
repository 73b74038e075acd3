#pragma once

class ClassList;

/// What is there with a headset only.
void AddPlatformClasses(ClassList& classes);

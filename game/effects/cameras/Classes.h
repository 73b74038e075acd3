#pragma once

class ClassList;

/// The cameras other than the eyes.
void AddCameraClasses(ClassList& classes);

#pragma once

class ClassList;

/// Buttons that are pressed with the body.
void AddPhysicalButtonClasses(ClassList& classes);

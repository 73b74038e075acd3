#pragma once

class ClassList;

/// Keyboards and pin pads on panels.
void AddKeyboardClasses(ClassList& classes);

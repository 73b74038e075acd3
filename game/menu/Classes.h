#pragma once

class ClassList;

/// The components of the main menu.
void AddMenuClasses(ClassList& classes);

#pragma once

class ClassList;

/// The hand menu and its pages.
void AddHandMenuClasses(ClassList& classes);

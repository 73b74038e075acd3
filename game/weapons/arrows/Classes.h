#pragma once

class ClassList;

/// Bows, the charged shot, and what they send flying.
void AddArrowClasses(ClassList& classes);

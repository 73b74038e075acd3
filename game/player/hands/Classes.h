#pragma once

class ClassList;

/// What is seen of the hands.
void AddHandAndHeadClasses(ClassList& classes);

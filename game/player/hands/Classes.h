#pragma once

class ClassList;

/// What is seen of the hands, and what follows hands and head.
void AddHandAndHeadClasses(ClassList& classes);

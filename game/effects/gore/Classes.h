#pragma once

class ClassList;

/// What bursts.
void AddGoreClasses(ClassList& classes);

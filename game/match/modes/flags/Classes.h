#pragma once

class ClassList;

/// The older game of two teams and their flags.
void AddFlagClasses(ClassList& classes);

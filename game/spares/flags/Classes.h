#pragma once

class ClassList;

/// The older flag game.
void AddFlagGameClasses(ClassList& classes);

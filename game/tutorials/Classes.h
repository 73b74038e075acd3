#pragma once

class ClassList;

/// What teaches the game.
void AddTutorialClasses(ClassList& classes);

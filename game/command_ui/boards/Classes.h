#pragma once

class ClassList;

/// The boards that list who plays, and how well.
void AddBoardClasses(ClassList& classes);

#pragma once

class ClassList;

/// Deposits, and what drains them.
void AddMineralClasses(ClassList& classes);

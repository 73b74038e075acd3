#pragma once

class ClassList;

/// What makes structures and units stronger during a match.
void AddUpgradeClasses(ClassList& classes);

#pragma once

class ClassList;

/// What no level, menu or map of today uses: for makers of levels.
void AddSpares(ClassList& classes);

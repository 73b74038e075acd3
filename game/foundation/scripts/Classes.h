#pragma once

class ClassList;

/// Small helpers that scenes put on their objects.
void AddScripts(ClassList& classes);

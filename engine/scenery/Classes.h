#pragma once

class ClassList;

/// What scenes are made of and lit by.
void AddScenery(ClassList& classes);

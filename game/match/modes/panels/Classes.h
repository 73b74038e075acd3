#pragma once

class ClassList;

/// The panels that show how a mode stands.
void AddModePanelClasses(ClassList& classes);

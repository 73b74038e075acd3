#pragma once

class ClassList;

/// The settings in the hand menu.
void AddSettingsPageClasses(ClassList& classes);

#pragma once

class ClassList;

/// What plays in the place of a missing player.
void AddBotClasses(ClassList& classes);

#pragma once

class ClassList;

/// What makes an object one and the same for all players in a room.
void AddNetworkClasses(ClassList& classes);

#pragma once

class ClassList;

/// The components of sessions, replication and avatars.
void AddMultiplayerClasses(ClassList& classes);

#pragma once

class ClassList;

/// The components that talk to the web service.
void AddOnlineClasses(ClassList& classes);

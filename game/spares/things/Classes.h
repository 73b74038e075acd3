#pragma once

class ClassList;

/// For what hands hold, press and share.
void AddSpareThingClasses(ClassList& classes);

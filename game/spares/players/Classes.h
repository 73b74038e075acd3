#pragma once

class ClassList;

/// For bodies, hands and heads that are no avatar.
void AddSparePlayerClasses(ClassList& classes);

#pragma once

class ClassList;

void AddInputClasses(ClassList& classes);

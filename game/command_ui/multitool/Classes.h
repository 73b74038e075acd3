#pragma once

class ClassList;

/// The tool that selects and orders.
void AddMultitoolClasses(ClassList& classes);

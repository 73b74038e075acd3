#pragma once

class ClassList;

/// The editor's menu and its pages.
void AddEditorPagesClasses(ClassList& classes);

/*
 * Declares the registration of the sharing components; a forward declaration suffices for the
 * reference.
 */
#pragma once

class ClassList;

void AddSharingClasses(ClassList& classes);

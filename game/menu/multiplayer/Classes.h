/*
 * Declares the function that registers the multiplayer menu's components.
 */
#pragma once

class ClassList;

void AddMultiplayerMenuClasses(ClassList& classes);

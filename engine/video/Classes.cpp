/*
 * Adds the video player to the given list of classes.
 */
#include "engine/video/Classes.h"

#include "engine/classes/ClassList.h"
#include "engine/video/VideoPlayer.h"

void AddVideoClasses(ClassList& classes) {
    classes.Add<VideoPlayer>();
}

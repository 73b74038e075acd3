/*
 * Draws the view of the player's camera into an image and writes it in the format that the file
 * name asks for. If the camera can't draw by itself, a SnapshotStudio is set up for that one
 * picture and taken down again; a caller who keeps a studio of their own avoids that cost each
 * time.
 */
#include "game/scripted/Snapshot.h"

#include <malloc.h>

#include <fstream>
#include <stdexcept>

#include "engine/look/Renderer.h"
#include "engine/scenery/Camera.h"
#include "engine/scenery/GameScreen.h"
#include "game/GameView.h"
#include "game/scripted/Senses.h"

namespace {

Image PictureFromEyes() {
    const Ref<Camera> camera = Senses::View();
    if (const std::optional<Image> picture = camera->Picture(gameScreen->width, gameScreen->height))
        return *picture;
    // It must live until the second try is done, since that try relies on what it sets up.
    const SnapshotStudio studio;
    return *camera->Picture(gameScreen->width, gameScreen->height);
}

}  // namespace

void WriteSnapshot(const std::string& file) {
    // The picture comes before the file is opened, so a failure to draw leaves an existing file
    // untouched.
    const Image picture = PictureFromEyes();
    std::ofstream stream(file, std::ios::binary);
    // The threads that drew it keep a gigabyte of freed memory, and those of the next would add theirs.
    malloc_trim(0);
    // Only a lower-case ".jpg" gives a JPEG; any other ending gives a PNG.
    stream << (file.ends_with(".jpg") ? picture.ToJpeg() : picture.ToPng());
    // A stream that failed to open stays failed, so this one check covers both opening and
    // writing.
    if (!stream.flush())
        throw std::runtime_error("The picture " + file + " can't be written. Is its folder there?");
}

SnapshotStudio::SnapshotStudio() {
    // Something draws this game already, so both pointers stay empty.
    if (gameScreen->photographer)
        return;
    renderer = std::make_unique<Renderer>();
    // The view is built on the renderer. As the later member it is also destroyed first, so keep
    // that order in the class.
    view = ViewGame(*renderer);
}

// Defined here because the header only declares the types that the pointers own, and deleting them
// needs their full definitions.
SnapshotStudio::~SnapshotStudio() = default;

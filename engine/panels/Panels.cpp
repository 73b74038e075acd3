/*
 * Holds the canvases of a game and redraws them, and reads their pictures beside the running
 * frame. Expect starts a read, and Picture waits for its result. The weak map finds an image that
 * somebody still has, while picturesOfScene holds it until Update sees another scene's name.
 */
#include "engine/panels/Panels.h"

#include <fstream>
#include <iterator>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "engine/PerGame.h"
#include "engine/content/Content.h"
#include "engine/content/Scenes.h"
#include "engine/panels/Canvas.h"

namespace {

PerGame<Panels> panels;

std::string ReadBytes(const std::string& file) {
    std::ifstream stream(file, std::ios::binary);
    std::string bytes(std::istreambuf_iterator<char>(stream), {});
    // A file that didn't open has left the stream failed. Reaching the end through these iterators
    // does not.
    if (!stream)
        throw std::runtime_error("Cannot read " + file);
    return bytes;
}

SideTask<std::shared_ptr<const Image>> Read(const PictureAsset& picture) {
    return SideTask<std::shared_ptr<const Image>>(
        [path = Game::Current()->content.PathOf(picture.File()), name = picture.name] {
            return std::make_shared<const Image>(Image::Decode(ReadBytes(path), name));
        });
}

}  // namespace

Panels::Panels()
    : theme(Content::Read(Game::Current()->content.PathOf("panels/theme.json"))),
      faces(theme.firstFont, theme.secondFont),
      atlas(faces.Faces(), [](const std::string& icon) {
          return ReadBytes(Game::Current()->content.PathOf(IconAsset{icon}.File()));
      }) {}

Panels& Panels::Current() {
    return *panels;
}

void Panels::Add(Canvas& canvas) {
    canvases.push_back(canvas);
}

void Panels::Remove(const Canvas& canvas) {
    // Canvases that are gone are dropped along the way.
    std::erase_if(canvases, [&](const Ref<Canvas>& known) { return !known || known.Get() == &canvas; });
}

void Panels::Update() {
    if (const std::string& now = Game::Current()->scenes.Active().Name(); now != scene) {
        scene = now;
        picturesOfScene.clear();
        expected.clear();
    }
    // One canvas may fill the atlas, which then starts anew, so that the others need to be drawn again.
    for (int edition = -1; edition != atlas.Edition();) {
        edition = atlas.Edition();
        // A copy, since an update may add or remove canvases.
        for (const Ref<Canvas>& canvas : std::vector(canvases))
            if (canvas)
                canvas->Update();
        // If the atlas started anew twice in one pass, another pass would likely do the same, so
        // the loop ends here.
        if (edition + 1 < atlas.Edition())
            break;
    }
}

std::shared_ptr<const Image> Panels::Picture(const PictureAsset& picture) {
    if (picture.IsNone())
        return nullptr;
    std::weak_ptr<const Image>& known = pictures[picture.name];
    std::shared_ptr<const Image> image = known.lock();
    if (!image) {
        Expect(picture);
        // Extracting takes the task out of the map even if it throws, so a later call reads the
        // file again.
        known = image = expected.extract(picture.name).mapped().Take();
    }
    picturesOfScene.insert(image);
    return image;
}

void Panels::Expect(const PictureAsset& picture) {
    if (!picture.IsNone() && pictures[picture.name].expired() && !expected.contains(picture.name))
        expected.emplace(picture.name, Read(picture));
}

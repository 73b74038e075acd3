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

/// A file of the content as bytes.
std::string ReadBytes(const std::string& file) {
    std::ifstream stream(Game::Current()->content.PathOf(file), std::ios::binary);
    std::string bytes(std::istreambuf_iterator<char>(stream), {});
    if (!stream)
        throw std::runtime_error("Cannot read " + file);
    return bytes;
}

}  // namespace

Panels::Panels()
    : theme(Content::Read(Game::Current()->content.PathOf("panels/theme.json"))),
      faces(theme.firstFont, theme.secondFont),
      atlas(faces.Faces(), [](const std::string& icon) { return ReadBytes(IconAsset{icon}.File()); }) {}

Panels& Panels::Current() {
    return *panels;
}

void Panels::Add(Canvas& canvas) {
    canvases.push_back(canvas);
}

void Panels::Remove(const Canvas& canvas) {
    std::erase_if(canvases, [&](const Ref<Canvas>& known) { return !known || known.Get() == &canvas; });
}

void Panels::Update() {
    if (const std::string& now = Game::Current()->scenes.Active().Name(); now != scene) {
        scene = now;
        picturesOfScene.clear();
    }
    // One canvas may fill the atlas, which then starts anew, so that the others need to be drawn again.
    for (int edition = -1; edition != atlas.Edition();) {
        edition = atlas.Edition();
        for (const Ref<Canvas>& canvas : std::vector(canvases))
            if (canvas)
                canvas->Update();
        if (edition + 1 < atlas.Edition())
            break;
    }
}

std::shared_ptr<const Image> Panels::Picture(const PictureAsset& picture) {
    if (picture.IsNone())
        return nullptr;
    std::weak_ptr<const Image>& known = pictures[picture.name];
    std::shared_ptr<const Image> image = known.lock();
    if (!image)
        known = image = std::make_shared<Image>(Image::Decode(ReadBytes(picture.File()), picture.name));
    picturesOfScene.insert(image);
    return image;
}

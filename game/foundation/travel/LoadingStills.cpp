/*
 * Turns the loading screen into still pictures that are placed relative to the floor. The sides of
 * the backdrop give the images they already have, while the plate with the text is photographed by
 * a camera that exists just for that.
 */
#include "game/foundation/travel/LoadingStills.h"

#include "engine/objects/Create.h"
#include "engine/panels/Picture.h"
#include "engine/panels/Plate.h"
#include "engine/scenery/Camera.h"

namespace {

/// A little finer than headsets show it.
constexpr int PixelsAcrossPlate = 1024;

Vector2 SizeInWorld(const Box& box) {
    // One scale serves for both directions, so boxes have to be scaled evenly.
    return box.Extent() * box.transform.WorldScale().x;
}

StillPicture StillAt(const Box& box, std::shared_ptr<const Image> image, const Transform& floor) {
    // Takes the floor's place, turn and scale out again: a box 3 wide in the world is 1.5 wide on
    // a floor of scale 2.
    return {.image = std::move(image),
            .position = floor.PointToLocal(box.transform.Position()),
            .rotation = floor.Rotation().Inverse() * box.transform.Rotation(),
            .size = SizeInWorld(box) / floor.WorldScale().x};
}

/// Clear around it; none where nothing is drawn.
std::optional<Image> PhotographPlate(const Box& box) {
    const Vector2 size = SizeInWorld(box);
    // The camera stands very close and sees little depth, which keeps out what is before or behind
    // the plate. For a width of 2 that is a distance of 0.02, seen from 0.01 to 0.04.
    const float distance = size.x / 100;
    const Ref<Camera> camera = CreateEmpty("Camera for the loading text")->Add<Camera>();
    camera->output = Camera::Output::Nowhere;
    camera->layers = {"UI"};
    camera->background = Lens::Background::None;
    // This is half the height, so the plate fills the picture exactly. One of 2 by 1 becomes 1024
    // by 512 pixels.
    camera->orthographicSize = size.y / 2;
    camera->nearest = distance / 2;
    camera->farthest = distance * 2;
    camera->transform.SetPlace(box.transform.Position() - box.transform.Forward() * distance,
                               box.transform.Rotation());
    std::optional<Image> picture =
        camera->Picture(PixelsAcrossPlate, int(PixelsAcrossPlate * size.y / size.x));
    camera->object.Destroy();
    return picture;
}

}  // namespace

std::vector<StillPicture> StillsOfLoadingScreen(const SceneObject& backdrop, const SceneObject& panel,
                                                const Transform& floor) {
    Panels::Current().Update();
    std::vector<StillPicture> stills;
    for (const Ref<Picture>& side : backdrop.GetAllBelow<Picture>())
        if (side->GetImage())
            stills.push_back(StillAt(*side->object.Get<Box>(), side->GetImage(), floor));
    const Box& plate = *panel.GetBelow<Plate>()->object.Get<Box>();
    if (std::optional<Image> text = PhotographPlate(plate))
        stills.push_back(StillAt(plate, std::make_shared<Image>(std::move(*text)), floor));
    return stills;
}

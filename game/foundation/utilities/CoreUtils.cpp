/*
 * Small helpers without a common thread, most of them static calls into the running game. Pictures
 * and the main camera hang together: `HighResScreenShot` takes its picture through
 * `TakeScreenShot`, which looks through the camera that `MainCameraCached` remembers for this
 * game.
 */
#include "game/foundation/utilities/CoreUtils.h"

#include <memory>
#include <stdexcept>

#include "engine/Game.h"
#include "engine/data/DataFolder.h"
#include "engine/input/GameWindow.h"
#include "engine/scenery/Camera.h"
#include "engine/scenery/GameScreen.h"
#include "engine/text/Date.h"
#include "engine/text/Md5.h"
#include "engine/time/SideTask.h"
#include "game/foundation/utilities/Dice.h"

std::string CoreUtils::GetHash(const std::string& text) {
    return Md5(text);
}

bool CoreUtils::InsidePoly(Vector3 point, const std::vector<Vector3>& polygon) {
    // A ray to the right crosses the border an odd number of times.
    bool isInside = false;
    for (std::size_t i = 0; i < polygon.size(); ++i) {
        // The edge before corner `i`; the first corner is joined to the last, which closes the
        // outline.
        const Vector3 a = polygon[i], b = polygon[i == 0 ? polygon.size() - 1 : i - 1];
        // Level edges fail the first test, so the division never meets a zero. For (3, 0.5) the
        // edge from (4, 0) to (4, 1) crosses at x = 4, right of 3, and flips the result.
        if ((point.z < a.z) != (point.z < b.z) && point.x < (b.x - a.x) * (point.z - a.z) / (b.z - a.z) + a.x)
            isInside = !isInside;
    }
    return isInside;
}

int CoreUtils::GetRandomExcluding(int excluded, int low, int max) {
    const int drawn = dice->Int(low, max);
    if (drawn != excluded)
        return drawn;
    // The neighbour below stands in, or the last number when nothing lies below. With 0 excluded
    // from 0 to 3, a drawn 0 becomes 2; from 2 to 3 there is only 2, so 2 is returned.
    return excluded > low ? excluded - 1 : max - 1;
}

std::string CoreUtils::GetRandomPrivate() {
    // 15 signs in four places make 50625 codes, so two rooms can draw the same one.
    constexpr std::string_view signs = "ABCDE0123456789";
    std::string code;
    while (code.size() < 4)
        code += dice->Pick(signs);
    return code;
}

Ref<Camera> CoreUtils::MainCameraCached() {
    // A reference, so that the new camera lands in the cache and not in a copy.
    Ref<Camera>& camera = *mainCamCached;
    if (!camera || !camera->IsOn())
        camera = Camera::Main();
    return camera;
}

Ref<SceneObject> CoreUtils::GetMainCameraGO() {
    const Ref<Camera> camera = MainCameraCached();
    return camera ? Ref<SceneObject>(camera->object) : nullptr;
}

Routine CoreUtils::HighResScreenShot(int X, int Y) {
    // To pack a large one takes a second.
    const auto packing = std::make_shared<SideTask<std::string>>(
        [shot = TakeScreenShot(X * gameScreen->width, Y * gameScreen->height)] { return shot.ToPng(); });
    co_await Until([packing] { return packing->IsDone(); });
    const std::string picture = packing->Take();
    // Without leading zeros: 9:05:07 gives "capture_957", as does 9:57 with other digits split
    // elsewhere, hence the numbering below.
    const Date::Calendar now = Date::Now().Local();
    const std::string name = "captures/capture_" + std::to_string(now.hour) + std::to_string(now.minute) +
                             std::to_string(now.second);
    DataFolder& files = Game::Current()->files;
    std::string file = name + ".png";
    // Another day has the same times.
    for (int number = 2; files.Exists(file); ++number)
        file = name + "_" + std::to_string(number) + ".png";
    files.Write(file, picture);
    LogInfo(std::to_string(picture.size() / 1024) + "Kb was saved as: " + files.PathOf(file));
}

Image CoreUtils::TakeScreenShot(int width, int height) {
    const Ref<Camera> camera = MainCameraCached();
    std::optional<Image> shot = camera ? camera->Picture(width, height) : std::nullopt;
    if (!shot)
        throw std::runtime_error("There is no picture without a camera, or of a game that nobody watches");
    return std::move(*shot);
}

std::optional<Image> CoreUtils::LoadTexture(const std::string& path) {
    try {
        return Image::DecodeAtMost(Game::Current()->files.Read(path), path, LongestForeignSide);
    } catch (const std::exception&) {
        // Missing, damaged and refused files all end here and look alike to the caller.
        return {};
    }
}

void CoreUtils::Quit() {
    // Without a window there is nothing to close.
    if (*gameWindow)
        (*gameWindow)->Close();
}

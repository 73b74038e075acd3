#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/PerGame.h"
#include "engine/data/Image.h"
#include "engine/maths/Vector.h"
#include "engine/objects/SceneObject.h"
#include "engine/time/Routine.h"

class Camera;

/// What many parts of the game need now and then.
class CoreUtils {
public:
    /// Signs web requests: the MD5 sum as 32 lower-case digits.
    static std::string GetHash(const std::string& text);

    /// Whether a point lies above or below an area on the ground; the heights of its corners don't count.
    static bool InsidePoly(Vector3 point, const std::vector<Vector3>& polygon);

    /// From `low` up to, but not including, `max`, and never the excluded one if there are others.
    static int GetRandomExcluding(int excluded, int low, int max);
    /// Four signs that players can tell each other.
    static std::string GetRandomPrivate();

    /// What the player sees through; none in a scene without a camera. Cheap enough for every frame.
    static Ref<Camera> MainCameraCached();
    static Ref<SceneObject> GetMainCameraGO();

    /// Keeps a picture of what the player sees in the folder "captures", so many times as wide and as high as
    /// the window. It is taken at once, and kept when this is over.
    static Routine HighResScreenShot(int X, int Y);
    /// Throws where nothing is drawn.
    static Image TakeScreenShot(int width, int height);

    /// A picture from the player's folder; none when it is missing or damaged.
    static std::optional<Image> LoadTexture(const std::string& path);
    /// In pixels, of the pictures in the data folder: maps come from strangers.
    static constexpr int LongestForeignSide = 2048;

    /// The game ends after this frame. One that nobody watches goes on.
    static void Quit();

private:
    static inline PerGame<Ref<Camera>> mainCamCached;
};

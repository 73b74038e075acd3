#pragma once

#include <optional>

#include "engine/PerGame.h"
#include "engine/data/Image.h"
#include "engine/scenery/Quality.h"

class Camera;
class Drawn;
class LiveTexture;

/// What a game knows of its picture. It holds its values also where nothing is drawn.
struct GameScreen {
    /// Of the window, in pixels.
    int width = 1280;
    int height = 720;
    /// Of the display that the window is on, in pictures a second; 0 is unknown.
    float refreshRate = 0;
    /// Without one the processor draws, which takes seconds for a picture larger than the window.
    bool hasGraphicsCard = true;
    Quality quality;
    /// In the window so far; where drawing falls behind, fewer than the game has had.
    int drawnFrames = 0;
    /// A loading screen says so while it hides everything. Then what is new is loaded over many short frames,
    /// instead of in a long one, and is complete once nothing lacks.
    bool isCovered = false;
    /// Somebody plays, who feels a long frame more than a thing that comes a moment later. Then no frame
    /// loads much, also where nothing hides it.
    bool spreadsLoading = false;
    bool isComplete = true;
    /// How many things the last picture lacked, about.
    int missing = 0;

    /// Whoever draws the game. Game code asks through `Camera`, `Drawn` and `LiveTexture`.
    class Photographer {
    public:
        virtual Image Picture(const Camera& camera, int width, int height) = 0;
        /// What a camera has drawn into a texture, if any has.
        virtual std::optional<Image> Fetch(const LiveTexture& texture) = 0;
        virtual bool HasSeen(const Drawn& drawn) const = 0;

    protected:
        ~Photographer() = default;
    };
    Photographer* photographer = nullptr;
};

inline PerGame<GameScreen> gameScreen;

#pragma once

#include <memory>

#include "engine/content/Asset.h"
#include "engine/data/Image.h"
#include "engine/objects/Event.h"
#include "engine/objects/SceneObject.h"
#include "engine/scenery/LiveTexture.h"

class ClipDecoder;

struct VideoKind {
    static constexpr const char* Folder = "clips";
    static constexpr const char* Ending = ".ogv";
};
using VideoClip = Asset<VideoKind>;

/// Shows a silent clip as the colour map of the mesh on its object. Like a sound it takes real time; where
/// the decoder falls behind, the clip waits for it.
class VideoPlayer : public Component {
public:
    VideoPlayer();
    ~VideoPlayer() override;
    static void Describe(ClassOf<VideoPlayer>& it);

    // Read when it starts.
    VideoClip clip;
    bool loops = false;

    /// Its first picture is there.
    Event<> Began;
    /// The file is missing or damaged; the log says how.
    Event<> Failed;

    /// From the start, or on after a pause.
    void Play();
    void Pause() { isPaused = true; }
    /// Lets go of the clip.
    void Stop();
    bool IsPlaying() const { return decoder && !isPaused; }

private:
    void OnFrame() override;
    void Show(Image picture);

    std::unique_ptr<ClipDecoder> decoder;
    std::shared_ptr<LiveTexture> texture;
    double seconds = 0;
    bool isPaused = false;
};

#pragma once

#include <optional>

#include "engine/maths/Vector.h"
#include "engine/objects/SceneObject.h"

class BotController;

/// Keeps a bot on its feet while it shoots, as people do: it steps from side to side and comes nearer. When
/// it is hurt, or hit from afar by somebody else, it runs behind the next corner for a moment. Where it
/// waits, it looks about. The master moves it.
class BotFootwork : public Component {
public:
    static void Describe(ClassOf<BotFootwork>& it);

    // ---- Set by the template

    /// In metres a second.
    float speed = 3;
    /// Seconds to one side.
    float shortestStep = 0.5f, longestStep = 1.4f;
    /// In metres. It comes no nearer than this to whom it shoots at.
    float nearest = 9;

private:
    void OnFirstFrame() override;
    void OnFrame() override;

    bool ShootsFromHere() const;
    void ChangeStep();
    bool IsWaiting() const;
    void LookAbout();
    /// A way from here that is rather open.
    Vector3 FindView() const;
    void OnHit();
    /// A place nearby that can't be seen from there.
    std::optional<Vector3> FindCover(Vector3 from) const;

    Ref<BotController> bot;
    Vector3 pace, wantedPace;
    float stepSeconds = 0;
    bool goesRight = false;
    double nextCover = 0;
    Vector3 view = Vector3::Forward;
    float lookSeconds = 0;
};

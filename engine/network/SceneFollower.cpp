/*
 * Brings the game into its room's scene and tells the client when that is ready. FollowIntoRoom
 * and FollowChange choose between Load, which swaps the scene first, and Arrive, which only
 * reports. Load may stop early at the gate or to rest; isClosing then stays set until a later
 * FollowIntoRoom gets through.
 */
#include "engine/network/SceneFollower.h"

#include "engine/Game.h"
#include "engine/content/Scenes.h"
#include "engine/network/SceneGate.h"
#include "engine/objects/Lifecycle.h"

bool SceneFollower::Ask(const std::string& name) {
    if (!client.Room().IsMaster())
        return false;
    if (!Game::Current()->scenes.Exists(name)) {
        LogError("There is no scene " + name);
        return false;
    }
    // Requests from an earlier visit no longer count, so the number starts again at 0.
    if (std::exchange(askedIn, client.Room().Visit()) != client.Room().Visit())
        asked = 0;
    ++asked;
    client.LoadScene(name);
    return true;
}

void SceneFollower::FollowIntoRoom() {
    const std::string& scene = client.Room().Scene();
    isOutside = isClosing = sceneGate->IsShut(client.Room().Visit());
    if (isOutside)
        return;
    // Resumes a load that the gate held up even if isOn is false, since FollowChange may have
    // begun it on this player's own request.
    if (sceneGate->IsWaiting(client.Room().Visit()))
        Load();
    else if (!isOn || scene.empty() || (scene == Game::Current()->scenes.Active().Name() && !isUsed))
        Arrive();
    else
        Load();
}

void SceneFollower::FollowChange(const std::function<void()>& farewell) {
    // Read before `asked` drops: with one request open it would be 0 below, and the asked scene
    // would not load.
    const bool wasAsked = IsLoading();
    const int visit = client.Room().Visit();
    asked = std::max(asked - 1, 0);
    isChanging = isClosing = true;
    farewell();
    isChanging = false;
    isClosing = isOutside;
    // The farewell runs foreign code, which may have left the room.
    if (visit != client.Room().Visit() || isOutside)
        return;
    isClosing = client.IsSceneOutdated();
    if (isClosing)
        return;
    if (isOn || wasAsked)
        Load();
    else
        Arrive();
}

void SceneFollower::NoteFrame(float seconds) {
    // Twice as long as a journey counts for at least is enough to find the way out.
    constexpr float ShortestJourney = 4;
    constexpr double SecondsBetween = 5;
    if (!std::exchange(hasLoaded, false))
        return;
    const double now = Game::Current()->clock.RealNow();
    // A first load at 10 s that takes 1 s counts as 4. A second at 13 s counts as its real 1 s and
    // resets setOutAt, so a third at 14 s counts as 4 again.
    const bool isSecond = now - setOutAt < SecondsBetween;
    setOutAt = isSecond ? -1000 : now;
    loading.Take(isSecond ? seconds : std::max(seconds, ShortestJourney));
}

void SceneFollower::Load() {
    Game& game = *Game::Current();
    const int visit = client.Room().Visit();
    const std::string scene = client.Room().Scene();
    // `Network` comes back in the next frame. Until then the old scene stays, but has no part in the room.
    isClosing = !sceneGate->LetsPass(scene, visit);
    if (isClosing)
        return;
    restingIn = client.Room().IsMaster() || loading.IsLeft(game.clock.RealNow()) ? 0 : visit;
    isClosing = IsResting();
    if (isClosing)
        return;
    isChanging = isClosing = true;
    // Only what others have it load counts.
    hasLoaded = !client.Room().IsMaster();
    const bool isThere = game.scenes.Exists(scene) && game.scenes.Load(scene);
    isChanging = isClosing = false;
    // Loading may have ended the visit, and then the result no longer concerns this room.
    if (visit != client.Room().Visit())
        return;
    if (!isThere) {
        LogWarning("The room's scene \"" + CleanName(scene) + "\" can't be loaded here, so the room is left");
        client.LeaveRoom();
        return;
    }
    Arrive();
    game.lifecycle.RunFirstFrames();
}

void SceneFollower::Arrive() {
    isClosing = false;
    isUsed = isUsed || client.IsOnline();
    client.SceneIsReady();
}

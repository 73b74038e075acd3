#pragma once

#include <string>

#include "engine/objects/SceneObject.h"

class BannerStripes;
class Text;

/// The one large line at the top of the view. A new one takes the place of the old, and stays for its own few
/// seconds. A part of `PlayerHUDController`.
class HudBanners : public Component {
public:
    static void Describe(ClassOf<HudBanners>& it);

    // Set by the template.
    Ref<SceneObject> WaveClearPanel;
    Ref<Text> mainMessage;
    Ref<BannerStripes> LeftPanel, RightPanel;

    /// Where players fight each other, the first wave is a countdown to the start.
    void ShowWaveStarted();
    /// Names the nests that are left instead: they breed again. At the match's end, says why it has ended.
    void ShowWaveCleared();
    void ShowNewObjective();
    void CheckPointReached();
    void ShowShipComing();
    void ShowSwarmBreaksOut();
    void ShowNestsLeft();
    void ShowHelpArrived();
    void ShowPayloadBurning();
    void ShowYouDied();
    /// On the player's body: it lies on the ground now.
    void ShowNoRoomForWeapon();
    /// Both take a text that is translated already.
    void ShowGotPowerUp(const std::string& msg);
    /// Without a text it says that the path is blocked.
    void ShowJetPackTrajectory(const std::string& msg);

    void ShowNewBaseCaptured();
    void ShowNewBaseLost();
    void ShowAllBasesCaptured();
    void ShowAllBasesCapturedByEnemy();
    /// Bases are called "A" to "D".
    void ShowNewSpecificBaseCaptured(const std::string& baseName);
    void ShowNewSpecificBaseCapturedByEnemy(const std::string& baseName);

protected:
    /// What the stripes at its sides say.
    enum class News { Plain, Good, Bad };
    void ShowBanner(const std::string& text, News news, float seconds);
    /// The same for the key of a text.
    void Announce(const std::string& key, News news, float seconds);

private:
    void CountDown();
    void HideBanner();

    /// The next number before the start.
    int countdown = 0;
};

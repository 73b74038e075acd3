#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/objects/Component.h"

class ArmoryController;
class Bar;
class Button;
class Text;
class UpgradeController;
class ZelvorActor;

/// What can be bought for the one selected unit or structure: its upgrades or, at an armory, research. Each
/// button says what its offer brings and takes, or what keeps it from being bought. What else there is to
/// know about the one that is pointed at stands in the menu's banner.
class OfferBoard : public Component {
public:
    static void Describe(ClassOf<OfferBoard>& it);

    // ---- Set by the template

    /// Each has the texts "Name" and "Terms". With more offers than buttons, `more` turns the page.
    std::vector<Ref<Button>> buttons;
    Ref<Button> more;
    /// Says that only one of the offers can be had; may be none.
    Ref<SceneObject> choice;
    /// In the place of the buttons, while something is under way.
    Ref<SceneObject> running;
    Ref<Text> runningName;
    Ref<Bar> runningBar;

    /// None, and what isn't on this player's team, offer nothing. False when there is nothing to show.
    bool Show(Ref<ZelvorActor> actor);

private:
    struct Offer {
        /// Keys of texts; only the first is never empty.
        std::string title, obstacle, description;
        float cost = 0, seconds = 0;
        std::function<void()> buy;
        /// Before the price, where the makers have lowered it.
        std::string sign;
        /// Behind the title: what it adds, such as "+50 %".
        std::string gain;
    };

    void OnCreated() override;
    void OnDisabled() override { Explain(""); }

    static std::vector<Offer> UpgradesOf(Ref<UpgradeController> upgrades);
    static std::vector<Offer> ResearchAt(Ref<ArmoryController> armory);
    bool ShowRunning(const Ref<UpgradeController>& upgrades, const Ref<ArmoryController>& armory);
    void ShowOffer(Button& button, const Offer& offer) const;
    /// Takes the key of a text; an empty one ends it.
    void Explain(const std::string& description);
    void Buy(std::size_t button);

    Ref<ZelvorActor> shown;
    std::vector<Offer> offers;
    /// The offer on the first button.
    std::size_t first = 0;
    std::string explained;
};

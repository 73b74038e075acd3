#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"
#include "game/editor/ground/GroundTool.h"

class Button;
class List;
class LocalizationUIText;
class Selector;
class Slider;
class Switch;

/// The editor's page for the shape of the land: it chooses the `GroundTool`, and tells which one it is.
class GroundPage : public Component {
public:
    static void Describe(ClassOf<GroundPage>& it);

    // ---- Set by the template

    Ref<LocalizationUIText> title, forceLabel;
    /// A button for each `GroundJob`.
    Ref<List> tools;
    /// And one for each layer of the ground, with its picture.
    Ref<SceneObject> layers;
    Ref<Slider> size, force;
    /// Only seen with the tool that cuts holes.
    Ref<SceneObject> closeHoles;
    Ref<Selector> landSize;
    Ref<Switch> shadows, walkable;
    Ref<Button> random;

    void ChooseLayer(int layer) { Take("Paint", layer); }
    void MendAll() { GroundTool::instance->MendAll(); }
    /// The land that is there is lost, so it has to be pressed twice.
    void Roll();

private:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;

    /// It comes into the hand with the multitool.
    void Take(std::string_view job, int layer = 0);
    void ShowTool();
    void ShowJobs();
    void ShowLand(const std::string& part);
    void ShowLayers();
    void SetSize(float value) { GroundTool::instance->size = value; }
    void SetForce(float value) { GroundTool::instance->Force() = value; }
    /// A smaller land has no room for all that is there, so the first press only asks. The same arrow says
    /// yes, and the other one no.
    void SetLandSize(int index);
    void ShowLandSize();
    bool IsAskingForSize() const { return askedSize >= 0 && !isSureOfSize; }
    static void ChangeLandSize(int to);
    void SetShadows(bool on);
    void ShowWalkable(bool on);
    void ForgetRoll();

    bool isSure = false, isSureOfSize = false;
    /// The number of the size that waits for the player's answer.
    int askedSize = -1;
    std::string shownBiome;
};

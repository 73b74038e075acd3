#pragma once

#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/PerGame.h"
#include "engine/maths/Colour.h"
#include "engine/objects/SceneObject.h"
#include "engine/time/Routine.h"
#include "engine/web/WebCall.h"

class Lamp;

/// Paints the ship at and below its object: in the player's own theme, and for a guest in the host's.
class ShipConfigurationController : public Component {
public:
    static void Describe(ClassOf<ShipConfigurationController>& it);

    static inline Instance<ShipConfigurationController> instance;

    struct ShipConfiguration {
        int currentTheme = 0;
        /// Those that the player owns. Theme 0 is everybody's, whether it stands here or not.
        std::vector<int> availableThemes{0};

        bool Owns(int theme) const;

        static void Describe(ClassOf<ShipConfiguration>& it);
    };
    struct Theme {
        /// The key of a text.
        std::string name;
        int id = 0;
        /// Of the cool lights, of the walls, and of the warm lights.
        Colour BarColor, ColumnColor, shieldColor;
        /// In minerals.
        int price = 0;

        static void Describe(ClassOf<Theme>& it);
    };

    // Set by the template.
    /// The first is how the ship is built.
    std::vector<Theme> themes;
    /// The models whose bodies take `ColumnColor`.
    std::vector<std::string> paintedModels;

    /// The player's own record, from the preferences. Both work in any scene.
    static ShipConfiguration LoadConfiguration();
    static void SaveConfiguration(const ShipConfiguration& own);

    /// The first with this id, or a null pointer.
    const Theme* FindById(int id) const;
    /// An unknown one changes nothing.
    void ApplyTheme(int id);
    int ShownTheme() const { return shownTheme; }

private:
    void OnCreated() override { instance = *this; }
    void OnFirstFrame() override;

    /// None unless the text is one.
    static std::optional<ShipConfiguration> ReadRecord(const std::string& text);
    /// So that guests can see it.
    void SaveConfigToCloud();
    Routine GetConfigFromCloud(std::string nick);

    int shownTheme = 0;
    /// The lamps as they were built.
    std::vector<std::pair<Ref<Lamp>, Colour>> lamps;
    WebCall upload;
};

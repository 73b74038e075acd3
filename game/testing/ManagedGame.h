#pragma once

#include <functional>

#include "engine/content/Templates.h"
#include "engine/objects/Create.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/testing/WholeGame.h"

/// The whole game with its managers, but without a scene.
class ManagedGame : public WholeGame {
public:
    using Work = std::function<void(AppSettings&)>;

    /// Ends the run before, creates the managers and lets their first frame pass. `configure` comes first,
    /// and sets what another build would have, or what is saved.
    void Start(const Work& configure = {}) {
        Restart();
        Do([&] {
            const Ref<SceneObject> managers = Template("Managers");
            if (configure)
                configure(*managers->Get<AppSettings>());
            Create(*managers);
        });
        Step();
    }

    void With(const Work& work) {
        Do([&] { work(*AppSettings::instance); });
    }
};

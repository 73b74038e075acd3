/*
 * One routine lets the models below the object wear their own dress and a black one by turns, with
 * the originals kept in `worn` meanwhile. The list is made afresh each round, so models that have
 * come since are included.
 */
#include "game/gallery/battle/Silhouettes.h"

#include "engine/scenery/Model.h"

void Silhouettes::Describe(ClassOf<Silhouettes>& it) {
    it.Field("secondsInColour", &Silhouettes::secondsInColour);
    it.Field("secondsInBlack", &Silhouettes::secondsInBlack);
    it.Field("black", &Silhouettes::black);
}

Routine Silhouettes::Alternate() {
    while (true) {
        co_await Seconds(secondsInColour);
        std::vector<std::pair<Ref<Model>, Dress>> worn;
        for (const Ref<Model>& model : object.GetAllBelow<Model>()) {
            Dress& dress = *model;
            // The exchange keeps the old dress and puts on one in which only the material is set.
            worn.emplace_back(model, std::exchange(dress, {.material = black}));
        }
        co_await Seconds(secondsInBlack);
        // A model may have gone during the wait, hence the check before it is dressed again.
        for (const auto& [model, dress] : worn)
            if (model)
                static_cast<Dress&>(*model) = dress;
    }
}

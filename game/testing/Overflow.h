#pragma once

#include <string>
#include <vector>

#include "engine/panels/Canvas.h"
#include "engine/panels/Scroll.h"
#include "engine/panels/Text.h"
#include "game/testing/PretendLanguage.h"

/// The paths and texts of all that is shown below an object and doesn't fit: texts that are higher than their
/// box, and boxes that reach beyond the one they stand in.
inline std::vector<std::string> Overflowing(const SceneObject& root) {
    constexpr float Slack = 2;
    Panels::Current().Update();
    std::vector<std::string> found;
    for (const Ref<Box>& box : root.GetAllBelow<Box>()) {
        const Ref<Text> text = box->object.Get<Text>();
        const Vector2 room{box->Content().Size().x, box->foot > 0 ? box->foot : box->Content().Size().y};
        bool fits = !text || text->Wanted(room.x + Slack).y <= room.y + Slack;
        const bool mayReachOut = box->object.Get<Canvas>() || box->object.Parent()->Get<Scroll>();
        if (const Ref<Box> around = mayReachOut ? nullptr : box->object.Parent()->Get<Box>()) {
            const Vector3 middle = box->transform.LocalPosition();
            const Vector2 spare = (around->Extent() - box->Extent()) / 2;
            fits &= std::abs(middle.x) <= spare.x + Slack && std::abs(middle.y) <= spare.y + Slack;
        }
        if (!fits)
            found.push_back(box->object.Path() + (text ? ": " + text->Get() : ""));
    }
    return found;
}

/// The paths of all texts below an object that have too little room for one of their words.
inline std::vector<std::string> WithBrokenWords(const SceneObject& root) {
    Panels::Current().Update();
    std::vector<std::string> found;
    for (const Ref<Text>& text : root.GetAllBelow<Text>())
        if (const Ref<Box> box = text->object.Get<Box>(); box && text->BreaksWords(box->Content().Size().x))
            found.push_back(text->object.Path() + ": " + text->Get());
    return found;
}

/// Both; or, in the pretended language, what isn't translated.
inline std::vector<std::string> Misfits(const SceneObject& root) {
    if (PretendLanguage::IsSpoken())
        return PretendLanguage::Untranslated(root);
    std::vector<std::string> found = Overflowing(root), broken = WithBrokenWords(root);
    found.insert(found.end(), broken.begin(), broken.end());
    return found;
}

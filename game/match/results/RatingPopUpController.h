#pragma once

#include "engine/panels/Button.h"

/// Beside a `RewardPopUp`: takes what the player thinks of the map that was played, and asks no more. Whoever
/// wants to find that map again makes it a favourite.
class RatingPopUpController : public Component {
public:
    static void Describe(ClassOf<RatingPopUpController>& it) {
        it.Field("favourite", &RatingPopUpController::favourite);
        it.Method("Send", &RatingPopUpController::Send);
        it.Method("SetFavourite", &RatingPopUpController::SetFavourite);
    }

    /// A heart.
    Ref<Button> favourite;

    /// From 1 to 5.
    void Send(int stars);
    /// Or no longer, if it is one.
    void SetFavourite();

private:
    void OnEnabled() override { ShowFavourite(); }
    void ShowFavourite() const;
};

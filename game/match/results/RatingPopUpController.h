#pragma once

#include <string>
#include <vector>

#include "engine/panels/Button.h"
#include "game/online/maps/MapList.h"

/// Beside a `RewardPopUp`: takes what the player thinks of the map that was played, and asks no more. Whoever
/// wants to find that map again makes it a favourite.
class RatingPopUpController : public Component {
public:
    static void Describe(ClassOf<RatingPopUpController>& it) {
        it.Field("stars", &RatingPopUpController::stars);
        it.Field("sendBtn", &RatingPopUpController::sendBtn);
        it.Field("favourite", &RatingPopUpController::favourite);
        it.Method("Send", &RatingPopUpController::Send);
        it.Method("Later", &RatingPopUpController::Later);
        it.Method("SetFavourite", &RatingPopUpController::SetFavourite);
    }

    /// From one star to all of them; those up to the chosen one are lit.
    std::vector<Ref<Button>> stars;
    /// Unseen until some are chosen.
    Ref<Button> sendBtn;
    /// A heart.
    Ref<Button> favourite;

    /// Until they are sent, another number can be chosen. They are sent with the button, and also when the
    /// player simply leaves.
    void SetRating(int number);
    void Send();
    /// Forgets them, and asks again after the next match.
    void Later();
    /// Or no longer, if it is one.
    void SetFavourite();

private:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void ShowFavourite() const;
    Routine AskForAuthor(MapList asked);
    void ShowMap(const std::string& author) const;

    int score = 0;
    std::string mapId;
};

/*
 * Keeps a small panel in step with the match maker. Each Changed event leads to Show, which draws
 * a question, a waiting text or the last outcome from the match maker's state alone. The buttons
 * only pass the player's choice on and leave the panel as it is until the next Changed event.
 */
#include "game/online/opponents/MatchMakerPopUpController.h"

#include "game/foundation/language/LocalizationManager.h"
#include "game/online/opponents/MatchMakerController.h"
#include "game/online/service/Nick.h"

void MatchMakerPopUpController::Describe(ClassOf<MatchMakerPopUpController>& it) {
    it.Field("msgTxt", &MatchMakerPopUpController::msgTxt);
    it.Field("btnAccept", &MatchMakerPopUpController::btnAccept);
    it.Field("btnReject", &MatchMakerPopUpController::btnReject);
    it.Field("progress", &MatchMakerPopUpController::progress);
}

void MatchMakerPopUpController::OnCreated() {
    btnAccept->Pressed.Add(*this, &MatchMakerPopUpController::Accept);
    btnReject->Pressed.Add(*this, &MatchMakerPopUpController::Reject);
    MatchMakerController::instance->Changed.Add(*this, &MatchMakerPopUpController::Show);
    // Changed tells only of what comes later, so the present state is drawn once here.
    Show();
}

void MatchMakerPopUpController::OnFrame() {
    progress->SetValue(MatchMakerController::instance->ShareWaited());
}

void MatchMakerPopUpController::Show() {
    // A delay begun by an earlier outcome would otherwise close the panel in the midst of a new
    // search.
    CancelDelays(&MatchMakerPopUpController::DestroyThis);
    const MatchMakerController& maker = *MatchMakerController::instance;
    const bool isAsking = maker.currentState == MatchMakerController::State::JoinConfirmation;
    const bool isUnderWay = isAsking || maker.IsSearching();
    btnAccept->object.SetActive(isAsking);
    // During a plain search this button stays without the other one, and a press then calls the
    // search off.
    btnReject->object.SetActive(isUnderWay);
    progress->object.SetActive(isUnderWay);
    if (isAsking)
        return msgTxt->SetText(WithName("IS READY TO PLAY A PVP GAME", maker.Opponent()) +
                               MatchMakerController::PriceOfPlaying());
    if (isUnderWay)
        return msgTxt->SetText(LocalizationManager::GetText("CREATING THE GAME. PLEASE WAIT..."));
    // With nothing to ask, await or explain, the panel goes at once.
    if (maker.Outcome().empty())
        return object.Destroy();
    msgTxt->SetText(maker.Outcome());
    Delay(2, &MatchMakerPopUpController::DestroyThis);
}

void MatchMakerPopUpController::Accept() {
    MatchMakerController::instance->Accept();
}

void MatchMakerPopUpController::Reject() {
    MatchMakerController::instance->SendCancelRequest();
}

#include "game/vehicles_ai/unit_ai/MatchNews.h"

// TODO: once the hubs have their members
bool WavesHaveTarget() {
    return false;
}
void AskWavesForGoal(TalvecAISystem&) {}
void ReportSeenEnemy(ZelvorActor::ActorNameId) {}
void ReportKill(ZelvorActor&, int) {}
void ReportCapture(TalvecAISystem&, bool) {}

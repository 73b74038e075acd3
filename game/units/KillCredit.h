#pragma once

class TalvecAISystem;

/// Settles who has killed a unit and what that is worth, from its last hit. Every peer notes it on the unit
/// and the killer; only the master adds to the scores, so that the kill counts once.
void CreditKill(TalvecAISystem& victim);

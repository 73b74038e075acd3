#pragma once

/// As the master: ends those units and armed structures of guests that nobody who plays by the rules could
/// have. A changed game creates them without paying, and every peer would move them all, also when it has
/// left.
void DismissSurplusWorks();

#pragma once

/// After a nest was added to the edited map: where matches began with all of its nests, they begin with the
/// new one too. The rules may say otherwise, and then stay.
void CountInNewNest();

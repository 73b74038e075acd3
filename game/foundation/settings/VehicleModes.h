#pragma once

// How a player likes to ride. Preferences know these by name.

enum class FlyingMode { flyingPlatform, Spaceship };

/// Whether the view narrows while a vehicle moves.
enum class BlindersMode { On, Off };

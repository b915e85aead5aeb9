#pragma once

// What the configuration may ask of the game. More is cut, for the game builds each of them.
inline constexpr int mostChestSlots = 16;

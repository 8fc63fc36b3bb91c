// The two ways into the game. One of them is called once, before the first frame.
#pragma once

// As for a player: from the first scene.
void StartGame();
// For tools and tests: makes the services of the scene "InitSingleton" and initialises them in its order, at once.
void StartServices();

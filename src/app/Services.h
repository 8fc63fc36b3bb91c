// Makes the services of the scene "InitSingleton" and initialises them in its order. Called once, before the first
// frame.
#pragma once

void StartServices();

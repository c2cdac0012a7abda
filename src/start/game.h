// What the process sets up once: who speaks to whom, the local server, the first scene.
#pragma once

void startGame();

// The sounds of taps and harvests, read a few at a time so that the first ones don't wait.
#pragma once

void preloadGameEffect();  // once a run; the home city calls it

// Moments worth a pause: a new level, a new chapter, a forged piece. One after the other, each seen, none over another.
#pragma once
#include "ui/bases.h"

// `show` opens it when its turn comes, or gives null when there is nothing to celebrate any more. It is shown in rays
// of light and with a fanfare, unless it brings its own.
void celebrate(std::function<Popup*()> show, bool shines = true);
// For a question: not before all popups have closed, either.
void whenFree(std::function<Popup*()> ask);
bool isCelebrating();
void celebrateLevels();  // that the lord has risen by and whose rewards wait

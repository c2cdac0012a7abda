// The server's time with its part of a second, for what moves.
#pragma once

double exactTime();

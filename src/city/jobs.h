// Ends what the buildings do. Whoever asks for it, a tap on the building, its bar or a builder's hammer: the server is
// asked once, and the map follows its answer.
#pragma once

namespace jobs {
void finish(int site);   // building, upgrading or tearing down
void collect(int site);  // soldiers, traps, what the blacksmith has made
}

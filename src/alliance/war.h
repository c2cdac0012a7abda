// What the screens of the alliance's battles share.
#pragma once
#include "model/alliancewar.h"

class Image;
class Node;

void showHead(Image& picture, int image,
    const std::string& uid);                          // also the picture that he uploaded, once it is known
void showTarget(const Node& in, const March& march);  // fills Node_UnionWarTarget; its place leads there
std::string countdownText(const March& march, int64_t left);

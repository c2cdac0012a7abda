// Pictures that the client doesn't have itself.
#pragma once
#include "engine/image.h"

#include <functional>

// A player's head: the built-in one with that number, then the picture that he uploaded, if any.
void updateHead(Image& picture, int image, const std::string& url = {});

// "ui/limit_sendf.png", from the content server if the client lacks it. `shown` hears the name under which picture()
// has it then.
void updateImgFromCDN(Image& picture, const std::string& path, std::function<void(const std::string& name)> shown = {});

std::string castlePicture(int level);                  // on the world map
std::string flagPicture(const std::string& userflag);  // of a lord; empty where there is none

// How a castle looks in the city or on the world map: a name of config::castleSkins, "Node_Skin_H_dress.csb".
std::string castleSkinPicture(const std::string& file);
std::unique_ptr<Node> loadCastleSkin(const std::string& file);

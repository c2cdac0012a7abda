// Pictures from the net, kept in the writable folder.
#pragma once
#include "engine/image.h"
#include "engine/pixels.h"

#include <functional>
#include <string>

// The image shows the picture once it is there, if it still lives and was given no other meanwhile. `done` hears the
// name under which picture() has it then. When it can't be had, the image stays as it is, and nobody asks for it again
// within a minute. `tame`: in which form it is kept.
void remotePicture(const std::string& url, Image& image, std::function<void(const std::string& name)> done = {},
    std::string (*tame)(const std::string& bytes) = tamePicture);

void forgetRemotePicture(const std::string& url);  // it has changed there: fetched anew the next time

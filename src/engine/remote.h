// Pictures from the net, kept in the writable folder.
#pragma once
#include "engine/image.h"

#include <functional>
#include <string>

// The image shows the picture once it is there, if it still lives and was given no other meanwhile. `done` hears the
// name under which picture() has it then. When it can't be had, the image stays as it is, and nobody asks for it again
// within a minute.
void remotePicture(const std::string& url, Image& image, std::function<void(const std::string& name)> done = {});

void forgetRemotePicture(const std::string& url);  // it has changed there: fetched anew the next time

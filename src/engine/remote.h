// Pictures from the net, kept in the writable folder.
#pragma once
#include <functional>
#include <string_view>

#include "engine/image.h"

// Shows the picture at this address once it is there, if the image still lives; until then, and when it can't be
// had, the image stays as it was. `shown` gets the name under which picture() now knows it.
void remotePicture(std::string_view url, Image& image, std::function<void(const std::string& name)> shown = {});

void forgetRemotePicture(std::string_view url);  // fetched anew the next time

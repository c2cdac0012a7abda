// A timed event, as the server lists it.
#pragma once
#include "model/state.h"

struct EventEntry {
    int code = 0, name = 0, des1 = 0, des2 = 0;  // des1 and des2: lines of its row
    std::string des3, des4;                      // of its details: "id;id", and "id" or "type,id;type,id"
    std::string icon, iconbig;
    Seconds beginTime, endTime, prepareTime;  // prepareTime: how long before its begin it is listed
    int drop = 0, btnCode = 0;                // an item; what its button says
    FIELDS(code, name, des1, des2, des3, des4, icon, iconbig, beginTime, endTime, prepareTime, drop, btnCode)
};

// The entries of the event centre and of the benefits.
#pragma once
#include "model/state.h"

#include <functional>
#include <map>

struct Activity {               // an event that the server runs, or something that is always there
    int code = 0, name = 0;     // name: a text id
    std::string icon, iconbig;  // pictures: in the strip, at the head of its panel
    Seconds beginTime, endTime, closeTime;
    int cndes = 0;                      // text id of its rules
    std::string des4;                   // what it is: a text id, or two of which one holds
    std::map<int, int> taskInfo;        // steps by task: -1 to claim, -2 claimed
    int page = 0;                       // of its panel, to begin with
    std::function<void()> turned = {};  // it has begun, ended or come to its next stage
    FIELDS(code, name, icon, iconbig, beginTime, endTime, closeTime, cndes, des4, taskInfo)
};

// Of a reply to CS_GET_ACTIVITY_INFO: those that the player sees now.
std::vector<Activity> runningActivities(const Value& reply);
std::vector<Activity> permanentActivities();

// A turn that the server names as still to come: its clock is a little behind, so its answer is soon another one.
bool hasJustPassed(int64_t time);

// A lord on a card, as members and those who are invited are shown.
#pragma once
#include "engine/listview.h"
#include "model/alliance.h"
#include "ui/form.h"

class MemberCard : public FormNode {
public:
    MemberCard() : FormNode("layout/Node_UnionMember_Model.csb") {}
    void show(const Member& lord, bool isFigure, bool tellsState = true);  // the whole man, or his head
};

// Members under a heading that opens and closes them.
struct MemberGroup {
    std::string name, title, icon, count;
    bool& isOpen;
    std::vector<const Member*> lords;
};
using AddCard = std::function<void(Node& to, const Member& lord)>;
void addGroup(ListView& list, const MemberGroup& group, const AddCard& addCard, std::function<void()> changed);

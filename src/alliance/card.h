// A lord on a card, as members and those who are invited are shown.
#pragma once
#include "model/alliance.h"
#include "ui/form.h"

class MemberCard : public FormNode {
public:
    MemberCard() : FormNode("layout/Node_UnionMember_Model.csb") {}
    void show(const Member& lord, bool isFigure, bool tellsState = true);  // the whole man, or his head
};

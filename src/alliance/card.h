// Lists of lords, of members and of those who are invited: whose they are, their groups, their cards.
#pragma once
#include "engine/listview.h"
#include "model/alliance.h"
#include "ui/form.h"

class MemberCard : public FormNode {
public:
    MemberCard() : FormNode("layout/Node_UnionMember_Model.csb") {}
    void show(const Member& lord, bool isFigure, bool tellsState = true);  // the whole man, or his head
};

// The members of the player's alliance, or of the one with that record.
class Roster {
public:
    explicit Roster(const Value& other) : other(other) {}

    bool isOwn() const { return !other; }
    std::string titleOf(int rank) const;  // 5 the leader's
    const UnionMemberProxy& members() const { return isOwn() ? proxy::unionMemberProxy : strangers; }
    void load(Node* screen, std::function<void()> then);
    void open(const Member& lord, std::function<void()> changed) const;  // what can be done with him

private:
    const Value other;
    UnionMemberProxy strangers;
};

// Members under a heading that opens and closes them.
struct MemberGroup {
    std::string name, title, icon, count;
    bool& isOpen;
    std::vector<const Member*> lords;
};
using AddCard = std::function<void(Node& to, const Member& lord)>;
void addGroup(ListView& list, const MemberGroup& group, const AddCard& addCard, std::function<void()> changed);

// Experience, and the five kinds of books that bring more of it: to a hero, or to one of his skills.
#pragma once
#include "engine/timer.h"
#include "tables/war.h"
#include "ui/form.h"

class Books : public FormNode {
public:
    enum Of { Hero = 200061, Skill = 201402 };  // the first of their books
    struct Progress {
        int level = 1;
        int64_t exp = 0, need = 0;  // within the level; a need of 0: nothing is above it
        float percent() const { return need > 0 ? 100 * float(exp) / float(need) : 100; }
        std::string written() const;
    };
    // `read` gets one book, or all that the player has: {"200061": 3}
    Books(Of of, std::function<void(const Value& books, bool areAll)> read);

    void show(const Progress& progress);    // of somebody else
    void growTo(const Progress& progress);  // the bar moves there

private:
    void tell(int level);
    void count();
    Value held() const;

    const Of of;
    Progress shown;
    Timer growing;
};

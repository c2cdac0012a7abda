// A hero with his portrait, stars, name and level. Without a hero it says what belongs there.
#pragma once
#include "ui/form.h"

class HeroCard : public FormNode {
public:
    HeroCard(int code, int level);
    explicit HeroCard(const std::string& tip);

private:
    HeroCard();
};

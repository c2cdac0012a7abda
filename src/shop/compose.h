// Makes one item out of others that the player holds.
#pragma once
#include "ui/form.h"

class PopupCompose : public FormPopup {
public:
    PopupCompose(int code, std::function<void()> findMaterials);  // in place of composing while some lack

private:
    void addMaterial(int code, int64_t held, int64_t need);
    void compose(int64_t num);

    const int code;
};

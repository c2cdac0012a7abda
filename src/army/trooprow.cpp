#include "army/trooprow.h"

#include "engine/sound.h"
#include "tables/war.h"
#include "ui/format.h"

TroopRow::TroopRow(Troops inCity, bool byPercent)
    : FormNode("layout/TroopRow.csb"), inCity(inCity), count(find("count").add<CountChooser>()) {
    const ArmsRow& arms = config::tempArms[inCity.armsCode];
    find<Image>("img_troops").setPicture(TrainProxy::getArmsImage(inCity.armsCode).img);
    find<Image>("img_level").setPicture(fmt::format("ui/num_{}.png", arms.level));
    setTexts(*this, {{"txt_name", arms.name.id}, {"txt_total", "/ " + number_format(inCity.num)}});
    for (auto button : {"btn_sub", "btn_add"}) count.find<Button>(button).setPress({.sound = ""});
    count.setRange({.least = 0, .most = byPercent ? 100'00 : inCity.num, .isPercent = byPercent});
    count.onChange = [this](int64_t wanted) {
        if (wanted == shown || !onChange) return;
        const int64_t before = shown;
        onChange(wanted);
        if (shown != before) Audio::playEffect("sound43");
    };
}

void TroopRow::show(int64_t number, bool isAll) {
    shown = number;
    if (count.count() != number) count.setCount(number);
    find("txt_all").setVisible(isAll);
}

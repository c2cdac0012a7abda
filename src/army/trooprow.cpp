/*
 * Joins a count chooser to the number that the player really gets. His wish goes to onChange,
 * whose owner answers through show(), and the sound is heard only if the shown number has moved.
 */
#include "army/trooprow.h"

#include "engine/sound.h"
#include "tables/war.h"
#include "ui/format.h"

TroopRow::TroopRow(Troops inCity, bool byPercent)
    : FormNode("layout/TroopRow.csb"), inCity(inCity), byPercent(byPercent), count(find("count").add<CountChooser>()) {
    const ArmsRow& arms = config::tempArms[inCity.armsCode];
    find<Image>("img_troops").setPicture(TrainProxy::getArmsImage(inCity.armsCode).img);
    find<Image>("img_level").setPicture(fmt::format("ui/num_{}.png", arms.level));
    setTexts(*this, {{"txt_name", arms.name.id}});
    for (auto button : {"btn_sub", "btn_add"}) count.find<Button>(button).setPress({.sound = ""});
    setInCity(inCity.num);
    count.setCount(shown);
    count.onChange = [this](int64_t wanted) {
        // Also ends the echo of show(), which sets `shown` before it moves the chooser.
        if (wanted == shown || !onChange) return;
        const int64_t before = shown;
        onChange(wanted);
        if (shown != before) Audio::playEffect("sound43");
    };
}

void TroopRow::setInCity(int64_t num) {
    inCity.num = num;
    // Losses lower the number taken, arrivals don't raise it: 50 of 80 stay 50 at 100 but become
    // 30 at 30.
    shown = std::min(shown, num);
    setTexts(*this, {{"txt_total", "/ " + number_format(num)}});
    count.setRange({.least = 0, .most = byPercent ? 100'00 : num, .isPercent = byPercent});
}

void TroopRow::show(int64_t number, bool isAll) {
    shown = number;
    if (count.count() != number) count.setCount(number);
    find("txt_all").setVisible(isAll);
}

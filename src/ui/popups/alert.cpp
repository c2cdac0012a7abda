#include "ui/popups/alert.h"

#include "engine/button.h"
#include "model/state.h"
#include "model/system.h"
#include "tables/text.h"
#include "ui/doors/popups.h"
#include "ui/doors/shop.h"
#include "ui/form.h"
#include "ui/format.h"

namespace Alert {

namespace {
constexpr int OK = 101274, ON_TOP = 1'000'000, WISH_ITEM = 200031;

class Box : public FormPopup {
public:
    explicit Box(std::string_view layout, Do onCancel = {}, bool tellsCity = false)
        : FormPopup(layout, {.tellsCity = tellsCity}), cancelCallback(std::move(onCancel)) {
        if (this->layout.seek("btn_close")) closesOn("btn_close", {});
    }
    void closesOn(std::string_view button, Do then, const std::string& sound = "sound40") {
        setTaps(layout, {{button,
                            [this, then] {
                                remove();
                                if (then) then();
                            },
                            sound}});
    }
    void onExit() override {
        Popup::onExit();
        if (cancelCallback) cancelCallback();
    }

private:
    Do cancelCallback;
};

struct Question {
    std::string message, ok;
    Price price;
    std::string icon = {};
    int wishes = 0;
};

Box& ask(const Question& question, Do onOk, Do onCancel) {
    auto& box = showPopup<Box>(question.wishes ? "layout/Layer_Alert2_fu.csb" : "layout/Layer_Alert2.csb", onCancel);
    setTexts(box, {{"txt_info", question.message}, {"txt_ok", question.ok},
                      {"txt_price", question.price ? number_format(*question.price) : ""}});
    if (!question.price) {
        box.find("cost").remove();
        box.find<Button>("btn_ok").setPictures("ui/kit/button_green.png", "ui/kit/button_green_down.png", "");
    }
    if (!question.icon.empty()) box.find<Image>("img_price").setPicture(question.icon);
    box.closesOn("btn_ok", std::move(onOk), "");
    return box;
}
}  // namespace

void show(const std::string& message, Do onOk, Do onCancel, const std::string& ok, bool onTop) {
    auto box = std::make_unique<Box>("layout/Layer_Alert.csb", std::move(onCancel));
    setTexts(*box, {{"txt_info", message}, {"txt_ok", ok.empty() ? text(OK) : ok}});
    box->closesOn("btn_ok", std::move(onOk));
    showPopup(std::move(box), onTop ? ON_TOP : POPUP_Z);
}

void showTitled(const std::string& title, const std::string& message, Do onOk, Do onCancel, bool onTop) {
    auto box = std::make_unique<Box>("layout/Layer_Alert3.csb", std::move(onCancel));
    setTexts(*box, {{"txt_title", title}, {"txt_info", message}, {"txt_ok", OK}});
    box->closesOn("btn_ok", std::move(onOk));
    showPopup(std::move(box), onTop ? ON_TOP : POPUP_Z);
}

void show2(const std::string& message, const std::string& ok, Price gold, Do onOk, Do onCancel, int wishes) {
    auto& box = ask({message, ok, gold, {}, wishes}, std::move(onOk), std::move(onCancel));
    if (!wishes) return;
    setTexts(box, {{"txt_wishes", std::to_string(wishes)}});
    box.closesOn(
        "btn_wishes", [wishes] { cls::GoodsUseItem.show(WISH_ITEM, wishes, applyReply); }, "");
}

void show3(const std::string& message) {
    setTexts(showPopup<Box>("layout/Layer_Alert_Info.csb", Do(), true), {{"text_info", message}});
}

void show4(const std::string& message, int64_t seconds, int64_t gold, Do onOk, Do onCancel) {
    constexpr int64_t SECONDS_A_GOLD = 120;
    auto& box = ask({message, "", gold}, std::move(onOk), std::move(onCancel));
    auto tick = [&box, seconds, begin = runTime()] {
        int64_t left = seconds - 1 - std::lround(runTime() - begin);
        if (left < 0) return box.remove();
        setTexts(box, {{"txt_ok", SystemProxy::format(left)},
                          {"txt_price", std::to_string((left + SECONDS_A_GOLD - 1) / SECONDS_A_GOLD)}});
    };
    tick();
    every(&box, 1, tick);
}

void show5(
    const std::string& message, const std::string& ok, int64_t price, const std::string& icon, Do onOk, Do onCancel) {
    ask({message, ok, price, icon}, std::move(onOk), std::move(onCancel));
}

void show6(const std::string& message, Do onOk, Do onCancel) {
    auto& box = showPopup<Box>("layout/Layer_Alert_Hero.csb", onCancel);
    setTexts(box, {{"text_info", message}, {"text_ok", 173018}, {"text_cancel", 173017}});
    box.closesOn("btn_ok", std::move(onOk));
    box.closesOn("btn_cancel", std::move(onCancel));
}

void show8(const std::string& message, const std::string& ok, int64_t gold, bool disabled, Do onOk, Do onCancel) {
    auto& button = ask({message, ok, gold}, std::move(onOk), std::move(onCancel)).find<Button>("btn_ok");
    button.setEnabled(!disabled);
}

Popup& showWarning(const std::string& message, Do onConfirm, Do onCancel, const Label& title, const Label& confirm,
    const Label& cancel) {
    auto& box = showPopup<Box>("layout/Layer_Warning.csb", Do(), true);
    setTexts(box, {{"txt_title", title.value_or(text(105261))}, {"txt_info", message},
                      {"txt_confirm", confirm.value_or(text(105260))}, {"txt_cancel", cancel.value_or(text(108532))}});
    box.find("board").setVisible(!title || !title->empty());
    box.closesOn("btn_confirm", std::move(onConfirm));
    box.closesOn("btn_cancel", [&box, onCancel = std::move(onCancel)] {
        if (onCancel) onCancel();
        box.onExit();
    });
    return box;
}

namespace {
class NoGoldAlert : public Box {
public:
    explicit NoGoldAlert(Do onDone) : Box("layout/Layer_Alert_Nogold.csb"), onDone(std::move(onDone)) {
        setTexts(layout, {{"txt_info", 105447}, {"txt_buy", 105448}});
        setTaps(layout, {{"btn_buy",
                             [this] {
                                 wasInShop = true;
                                 cls::SceneShop.push();
                             },
                             ""},
                            {"btn_close", [this] { finish(); }, ""}});
    }
    void entered() override {
        if (wasInShop) after(this, 0, [this] { finish(); });
    }

private:
    void finish() {
        remove();
        if (onDone) onDone();
    }

    Do onDone;
    bool wasInShop = false;
};
}  // namespace

void showNoGold(Do onDone) { showPopup<NoGoldAlert>(std::move(onDone)); }

}  // namespace Alert

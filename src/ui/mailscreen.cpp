/*
 * Shows one mail and lets the player lock or delete it. Of the mail just the id is kept, and the
 * star, the lock and the deletion look it up again, since it may be gone by then. Locking and
 * deleting go through emailProxy, and the screen changes only after the reply; addText() and
 * addGifts() are there for subclasses to fill the list.
 */
#include "ui/mailscreen.h"

#include "engine/layout.h"
#include "model/system.h"
#include "ui/colors.h"
#include "ui/popups/alert.h"
#include "ui/popups/toast.h"

using proxy::emailProxy;

std::string wordsOf(const Value& words) {
    const int id = int(words.num());
    // Zero, or a number without a text, falls back to the words as they came.
    return id && hasText(id) ? text(id) : words.text();
}

MailScreen::MailScreen(const Mail& mail, const Words& title, const Words& subject)
    : Screen("layout/Layer_EmailInvite.csb", title), id(mail.id), list(layout.find<ListView>("list")) {
    setTexts(layout, {{"txt_subject", subject}, {"txt_sender", 103734},
                         {"txt_date", SystemProxy::formatDate(mail.recordTime)}, {"btn_delete", 108523}});
    setTaps(layout, {{"btn_delete", [this] { erase(); }}, {"btn_lock", [this] { lock(); }}});
    showLock();
}

void MailScreen::addText(const std::string& words) {
    if (!words.empty()) list.addRow<Text>(words, 22.f, COLOR_INK).setSize({WIDTH, 0});
}

void MailScreen::addGifts(const Items& gifts) {
    constexpr size_t ACROSS = 4;
    constexpr const char* FILE_NAME = "layout/Node_MailGifts.csb";
    Node& panel = list.addRow(Layout::loadPart(FILE_NAME, "gifts"));
    // Rows of four, the last one perhaps shorter: six gifts make 0 to 3 and 4 to 5.
    for (size_t i = 0; i < gifts.size(); i += ACROSS) {
        const auto end = gifts.begin() + long(std::min(i + ACROSS, gifts.size()));
        showItems(panel.add(Layout::loadPart(FILE_NAME, "cells")), {gifts.begin() + long(i), end}, true);
    }
}

void MailScreen::showLock() {
    const Mail* mail = emailProxy.getMail(id);
    layout.find<Image>("img_star")
        .setPicture(mail && mail->isLocked ? "common/shijie_star_all.png" : "common/shijie_star.png");
}

void MailScreen::lock() {
    emailProxy.toggleLock(id, {.screen = on(this, [this](const Value&) {
        const Mail* mail = emailProxy.getMail(id);
        // Read after the reply, so that toast and star tell the new state.
        Toast::show(text(mail && mail->isLocked ? 105575 : 105576));
        showLock();
    })});
}

void MailScreen::erase() {
    const Mail* mail = emailProxy.getMail(id);
    if (!mail) return director().pop();
    // A locked mail, or one with a gift, is refused before the question is asked.
    if (mail->isLocked) return Toast::show(text(105575));
    if (mail->hasGift()) return Toast::show(text(-7107));
    Alert::ask({.words = text(105570), .button = text(108523), .isGrave = true, .then = on(this, [this] {
                    emailProxy.remove({id}, {.screen = on(this, [this](const Value&) {
                        // Leaves only if emailProxy no longer has the mail.
                        if (!emailProxy.getMail(id)) director().pop();
                    })});
                })});
}

// What the player turns on and off: the server's notices to his phone; music, sounds, and what others see of him.
#include "engine/bars.h"
#include "engine/listview.h"
#include "engine/sound.h"
#include "link/request.h"
#include "model/notification.h"
#include "model/user.h"
#include "tables/lord.h"
#include "ui/doors/lord.h"
#include "ui/openers.h"
#include "ui/screen.h"

using proxy::notificationProxy, proxy::userProxy;

namespace {
constexpr const char* LAYOUT = "layout/Scene_Switches.csb";

// One switch as data: isOn reads the state that counts, and turn changes it and calls finished
// once the outcome is known. Switches that take effect at once may leave finished uncalled.
struct Switch {
    std::string name;
    Words title, words;
    std::string icon;
    std::function<bool()> isOn;  // what holds, also after a change that the server refuses
    std::function<void(bool on, std::function<void()> finished)> turn;
};

// Shows a change at once and asks afterwards: a tap sets the mark and calls turn, and finished
// sets the box and the mark again from isOn. So a refused change falls back to the old state.
class SwitchRow : public FormNode {
public:
    // Copies the functions it needs, as callers of add pass a temporary.
    explicit SwitchRow(const Switch& what) : FormNode(LAYOUT, "switch"), isOn(what.isOn) {
        setName(what.name);
        setTexts(*this, {{"txt_title", what.title}, {"txt_words", what.words}});
        find<Image>("img_icon").setPicture(what.icon);
        find<CheckBox>("btn_check").onChange = [this, turn = what.turn](bool on) {
            showMark(on);
            // The parameter hides the function of the same name, hence the colons.
            turn(on, ::on(this, [this] { refresh(); }));
        };
        refresh();
    }

private:
    void refresh() {
        find<CheckBox>("btn_check").setChecked(isOn());
        showMark(isOn());
    }
    void showMark(bool on) {
        find("img_off").setVisible(!on);
        find<Image>("img_icon").setGray(!on);
    }

    const std::function<bool()> isOn;
};

class SceneSwitches : public Screen {
protected:
    explicit SceneSwitches(int title) : Screen(LAYOUT, title) {}
    void add(const Switch& what) { layout.find<ListView>("list").addRow<SwitchRow>(what); }
};

class SceneNotification : public SceneSwitches {
public:
    SceneNotification() : SceneSwitches(101217) {
        static constexpr const char* ICONS[] = {"city", "mail", "alliance", "event", "gift"};
        // Icons go by position and start over after five: the sixth row has the city again.
        for (size_t i = 0; auto& row : config::tempNotification) addNotice(row, ICONS[i++ % std::size(ICONS)]);
    }

private:
    void addNotice(const NotificationRow& row, const std::string& icon) {
        add({.name = fmt::format("notice_{}", row.code),
            .title = int(row.title),
            .words = int(row.content),
            .icon = fmt::format("ui/kit/icon_{}.png", icon),
            .isOn = [code = row.code] { return notificationProxy.isOpen(code); },
            .turn =
                [code = row.code](bool on, std::function<void()> finished) {
                    // The row asks isOpen again when finished runs, so the reply has to be applied
                    // by then.
                    Request::send("Message_Notification", {{"notification", code}, {"isOpen", on ? 1 : 0}},
                        {.success = applyReply, .finished = std::move(finished)});
                }});
    }
};

class SceneOptions : public SceneSwitches {
public:
    SceneOptions() : SceneSwitches(6510010) {
        // Counts up from 6510005, so the words follow each title: SOUNDS is 6510007 and
        // SOUND_WORDS 6510008.
        enum { MUSIC = 6510005, MUSIC_WORDS, SOUNDS, SOUND_WORDS };
        // Music and sounds change without asking the server, so both drop finished: the mark set
        // by the tap already holds.
        add({.name = "music",
            .title = MUSIC,
            .words = MUSIC_WORDS,
            .icon = "ui/kit/icon_horn.png",
            .isOn = Audio::isMusicOn,
            .turn = [](bool on, auto) { turnMusic(on); }});
        add({.name = "sounds",
            .title = SOUNDS,
            .words = SOUND_WORDS,
            .icon = "ui/kit/icon_sound.png",
            .isOn = Audio::isEffectOn,
            .turn = [](bool on, auto) { Audio::setEffectOn(on); }});
        add({.name = "equipment",
            .title = 109242,
            .words = 109243,
            .icon = "ui/kit/icon_defence.png",
            .isOn = [] { return userProxy.isShowEquip == 1; },
            .turn = showEquipment});
    }

private:
    static void turnMusic(bool on) {
        Audio::setMusicOn(on);
        // Only turning on needs a tune started, that of the place he is in.
        if (on) Audio::playMusic(isInCity() ? "main" : "world", true);
    }
    static void showEquipment(bool on, std::function<void()> finished) {
        // isShowEquip changes only on success, so after a refusal the row reads the old value;
        // true counts as the 1 that isOn compares with.
        Request::send("CS_PLAYER_SETTING", {{"value", on ? 1 : 0}},
            {.success = [on](const Value&) { userProxy.isShowEquip = on; }, .finished = std::move(finished)});
    }
};
}  // namespace

static const bool opened = cls::SceneNotification.opens<SceneNotification>() && cls::SceneOptions.opens<SceneOptions>();

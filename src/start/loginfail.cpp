// The login has failed: the only way on is to try again.
#include "ui/doors/start.h"
#include "ui/form.h"

class LayerLoginFail : public FormPopup {
public:
    LayerLoginFail(const std::string& message, std::function<void()> retry)
        : FormPopup("layout/Layer_Login_Fail.csb", {.closesOnTap = false}) {
        setTexts(layout, {{"txt_info", message}, {"txt_ok", 101274}});
        if (message != text(101202)) layout.find("img_lost").remove();  // it has been reached, and refuses
        setTaps(layout, {{"btn_ok", [this, retry] {
                              if (retry) retry();
                              remove();
                          }}});
    }
    void onBack() override {}
};

static const bool opened = cls::LayerLoginFail.opens<LayerLoginFail>();

#include "city/cityview.h"
#include "model/user.h"
#include "tests/client.h"
#include "tests/localserver.h"
#include "ui/bases.h"

class CityMap : public testing::Test {
protected:
    struct Home : SceneBase {
        CityView& view = add<CityView>();
    };

    CityMap() { proxy::userProxy.setData(server.ask("User_Login")); }
    ~CityMap() override { resetState(); }
    void look(const std::string& picture) {
        if (const char* folder = std::getenv("PICTURES")) takeShot(std::string(folder) + "/" + picture + ".png");
    }

    Client client;
    LocalServer server;
};

TEST_F(CityMap, Stands) {
    Home& home = client.show<Home>();
    look("city");
    home.view.moveTo({0, 0}, 0.5f);
    client.wait();
    look("city_low");
}

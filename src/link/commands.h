// What goes through the push channel, by the numbers that client and game server know.
#pragma once

struct Push {
    enum Command {
        news = 10000,  // words for everybody

        // The channel itself
        bind = 10001,
        bound = 10002,
        heartbeat = 10005,
        heartbeatHeard = 10006,

        // What is said: to the server, and back to all who hear it
        toKingdom = 11003,
        inKingdom = 11004,
        toAlliance = 11005,
        inAlliance = 11006,
        toLord = 11007,
        letter = 11008,
        toMembers = 11009,
        toSubjects = 11011,
        onField = 18019,
        inAllianceOnField = 18020,

        // The world map
        setOut = 12001,  // to the server
        march = 12002,
        energy = 12004,
        castle = 12008,
        palace = 12009,
        mapObject = 12010,
        trebuchetShot = 12011,
        bossHurt = 12013,
        honorCities = 12201,
        raid = 17002,
        raidOver = 17004,
        fortress = 17006,
        allianceSite = 17010,

        // What is to do
        mission = 13002,
        mainMission = 13004,
        openingTask = 13006,
        achievement = 16002,
        dailyPoints = 18010,
        readyTasks = 18016,

        // His alliance
        helped = 14002,
        helpRequests = 14004,
        alliance = 14006,
        thrownOut = 14008,
        notAdmitted = 14010,
        admitted = 14012,

        // The lord himself
        mail = 15002,
        lordLevel = 18002,
        stocks = 18004,
        fire = 18006,
        bonuses = 18008,
        strength = 18012,  // soldiers, wounded and power
        coolingClock = 18014,
        bag = 20013,
        gift = 20014,
        castleSkin = 20020,

        // The shop
        offers = 18018,
        vipPackages = 18101,
        delivered = 19002,
        offersTime = 20011
    };
};

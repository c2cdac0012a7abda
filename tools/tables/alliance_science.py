#!/usr/bin/env python3
"""Writes res/config/tempAllianceScience.tsv: what the members of an alliance research together."""
from rows import write

POINTS = {1: 0, 2: 8, 3: 77, 4: 148, 5: 173}  # alliance technology level that opens a floor
TIMES = {1: 28800, 2: 57600, 3: 115200, 4: 230400, 5: 460800}  # seconds that a level takes

# code, floor, top level, stars a level, buff, value of level 1 and step, experience of a star and step,
# icon, name, description, effect
ROWS = [
    (250000, 1, 4, 3, 8102, 5, 5, 8000, 4000, 11, 115700, 115750, 102200),      # members
    (250100, 3, 4, 4, 8102, 5, 5, 80000, 40000, 11, 115701, 115750, 102200),
    (250200, 5, 6, 5, 8102, 5, 5, 80000, 40000, 11, 115702, 115750, 102200),
    (250300, 2, 20, 5, 8030, 0.5, 0.5, 32000, 16000, 2, 115703, 115751, 102205),  # attack
    (250400, 2, 20, 5, 8031, 0.5, 0.5, 32000, 16000, 3, 115704, 115752, 102205),
    (250500, 2, 20, 5, 8032, 0.5, 0.5, 32000, 16000, 4, 6300001, 6300002, 102205),
    (250600, 2, 20, 5, 8033, 0.5, 0.5, 32000, 16000, 5, 6300003, 6300004, 102205),
    (250700, 4, 20, 5, 8037, 0.5, 0.5, 64000, 32000, 6, 6300005, 6300006, 6300030),  # defense
    (250800, 4, 20, 5, 8038, 0.5, 0.5, 64000, 32000, 7, 6300007, 6300008, 6300030),
    (250900, 4, 20, 5, 8039, 0.5, 0.5, 64000, 32000, 8, 6300009, 6300010, 6300030),
    (251000, 4, 20, 5, 8040, 0.5, 0.5, 64000, 32000, 9, 6300011, 6300012, 6300030),
    (251100, 3, 20, 5, 8002, 1, 1, 48000, 24000, 12, 6300013, 6300014, 6300031),  # income
    (251200, 3, 20, 5, 8001, 1, 1, 48000, 24000, 13, 6300015, 6300016, 6300031),
    (251300, 3, 20, 5, 8006, 1, 1, 48000, 24000, 14, 6300017, 6300018, 6300031),
    (251400, 3, 20, 5, 8008, 1, 1, 48000, 24000, 15, 6300019, 6300020, 6300031),
    (251500, 5, 20, 5, 8036, 1, 1, 80000, 40000, 16, 6300021, 6300022, 6300032),  # march speed
    (253000, 1, 6, 3, 0, 5, 1, 8000, 4000, 10, 6300023, 6300024, 6300033),  # armies in a rally
    (253100, 1, 7, 3, 0, 4, 1, 8000, 4000, 1, 6300025, 6300026, 6300034),   # armies in a fortress
]

write("tempAllianceScience", "code floor points max_lv donate buff dom time icon name description destip".split(), [{
    "code": code, "floor": floor, "points": POINTS[floor], "max_lv": top, "donate": stars,
    "buff": ";".join(f"{buff},{value + step * n:g}" for n in range(top)),
    "dom": ",".join(str(star + more * n) for n in range(top)),
    "time": TIMES[floor],
    "icon": f"science_mil_a_{icon}", "name": name, "description": description, "destip": effect,
} for code, floor, top, stars, buff, value, step, star, more, icon, name, description, effect in ROWS])

// The doors of the lord's equipment.
#pragma once
#include "engine/value.h"
#include "ui/door.h"

struct EquipSetEffect;

namespace cls {

inline PopupDoor<> Layer_Workshop{"Layer_Workshop"};

// The lord's equipment. Pieces and crystals that he has go by their ids, others by their codes.
inline PopupDoor<> Layer_Equipment_Box{"Layer_Equipment_Box"};
inline PopupDoor<> Layer_Equipment_Select{"Layer_Equipment_Select"};
// 1 the sets, 2 to 7 the pieces of a part; the level of the sets to mark
inline PopupDoor<int, int> Layer_Equipment_Part{"Layer_Equipment_Part"};
inline PopupDoor<int> LayerEquipmentSet{"LayerEquipmentSet"};
inline PopupDoor<int> Layer_Equipment_Forge{"Layer_Equipment_Forge"};
inline PopupDoor<> Layer_Equipment_Steel{"Layer_Equipment_Steel"};
inline PopupDoor<int, int> Layer_Equipment_Get{"Layer_Equipment_Get"};           // an EquipSource; the kind of material
inline PopupDoor<Value, bool> Layer_Equipment_Detail{"Layer_Equipment_Detail"};  // {id}, or a record only to look at
inline PopupDoor<int64_t> Layer_Equipment_Wash{"Layer_Equipment_Wash"},
    Layer_Equipment_Analysis{"Layer_Equipment_Analysis"}, Layer_Equipment_Integrate{"Layer_Equipment_Integrate"};
inline PopupDoor<int> Layer_Equipment_Compose{"Layer_Equipment_Compose"};  // a material
inline PopupDoor<int64_t, int> Layer_Crystal_Add{"Layer_Crystal_Add"};     // a piece; its socket, from 0
inline PopupDoor<int64_t> Layer_CrystalUpgrade{"Layer_CrystalUpgrade"};
inline PopupDoor<> Layer_Crystal_Tu{"Layer_Crystal_Tu"};
inline PopupDoor<int> Layer_Head_Equip_Add{"Layer_Head_Equip_Add"};  // 1 weapon to 6 leggings
inline PopupDoor<std::vector<EquipSetEffect>> Layer_EquipmentSetEffect{"Layer_EquipmentSetEffect"};
inline PopupDoor<Value> Layer_Obtain{"Layer_Obtain"};  // a piece of equipment, just forged

}  // namespace cls

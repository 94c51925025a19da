#pragma once

#include "state/saved_value.h"

// Names for the elements of a save and of the system record. All other code uses these names
// instead of element numbers. Existing saves depend on the numbers: add new elements, but never
// move an existing one.
//
// A save consists of two arrays, `scr_hensu` and `scr_flg`. The system record, `sys_save`, is
// shared by all save slots. In the comments below, "default n" is the value in a new system record.
//
// Data tables and scripts refer to some elements by number, so the name may not appear anywhere
// else. A few elements aren't used at all any more.
//
// Some terms:
// - A field character is a character or object on the current map. Its number is its index there.
// - Each character has three outfits (sets of equipment), called styles 0 to 2.
// - The pair are two party members who can separate on some maps (field/actors/pair.h).
// - The script image is the memory with the scripts of the current map (`scr_data`).

namespace seirinki::saved {

// Numbers in a save: `scr_hensu`.

/// story counters 1–11, one for each part of the story, which rise in steps to about 150. The 30
/// story gates (`Gate` in party/story_points.h) test them to decide what is unlocked
inline constexpr SavedList story_progress = list(save16(1), 11);
/// the map's bloom effect, set by a script: 0 = the map's own, n = row n − 1 of the bloom table
inline constexpr SavedValue bloom_row = save16(15);
/// one bit for each tutorial chart 0–29 that has been shown
inline constexpr SavedList tutorials_seen = bits16(18, 2);
/// how much each of the characters 1–5 trusts character 0, from 0 to 100 (element 19 + character)
inline constexpr SavedList companion_trust = list(save16(20), 5);
/// script conditions always read 0 here, whatever is stored
inline constexpr SavedValue always_zero = save16(25);
/// not used
inline constexpr SavedValue settled_tint_colour = save32(26);
/// x position of the third vehicle, in pixels
inline constexpr SavedValue third_vehicle_x = save16(28);
/// y position of the third vehicle, in pixels
inline constexpr SavedValue third_vehicle_y = save16(30);
/// computed when a script condition reads it: 0 = the weapon bag has room for two or more weapons,
/// 2 = it has room for one, 1 = it is full. The stored value is never used
inline constexpr SavedValue weapon_bag_query = save16(37);
/// like weapon_bag_query, but for the armour bag
inline constexpr SavedValue armour_bag_query = save16(38);
/// a value for scripts, reset to 0 by every load and every new game
inline constexpr SavedValue temporary_script_value = save16(39);
/// values for scripts, reset to 0 whenever the party enters a map
inline constexpr SavedList map_visit_values = list(save16(45), 15);
/// progress of the quest chains of sub-quests 0–28; above 98 = finished
inline constexpr SavedList sub_quest_chain_progress = list(save16(60), 29);
/// progress of the daily sub-quest 29; its goal is 10
inline constexpr SavedValue daily_quest_progress = save16(89);
/// counter raised by scripts; the pending pop-up appears when it reaches pop_up_step
inline constexpr SavedValue pop_up_progress = save16(106);
/// 1 = the world map marks the temples to visit
inline constexpr SavedValue temple_markers_visible = save16(107);
/// progress of sub-quests 0–28; their goals range from 2 to 40
inline constexpr SavedList sub_quest_progress = list(save16(129), 29);
/// progress at the five temples (destinations 28, 29, 30, 27 and 20); the world map marks a temple
/// while its value is 0–9
inline constexpr SavedList temple_progress = list(save16(159), 5);
/// 10 or more: the party has freed the prisoners of エナジタワー. Row 24 of `storyHensuChkTbl`
/// tests this value, but nothing uses that row
inline constexpr SavedValue prisoner_rescue_progress = save16(195);
/// 1 or more: the world map marks sub-quest 14
inline constexpr SavedValue sub_quest_14_open = save16(196);
/// 1 or more: the world map marks sub-quest 15
inline constexpr SavedValue sub_quest_15_open = save16(197);
/// 1 = the guild exchange also offers its remaining goods, each of them once
inline constexpr SavedValue exchange_fully_stocked = save16(203);
/// 1 or more: the world map marks sub-quests 23–28, and the menu shows a second hint on how to
/// learn formations 16–18
inline constexpr SavedValue legend_quests_open = save16(205);
/// 144 on/off switches for scripts
inline constexpr SavedList story_flags = bits16(240, 9);
/// id + 1 of the quest that a message shows on the quest board, 0 = none
inline constexpr SavedValue displayed_quest = save16(249);
/// which of the rows 0–12 of shopkeepers' lines is used; reset to 0 when a map is loaded
inline constexpr SavedValue shopkeeper = save16(250);
/// what the common script has to run next: 0 = nothing, 1 = a common event, 2 = a character event,
/// 3 = the event for entering a map or finishing a sub-quest, 4 = an event of a particular
/// character, 5 = a scene that has waited for a condition (script/waiting_scenes.h)
inline constexpr SavedValue event_request = save16(251);
/// byte offset of the map's character table in the script image, 0 = none
inline constexpr SavedValue character_table_offset = save_u16(252);
/// byte offset at which the next search through the map's event kinds starts, 0 = the search has
/// reached the end
inline constexpr SavedValue event_kind_scan_offset = save_u16(253);
/// kind of the running event, 0 = none; see state/event_kinds.h
inline constexpr SavedValue event_kind = save16(254);
/// the player's last choice in a message: 0–5, or 9 = cancelled
inline constexpr SavedValue choice_answer = save16(255);
/// requested map change: 0 = none, 1 = title, 2 = reload, 3 = the screen stays black until a script
/// continues, 6 = warp, 7 = story cleared, 8 = becomes 3 in the next frame, 10 or 12 = ending; see
/// `map_request` in common/travel.h
inline constexpr SavedValue map_change_request = save16(257);
/// 1 while the field menu is open; messages then use their second window style
inline constexpr SavedValue field_menu_open = save16(258);
/// number of the guide's current advice, 0–124
inline constexpr SavedValue guide_step = save16(259);
/// worn shoes that change the number of random encounters: 254 = avoid encounters, 255 = attract
/// them (until the next load), other values = ordinary shoes; −1 in a new game
inline constexpr SavedValue encounter_shoes = save16(260);
/// field character that the player talked to or touched, 230 = none
inline constexpr SavedValue event_target = save16(261);
/// field character that triggered the event, 230 = the player
inline constexpr SavedValue event_initiator = save16(262);
/// a value that scripts request by writing a number here: 3 = a random number from 0 to
/// requested_random_max, 14 = the event parameter + 30,000, 2 = the number 2, others = 0. The
/// result is then stored here
inline constexpr SavedValue requested_value = save16(263);
/// why a field event starts: 1 = a floor plate was pressed by the party or released, 3 = an object
/// is on the plate, or a block was pushed to its goal
inline constexpr SavedValue event_reason = save16(264);
/// byte offset of the map's event kinds in the script image
inline constexpr SavedValue event_kind_table_offset = save_u16(266);
/// selected arena cup or trial level, 99 = none
inline constexpr SavedValue arena_cup = save16(269);
/// selected arena rank, 0–7; 0 in a trial
inline constexpr SavedValue arena_rank = save16(270);
/// music track for the next map: −1 = the map's own, 99 = silence
inline constexpr SavedValue music_request = save16(271);
/// balloon shown above the field characters with event numbers 1–99 (element 271 + number),
/// 0 = none. Balloon 3 above number n also marks sub-quest n − 1 on the world map
inline constexpr SavedList event_balloons = list(save16(272), 99);
/// 0 = the story has never been completed; otherwise, the list of save slots shows 1 or 2 clear
/// marks for this save. Any value but 0 unlocks the last two arena trials
inline constexpr SavedValue clear_count = save16(371);
/// computed when a script condition reads it: the character that the condition names if that
/// character is in the line-up, otherwise −1. The stored value is never used
inline constexpr SavedValue member_query = save16(403);
/// direction in which the player faces, 0–3; script conditions read the current direction instead
/// of the stored one
inline constexpr SavedValue player_facing = save16(404);
/// x position of the parked airship on the world map, in pixels
inline constexpr SavedValue airship_x = save16(405);
/// y position of the parked airship on the world map, in pixels
inline constexpr SavedValue airship_y = save16(406);
/// floor of the current place, shown with its name
inline constexpr SavedValue floor = save16(407);
/// any value but 0 makes the player run (once story counter 1 has reached 50)
inline constexpr SavedValue dash_on = save16(408);
/// 1 = a sub-quest is finished, but its closing event hasn't run yet
inline constexpr SavedValue sub_quest_closing_pending = save16(411);
/// x position of the player's marker on the world map, in pixels, −1 = none
inline constexpr SavedValue map_marker_x = save16(412);
/// y position of the player's marker on the world map, in pixels, −1 = none
inline constexpr SavedValue map_marker_y = save16(413);
/// x position of the moored ship on the world map, in pixels
inline constexpr SavedValue ship_x = save16(414);
/// y position of the moored ship on the world map, in pixels
inline constexpr SavedValue ship_y = save16(415);
/// energy elements (エナジエレメント), 0–9,999, the currency of guilds and arenas. Arena coins are
/// added to them
inline constexpr SavedValue energy_elements = save32(416);
/// any value but 0 disables warping from the list of destinations
inline constexpr SavedValue warp_locked = save16(418);
/// n > 0: the next condition that reads random_result first sets it to a random number from 0 to
/// n − 1
inline constexpr SavedValue random_range = save16(419);
/// world-map point to which the story leads next, −1 = none
inline constexpr SavedValue next_destination = save16(420);
/// number of the current place, 0–43, which selects its name and its row of the escape table;
/// 43 = airship cabin, 999 = no map script
inline constexpr SavedValue location = save16(421);
/// 0 = unlocked, 1 = no field menu and no automatic saves, 2 = the same, but only until the next
/// battle
inline constexpr SavedValue field_menu_locked = save16(422);
/// colour of the field tint, 0xRRGGBB
inline constexpr SavedValue tint_colour = save32(423);
/// x position of the player saved by the script command “SAVPOS”, in pixels
inline constexpr SavedValue stored_x = save16(426);
/// y position of the player saved by the script command “SAVPOS”, in pixels
inline constexpr SavedValue stored_y = save16(427);
/// direction of the player saved by the script command “SAVPOS”
inline constexpr SavedValue stored_facing = save16(428);
/// world-map point + 1, set by the last warp or by a script; nothing reads it
inline constexpr SavedValue escape_point = save16(429);
/// characters in the party, in order and without gaps, −1 = empty
inline constexpr SavedList line_up = list(save16(430), 6);
/// the automatic map event that was found last, 9,999 = none
inline constexpr SavedValue automatic_event = save16(436);
/// state of the feature that a script has requested: 0 = none, 2 = requested, 3 = running,
/// 1 = finished
inline constexpr SavedValue feature_request_state = save16(437);
/// the feature that an event has requested: 0, 2, 18, 19 = battle, 1 = shop, 5 = arena, 7 = the
/// last battle again, 8 = choice of a party member, 9 = the game's review page in the store,
/// 10 = purchase of random equipment (crafting draw), 11, 12 = magic statue, 13 = world map,
/// 14 = thaw room
inline constexpr SavedValue requested_feature = save16(438);
/// message of the automatic event: number + 10,000, or 9,999 = none. If a script writes here, a
/// command runs instead: 0 = end the event, 1 = start the event that is due, 2 = start the event in
/// automatic_event
inline constexpr SavedValue event_message = save16(439);
/// reset to 0 by treasure boxes, messages and map loads; otherwise unused
inline constexpr SavedValue box_message_mode = save16(440);
/// play time in milliseconds, at most 3,599,999,000
inline constexpr WideSavedValue play_time_ms = save64(441);
/// full hours of the saved play time, 0–999
inline constexpr SavedValue play_hours = save16(445);
/// seconds of the saved play time beyond the full hours, 0–3,599
inline constexpr SavedValue play_seconds = save16(446);
/// like always_zero: script conditions always read 0 here
inline constexpr SavedValue always_zero_2 = save16(447);
/// variant of the shop, selected by the script. If the party sells things: 1 = weapons and armour,
/// others = all other items. If the shop has seeds: 1 = for gold, others = for energy elements
inline constexpr SavedValue shop_variant = save16(448);
/// item that was last given or taken: category × 256 + number within the category
inline constexpr SavedValue last_item = save_u16(449);
/// random number that script conditions test; see random_range
inline constexpr SavedValue random_result = save16(450);
/// 1 = the screen shows two views of the field side by side
inline constexpr SavedValue split_view = save16(451);
/// field characters that the two views follow
inline constexpr SavedList view_characters = list(save16(452), 2);
/// message section that continues after a map change, 9,999 = none
inline constexpr SavedValue next_section = save16(454);
/// x position of the player, in pixels; used by loads and by event conditions
inline constexpr SavedValue player_x = save16(455);
/// y position of the player, in pixels; used by loads and by event conditions
inline constexpr SavedValue player_y = save16(456);
/// x position at which the player entered this map, in pixels
inline constexpr SavedValue player_start_x = save16(457);
/// y position at which the player entered this map, in pixels
inline constexpr SavedValue player_start_y = save16(458);
/// upper limit for the random number in requested_value
inline constexpr SavedValue requested_random_max = save16(459);
/// number of the current map: 0 = world map, 1–34 = other maps
inline constexpr SavedValue map = save16(460);
/// part of the current map, 0–3
inline constexpr SavedValue map_part = save16(461);
/// 0 = no shop is open, otherwise its kind: 1, 2, 7, 8, 11, 12 or 13
inline constexpr SavedValue shop_request = save16(462);
/// a value for scripts, reset to 0 when the party receives item 0
inline constexpr SavedValue value_until_item_0 = save16(463);
/// kind of the open shop: 0 = items, 1 = weapons, 2 = ornaments or guild exchange, 3 = tickets,
/// 4 = trade
inline constexpr SavedValue shop_kind = save16(464);
/// 1 while the player skips the text of an event; waits and moves then end immediately
inline constexpr SavedValue is_skipping_text = save16(465);
/// any value but 0 prevents the player from switching between the two leaders
inline constexpr SavedValue leader_switch_locked = save16(466);
/// byte offset of the map's event messages in the script image
inline constexpr SavedValue event_messages_offset = save_u16(467);
/// gold, 0–99,999,999
inline constexpr SavedValue gold = save32(469);
/// number of steps (0–4) during which no random encounter can start
inline constexpr SavedValue encounter_grace_steps = save16(471);
/// one bit for each world-map point 0–63 to which the party can warp
inline constexpr SavedList open_warp_points = bits16(473, 4);
/// direction in which the player faced after the last warp
inline constexpr SavedValue arrival_facing = save16(477);
/// enemy group of the next or current battle: 0–319, 300 = lure chain, 999 = practice, −1 = none
inline constexpr SavedValue monster_group = save16(478);
/// amount found in the last treasure box, for its message
inline constexpr SavedValue reward_amount = save16(479);
/// any value but 0 closes all treasure boxes once
inline constexpr SavedValue close_boxes_request = save16(480);
/// one bit for each opened treasure box 0–465
inline constexpr SavedList opened_box_flags = bits16(481, 30);
/// opened treasure boxes of map 32, from its box 8 on
inline constexpr SavedList opened_box_flags_map_32 = bits16(552, 1);
/// opened treasure boxes of map 25, from its box 8 on
inline constexpr SavedList opened_box_flags_map_25 = bits16(553, 1);
/// 1 = duplicate equipment from the crafting draw has been merged, which happens once per save,
/// after a load
inline constexpr SavedValue duplicate_gear_merged = save16(554);
/// current HP of each character, 0–99,999
inline constexpr SavedList hp = list32(555, 1276, 8);
/// maximum HP of each character: the part that comes from the level
inline constexpr SavedList base_max_hp = list32(563, 1284, 8);
/// current EP (MP) of each character, 0–9,999
inline constexpr SavedList ep = list(save16(571), 8);
/// maximum EP: the part that comes from the level
inline constexpr SavedList base_max_ep = list(save16(579), 8);
/// skill experience gained towards the next rank; row = element 0–5, column = character
inline constexpr SavedTable element_experience = table(save16(587), 6, 8);
/// strength (STR): the part that comes from the level
inline constexpr SavedList base_strength = list(save16(635), 8);
/// item id of each character's helm, −1 = none
inline constexpr SavedList equipped_helm = list(save16(643), 8);
/// vitality (VIT): the part that comes from the level
inline constexpr SavedList base_vitality = list(save16(651), 8);
/// mind (INT, MND): the part that comes from the level
inline constexpr SavedList base_mind = list(save16(659), 8);
/// agility (SPD, AGL): the part that comes from the level
inline constexpr SavedList base_agility = list(save16(667), 8);
/// item id of the weapon that each character is wearing, −1 = none
inline constexpr SavedList equipped_weapon = list(save16(675), 8);
/// item id of the armour that each character is wearing, −1 = none
inline constexpr SavedList equipped_armour = list(save16(683), 8);
/// item id of the first accessory that each character is wearing, −1 = none; the rings 256–289
/// unlock elements
inline constexpr SavedList equipped_accessory1 = list(save16(691), 8);
/// battle row of each character, 0–2; 0 = front
inline constexpr SavedList battle_row = list(save16(699), 8);
/// maximum HP: the part that comes from items and scripts
inline constexpr SavedList bonus_max_hp = list32(707, 1292, 8);
/// maximum EP: the part that comes from items and scripts
inline constexpr SavedList bonus_max_ep = list(save16(715), 8);
/// strength: the part that comes from items and scripts
inline constexpr SavedList bonus_strength = list(save16(723), 8);
/// vitality: the part that comes from items and scripts
inline constexpr SavedList bonus_vitality = list(save16(731), 8);
/// agility: the part that comes from items and scripts
inline constexpr SavedList bonus_agility = list(save16(739), 8);
/// mind: the part that comes from items and scripts
inline constexpr SavedList bonus_mind = list(save16(747), 8);
/// item id of the third accessory that each character is wearing, −1 = none
inline constexpr SavedList equipped_accessory3 = list(save16(755), 8);
/// one bit for each learned skill, with a row of 27 elements for each character 0–5
inline constexpr SavedTable learned_skills = bit_table(763, 6, 27);
/// maximum HP: the part that comes from equipment
inline constexpr SavedList gear_max_hp = list32(929, 1300, 8);
/// maximum EP: the part that comes from equipment
inline constexpr SavedList gear_max_ep = list(save16(937), 8);
/// level of each character − 1, 0–998
inline constexpr SavedList level_index = list(save16(945), 8);
/// experience that each character still needs to reach the next level
inline constexpr SavedList experience_needed = list(save32(953), 8);
/// story quest shown in the list of save slots, −1 = none; set when the player saves manually
inline constexpr SavedValue save_list_quest = save16(970);
/// 1 = the last scene has left the party where its next step starts another scene
inline constexpr SavedValue next_step_starts_scene = save16(971);
/// the ordinary skill that each character last used in battle
inline constexpr SavedList last_skill = list(save16(972), 8);
/// the break skill (125–160) that each character last used
inline constexpr SavedList last_break_skill = list(save16(980), 8);
/// break gauge (BP, ＳＰ) of each character, 0–42; 14 fill one bar, which is also the value in a
/// new game
inline constexpr SavedList break_gauge = list(save16(988), 8);
/// item id of the weapon in the outfit after the one that each character is wearing (style 1),
/// −1 = none
inline constexpr SavedList style1_weapon = list(save16(996), 8);
/// up to three elements (0–5) that each character has without a ring, −1 = none
inline constexpr SavedTable own_elements = table(save16(1004), 8, 3);
/// skill rank − 1 (0–98), row = element 0–5, column = character
inline constexpr SavedTable element_rank = table(save16(1028), 6, 8);
/// magic defence (MVIT, MDEF): the part that comes from the level
inline constexpr SavedList base_magic_defence = list(save16(1076), 8);
/// magic defence: the part that comes from items and scripts
inline constexpr SavedList bonus_magic_defence = list(save16(1084), 8);
/// magic defence: the part that comes from equipment
inline constexpr SavedList gear_magic_defence = list(save16(1092), 8);
/// always 0; copied into the list of save slots
inline constexpr SavedList unused_summary_value = list(save16(1100), 8);
/// strength: the part that comes from equipment
inline constexpr SavedList gear_strength = list(save16(1108), 8);
/// vitality: the part that comes from equipment
inline constexpr SavedList gear_vitality = list(save16(1116), 8);
/// agility: the part that comes from equipment
inline constexpr SavedList gear_agility = list(save16(1124), 8);
/// mind: the part that comes from equipment
inline constexpr SavedList gear_mind = list(save16(1132), 8);
/// attack of each character: the sum of all parts of strength, and the weapon
inline constexpr SavedList attack_total = list(save16(1140), 8);
/// defence of each character: the sum of all parts of vitality, and the armour
inline constexpr SavedList defence_total = list(save16(1148), 8);
/// the battle command that each character last used: 0 = attack, 1 and 2 = skills, 3 = item,
/// 5 = defend
inline constexpr SavedList last_command = list(save16(1156), 8);
/// the skill or item chosen with last_command
inline constexpr SavedList last_command_choice = list(save16(1164), 8);
/// selected battle formation, 0–20
inline constexpr SavedValue formation = save16(1172);
/// one bit for each learned formation; formations 0–3 are always available
inline constexpr SavedList learned_formations = bits16(1173, 4);
/// total gold spent, up to 99,999,999
inline constexpr SavedValue gold_spent = save32(1177);
/// total energy elements spent, up to 99,999,999
inline constexpr SavedValue energy_elements_spent = save32(1179);
/// highest number of hits on an enemy after the one that killed it, up to 9,999
inline constexpr SavedValue best_overkill = save16(1181);
/// most damage taken in a single action
inline constexpr WideSavedValue max_damage_taken = save48(1182);
/// not used; x, y and direction of the party on the world map before it entered the airship cabin
inline constexpr SavedList cabin_return = list(save16(1185), 3);
/// highest number of hits in a row, up to 9,999
inline constexpr SavedValue best_combo = save16(1213);
/// character in each of the six party slots (= battle columns), −1 = empty
inline constexpr SavedList party_slots = list(save16(1214), 6);
/// always −1
inline constexpr SavedList unused_party_slots = list(save16(1220), 2);
/// character that walks on the field, −1 = none
inline constexpr SavedValue leader = save16(1222);
/// leader saved by the script command “PSAV”
inline constexpr SavedValue stored_leader = save16(1223);
/// battle column 0–5 of each character
inline constexpr SavedList battle_column = list(save16(1225), 8);
/// formation saved by the script command “PSAV”
inline constexpr SavedValue stored_formation = save16(1233);
/// quest conditions of kind 14 test this value, but nothing in the game changes it
inline constexpr SavedValue quest_total = save32(1234);
/// enemy group of a chain of lured battles or arena battles
inline constexpr SavedValue chain_group = save16(1238);
/// highest level that a weapon has reached by synthesis. Used by the fifth achievement (11, 25, 50)
/// and by quest conditions of kind 10
inline constexpr SavedValue max_weapon_level = save16(1239);
/// large number that the text command %n8 inserts into messages; nothing sets it
inline constexpr WideSavedValue message_number = save48(1240);
/// the harmful floor tile on which the party last took damage, kept in the save; 0 = none
inline constexpr SavedValue damage_tile = save16(1243);
/// map cell x of damage_tile
inline constexpr SavedValue damage_tile_x = save16(1244);
/// map cell y of damage_tile
inline constexpr SavedValue damage_tile_y = save16(1245);
/// number of break skills used in battle
inline constexpr SavedValue break_skill_count = save32(1246);
/// number of the named place that the party last left or warped to, 0 = none; 1 in a new game.
/// Nothing reads it
inline constexpr SavedValue last_warp = save16(1248);
/// the script command “ENC_LOK” writes a number here, which has no effect
inline constexpr SavedValue encounter_lock = save16(1249);
/// the script command “TRE_LOK” writes a number here, which has no effect
inline constexpr SavedValue box_lock = save16(1250);
/// map whose automatic event is looked up when a script writes 9,998 to automatic_event. Screen
/// transitions with background 9 use the same value for something else: as their colour
inline constexpr SavedValue automatic_event_map = save16(1251);
/// not used; screen transitions with background 9 read automatic_event_map
inline constexpr SavedValue effect_colour = save16(1252);
/// distance that the party still has to walk until the next encounter period begins. There is at
/// most one random encounter in each period
inline constexpr SavedValue encounter_period = save16(1253);
/// result of the treasure radar: 10 = no boxes here, 20 = all opened, 30 = some left
inline constexpr SavedValue radar_result = save16(1254);
/// number of steps for which weaker enemies still stay away
inline constexpr SavedValue repel_steps = save16(1255);
/// requested field pop-up: 0 = an item's effect has ended, 3 = the pending pop-up
inline constexpr SavedValue pop_up_kind = save16(1256);
/// number of steps for which hidden passages are still visible
inline constexpr SavedValue passage_steps = save16(1257);
/// total number of steps walked
inline constexpr SavedValue steps_walked = save32(1258);
/// total number of enemies defeated
inline constexpr SavedValue enemies_defeated = save32(1260);
/// number of ordinary skills used in battle, plus healing skills used from the menu
inline constexpr SavedValue skill_count = save32(1262);
/// most damage dealt in a single action
inline constexpr WideSavedValue max_damage_dealt = save48(1264);
/// total number of treasure boxes opened, up to 9,999
inline constexpr SavedValue opened_box_count = save16(1267);
/// distance that the party still has to walk until the next random encounter: 0 = it is due,
/// −1 = it has already happened in this period
inline constexpr SavedValue encounter_countdown = save16(1268);
/// used when only every second encounter happens: 1 = the next one happens
inline constexpr SavedValue next_encounter_happens = save16(1269);
/// battles since the party last received a free enhancement item, 0–19
inline constexpr SavedValue battles_since_gift = save16(1270);
/// direction in which the player faces after a load
inline constexpr SavedValue player_start_facing = save16(1271);
/// x position at which the player arrived by warp, in pixels
inline constexpr SavedValue arrival_x = save16(1272);
/// y position at which the player arrived by warp, in pixels
inline constexpr SavedValue arrival_y = save16(1273);
/// the last visited place with a number from 1 to 12
inline constexpr SavedValue last_town = save16(1275);
/// item id of the weapon in the outfit before the one that each character is wearing (style 2),
/// −1 = none
inline constexpr SavedList style2_weapon = list(save16(1308), 8);
/// battle columns of characters 0–5, saved by the script command “PSAV”
inline constexpr SavedList stored_battle_columns = list(save16(1316), 6);
/// list tab of the last battle command; always 0
inline constexpr SavedList last_command_tab = list(save16(1324), 8);
/// number of enemies defeated by the character in each party slot 0–5
inline constexpr SavedList enemies_defeated_by_slot = list(save16(1332), 6);
/// not used; how often each kind 0–7 of doll, a monster that skills can summon, has been registered
inline constexpr SavedList doll_registrations = list(save16(1353), 8);
/// state of the checkboxes 0–6 that select many items at once for the pot (activities/energy_pot.h)
inline constexpr SavedList pot_checkboxes = list(save16(1361), 7);
/// skills with power code 720 become stronger with this value, but nothing in the game changes it
inline constexpr SavedValue power_counter = save16(1384);
/// one bit for each magic statue (lure area) 0–95 that has been used up. In its area, shoes that
/// avoid encounters (encounter_shoes = 254) then avoid all encounters instead of half
inline constexpr SavedList used_up_lure_areas = bits16(1398, 6);
/// 1 = the player has been told that the goal of this sub-quest (0–28) is reached
inline constexpr SavedList sub_quest_announced = list(save16(1406), 29);
/// item id of the fourth accessory that each character is wearing, −1 = none
inline constexpr SavedList equipped_accessory4 = list(save16(1478), 8);
/// item id of the fifth accessory that each character is wearing, −1 = none
inline constexpr SavedList equipped_accessory5 = list(save16(1486), 8);
/// number of entries in owned_items
inline constexpr SavedValue owned_item_count = save16(1498);
/// ids of the held items (0–65, 321–386), in the order in which the party first received them
inline constexpr SavedList owned_items = list(save16(1499), 325);
/// opened treasure boxes of map 27, from its box 8 on
inline constexpr SavedList opened_box_flags_map_27 = bits16(1841, 1);
/// opened treasure boxes of map 6, from its box 8 on
inline constexpr SavedList opened_box_flags_map_6 = bits16(1842, 1);
/// opened treasure boxes of map 21, from its box 8 on
inline constexpr SavedList opened_box_flags_map_21 = bits16(1843, 1);
/// opened treasure boxes of map 29, from its box 8 on
inline constexpr SavedList opened_box_flags_map_29 = bits16(1844, 1);
/// data id (in weapon_data) of the weapon that each character is wearing, 0 = none
inline constexpr SavedList equipped_weapon_data_id = list(save16(1849), 8);
/// data id (in weapon_data) of the weapon in the outfit after the one that each character
/// is wearing (style 1), 0 = none
inline constexpr SavedList style1_weapon_data_id = list(save16(1857), 8);
/// the weapons in the bag (positions 0–149): data id << 8 | (item id − 66), 0xFFFF = empty
inline constexpr SavedList weapon_bag = list(save_u16(1865), 150);
/// random weapons for sale, 3 in each of the 12 map shops (list positions 150–185): data id
/// << 8 | (item id − 66)
inline constexpr SavedTable weapon_shop_stock = table(save_u16(2015), 12, 3);
/// upgrades and other state of each single weapon, a row of 12 elements for each data id
/// 1–186 (1–150 = owned by the party, 151–186 = for sale)
inline constexpr SavedTable weapon_data = table(save16(2051), 186, 12);
/// number of steps for which the mini map still shows treasure boxes. The effect lasts for 200
/// cells, and the party needs several steps for each cell
inline constexpr SavedValue treasure_sight_steps = save16(4289);
/// pixels added to every x position on the world map; always 0
inline constexpr SavedValue world_offset_x = save16(4290);
/// pixels added to every y position on the world map; always 0
inline constexpr SavedValue world_offset_y = save16(4291);
/// data id (in weapon_data) of the weapon in the outfit before the one that each character
/// is wearing (style 2), 0 = none
inline constexpr SavedList style2_weapon_data_id = list(save16(4308), 8);
/// item id of the second accessory that each character is wearing, −1 = none
inline constexpr SavedList equipped_accessory2 = list(save16(4345), 8);
/// item id of the armour in the outfit after the one that each character is wearing (style 1),
/// −1 = none
inline constexpr SavedList style1_armour = list(save16(4353), 8);
/// item id of the armour in the outfit before the one that each character is wearing (style 2),
/// −1 = none
inline constexpr SavedList style2_armour = list(save16(4361), 8);
/// item id of the first accessory in the outfit after the one that each character is wearing (style
/// 1), −1 = none
inline constexpr SavedList style1_accessory1 = list(save16(4369), 8);
/// item id of the first accessory in the outfit before the one that each character is wearing
/// (style 2), −1 = none
inline constexpr SavedList style2_accessory1 = list(save16(4377), 8);
/// item id of the second accessory in the outfit after the one that each character is wearing
/// (style 1), −1 = none
inline constexpr SavedList style1_accessory2 = list(save16(4385), 8);
/// item id of the second accessory in the outfit before the one that each character is wearing
/// (style 2), −1 = none
inline constexpr SavedList style2_accessory2 = list(save16(4393), 8);
/// above 0 while plant timer 0–11 is running
inline constexpr SavedList plant_timer_on = list(save16(4449), 12);
/// year in which plant timer 0–11 started (corrected UTC), 0 = never
inline constexpr SavedList plant_start_year = list(save16(4485), 12);
/// month 1–12 in which plant timer 0–11 started (corrected UTC), 0 = never
inline constexpr SavedList plant_start_month = list(save16(4497), 12);
/// day 1–31 in which plant timer 0–11 started (corrected UTC), 0 = never
inline constexpr SavedList plant_start_day = list(save16(4509), 12);
/// hour 0–23 in which plant timer 0–11 started (corrected UTC), 0 = never
inline constexpr SavedList plant_start_hour = list(save16(4521), 12);
/// minute 0–59 in which plant timer 0–11 started (corrected UTC), 0 = never
inline constexpr SavedList plant_start_minute = list(save16(4533), 12);
/// second 0–59 in which plant timer 0–11 started (corrected UTC), 0 = never
inline constexpr SavedList plant_start_second = list(save16(4545), 12);
/// time in minutes that the plant of timer 0–11 needs to grow
inline constexpr SavedList plant_growing_minutes = list(save16(4558), 12);
/// x positions at which the characters 0 and 1 of the pair were left, in pixels
inline constexpr SavedList pair_x = list(save16(4575), 2);
/// y positions at which the characters 0 and 1 of the pair were left, in pixels
inline constexpr SavedList pair_y = list(save16(4577), 2);
/// not used; hit points on the field of line-up members 0 and 1
inline constexpr SavedList pair_hit_points = list(save16(4579), 2);
/// not used; base value for the damage of a fall of line-up members 0 and 1
inline constexpr SavedList pair_fall_damage_base = list(save16(4581), 2);
/// map on which each of the characters 0 and 1 is: (map & 63) × 4 + part of the map
inline constexpr SavedList pair_map = list(save16(4591), 2);
/// x positions at which the characters 0 and 1 were last placed on a map, in pixels
inline constexpr SavedList pair_entry_x = list(save16(4593), 2);
/// y positions at which the characters 0 and 1 were last placed on a map, in pixels
inline constexpr SavedList pair_entry_y = list(save16(4595), 2);
/// number of movable field objects whose positions are stored for this map, 0–20
inline constexpr SavedValue stored_object_count = save16(4597);
/// x position of each stored field object, in pixels
inline constexpr SavedList stored_object_x = list(save16(4601), 20);
/// y position of each stored field object, in pixels
inline constexpr SavedList stored_object_y = list(save16(4621), 20);
/// field character number of each stored object, 0 = unused entry
inline constexpr SavedList stored_object_character = list(save16(4641), 20);
/// image number of each stored object (only the low 10 bits)
inline constexpr SavedList stored_object_image = list(save16(4661), 20);
/// direction of each stored field object
inline constexpr SavedList stored_object_facing = list(save16(4681), 20);
/// flags for the player character: bit 1 = the pair is separated, bit 3 = a character is being
/// carried
inline constexpr SavedList player_action_status = bits16(4728, 1);
/// field character that the player controls; always 0
inline constexpr SavedValue pair_leader = save16(4729);
/// not used; whether the pair is reunited when a character returns from a fall
inline constexpr SavedValue pair_rejoin_after_fall = save16(4730);
/// field character that the party is carrying, 0 = none
inline constexpr SavedValue carried_character = save16(4731);
/// opacity of the white fog over the map, in percent
inline constexpr SavedValue white_fog_opacity = save16(4732);
/// wave effect over the map: colour + 1 (0 = off), blend mode, speed and width
inline constexpr SavedList wave_fog = list(save16(4733), 4);
/// play time at which the item that raises drop rates was used: hours
inline constexpr SavedValue drop_boost_hours = save16(4751);
/// play time at which the item that raises drop rates was used: minutes, 0–59
inline constexpr SavedValue drop_boost_minutes = save16(4752);
/// play time at which the item that raises drop rates was used: seconds, 0–59
inline constexpr SavedValue drop_boost_seconds = save16(4753);
/// 1 while the item that raises drop rates is active (one hour of play time)
inline constexpr SavedValue drop_boost_on = save16(4754);
/// not used; whether each of the random general goods has been sold
inline constexpr SavedList general_goods_sold = list(save16(4791), 6);
/// random number generator of the thaw room (activities/thaw_room.h): first word of its state (all
/// four words 0 = not used yet)
inline constexpr WideSavedValue thaw_random_x = save64(4797);
/// random number generator of the thaw room: second word of its state
inline constexpr WideSavedValue thaw_random_y = save64(4801);
/// random number generator of the thaw room: third word of its state
inline constexpr WideSavedValue thaw_random_z = save64(4805);
/// random number generator of the thaw room: fourth word of its state
inline constexpr WideSavedValue thaw_random_w = save64(4809);
/// row that is selected when the monster book opens
inline constexpr SavedValue monster_book_row = save16(4813);
/// item that was last used in battle
inline constexpr SavedValue battle_item = save16(4814);
/// frames since steps_walked last rose; it rises in every frame on a ship or airship, and every 10
/// frames on foot
inline constexpr SavedValue frames_since_counted_step = save16(4815);
/// 1 = daily quest 0–2 has been accepted
inline constexpr SavedList daily_quest_accepted = list(save16(4816), 3);
/// not used; selected tab of the battle item list
inline constexpr SavedValue battle_item_tab = save16(4819);
/// 1 = the one-time exchange goods 373 and 374 (formations 19 and 20) have been bought
inline constexpr SavedList exchange_once_sold = list(save16(4820), 2);
/// 1 = the one-time premium goods 283 and 284 have been bought
inline constexpr SavedList premium_once_sold = list(save16(4822), 2);
/// habitat of the monsters that each daily quest is about, as a position in the monster book,
/// 0 = none
inline constexpr SavedList daily_quest_habitats = list(save16(4824), 3);
/// `day_count` + 1 on the day when the daily quests were chosen
inline constexpr SavedValue daily_quest_day = save16(4827);
/// party member who waits while the pair is separated
inline constexpr SavedValue pair_waiting_member = save16(4830);
/// above 0: the player slides at double speed. It also makes one-way gates work for a party that
/// rides a vehicle: they block warps from some directions
inline constexpr SavedValue slide_fast = save16(4834);
/// not used; directions in which the pair last entered a map: bits 0–7 = character 0, bits
/// 8–15 = character 1
inline constexpr SavedValue pair_entry_facing = save_u16(4835);
/// not used; nine countdowns for each of the first two characters in the line-up (row = countdown,
/// column = character)
inline constexpr SavedTable pair_counters = table(save16(4836), 9, 2);
/// auto-battle tactics of each character: 0 = balanced, 1 = attack (new game), 2 = support,
/// 3 = save EP, 4 = custom
inline constexpr SavedList tactics_type = list(save16(4868), 6);
/// custom auto-battle tactics: how likely each kind of action is, from 0 = most likely to
/// 3 = never; row = kind of action 0–5, column = character
inline constexpr SavedTable custom_tactics = table(save16(4874), 6, 6);
/// ids of the items that the next thaws produce, in this order
inline constexpr SavedList thaw_items = list(save16(4910), 84);
/// not used; x, y, and direction + 256 × speed of each moving floor
inline constexpr SavedTable moving_floor_state = table(save16(4994), 16, 3);
/// experience of each character in each tier of break skills, 0–9,999; row = tier 0–2,
/// column = character. Using a break skill of any tier adds 1 to 3 to all tiers that the character
/// is learning
inline constexpr SavedTable break_skill_experience = table(save16(5054), 3, 8);
/// the highest level of each break-skill tier whose reward the character has received, 0–9;
/// row = tier 0–2, column = character
inline constexpr SavedTable break_skill_level = table(save16(5078), 3, 8);
/// battles won by each character towards learning its own formations, 0–50
inline constexpr SavedList formation_battles = list(save16(5102), 8);
/// strength: the part that comes from passive skills
inline constexpr SavedList passive_strength = list(save16(5110), 8);
/// vitality: the part that comes from passive skills
inline constexpr SavedList passive_vitality = list(save16(5118), 8);
/// agility: the part that comes from passive skills
inline constexpr SavedList passive_agility = list(save16(5126), 8);
/// mind: the part that comes from passive skills
inline constexpr SavedList passive_mind = list(save16(5134), 8);
/// magic defence: the part that comes from passive skills
inline constexpr SavedList passive_magic_defence = list(save16(5142), 8);
/// not used; reset to 0 when the party is defeated
inline constexpr SavedValue auto_battle = save16(5163);
/// which of the random armour for sale has been sold: one bit for each piece, one element for each
/// of the 12 map shops
inline constexpr SavedTable armour_shop_sold = bit_table(5301, 12, 1);
/// difficulty of the last regular battle that the party won, 0–3; determines the treasure bonus
inline constexpr SavedValue last_victory_difficulty = save16(5323);
/// number of battles won; restarts at 0 after 10,000
inline constexpr SavedValue battles_won = save16(5324);
/// how often each item 0–320 was used, or worn during a battle, 0–9,999 (element 5450 + item id)
inline constexpr SavedList item_uses = list(save16(5450), 321);
/// byte offset in the script image of the messages that all maps share. A jump to another message
/// searches these last
inline constexpr SavedValue shared_messages_offset = save_u16(5800);
/// which of the random weapons for sale have been sold: one bit for each weapon, one element for
/// each of the 12 map shops
inline constexpr SavedTable weapon_shop_sold = bit_table(5803, 12, 1);
/// computed when a script condition reads it: the number of party members. The stored value is
/// never used
inline constexpr SavedValue party_size_query = save16(5820);
/// selects the first character of script_party_order: 0 = the first character in the line-up,
/// 99 = character 0 (this value isn't stored), others = a field character number
inline constexpr SavedValue script_party_leader = save16(5821);
/// characters 0–5 in the order in which scripts address them: first the leader (number 254 or 256
/// in scripts), then the numbers 253, 252, 251 and 250; 99 = none
inline constexpr SavedList script_party_order = list(save16(5822), 6);
/// field character number of each story character 0–7 on the current map
inline constexpr SavedList story_field_characters = list(save16(5828), 8);
/// x position that a script has recorded for each story character 0–7, in pixels; if x and y are
/// both 0, nothing is recorded
inline constexpr SavedList recorded_x = list(save16(5836), 8);
/// y position recorded for each story character 0–7, in pixels
inline constexpr SavedList recorded_y = list(save16(5844), 8);
/// direction (0–3) recorded for each story character 0–7
inline constexpr SavedList recorded_facing = list(save16(5852), 8);
/// like story_field_characters, for story character 8 (script character 246)
inline constexpr SavedValue story_field_character_8 = save16(5865);
/// like recorded_x, for story character 8
inline constexpr SavedValue recorded_x_8 = save16(5866);
/// like recorded_y, for story character 8
inline constexpr SavedValue recorded_y_8 = save16(5867);
/// like recorded_facing, for story character 8
inline constexpr SavedValue recorded_facing_8 = save16(5868);
/// name number of the next speaker, taken from a %N command within 100 bytes after the end of a
/// message page
inline constexpr SavedValue next_speaker = save16(5870);
/// writing 1 or 2 queues that story notice; the value isn't stored
inline constexpr SavedValue story_notice_request = save16(5874);
/// writing n ≥ 1 announces new goods in shop n; the value isn't stored
inline constexpr SavedValue shop_goods_notice_request = save16(5875);
/// writing 1 or more announces that the exchange in the arena has opened; the value isn't stored
inline constexpr SavedValue exchange_goods_notice_request = save16(5876);
/// state of each answer in a choice: 0 = available, 1 = greyed out, 2 = was greyed out in a choice
/// that has been made (back to 0 when the page is cleared)
inline constexpr SavedList choice_states = list(save16(5882), 8);
/// any value but 0: when a script turns a character round, the character first faces sideways;
/// reset to 1 when a map is loaded
inline constexpr SavedValue turns_round_sideways = save16(5890);
/// number of frames for which a character faces sideways while it turns round; reset to 3 when a
/// map is loaded
inline constexpr SavedValue about_turn_frames = save16(5891);
/// story level that decides which goods the next shop offers
inline constexpr SavedValue shop_level = save16(5892);
/// x position of the view, recorded together with story character 0, in pixels
inline constexpr SavedValue recorded_view_x = save16(5893);
/// y position of the view, recorded together with story character 0, in pixels
inline constexpr SavedValue recorded_view_y = save16(5894);
/// facial expression for the next named speaker, used once: eyes × 100 + mouth + 10,000 × what the
/// character wears over the portrait; −1 = none
inline constexpr SavedValue next_expression = save16(5896);
/// result of the last visit to a quest board or shop. Quest board: 1 = reward taken, 2 = reward
/// left there. Shop: 1 = something bought, 2 = equipment sold, 3 = other items sold
inline constexpr SavedValue visit_result = save16(5897);
/// number of engine passes to run without drawing when a message call returns (%Z(0)); reset to 0
/// afterwards
inline constexpr SavedValue undrawn_frames_on_return = save16(5996);
/// level on which the player walks where paths cross above each other, 0 = none
inline constexpr SavedValue crossing_level = save16(5997);
/// writing n makes the engine run at least n passes before it draws the next frame (not_flip_cnt);
/// the value isn't stored
inline constexpr SavedValue undrawn_frames_command = save16(5999);
/// data id (in armour_data) of the armour that each character is wearing, 0 = none
inline constexpr SavedList equipped_armour_data_id = list(save16(6000), 6);
/// data id (in armour_data) of the armour in the outfit after the one that each character
/// is wearing (style 1), 0 = none
inline constexpr SavedList style1_armour_data_id = list(save16(6006), 6);
/// data id (in armour_data) of the armour in the outfit before the one that each character
/// is wearing (style 2), 0 = none
inline constexpr SavedList style2_armour_data_id = list(save16(6012), 6);
/// data id (in armour_data) of each character's helm, 0 = none
inline constexpr SavedList equipped_helm_data_id = list(save16(6018), 6);
/// the armour in the bag (positions 0–149): data id << 8 | (item id − 197), 0xFFFF = empty
inline constexpr SavedList armour_bag = list(save_u16(6024), 150);
/// random armour for sale, 3 pieces in each of the 12 map shops (list positions 150–185): data id
/// << 8 | (item id − 197)
inline constexpr SavedTable armour_shop_stock = table(save_u16(6174), 12, 3);
/// upgrades and other state of each single piece of armour, a row of 12 elements for each data id
/// 1–182 (1–150 = owned by the party, 151 and up = for sale); armour_stock_data has the
/// ids 183–186
inline constexpr SavedTable armour_data = table(save16(6210), 182, 12);
/// how often each prize 0–54 of the crafting draw has been drawn since the box was last refilled
inline constexpr SavedList drawn_prize_counts = list(save16(8400), 55);
/// how often the reward of each mission 0–39 has been taken, 0–9,999
inline constexpr SavedList mission_clears = list(save16(8600), 40);
/// progress of each mission 0–39 towards its target
inline constexpr SavedList mission_progress = list(save16(8720), 40);
/// one bit for each free reward 0–99 of the battle pass that has been taken
inline constexpr SavedList free_pass_rewards_taken = bits16(8840, 7);
/// one bit for each premium reward 0–99 of the battle pass that has been taken
inline constexpr SavedList premium_pass_rewards_taken = bits16(8847, 7);
/// battle pass points, 0–10,000; the level is points / 100
inline constexpr SavedValue battle_pass_points = save16(8854);
/// grid cell (row × 6 + column, 0–17) of each character in each formation 0–20; element 8855 + 6 ×
/// formation + character
inline constexpr SavedTable formation_cells = table(save16(8855), 21, 6);
/// how often each character has used each skill 0–124, 0–9,999; element 9000 + 125 × character +
/// skill
inline constexpr SavedTable skill_uses = table(save16(9000), 6, 125);
/// number + 1 of the rail on which the player is riding, 0 = none
inline constexpr SavedValue rail_id = save16(9910);
/// not used; the player's speed when the ride on the rail began
inline constexpr SavedValue rail_speed = save16(9911);
/// the player's progress along the rail, from 0 to 10,000
inline constexpr SavedValue rail_progress = save16(9912);
/// encounter rate selected at the magic statue of each lure area 0–39: 0 = none, 1 = half,
/// 2 = normal (new game), 3 = double, 4 = triple
inline constexpr SavedList lure_encounter_rate = list(save16(9920), 40);
/// writing 1 lets scripts change protected values until the message ends or the next map is loaded;
/// the value itself isn't stored
inline constexpr SavedValue allow_protected_writes = save16(9999);
/// gauge of the magic statue of each lure area 0–39; at 100 the player can select all five
/// encounter rates. 50 in a new game
inline constexpr SavedList lure_gauge = list(save16(10000), 40);
/// how often each break skill 125–160 has been used by any character, 0–9,999; scripts address it
/// as element 9125 + skill
inline constexpr SavedList break_skill_uses = list(save16(10040), 36);
/// kind of skill that each character last used in battle: 0 = ordinary, 1 = break skill
inline constexpr SavedList last_skill_kind = list(save16(10076), 8);
/// points left over in the pot from earlier conversions, 0–99
inline constexpr SavedValue pot_points = save16(10084);
/// gear data 183–186, for which armour_data has no room
inline constexpr SavedTable armour_stock_data = table(save16(10085), 4, 12);
/// names that the player has given the party members, one letter per element; 0 ends a name. An
/// empty name means that the character keeps its default name
inline constexpr SavedTable custom_party_names = table(save16(10140), 6, 5);

// Flags and small numbers in a save: `scr_flg`.

/// reset to 0 whenever a map is loaded; otherwise unused
inline constexpr SavedValue script_scratch = save_byte(0);
/// result of the last time a script checked or removed an item: 0 = no, 1 = yes
inline constexpr SavedValue item_check_result = save_byte(1);
/// details about the last item check or treasure box: 0 = the party has none, 1 = there is room or
/// the item was taken, 2 = no room, 3 = the box was empty
inline constexpr SavedValue item_status = save_byte(2);
/// kind of reward in the last treasure box. If a script sets 99 before it opens the box, it only
/// looks inside
inline constexpr SavedValue box_reward_kind = save_byte(3);
/// bit c + 1 is set while field character c (0 or 1) stands on a floor switch
inline constexpr SavedList switch_pressed = bits8(6, 1);
/// three sets of flags for the current map; scripts test and change the bit whose number is
/// leader_flag_bit
inline constexpr SavedList map_flags = bits8(7, 3);
/// the bit of switch_pressed and map_flags that scripts read: 1 or 2 if the leader is field
/// character 0 or 1; also 2 after a pushed block has reached its goal
inline constexpr SavedValue leader_flag_bit = save_byte(10);
/// 0 = the view follows the leader, 1 = a script controls the view
inline constexpr SavedValue script_controls_view = save_byte(13);
/// 1 = saving isn't allowed here
inline constexpr SavedValue no_save_area = save_byte(15);
/// not used; 1 = after a direction is pressed once, the leader slides on until something blocks the
/// path
inline constexpr SavedValue slide_walk = save_byte(16);
/// copy of party_slots, saved by the script command “PSAV”
inline constexpr SavedList stored_party_slots = list(save_byte(19), 6);
/// not used
inline constexpr SavedValue shop_script_flag = save_byte(26);
/// 1 = the next warp from a message goes to stored_x, stored_y and stored_facing; reset by that
/// warp
inline constexpr SavedValue warp_to_stored_position = save_byte(27);
/// number of steps since the party left the last encounter area; stops rising above 15. 16 after a
/// warp, 0 inside an area
inline constexpr SavedValue steps_outside_areas = save_byte(28);
/// direction of the third vehicle: 0 = right, 1 = up, 2 = left, 3 = down
inline constexpr SavedValue third_vehicle_facing = save_byte(31);
/// reset to 0 whenever the script interpreter stops for this frame
inline constexpr SavedValue script_loop_flag = save_byte(35);
/// 1 while an event is running and the player can't move
inline constexpr SavedValue event_running = save_byte(36);
/// vehicle of the party: 0 = on foot, 1 = ship, 2 and 3 = airship, 4 = moored ship
inline constexpr SavedValue vehicle_state = save_byte(37);
/// 1 after a defeat, or if a character that the party chased has escaped; 0 after a victory or when
/// the battle is retried
inline constexpr SavedValue battle_lost = save_byte(38);
/// direction of the parked ship: 0 = right, 1 = up, 2 = left, 3 = down
inline constexpr SavedValue ship_facing = save_byte(39);
/// direction of the parked airship: 0 = right, 1 = up, 2 = left, 3 = down
inline constexpr SavedValue airship_facing = save_byte(40);
/// copy of line_up, saved by the script command “PSAV”
inline constexpr SavedList stored_line_up = list(save_byte(41), 6);
/// copy of battle_row for the characters 0–5, saved by the script command “PSAV”
inline constexpr SavedList stored_battle_rows = list(save_byte(47), 6);
/// kind of warp: 0 = none, 1 = escape requested, 2 and 3 = on arrival, the picture opens from the
/// middle of the screen, 4 = the same or, if the party stays on the map, a fade from black
inline constexpr SavedValue warp_kind = save_byte(53);
/// 1 = the ship is on the world map
inline constexpr SavedValue ship_parked = save_byte(54);
/// 1 = the running event (kind 4) is a message event; reset when the message ends
inline constexpr SavedValue message_event = save_byte(55);
/// full-screen tint: 0 = off, others = blend mode + 1
inline constexpr SavedValue tint_mode = save_byte(56);
/// 1 = the airship is on the world map
inline constexpr SavedValue airship_parked = save_byte(58);
/// colour that fills the screen: 0 = none; over everything: 1 = black, 3 = white; behind the
/// message window: 2 = black, 4 = white; from the top down to the message window: 5 = black,
/// 6 = white
inline constexpr SavedValue screen_fill = save_byte(59);
/// colour that covers the screen when the party enters the next map: 0 = none, 1 = black,
/// others = white
inline constexpr SavedValue map_entry_fill = save_byte(60);
/// 1 = the party next arrives on the world map in the airship. Writing 2 on the world map makes it
/// board the airship immediately
inline constexpr SavedValue arrive_by_airship = save_byte(62);
/// 1 = the view may move beyond the edges of the map
inline constexpr SavedValue free_scroll = save_byte(63);
/// opacity of the full-screen tint, 0–100 percent
inline constexpr SavedValue tint_opacity = save_byte(64);
/// writing 1 puts the third vehicle on the world map; copied to third_vehicle_parked
inline constexpr SavedValue third_vehicle_call = save_byte(65);
/// 1 = the sub-quest event starts as soon as no other event is running
inline constexpr SavedValue sub_quest_event_due = save_byte(66);
/// frames until the place's name appears. While this isn't 0, the name is shown even if it hasn't
/// changed
inline constexpr SavedValue map_name_delay = save_byte(71);
/// 1 = the other party members walk behind the leader; writing any value but 0 also moves them to
/// the leader
inline constexpr SavedValue followers_visible = save_byte(74);
/// progress of the first two daily quests; their goal is 15
inline constexpr SavedList daily_quest_counts = list(save_byte(80), 2);
/// not used; 1 = the cells and characters that stop the ship also stop the other vehicles
inline constexpr SavedValue ship_walls_for_all = save_byte(82);
/// progress of the third daily quest; its goal is 15
inline constexpr SavedValue third_daily_quest_count = save_byte(83);
/// 1 = characters and images on the map aren't animated
inline constexpr SavedValue animation_halted = save_byte(85);
/// 1 = the music stays the same when the party enters another area of the map
inline constexpr SavedValue area_music_off = save_byte(92);
/// 1 = no random encounters
inline constexpr SavedValue encounters_off = save_byte(93);
/// what the screen shows between two maps: 0 = black with the loading image, 1 = black, 2 = white
inline constexpr SavedValue map_change_colour = save_byte(101);
/// writing any value places the followers behind the leader again
inline constexpr SavedValue regroup_followers = save_byte(109);
/// 1 = the fourth arena cup and rank 0 of the later cups are unlocked
inline constexpr SavedValue arena_fourth_cup_open = save_byte(119);
/// 1 for each arena trial level 0–7 that has been won, which unlocks the next level
inline constexpr SavedList arena_ranks_cleared = list(save_byte(120), 8);
/// 99 in a new game; otherwise unused
inline constexpr SavedValue opening_flag = save_byte(133);
/// 1 = the player can't move the leader
inline constexpr SavedValue walk_input_off = save_byte(134);
/// 2 = scripted moves skip their waits and screen effects, and the message log can't be opened
inline constexpr SavedValue scene_fast_forward = save_byte(136);
/// not used; 1 in a new game
inline constexpr SavedValue log_key_plain = save_byte(137);
/// 1 = the player can open the world map
inline constexpr SavedValue world_map_unlocked = save_byte(138);
/// 1 = map tiles aren't animated, and there are no clouds
inline constexpr SavedValue tile_animation_off = save_byte(139);
/// difficulty of this save: 0 = easy, 1 = normal, 2 = hard, 3 = very hard
inline constexpr SavedValue difficulty = save_byte(140);
/// 0 = not an arena battle, 2 = a series of five arena battles, others = a single arena battle
inline constexpr SavedValue arena_battle = save_byte(142);
/// 0 = no pending pop-up; otherwise pop-up event 39 starts when pop_up_progress reaches this value
inline constexpr SavedValue pop_up_step = save_byte(145);
/// 1 = the third vehicle is on the world map
inline constexpr SavedValue third_vehicle_parked = save_byte(146);
/// writing any value counts as progress in mission 18 (clear the first arena)
inline constexpr SavedValue first_arena_won = save_byte(147);
/// writing any value counts as progress in mission 28 (clear the second arena)
inline constexpr SavedValue second_arena_won = save_byte(151);
/// writing any value counts as progress in mission 38 (clear the third arena)
inline constexpr SavedValue third_arena_won = save_byte(155);
/// achievement tier 0–3, reached at 5,000, 25,000 and 50,000 steps
inline constexpr SavedValue walking_tier = save_byte(160);
/// achievement tier 0–3, reached at 50, 100 and 150 opened treasure boxes
inline constexpr SavedValue boxes_tier = save_byte(161);
/// achievement tier 0–3, reached at a best combo of 15, 30 and 50
inline constexpr SavedValue combo_tier = save_byte(162);
/// achievement tier 0–3, reached at 3,000, 8,000 and 20,000 damage in a single action
inline constexpr SavedValue damage_tier = save_byte(163);
/// achievement tier 0–3, reached when max_weapon_level is 11, 25 and 50
inline constexpr SavedValue weapon_tier = save_byte(164);
/// 1 = scripted moves of the view accelerate and slow down gently, except those of
/// `kEventViewId` (field/actors/move_slots.h)
inline constexpr SavedValue eased_view_moves = save_byte(167);
/// 1 = scripted moves of characters change their speed along a curve
inline constexpr SavedValue eased_character_moves = save_byte(168);
/// 1 = the next name of a place isn't shown; resets itself
inline constexpr SavedValue skip_map_name = save_byte(169);
/// 1 = the player can't skip the running event
inline constexpr SavedValue skip_forbidden = save_byte(174);
/// any value but 0 blocks the message log; 2 = only until the screen next opens after a transition
inline constexpr SavedValue log_blocked = save_byte(177);
/// reset to 0 in the save that is made after the ending
inline constexpr SavedValue clear_save_mark = save_byte(178);
/// 1 = text banners have a dark strip behind them
inline constexpr SavedValue banner_strip = save_byte(179);
/// 1 = no new clouds appear over the map
inline constexpr SavedValue clouds_off = save_byte(182);
/// 1 = the player has opened the game's review page in the store
inline constexpr SavedValue review_opened = save_byte(185);
/// 1 = a lured battle has been requested; reset at the end of the battle, which also makes a quick
/// save
inline constexpr SavedValue lure_battle_requested = save_byte(198);
/// 1 = the text command %n8 inserts message_number
inline constexpr SavedValue message_shows_number = save_byte(201);
/// 1 = the text command %n8 inserts the damage dealt in the training battle, unless
/// message_shows_number is set
inline constexpr SavedValue message_shows_training_damage = save_byte(202);
/// 1 once the item event of quest 70 (first element) or quest 71 (second element) has run
inline constexpr SavedList item_quest_70_71_done = list(save_byte(205), 2);
/// 1 once the item event of quest 76, 84 or 82 has run, in this order
inline constexpr SavedList item_quest_76_84_82_done = list(save_byte(208), 3);
/// 1 = the party is in the airship's cabin after a warp to point 43; changes the music of map 17
inline constexpr SavedValue aboard_airship = save_byte(211);
/// 1 = menu, saving and missions are locked and show a message instead
inline constexpr SavedValue menu_locked = save_byte(219);
/// state of each damage milestone: 0 = not reached, or the player declined to share it,
/// 1 = reached, 2 = shared
inline constexpr SavedList damage_milestones = list(save_byte(223), 4);
/// 1 = a damage milestone has just been reached, and the field will offer to share it
inline constexpr SavedValue milestone_share_pending = save_byte(227);
/// 1 for each message event 0–169 that has run
inline constexpr SavedList events_seen = list(save_byte(230), 170);
/// state of each quest 0–168: 0 = hidden, 1 = in progress, 2 = completed, 3 = reward received
inline constexpr SavedList quest_states = list(save_byte(400), 169);
/// how many of each item 321–440 the party has: low byte
inline constexpr SavedList key_item_counts_low = list(save_u8(600), 120);
/// 1 = a warp from a message reloads the map even if it leads to the same map
inline constexpr SavedValue warp_reloads_map = save_byte(1448);
/// bit 2m is set if monster m (0–471) is listed in the monster book
inline constexpr SavedList monsters_met = bits8(1449, 118);
/// direction of the ship (0–3) as stored in the vehicle table
inline constexpr SavedValue ship_stored_facing = save_byte(1567);
/// direction of the third vehicle (0–3) as stored in the vehicle table
inline constexpr SavedValue third_vehicle_stored_facing = save_byte(1570);
/// 1 = the player can't switch between the two leaders
inline constexpr SavedValue leader_switch_disabled = save_byte(1652);
/// 1 = the layers of bridges and other crossings are drawn even if no character is on them
inline constexpr SavedValue crossings_always_drawn = save_byte(1661);
/// number of treasury keys (item 375) that the party has ever bought. `get_have_item_num` returns
/// this number instead of the keys that are left, unless `exclude_equipped` is set
inline constexpr SavedValue treasury_keys_bought = save_byte(1662);
/// how many of each item 321–440 the party has: high byte
inline constexpr SavedList key_item_counts_high = list(save_u8(2000), 120);
/// how many of each item 0–320 the party has: high byte
inline constexpr SavedList item_counts_high = list(save_u8(2120), 321);
/// how many of each item 0–320 the party has: low byte
inline constexpr SavedList item_counts_low = list(save_u8(2700), 321);
/// most battles won in a row in each cup 1–4 and rank 0–3, 0–5; 5 = mastered
inline constexpr SavedTable arena_wins = table(save_byte(4292), 4, 4);
/// one-time goods 100–149 of the weapon and armour shops: 0 = for sale, others = sold out
inline constexpr SavedList goods_sold_from_100 = list(save_byte(5450), 50);
/// one-time goods 0–99 of the weapon and armour shops: 0 = for sale, others = sold out
inline constexpr SavedList goods_sold = list(save_byte(5500), 100);
/// whether the player has read the page of each monster 0–471 in the monster book: 0 = still marked
/// as new, 1 = read
inline constexpr SavedList monster_page_read = list(save_byte(5600), 472);
/// how the party next enters each map 0–43: 0 = normally, 1 = with a fade, 2 = with a fade and
/// without the map's name, 3 = with a hidden leader. Reset when the party enters
inline constexpr SavedList map_entry_kind = list(save_byte(6800), 44);
/// 1 = the game saves automatically when the leader next stands still
inline constexpr SavedValue autosave_pending = save_byte(6990);
/// 1 = the message window is visible
inline constexpr SavedValue message_window_visible = save_byte(6992);
/// number of upgrades applied to this save. Upgrades adapt saves from older versions of the game
inline constexpr SavedValue save_version = save_byte(6999);

// The system record, which all save slots share: `sys_save`.

/// 1 once the system record has been written; a stored record with 0 here is ignored
inline constexpr SavedValue system_record_exists = sys_byte(0);
/// music volume, 0–100; default 50
inline constexpr SavedValue option_music_volume = sys_byte(2);
/// vibration: 0 = off, 1 = on; default 1
inline constexpr SavedValue option_vibration = sys_byte(3);
/// save slot (0–4) that was last saved or loaded
inline constexpr SavedValue last_slot = sys_byte(4);
/// text speed: 0 = slow, 1 = normal, 2 = instant; default 2
inline constexpr SavedValue option_text_speed = sys_byte(6);
/// any value but 0 doubles the walking speed
inline constexpr SavedValue double_walk_speed = sys_byte(9);
/// 1 = the premium rewards of the battle pass are unlocked
inline constexpr SavedValue has_premium_pass = sys_byte(13);
/// 1 once an automatic save exists
inline constexpr SavedValue auto_save_exists = sys_byte(17);
/// 1 once the player has reached the ending
inline constexpr SavedValue game_cleared = sys_byte(19);
/// any value but 0 mutes all sound
inline constexpr SavedValue sound_muted = sys_byte(20);
/// items dropped in battle: 0 = fly to the party, 1 = vanish immediately
inline constexpr SavedValue option_drops_vanish = sys_byte(21);
/// battle effects: 0 = hidden, 1 = shown, 2 = reduced; default 1
inline constexpr SavedValue option_battle_effects = sys_byte(22);
/// not used; speed at which a character boards a vehicle
inline constexpr SavedValue scene_walk_speed = sys_byte(24);
/// difficulty: 0 = easy, 1 = normal, 2 = hard, 3 = very hard; default 1
inline constexpr SavedValue option_difficulty = sys_byte(25);
/// sound-effect volume, 0–100; default 50
inline constexpr SavedValue option_effect_volume = sys_byte(26);
/// not used; battle voice volume, 0–100
inline constexpr SavedValue option_voice_volume = sys_byte(27);
/// how the player moves the leader: 0 = tap, with a route around obstacles, 1 = tap, in a straight
/// line, 2 = on-screen pad, 3 = large pad, 4 = small pad; default 2 if the player starts the game
/// by touching the screen
inline constexpr SavedValue option_move_mode = sys_byte(28);
/// not used; an option without a name, 0 or 1
inline constexpr SavedValue option_6 = sys_byte(29);
/// 1 = the title screen shows the land at dawn; set when the story ends, until a new game begins
inline constexpr SavedValue title_variant = sys_byte(30);
/// 1 while the player uses a keyboard or gamepad: menus show a cursor, and the on-screen pad is
/// hidden
inline constexpr SavedValue is_using_buttons = sys_byte(31);
/// 1 once the player has opened the game's review page in the store
inline constexpr SavedValue review_done = sys_byte(32);
/// version of the application whose data files are installed
inline constexpr SavedValue data_version = sys32(33);
/// cycles through 2, 1, 0 each time the title screen is entered; default 1
inline constexpr SavedValue title_entries = sys_byte(37);
/// not used; language: 0 = Japanese, 1 = English
inline constexpr SavedValue option_language = sys_byte(41);
/// last selected pad size: 0 = normal, 1 = large, 2 = small
inline constexpr SavedValue last_pad_size = sys_byte(42);
/// not used; number of party models that stay loaded between battles, 0–4
inline constexpr SavedValue option_models_kept = sys_byte(43);
/// opacity of the on-screen pad, 10–100 percent; default 100
inline constexpr SavedValue pad_opacity = sys_byte(44);
/// 1 = battles against much weaker enemies are won immediately
inline constexpr SavedValue option_quick_win = sys_byte(45);
/// sparkles under the finger: 0 = hidden, 1 = shown; default 1
inline constexpr SavedValue option_tap_effect = sys_byte(46);
/// 1 after the first visit to the premium shop
inline constexpr SavedValue premium_shop_seen = sys_byte(47);
/// 1 = with the on-screen pad, the leader keeps walking after the key is released
inline constexpr SavedValue option_keep_walking = sys_byte(51);
/// battles won since the player last received a star stone, 0–2
inline constexpr SavedValue battles_since_star_stone = sys_byte(52);
/// not used; an option without a name, 0 or 1
inline constexpr SavedValue option_18 = sys_byte(53);
/// number of random encounters: 1 = half, 3 = double, others = normal; default 2
inline constexpr SavedValue option_encounter_rate = sys_byte(54);
/// not used; save button on the field: 0 = hidden, 1 = shown; default 1
inline constexpr SavedValue option_save_button = sys_byte(55);
/// not used; world map button on the field: 0 = hidden, 1 = shown
inline constexpr SavedValue option_world_map_button = sys_byte(56);
/// position of the battle commands: 0 = right, 1 = left
inline constexpr SavedValue option_commands_left = sys_byte(61);
/// last selected tap mode: 0 = with a route around obstacles, 1 = in a straight line
inline constexpr SavedValue last_tap_mode = sys_byte(62);
/// not used; an option without a name, 0 or 1
inline constexpr SavedValue option_22 = sys_byte(63);
/// 1 = battle menus open with the last command and skill selected; default 1
inline constexpr SavedValue option_remember_command = sys_byte(64);
/// number of mini map sizes minus 2, 0–3; default 1
inline constexpr SavedValue option_mini_map_steps = sys_byte(65);
/// not used; an option without a name, 0 or 1
inline constexpr SavedValue option_25 = sys_byte(66);
/// not used; an option without a name, 0 or 1
inline constexpr SavedValue option_17 = sys_byte(67);
/// number of battles won modulo 6
inline constexpr SavedValue battles_won_modulo_6 = sys_byte(68);
/// battles won since the boost `Cheat::stat_items` (party/boosts.h) last gave the party an item
inline constexpr SavedValue battles_since_boost_item = sys_byte(69);
/// 1 = the game may offer to share results; default 1
inline constexpr SavedValue option_sharing = sys_byte(72);
/// 1 for each damage milestone whose reward for sharing has been paid
inline constexpr SavedList milestones_paid = list(sys_byte(77), 4);
/// 1 once the bonus for sharing a crafting draw for the first time has been paid
inline constexpr SavedValue share_bonus_paid = sys_byte(82);
/// target selection in battle: 0 = skipped if there is only one possible target, 1 = always
inline constexpr SavedValue option_choose_targets = sys_byte(88);
/// time of the last harvest in the thaw room: year (0 = none), month, day, hour, minute
inline constexpr SavedList thaw_harvest_time = list(sys_u16(90), 5);
/// gamepad: 1 = on, 2 = off until the next start
inline constexpr SavedValue gamepad_on = sys_byte(101);
/// logical button (4–11) for confirm, back and five other functions; default 9, 11, 4, 8, 10, 7, 5
inline constexpr SavedList gamepad_buttons = list(sys_byte(102), 7);
/// not used; bit 0: the notice before a purchase of star stones has been shown; bit 1: the notice
/// before the star stones are counted again has been shown
inline constexpr SavedList premium_notices_seen = sys_bits(109, 1);
/// state (four words) of random number generator 1, which the crafting draw uses
inline constexpr SavedList prize_draw_random_state = list(sys32(110), 4);
/// always 1
inline constexpr SavedList always_one = list(sys_byte(133), 7);
/// opacity of the other on-screen buttons, 10–100 percent; default 100
inline constexpr SavedValue button_opacity = sys_byte(141);
/// number of tickets for the crafting draw, 0–99
inline constexpr SavedValue prize_draw_tickets = sys_byte(142);
/// battle speed: 0 = normal, 1 = double, 2 = triple
inline constexpr SavedValue option_battle_speed = sys_byte(144);
/// graphics: 0 = fast, 1 = standard, 2 = high quality
inline constexpr SavedValue option_quality = sys_byte(145);
/// any value but 0: steps on the world map are as long as on other maps
inline constexpr SavedValue world_steps_as_on_maps = sys_byte(146);
/// whether auto-battle stays on for the next battle: 0 = no, 1 = yes
inline constexpr SavedValue option_keep_auto_battle = sys_byte(147);
/// 1 for each daily quest whose reward has been received; reset every day
inline constexpr SavedList daily_quests_done = list(sys_byte(148), 3);
/// number of days on which the game was played; restarts at 0 after 100
inline constexpr SavedValue day_count = sys_byte(151);
/// how often the missions 9, 19, 29 and 39 have been cleared, counted across all save slots
inline constexpr SavedList shared_mission_clears = list(sys_u16(183), 4);
/// state of the day's first victory (activities/battle_pass.cpp); reset to 0 every day
inline constexpr SavedValue first_victory_state = sys_byte(194);
/// date of the last day in day_count: year, 0 = never
inline constexpr SavedValue last_day_year = sys_u16(195);
/// date of the last day in day_count: month
inline constexpr SavedValue last_day_month = sys_byte(197);
/// date of the last day in day_count: day of the month
inline constexpr SavedValue last_day_day = sys_byte(198);
/// 1 = the player has accepted the terms of use
inline constexpr SavedValue terms_accepted = sys_byte(199);
/// x offset of the on-screen pad
inline constexpr SavedValue pad_x = sys16(200);
/// y offset of the on-screen pad
inline constexpr SavedValue pad_y = sys16(202);
/// not used; whether the reward of each daily quest 160–162 has been received (element = quest
/// id + 50)
inline constexpr SavedList daily_quests_done_by_id = list(sys_byte(210), 3);
/// how often the game has noticed that the device's clock was changed
inline constexpr SavedValue clock_violations = sys_u8(250);
/// how many of the clock_violations the player has been told about
inline constexpr SavedValue clock_violations_shown = sys_u8(251);
/// 1 = the server check has already counted this clock change, so the next local check resets this
/// value instead of counting it again
inline constexpr SavedValue clock_violation_counted = sys_byte(252);
/// seconds of play time until the thaw room opens again
inline constexpr SavedValue thaw_lock_seconds = sys_u16(253);
/// 1 = the thaw room is locked
inline constexpr SavedValue thaw_locked = sys_byte(255);
/// 1 = the player has already used the option to reset clock_violations
inline constexpr SavedValue violation_reset_used = sys_byte(256);
/// not used; 1 once the game has asked for permission to use the storage
inline constexpr SavedValue storage_asked = sys_byte(257);
/// battle effects during auto-battle: 0 = hidden, 1 = shown
inline constexpr SavedValue option_effects_in_auto = sys_byte(259);
/// remaining roulette plays, 0–99
inline constexpr SavedValue roulette_plays = sys_byte(260);
/// not used; default 99
inline constexpr SavedValue roulette_cap = sys_byte(261);
/// 1 = the menu bar stays open when another screen opens; default 1
inline constexpr SavedValue option_keep_menu_bar = sys_byte(263);
/// 1 = daily quests are accepted automatically; default 1
inline constexpr SavedValue option_accept_daily = sys_byte(264);
/// number of extra values to discard from random number generator 0 on a new day
inline constexpr SavedValue daily_random_steps = sys_byte(265);
/// size of the mini map: 0 = hidden, otherwise 1 to 2 + option_mini_map_steps; the largest size
/// shows whole areas. Default 1
inline constexpr SavedValue mini_map_size = sys_byte(266);
/// battle camera mode, 0 or 1
inline constexpr SavedValue option_battle_camera = sys_byte(267);
/// current strength of each boost from the secret room, 0 = off
inline constexpr SavedList boost_strengths = list(sys_byte(268), 15);
/// purchased level of each boost from the secret room, 0 = none
inline constexpr SavedList boost_levels = list(sys_byte(283), 15);
/// 1 for each free battle pass reward taken that all save slots share: rows 9, 29, 49, 69 and 89
inline constexpr SavedList shared_free_pass_rewards_taken = list(sys_u16(302), 5);
/// 1 for each premium battle pass reward taken that all save slots share: rows 19, 39, 59, 79 and
/// 99
inline constexpr SavedList shared_premium_pass_rewards_taken = list(sys_u16(312), 5);
/// opacity of the mini map: 0–9 = 10–100 percent; default 6
inline constexpr SavedValue option_mini_map_opacity = sys_byte(349);
/// events since the last advertisement, counted by kind: saves, battles, map changes, returns to
/// the title screen
inline constexpr SavedList advert_counts = list(sys_byte(350), 4);

}  // namespace seirinki::saved

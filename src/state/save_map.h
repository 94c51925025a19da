#pragma once

#include "state/place.h"

// Names for the elements of the two save areas and of the system record. No other code uses bare
// element numbers. Stored games rely on these places: add new ones, but never move one. In the
// comments, S[n] is element n of `scr_hensu`, B[n] is element n of `scr_flg`, and "first n" is the
// value in a new system record.

namespace seirinki::place {

// Numbers of the game: `scr_hensu`.

/// story counters 1–11, one for each stretch of the story, rising in steps to about 150; the 30
/// story gates test them
inline constexpr PlaceList story_progress = list(save16(1), 11);
/// bloom set by a script: 0 = the map's own, n = bloom row n − 1
inline constexpr Place bloom_row = save16(15);
/// tutorial charts 0–29 already shown
inline constexpr PlaceList charts_seen = bits16(18, 2);
/// script value 0–100 of companions 1–5 (element 19 + character)
inline constexpr PlaceList companion_value = list(save16(20), 5);
/// script conditions read 0 here, whatever is stored
inline constexpr Place reads_zero = save16(25);
/// colour of the field tint once a rising tint fade has ended, else 0
inline constexpr Place settled_tint_colour = save32(26);
/// x of the third vehicle (dots)
inline constexpr Place third_vehicle_x = save16(28);
/// y of the third vehicle (dots)
inline constexpr Place third_vehicle_y = save16(30);
/// the stored value is never read: script conditions get 1 if the weapon bag is full, 2 if it has
/// one place left, else 0
inline constexpr Place weapon_bag_query = save16(37);
/// the same for the armour bag
inline constexpr Place armour_bag_query = save16(38);
/// script value that every load and new game clears
inline constexpr Place until_load = save16(39);
/// script values of the present visit; cleared at every fresh entry of a map
inline constexpr PlaceList map_visit = list(save16(45), 15);
/// chain progress of sub-quests 0–28; above 98 = finished
inline constexpr PlaceList sub_quest_chain = list(save16(60), 29);
/// progress of sub-quest 29 (daily), goal 10
inline constexpr Place daily_quest_progress = save16(89);
/// script counter that sets off the pending pop-up once it reaches B[145]
inline constexpr Place pop_up_progress = save16(106);
/// 1 = the world map shows the temples to visit
inline constexpr Place temple_marks_shown = save16(107);
/// progress of sub-quests 0–28 towards goals of 2–40
inline constexpr PlaceList sub_quest_progress = list(save16(129), 29);
/// a temple is marked while its value is 0–9; temples at destinations 28, 29, 30, 27, 20
inline constexpr PlaceList temple_progress = list(save16(159), 5);
/// ≥ 10 opens character 2's own battle command (story gate 24)
inline constexpr Place character_2_progress = save16(195);
/// ≥ 1: sub-quest 14 is marked on the world map
inline constexpr Place sub_quest_14_open = save16(196);
/// ≥ 1: sub-quest 15 is marked on the world map
inline constexpr Place sub_quest_15_open = save16(197);
/// 1 = the exchange also offers its remaining rows, each once
inline constexpr Place exchange_complete = save16(203);
/// ≥ 1: sub-quests 23–28 are marked; formations 16–18 show their second hint
inline constexpr Place legend_quests_open = save16(205);
/// 144 script switches
inline constexpr PlaceList story_bits = bits16(240, 9);
/// quest id + 1 on the quest board of a message, 0 = none
inline constexpr Place quest_board = save16(249);
/// row 0–12 of the shopkeepers' lines; 0 at every map load
inline constexpr Place shop_speaker = save16(250);
/// what the common script has to run: 0 nothing, 1 common event, 2 character event, 3 map entered
/// or sub-quest done, 4 event of a character
inline constexpr Place event_request = save16(251);
/// byte position in the script image of the map's characters, 0 = none
inline constexpr Place character_table_at = save_u16(252);
/// byte position where the next scan of the event kinds starts; 0 after the end
inline constexpr Place kind_scan_at = save_u16(253);
/// kind of the running event, 0 = none; see state/event_kinds.h
inline constexpr Place event_kind = save16(254);
/// answer of the last choice: 0–5, 9 = cancelled
inline constexpr Place choice_answer = save16(255);
/// 0 none, 1 title, 2 reload, 3 vehicle transfer, 6 warp, 7 story cleared, 10 or 12 ending
inline constexpr Place map_change_request = save16(257);
/// 1 while the field menu is open; messages then use their second window form
inline constexpr Place field_menu_open = save16(258);
/// line 0–124 of the guide's advice
inline constexpr Place guide_step = save16(259);
/// 254 avoid encounters, 255 call them (ends with a load), else normal; −1 in a new game
inline constexpr Place encounter_shoes = save16(260);
/// field character talked to or touched; 230 = none
inline constexpr Place event_target = save16(261);
/// field character that caused the event; 230 = the player
inline constexpr Place event_causer = save16(262);
/// when a script writes 3, a random number from 0 to draw_limit is stored; for 14 the event
/// parameter + 30,000; for 2 the number itself; for others 0
inline constexpr Place drawn_value = save16(263);
/// why a field event starts: 1 switch changed, 3 block pushed home, 4 character set down …
inline constexpr Place event_reason = save16(264);
/// byte position in the script image of the map's event kinds
inline constexpr Place kind_table_at = save_u16(266);
/// arena cup chosen, 99 = none
inline constexpr Place arena_cup = save16(269);
/// arena rank chosen, 0–7
inline constexpr Place arena_rank = save16(270);
/// track of the next map music request: −1 the map's own, 99 silence
inline constexpr Place music_request = save16(271);
/// balloon over field characters with event number 1–99 (element 271 + number), 0 = none; 3 also
/// marks sub-quest number − 1 on the world map
inline constexpr PlaceList event_balloons = list(save16(272), 99);
/// 0 story not cleared, else 1 or 2 clear marks on the slot; opens later goods and arena ranks
inline constexpr Place clear_count = save16(371);
/// the stored value is never read: script conditions get the character that they ask for if it is
/// in the line-up, else −1
inline constexpr Place member_query = save16(403);
/// player's facing 0–3; conditions read the live facing
inline constexpr Place player_facing = save16(404);
/// x of the parked airship on the world map (dots)
inline constexpr Place airship_x = save16(405);
/// y of the parked airship (dots)
inline constexpr Place airship_y = save16(406);
/// floor of the present place, for its name
inline constexpr Place floor = save16(407);
/// not 0 = run (once story counter 1 ≥ 50)
inline constexpr Place dash_on = save16(408);
/// 1 = a finished sub-quest still has its event to run
inline constexpr Place quest_event_due = save16(411);
/// x of the player's mark on the world map (dots), −1 = none
inline constexpr Place map_marker_x = save16(412);
/// y of that mark (dots), −1 = none
inline constexpr Place map_marker_y = save16(413);
/// x of the moored ship on the world map (dots)
inline constexpr Place ship_x = save16(414);
/// y of the moored ship (dots)
inline constexpr Place ship_y = save16(415);
/// guild points = arena coins = energy elements, 0–9,999
inline constexpr Place guild_points = save32(416);
/// not 0 = no warping from the list
inline constexpr Place warp_locked = save16(418);
/// n > 0: the next condition on random_result first draws 0 … n − 1
inline constexpr Place random_range = save16(419);
/// world-map point the story leads to, −1 = none
inline constexpr Place next_destination = save16(420);
/// present place 0–43: its name and its row of the escape table; 43 airship cabin, 999 no map
/// script
inline constexpr Place place_name = save16(421);
/// 0 free, 1 no field menu and no automatic save, 2 the same for one battle
inline constexpr Place field_menu_locked = save16(422);
/// colour 0xRRGGBB of the field tint
inline constexpr Place tint_colour = save32(423);
/// player's x stored by the script command “SAVPOS” (dots)
inline constexpr Place stored_x = save16(426);
/// player's y stored by “SAVPOS” (dots)
inline constexpr Place stored_y = save16(427);
/// player's facing stored by “SAVPOS”
inline constexpr Place stored_facing = save16(428);
/// world-map point + 1 noted by the last warp or by a script; chooses the way out
inline constexpr Place escape_point = save16(429);
/// characters of the party in order, packed, −1 = empty
inline constexpr PlaceList line_up = list(save16(430), 6);
/// automatic map event found last, 9,999 = none
inline constexpr Place automatic_event = save16(436);
/// feature asked for by a script: 0 none, 2 asked, 3 running, 1 finished
inline constexpr Place feature_state = save16(437);
/// which feature: 0, 2, 18, 19 battle, 1 shop, 5 arena, 8 party, 9 review, 10 draw, 11, 12 lure, 13
/// warp
inline constexpr Place feature_kind = save16(438);
/// message of the automatic event: number + 10,000, 9,999 = none; scripts write 0, 1, 2 as commands
inline constexpr Place event_message = save16(439);
/// set to 0 by boxes, messages and map loads
inline constexpr Place box_message_mode = save16(440);
/// play time in milliseconds, at most 3,599,999,000
inline constexpr WidePlace play_time_ms = save64(441);
/// whole hours of the saved play time, 0–999
inline constexpr Place play_hours = save16(445);
/// seconds within that hour, 0–3,599
inline constexpr Place play_seconds = save16(446);
/// script conditions read 0 here, whatever is stored
inline constexpr Place reads_zero_too = save16(447);
/// shop variant chosen by the script: sale mode + 1
inline constexpr Place shop_variant = save16(448);
/// item given or taken last: category × 256 + number within the category
inline constexpr Place last_item = save_u16(449);
/// random number for script conditions
inline constexpr Place random_result = save16(450);
/// 1 = two field views side by side
inline constexpr Place split_view = save16(451);
/// field character that view 0 and 1 follow
inline constexpr PlaceList view_characters = list(save16(452), 2);
/// message section to go on with after a map change, 9,999 = none
inline constexpr Place next_section = save16(454);
/// player's x for loading and for event conditions (dots)
inline constexpr Place player_x = save16(455);
/// player's y (dots)
inline constexpr Place player_y = save16(456);
/// x at which the player was set on this map (dots)
inline constexpr Place player_start_x = save16(457);
/// y at which the player was set on this map (dots)
inline constexpr Place player_start_y = save16(458);
/// highest random number of drawn_value
inline constexpr Place draw_limit = save16(459);
/// map number: 0 world map, 1–43
inline constexpr Place map = save16(460);
/// place within the map, 0–3
inline constexpr Place map_part = save16(461);
/// not 0 while a shop is open: 1, 2, 7, 8, 11, 12 or 13 by kind
inline constexpr Place shop_request = save16(462);
/// script value that is cleared when item 0 is given
inline constexpr Place until_item_0 = save16(463);
/// kind of the open shop: 0 items, 1 weapons, 2 ornaments or guild exchange, 3 tickets, 4 trade
inline constexpr Place shop_kind = save16(464);
/// 1 while the player skips event text; waits and moves then end at once
inline constexpr Place skip_text = save16(465);
/// not 0 = no change between the two players
inline constexpr Place pair_change_locked = save16(466);
/// byte position in the script image of the map's event messages
inline constexpr Place event_messages_at = save_u16(467);
/// gold, 0–99,999,999
inline constexpr Place gold = save32(469);
/// steps for which no encounter can start, 0–4
inline constexpr Place encounter_grace = save16(471);
/// world-map points 0–63 open for warping
inline constexpr PlaceList open_warp_points = bits16(473, 4);
/// facing at which the player arrived by warp (low byte)
inline constexpr Place arrival_facing = save16(477);
/// monster group of the coming or running battle: 0–319, 300 lure chain, 999 practice, −1 none
inline constexpr Place monster_group = save16(478);
/// amount of the last box reward, for its message
inline constexpr Place reward_amount = save16(479);
/// not 0 = close all treasure boxes once
inline constexpr Place close_boxes = save16(480);
/// opened treasure boxes 0–465
inline constexpr PlaceList boxes_open = bits16(481, 30);
/// boxes 8 and up of map 32
inline constexpr PlaceList boxes_open_map_32 = bits16(552, 1);
/// boxes 8 and up of map 25
inline constexpr PlaceList boxes_open_map_25 = bits16(553, 1);
/// 1 = gear from the crafting draw was put in order after a load; once per save
inline constexpr Place draw_gear_checked = save16(554);
/// current HP of each character, 0–99,999
inline constexpr PlaceList hp = list32(555, 1276, 8);
/// maximum HP of each character: part from the level
inline constexpr PlaceList base_max_hp = list32(563, 1284, 8);
/// current EP (MP) of each character, 0–9,999
inline constexpr PlaceList ep = list(save16(571), 8);
/// maximum EP: part from the level
inline constexpr PlaceList base_max_ep = list(save16(579), 8);
/// skill experience towards the next rank, row = element 0–5, column = character
inline constexpr PlaceTable element_experience = table(save16(587), 6, 8);
/// strength (STR): part from the level
inline constexpr PlaceList base_strength = list(save16(635), 8);
/// helm of each character, item id, −1 = none
inline constexpr PlaceList worn_helm = list(save16(643), 8);
/// vitality (VIT): part from the level
inline constexpr PlaceList base_vitality = list(save16(651), 8);
/// mind (INT, MND): part from the level
inline constexpr PlaceList base_mind = list(save16(659), 8);
/// agility (SPD, AGL): part from the level
inline constexpr PlaceList base_agility = list(save16(667), 8);
/// weapon each character wears (style 0), item id, −1 = none
inline constexpr PlaceList worn_weapon = list(save16(675), 8);
/// armour each character wears (style 0), item id, −1 = none
inline constexpr PlaceList worn_armour = list(save16(683), 8);
/// first accessory each character wears (style 0), −1 = none; rings 256–289 open elements
inline constexpr PlaceList worn_accessory1 = list(save16(691), 8);
/// battle row of each character: 0 front, 1, 2
inline constexpr PlaceList grid_row = list(save16(699), 8);
/// maximum HP: part from items and scripts
inline constexpr PlaceList bonus_max_hp = list32(707, 1292, 8);
/// maximum EP: part from items and scripts
inline constexpr PlaceList bonus_max_ep = list(save16(715), 8);
/// strength: part from items and scripts
inline constexpr PlaceList bonus_strength = list(save16(723), 8);
/// vitality: part from items and scripts
inline constexpr PlaceList bonus_vitality = list(save16(731), 8);
/// agility: part from items and scripts
inline constexpr PlaceList bonus_agility = list(save16(739), 8);
/// mind: part from items and scripts
inline constexpr PlaceList bonus_mind = list(save16(747), 8);
/// third accessory each character wears (style 0), −1 = none
inline constexpr PlaceList worn_accessory3 = list(save16(755), 8);
/// skills learned, a row of 27 for each character 0–5
inline constexpr PlaceTable learned_skills = bit_table(763, 6, 27);
/// maximum HP: part from worn gear
inline constexpr PlaceList gear_max_hp = list32(929, 1300, 8);
/// maximum EP: part from worn gear
inline constexpr PlaceList gear_max_ep = list(save16(937), 8);
/// level of each character − 1, 0–998
inline constexpr PlaceList level_index = list(save16(945), 8);
/// experience each character still needs for the next level; counts down
inline constexpr PlaceList experience_needed = list(save32(953), 8);
/// story quest shown for the slot, −1 = none; set by manual saves
inline constexpr Place current_quest = save16(970);
/// 1: a scene has left the party at a place where its next step starts the next scene
inline constexpr Place next_scene_underfoot = save16(971);
/// last ordinary skill each character chose in battle
inline constexpr PlaceList last_skill = list(save16(972), 8);
/// last break skill (125–160) each character chose
inline constexpr PlaceList last_break_skill = list(save16(980), 8);
/// break gauge (BP, ＳＰ) of each character, 0–42, 14 = one bar; 14 in a new game
inline constexpr PlaceList break_gauge = list(save16(988), 8);
/// weapon worn in style 1, −1 = none
inline constexpr PlaceList worn_weapon_style1 = list(save16(996), 8);
/// elements 0–5 each character masters by nature, a row of 3, −1 = none
inline constexpr PlaceTable own_elements = table(save16(1004), 8, 3);
/// skill rank − 1 (0–98), row = element 0–5, column = character
inline constexpr PlaceTable element_rank = table(save16(1028), 6, 8);
/// magic defence (MVIT, MDEF): part from the level
inline constexpr PlaceList base_magic_defence = list(save16(1076), 8);
/// magic defence: part from items and scripts
inline constexpr PlaceList bonus_magic_defence = list(save16(1084), 8);
/// magic defence: part from worn gear
inline constexpr PlaceList gear_magic_defence = list(save16(1092), 8);
/// 0 in a new game, copied into the slot list
inline constexpr PlaceList unused_summary_value = list(save16(1100), 8);
/// strength: part from worn gear
inline constexpr PlaceList gear_strength = list(save16(1108), 8);
/// vitality: part from worn gear
inline constexpr PlaceList gear_vitality = list(save16(1116), 8);
/// agility: part from worn gear
inline constexpr PlaceList gear_agility = list(save16(1124), 8);
/// mind: part from worn gear
inline constexpr PlaceList gear_mind = list(save16(1132), 8);
/// attack of each character: strength parts and weapon
inline constexpr PlaceList attack_total = list(save16(1140), 8);
/// defence of each character: vitality parts and armour
inline constexpr PlaceList defence_total = list(save16(1148), 8);
/// last battle command of each character: 0 attack, 1 and 2 skills, 3 item, 5 defend
inline constexpr PlaceList last_command = list(save16(1156), 8);
/// the skill or item of that command
inline constexpr PlaceList last_command_choice = list(save16(1164), 8);
/// battle formation chosen, 0–20
inline constexpr Place formation = save16(1172);
/// formations learned; 0–3 count as learned without a bit
inline constexpr PlaceList learned_formations = bits16(1173, 4);
/// gold spent in all, up to 99,999,999
inline constexpr Place gold_spent = save32(1177);
/// guild points spent in all, up to 99,999,999
inline constexpr Place guild_points_spent = save32(1179);
/// most hits beyond the killing one, up to 9,999
inline constexpr Place best_overkill = save16(1181);
/// largest damage taken in one action
inline constexpr WidePlace most_damage_taken = save48(1182);
/// world-map cell x, y and facing to return to from the airship cabin
inline constexpr PlaceList cabin_return = list(save16(1185), 3);
/// longest hit chain, up to 9,999
inline constexpr Place best_combo = save16(1213);
/// character in each of the six party slots (= battle columns), −1 = empty
inline constexpr PlaceList party_slots = list(save16(1214), 6);
/// −1 from the new game on
inline constexpr PlaceList unused_party_slots = list(save16(1220), 2);
/// character shown walking on the field, −1 = none
inline constexpr Place leader = save16(1222);
/// leader kept by the script command “PSAV”
inline constexpr Place kept_leader = save16(1223);
/// battle column 0–5 of each character
inline constexpr PlaceList grid_column = list(save16(1225), 8);
/// formation kept by “PSAV”
inline constexpr Place kept_formation = save16(1233);
/// value of quest condition kind 14
inline constexpr Place quest_total = save32(1234);
/// monster group of a lure or arena chain
inline constexpr Place chain_group = save16(1238);
/// highest level of a weapon after synthesis, for the fifth achievement (11, 25, 50) and quest
/// condition kind 10
inline constexpr Place weapon_record = save16(1239);
/// large number that %n8 shows in messages
inline constexpr WidePlace message_number = save48(1240);
/// damage floor felt last, kept over a save; 0 = none
inline constexpr Place hurt_tile = save16(1243);
/// its map cell x
inline constexpr Place hurt_tile_x = save16(1244);
/// its map cell y
inline constexpr Place hurt_tile_y = save16(1245);
/// break skills used in battle
inline constexpr Place break_skill_count = save32(1246);
/// last warp destination + 1, 0 = none; 1 in a new game
inline constexpr Place last_warp = save16(1248);
/// set by the script command “ENC_LOK”
inline constexpr Place encounter_lock = save16(1249);
/// set by the script command “TRE_LOK”
inline constexpr Place box_lock = save16(1250);
/// map whose automatic event a script looks up (operation 24 on S[436])
inline constexpr Place event_map_asked = save16(1251);
/// colour of screen effects with background 9
inline constexpr Place effect_colour = save16(1252);
/// walking units until the encounter period ends
inline constexpr Place encounter_period = save16(1253);
/// treasure radar: 10 no boxes here, 20 all opened, 30 some left
inline constexpr Place radar_result = save16(1254);
/// steps left without weaker enemies
inline constexpr Place repel_steps = save16(1255);
/// field pop-up asked for: 0 an item effect ended, 3 the pending pop-up
inline constexpr Place pop_up_kind = save16(1256);
/// steps left during which hidden passages show
inline constexpr Place passage_steps = save16(1257);
/// steps walked
inline constexpr Place steps_walked = save32(1258);
/// enemies defeated
inline constexpr Place enemies_defeated = save32(1260);
/// ordinary skills used in battle, and healing from the menu
inline constexpr Place skill_count = save32(1262);
/// largest damage dealt in one action
inline constexpr WidePlace most_damage_dealt = save48(1264);
/// treasure boxes opened, up to 9,999
inline constexpr Place boxes_opened = save16(1267);
/// walking units until the encounter point: 0 due, −1 spent
inline constexpr Place encounter_countdown = save16(1268);
/// with half the encounters: 1 = the next one happens
inline constexpr Place half_encounter_turn = save16(1269);
/// battles since the last free enhancement item, 0–19
inline constexpr Place battles_to_gift = save16(1270);
/// player's facing for loading
inline constexpr Place player_start_facing = save16(1271);
/// x at which the player arrived by warp (dots)
inline constexpr Place arrival_x = save16(1272);
/// y at which the player arrived by warp (dots)
inline constexpr Place arrival_y = save16(1273);
/// last place with a number 1–12
inline constexpr Place last_town = save16(1275);
/// weapon worn in style 2, −1 = none
inline constexpr PlaceList worn_weapon_style2 = list(save16(1308), 8);
/// battle columns of characters 0–5 kept by “PSAV”
inline constexpr PlaceList kept_grid_columns = list(save16(1316), 6);
/// list tab of the last battle command; always 0
inline constexpr PlaceList last_command_tab = list(save16(1324), 8);
/// enemies defeated by the fighter in party slot 0–5
inline constexpr PlaceList knock_outs = list(save16(1332), 6);
/// registrations of doll kinds 0–7, read up to 8
inline constexpr PlaceList doll_registrations = list(save16(1353), 8);
/// ticked boxes 0–6 of the composter's bulk choice
inline constexpr PlaceList pot_boxes = list(save16(1361), 7);
/// counter multiplied by skill power code 720
inline constexpr Place power_counter = save16(1384);
/// lure groups 0–95 whose spot was used; encounter_shoes 254 avoids their encounters fully, others
/// by half
inline constexpr PlaceList lure_spots_used = bits16(1398, 6);
/// 1 = the reached goal of sub-quest 0–28 was announced
inline constexpr PlaceList sub_quest_announced = list(save16(1406), 29);
/// fourth accessory each character wears (style 0), −1 = none
inline constexpr PlaceList worn_accessory4 = list(save16(1478), 8);
/// fifth accessory each character wears (style 0), −1 = none
inline constexpr PlaceList worn_accessory5 = list(save16(1486), 8);
/// number of entries in held_items
inline constexpr Place held_item_count = save16(1498);
/// ids of held items (0–65, 321–386) in the order first obtained
inline constexpr PlaceList held_items = list(save16(1499), 325);
/// boxes 8 and up of map 27
inline constexpr PlaceList boxes_open_map_27 = bits16(1841, 1);
/// boxes 8 and up of map 6
inline constexpr PlaceList boxes_open_map_6 = bits16(1842, 1);
/// boxes 8 and up of map 21
inline constexpr PlaceList boxes_open_map_21 = bits16(1843, 1);
/// boxes 8 and up of map 29
inline constexpr PlaceList boxes_open_map_29 = bits16(1844, 1);
/// work-record number of the weapon each character wears (style 0), 0 = none
inline constexpr PlaceList worn_weapon_record = list(save16(1849), 8);
/// the same for style 1
inline constexpr PlaceList worn_weapon_record_style1 = list(save16(1857), 8);
/// weapon pieces in the bag (positions 0–149): record number << 8 | (item id − 66), 0xFFFF empty
inline constexpr PlaceList weapon_bag = list(save_u16(1865), 150);
/// random weapons on offer, 3 for each of 12 map shops (list positions 150–185): record number << 8
/// | (item id − 66)
inline constexpr PlaceTable weapon_shop_stock = table(save_u16(2015), 12, 3);
/// state of every weapon piece, a row of 12 for record number 1–186 (1–150 owned, 151–186 shop
/// stock)
inline constexpr PlaceTable weapon_records = table(save16(2051), 186, 12);
/// steps left during which treasure boxes show on the mini map (200 × frames per cell when the item
/// is used)
inline constexpr Place treasure_sight_steps = save16(4289);
/// dots added to every x on the world map (map scroll offset), 0 = not yet taken
inline constexpr Place world_offset_x = save16(4290);
/// dots added to every y on the world map
inline constexpr Place world_offset_y = save16(4291);
/// work-record number of the weapon each character wears in style 2, 0 none
inline constexpr PlaceList worn_weapon_record_style2 = list(save16(4308), 8);
/// item id of the second accessory each character wears (style 0), −1 none
inline constexpr PlaceList worn_accessory2 = list(save16(4345), 8);
/// item id of the armour each character wears in style 1, −1 none
inline constexpr PlaceList worn_armour_style1 = list(save16(4353), 8);
/// item id of the armour each character wears in style 2, −1 none
inline constexpr PlaceList worn_armour_style2 = list(save16(4361), 8);
/// item id of the first accessory in style 1, −1 none
inline constexpr PlaceList worn_accessory1_style1 = list(save16(4369), 8);
/// item id of the first accessory in style 2, −1 none
inline constexpr PlaceList worn_accessory1_style2 = list(save16(4377), 8);
/// item id of the second accessory in style 1, −1 none
inline constexpr PlaceList worn_accessory2_style1 = list(save16(4385), 8);
/// item id of the second accessory in style 2, −1 none
inline constexpr PlaceList worn_accessory2_style2 = list(save16(4393), 8);
/// above 0 while plant timer 0–11 is in use
inline constexpr PlaceList plant_timer_on = list(save16(4449), 12);
/// year in which plant timer 0–11 started (corrected UTC), 0 = never
inline constexpr PlaceList plant_start_year = list(save16(4485), 12);
/// month 1–12 in which plant timer 0–11 started (corrected UTC), 0 = never
inline constexpr PlaceList plant_start_month = list(save16(4497), 12);
/// day 1–31 in which plant timer 0–11 started (corrected UTC), 0 = never
inline constexpr PlaceList plant_start_day = list(save16(4509), 12);
/// hour 0–23 in which plant timer 0–11 started (corrected UTC), 0 = never
inline constexpr PlaceList plant_start_hour = list(save16(4521), 12);
/// minute 0–59 in which plant timer 0–11 started (corrected UTC), 0 = never
inline constexpr PlaceList plant_start_minute = list(save16(4533), 12);
/// second 0–59 in which plant timer 0–11 started (corrected UTC), 0 = never
inline constexpr PlaceList plant_start_second = list(save16(4545), 12);
/// growing time of plant timer 0–11 in minutes
inline constexpr PlaceList plant_growing_minutes = list(save16(4558), 12);
/// x (dots) at which character 0 and 1 of the pair was left
inline constexpr PlaceList pair_x = list(save16(4575), 2);
/// y (dots) at which character 0 and 1 of the pair was left
inline constexpr PlaceList pair_y = list(save16(4577), 2);
/// field hit points kept for line-up members 0 and 1
inline constexpr PlaceList pair_hit_points = list(save16(4579), 2);
/// a fall costs line-up members 0 and 1 a twentieth of this
inline constexpr PlaceList pair_fall_damage_base = list(save16(4581), 2);
/// map code of character 0 and 1: (map & 63) × 4 + place
inline constexpr PlaceList pair_map = list(save16(4591), 2);
/// x (dots) at which character 0 and 1 was last placed on a map
inline constexpr PlaceList pair_entry_x = list(save16(4593), 2);
/// y (dots) at which character 0 and 1 was last placed on a map
inline constexpr PlaceList pair_entry_y = list(save16(4595), 2);
/// movable field objects remembered on this map, 0–20
inline constexpr Place kept_object_count = save16(4597);
/// x (dots) of each remembered field object
inline constexpr PlaceList kept_object_x = list(save16(4601), 20);
/// y (dots) of each remembered field object
inline constexpr PlaceList kept_object_y = list(save16(4621), 20);
/// field character number of each remembered object, 0 = free entry
inline constexpr PlaceList kept_object_character = list(save16(4641), 20);
/// picture number of each remembered object, low byte only
inline constexpr PlaceList kept_object_picture = list(save16(4661), 20);
/// facing of each remembered field object
inline constexpr PlaceList kept_object_facing = list(save16(4681), 20);
/// what the player character is doing
inline constexpr PlaceList player_action_status = bits16(4728, 1);
/// which of the characters 0 and 1 the player steers; low byte is read every frame
inline constexpr Place pair_leader = save16(4729);
/// not 0: the next return from a fall ends the separation of the pair and clears this
inline constexpr Place pair_rejoin_after_fall = save16(4730);
/// field character that the party carries, 0 for none
inline constexpr Place carried_character = save16(4731);
/// strength of the white fog over the map in percent
inline constexpr Place white_fog = save16(4732);
/// waves over the map: 0 off or colour + 1, then blend, speed and width
inline constexpr PlaceList wave_fog = list(save16(4733), 4);
/// play time at which the drop item was used: hours
inline constexpr Place drop_boost_hours = save16(4751);
/// … minutes 0–59
inline constexpr Place drop_boost_minutes = save16(4752);
/// … seconds 0–59
inline constexpr Place drop_boost_seconds = save16(4753);
/// 1 while the drop item works (one hour of play time)
inline constexpr Place drop_boost_on = save16(4754);
/// sold marks of the random general goods
inline constexpr PlaceList general_goods_sold = list(save16(4791), 6);
/// random stream of the thaw room, first state word (all four 0 = never drawn)
inline constexpr WidePlace thaw_random_x = save64(4797);
/// … second state word
inline constexpr WidePlace thaw_random_y = save64(4801);
/// … third state word
inline constexpr WidePlace thaw_random_z = save64(4805);
/// … fourth state word
inline constexpr WidePlace thaw_random_w = save64(4809);
/// row of the monster book on which it opens
inline constexpr Place monster_book_row = save16(4813);
/// item chosen last in battle
inline constexpr Place battle_item = save16(4814);
/// steps since the walking counter S[1258] last rose (1 step riding, 10 on foot make one)
inline constexpr Place step_count_part = save16(4815);
/// 1 when daily quest 0–2 is accepted
inline constexpr PlaceList daily_quest_accepted = list(save16(4816), 3);
/// item tab on which the battle item list reopens
inline constexpr Place battle_item_tab = save16(4819);
/// 1 when the one-off exchange goods 373 and 374 (formations 19 and 20) are bought
inline constexpr PlaceList exchange_once_sold = list(save16(4820), 2);
/// 1 when the one-off premium goods 283 and 284 are bought
inline constexpr PlaceList premium_once_sold = list(save16(4822), 2);
/// where the monsters of the daily quests live: position of the habitat in the monster book, 0 none
inline constexpr PlaceList daily_quest_habitats = list(save16(4824), 3);
/// the day on which the daily quests were chosen, `day_count` + 1
inline constexpr Place daily_quest_day = save16(4827);
/// member who waits while the pair is separated, numbered by the order of members
inline constexpr Place pair_waiting_member = save16(4830);
/// above 0: queued slide keys move at double speed and one-way gates block warps while riding
inline constexpr Place slide_fast = save16(4834);
/// facing with which the pair was last placed: bits 0–7 character 0, bits 8–15 character 1
inline constexpr Place pair_entry_facing = save_u16(4835);
/// nine countdowns for each of the first two line-up places (row = counter, column = place)
inline constexpr PlaceTable pair_counters = table(save16(4836), 9, 2);
/// auto-battle tactics of each character: 0 balance, 1 attack, 2 support, 3 economy, 4 custom; new
/// game 1
inline constexpr PlaceList tactics_type = list(save16(4868), 6);
/// custom tactics, row = action kind 0–5, column = character: 0 most likely … 3 never
inline constexpr PlaceTable custom_tactics = table(save16(4874), 6, 6);
/// item ids that the next thaw hands out, in order
inline constexpr PlaceList thaw_items = list(save16(4910), 84);
/// place of moving floor 0: x, y, facing + 256 × speed (below 256 = none kept)
inline constexpr PlaceTable moving_floor_state = table(save16(4994), 16, 3);
/// uses of each break-skill tier, row = tier 0–2, column = character: 0–9,999
inline constexpr PlaceTable break_skill_experience = table(save16(5054), 3, 8);
/// level of each break-skill tier already rewarded, row = tier 0–2, column = character: 0–9
inline constexpr PlaceTable break_skill_level = table(save16(5078), 3, 8);
/// battles won towards each character's own formations: 0–50
inline constexpr PlaceList formation_experience = list(save16(5102), 8);
/// strength each character has from passive skills
inline constexpr PlaceList passive_strength = list(save16(5110), 8);
/// vitality from passive skills
inline constexpr PlaceList passive_vitality = list(save16(5118), 8);
/// agility (SPD) from passive skills
inline constexpr PlaceList passive_agility = list(save16(5126), 8);
/// mind (INT, MND) from passive skills
inline constexpr PlaceList passive_mind = list(save16(5134), 8);
/// magic defence (MVIT, MDEF) from passive skills
inline constexpr PlaceList passive_magic_defence = list(save16(5142), 8);
/// auto-battle; set to 0 when the party is beaten
inline constexpr Place auto_battle = save16(5163);
/// sold marks of the random armour on offer, one element for each of 12 map shops
inline constexpr PlaceTable armour_shop_sold = bit_table(5301, 12, 1);
/// difficulty of the last regular battle won: 0–3; decides the treasure bonus
inline constexpr Place won_difficulty = save16(5323);
/// battles won, 0–10,000, then 0 again
inline constexpr Place battles_won = save16(5324);
/// how often item id 0–320 was used, or worn in a finished battle, 0–9,999; element 5450 + id
inline constexpr PlaceList item_uses = list(save16(5450), 321);
/// byte position in the script image of the messages that all maps share; searched last when a
/// message jumps
inline constexpr Place shared_messages_at = save_u16(5800);
/// sold marks of the random weapons on offer, one element for each of 12 map shops
inline constexpr PlaceTable weapon_shop_sold = bit_table(5803, 12, 1);
/// the stored value is never read: script conditions get the number of party members
inline constexpr Place party_size_query = save16(5820);
/// leader of party_work_order: 0 the first of the line-up, 99 plain order (not stored), else a
/// field-character number
inline constexpr Place work_order_leader = save16(5821);
/// character numbers 0–5 in the order in which scripts address the party (script characters 254 or
/// 256, then 253 … 250), leader first; 99 = nobody
inline constexpr PlaceList party_work_order = list(save16(5822), 6);
/// field-character number under which story character k (0–7) stands on the map
inline constexpr PlaceList party_field_characters = list(save16(5828), 8);
/// recorded x of story character k in dots; x and y both 0 = no record
inline constexpr PlaceList recorded_x = list(save16(5836), 8);
/// recorded y of story character k in dots
inline constexpr PlaceList recorded_y = list(save16(5844), 8);
/// recorded facing 0–3 of story character k
inline constexpr PlaceList recorded_facing = list(save16(5852), 8);
/// ninth row of party_field_characters (script character 246)
inline constexpr Place party_field_character_8 = save16(5865);
/// ninth row of recorded_x
inline constexpr Place recorded_x_8 = save16(5866);
/// ninth row of recorded_y
inline constexpr Place recorded_y_8 = save16(5867);
/// ninth row of recorded_facing
inline constexpr Place recorded_facing_8 = save16(5868);
/// name number of the %N command found within 100 bytes after a page end
inline constexpr Place next_speaker = save16(5870);
/// a write of 1 or 2 queues that story notice and is not stored
inline constexpr Place story_notice_request = save16(5874);
/// a write of n ≥ 1 announces new goods in shop n and is not stored
inline constexpr Place shop_goods_notice_request = save16(5875);
/// a write of 1 or more announces new goods at the exchange and is not stored
inline constexpr Place exchange_goods_notice_request = save16(5876);
/// answer k of a choice: 0 selectable, 1 greyed, 2 was greyed in a decided choice (0 again when the
/// page is cleared)
inline constexpr PlaceList choice_marks = list(save16(5882), 8);
/// not 0: scripted about-turns pass through the direction between; 1 at every map load
inline constexpr Place smooth_about_turn = save16(5890);
/// wait of a smooth about-turn in frames; 3 at every map load
inline constexpr Place about_turn_wait = save16(5891);
/// story level of the goods that the next shop request offers
inline constexpr Place shop_level = save16(5892);
/// view x recorded together with story character 0, in dots
inline constexpr Place recorded_view_x = save16(5893);
/// view y recorded together with story character 0, in dots
inline constexpr Place recorded_view_y = save16(5894);
/// expression for the next named speaker, once: face × 100 + mouth, −1 = none
inline constexpr Place next_expression = save16(5896);
/// result of a visit. At the quest board: 1 the reward is taken, 2 left there. In a shop: 1
/// something is bought, 2 gear is sold, 3 other things
inline constexpr Place came_of_visit = save16(5897);
/// engine passes to run before the next picture when a message call returns (%Z(0)); then 0
inline constexpr Place return_hidden_passes = save16(5996);
/// level on which the player passes a multi-level crossing, 0 = none
inline constexpr Place crossing_level = save16(5997);
/// never stored: a write asks for at least that many engine passes before the next picture
/// (not_flip_cnt)
inline constexpr Place hidden_passes_command = save16(5999);
/// work-record number of the armour each character wears in style 0; 0 = none
inline constexpr PlaceList worn_armour_record = list(save16(6000), 6);
/// the same for style 1
inline constexpr PlaceList worn_armour_record_style1 = list(save16(6006), 6);
/// the same for style 2
inline constexpr PlaceList worn_armour_record_style2 = list(save16(6012), 6);
/// work-record number of the helm of each character; 0 = none
inline constexpr PlaceList worn_helm_record = list(save16(6018), 6);
/// armour pieces in the bag (positions 0–149): record number << 8 | (item id − 197), 0xFFFF empty
inline constexpr PlaceList armour_bag = list(save_u16(6024), 150);
/// random armour on offer, 3 for each of 12 map shops (list positions 150–185): record number << 8
/// | (item id − 197)
inline constexpr PlaceTable armour_shop_stock = table(save_u16(6174), 12, 3);
/// state of every armour piece, a row of 12 for record number 1–186 (1–150 owned, 151–186 shop
/// stock)
inline constexpr PlaceTable armour_records = table(save16(6210), 182, 12);
/// pieces of draw-box row 0–54 drawn since the last refill
inline constexpr PlaceList draw_counts = list(save16(8400), 55);
/// how often the reward of panel mission 0–39 was taken, 0–9,999
inline constexpr PlaceList mission_clears = list(save16(8600), 40);
/// progress of panel mission 0–39 towards its target
inline constexpr PlaceList mission_progress = list(save16(8720), 40);
/// battle pass: free reward of row 0–99 taken
inline constexpr PlaceList pass_free_taken = bits16(8840, 7);
/// battle pass: premium reward of row 0–99 taken
inline constexpr PlaceList pass_premium_taken = bits16(8847, 7);
/// battle-pass points 0–10,000; level = points / 100
inline constexpr Place pass_points = save16(8854);
/// grid cell 0–17 (row × 6 + column) of each character in formation 0–20; element 8855 + 6 ×
/// formation + character
inline constexpr PlaceTable formation_cells = table(save16(8855), 21, 6);
/// how often each character used skill 0–124, 0–9,999; element 9000 + 125 × character + skill
inline constexpr PlaceTable skill_uses = table(save16(9000), 6, 125);
/// rail that the player rides, index + 1; 0 = none
inline constexpr Place rail_number = save16(9910);
/// speed of the player when the rail ride began
inline constexpr Place rail_speed = save16(9911);
/// steps taken forward on the rail; 9,999 = at its end
inline constexpr Place rail_steps = save16(9912);
/// encounter rate chosen for lure area 0–39: 0 none, 1 half, 2 normal (new game), 3 double, 4
/// triple
inline constexpr PlaceList lure_level = list(save16(9920), 40);
/// never stored: a write of 1 lifts the write guards of both script setters until the next map load
inline constexpr Place write_guard_command = save16(9999);
/// gauge of lure area 0–39: 100 = all five rates can be chosen; 50 in a new game
inline constexpr PlaceList lure_gauge = list(save16(10000), 40);
/// uses of SP skill 125–160, one count for all characters, 0–9,999; stated as element 9125 + skill
inline constexpr PlaceList sp_skill_uses = list(save16(10040), 36);
/// last skill that each character chose in battle: 1 an SP skill, 0 an ordinary one
inline constexpr PlaceList skill_cursor_kind = list(save16(10076), 8);
/// composter points left over from earlier conversions, 0–99
inline constexpr Place pot_points = save16(10084);
/// records 183–186 of armour_records, which don't fit there
inline constexpr PlaceTable armour_stock_records = table(save16(10085), 4, 12);
/// names that the player gave the party members, letter by letter; 0 ends a name, and an empty name
/// means that the member keeps the usual one
inline constexpr PlaceTable given_names = table(save16(10140), 6, 5);

// Marks of the game: `scr_flg`.

/// cleared at every map load; nothing in the game reads it
inline constexpr Place script_scratch = save_byte(0);
/// answer of the script's last item check or removal: 0 no, 1 yes
inline constexpr Place item_check_result = save_byte(1);
/// answer of the last item check or treasure box: 0 none held, 1 room left or taken, 2 no room, 3
/// the box was empty
inline constexpr Place item_status = save_byte(2);
/// kind of what the last treasure box held; 99 set before the box operation = only look inside
inline constexpr Place box_reward_kind = save_byte(3);
/// bit c + 1 set: field character c (0 or 1) stands on a floor switch
inline constexpr PlaceList switch_pressed = bits8(6, 1);
/// three bit sets for the current map; scripts test and change the bit numbered by acting_character
inline constexpr PlaceList map_marks = bits8(7, 3);
/// leader's field character number + 1 (1 or 2); 2 after a pushed block has come to rest
inline constexpr Place acting_character = save_byte(10);
/// 0 the view follows the leader, 1 a script holds or moves it
inline constexpr Place view_held = save_byte(13);
/// 1: saving is forbidden here
inline constexpr Place no_save_area = save_byte(15);
/// 1: one direction press keeps the leader sliding until something blocks
inline constexpr Place slide_walk = save_byte(16);
/// copy of the party slots S[1214-1219]: character number per slot, -1 empty
inline constexpr PlaceList kept_party_slots = list(save_byte(19), 6);
/// set to 0 when a shop closes and its closing event 25 starts
inline constexpr Place shop_script_mark = save_byte(26);
/// 1: the next message warp goes to the kept position S[426-428]; the warp clears it
inline constexpr Place warp_to_kept_place = save_byte(27);
/// steps since the last encounter area, growing while at most 15; 16 after a warp, 0 inside an area
inline constexpr Place steps_outside_areas = save_byte(28);
/// facing of the third vehicle: 0 right, 1 up, 2 left, 3 down
inline constexpr Place third_vehicle_facing = save_byte(31);
/// cleared whenever the script interpreter stops for the frame
inline constexpr Place script_loop_mark = save_byte(35);
/// 1 while an event runs and holds the field
inline constexpr Place event_running = save_byte(36);
/// 0 on foot, 1 ship, 2 and 3 airship, 4 second ship state
inline constexpr Place ride_state = save_byte(37);
/// 1 after a defeat, 0 after a victory or a retry
inline constexpr Place battle_lost = save_byte(38);
/// facing of the parked ship: 0 right, 1 up, 2 left, 3 down
inline constexpr Place ship_facing = save_byte(39);
/// facing of the parked airship: 0 right, 1 up, 2 left, 3 down
inline constexpr Place airship_facing = save_byte(40);
/// copy of the line-up S[430-435]: character number per place, -1 empty
inline constexpr PlaceList kept_line_up = list(save_byte(41), 6);
/// copy of the battle rows S[699-704], one per character
inline constexpr PlaceList kept_formation_rows = list(save_byte(47), 6);
/// 0 none, 1 escape asked for, 2 and 3 arrive with an opening iris, 4 with a fade from black
inline constexpr Place warp_kind = save_byte(53);
/// 1: the ship stands on the world map
inline constexpr Place ship_parked = save_byte(54);
/// 1: the running event (kind 4) is a message event; cleared when the message ends
inline constexpr Place message_event = save_byte(55);
/// full-screen tint: 0 off, otherwise blend mode + 1; also hides the mini map below it
inline constexpr Place tint_mode = save_byte(56);
/// 1: the airship stands on the world map
inline constexpr Place airship_parked = save_byte(58);
/// 0 none; 1 black or 3 white over everything, 2 black or 4 white behind the message window, 5
/// black or 6 white down to the message window
inline constexpr Place screen_fill = save_byte(59);
/// the next map is entered behind a closed screen: 0 no, 1 black, other values white
inline constexpr Place enter_faded = save_byte(60);
/// 1: the next arrival on the world map is in the airship; 2 written on the world map: board it at
/// once
inline constexpr Place arrive_by_airship = save_byte(62);
/// 1: the view may pass the map's edges
inline constexpr Place free_scroll = save_byte(63);
/// opacity of the full-screen tint, 0-100 percent
inline constexpr Place tint_opacity = save_byte(64);
/// 1 puts the third vehicle on the world map; copied to third_vehicle_parked
inline constexpr Place third_vehicle_call = save_byte(65);
/// 1: the field starts the sub-quest event as soon as it is free
inline constexpr Place sub_quest_event_due = save_byte(66);
/// frames until the name of the place appears; while not 0 an unchanged name is shown again
inline constexpr Place map_name_delay = save_byte(71);
/// 1: the followers walk behind the leader; writing another value than 0 sets them up anew
inline constexpr Place followers_shown = save_byte(74);
/// progress of the first two daily quests, goal 15
inline constexpr PlaceList daily_quest_counts = list(save_byte(80), 2);
/// 1: every vehicle is stopped by the same cells and characters as the ship
inline constexpr Place ship_walls_for_all = save_byte(82);
/// progress of the third daily quest, goal 15
inline constexpr Place third_daily_quest_count = save_byte(83);
/// 1: map pictures and characters stand still
inline constexpr Place animation_halted = save_byte(85);
/// 1: the music does not follow the area of the map
inline constexpr Place area_music_off = save_byte(92);
/// 1: no random encounters
inline constexpr Place encounters_off = save_byte(93);
/// screen between two maps: 0 black with the loading picture, 1 black, 2 white
inline constexpr Place map_change_colour = save_byte(101);
/// any write sets the followers up anew
inline constexpr Place reform_followers = save_byte(109);
/// 1: the arena's fourth cup may be chosen, and rank 0 of the later cups
inline constexpr Place arena_fourth_cup_open = save_byte(119);
/// 1 per arena rank 0-7 once cleared; opens the next rank
inline constexpr PlaceList arena_ranks_cleared = list(save_byte(120), 8);
/// 99 at the start of a game
inline constexpr Place opening_mark = save_byte(133);
/// 1: direction input does not move the leader
inline constexpr Place walk_input_off = save_byte(134);
/// 2: scripted moves skip their waits and screen effects and the message log cannot be opened
inline constexpr Place scene_haste = save_byte(136);
/// 1: the message log key uses the plain soft keys; 1 at the start of a game
inline constexpr Place log_key_plain = save_byte(137);
/// 1: the world map may be opened
inline constexpr Place world_map_known = save_byte(138);
/// 1: map tiles stand still and no clouds pass
inline constexpr Place tile_animation_off = save_byte(139);
/// difficulty of this game: 0 easy, 1 normal, 2 hard, 3 very hard
inline constexpr Place difficulty = save_byte(140);
/// 0 no, other values an arena battle; 2 a series of five
inline constexpr Place arena_battle = save_byte(142);
/// 0 nothing pending; otherwise pop-up event 39 starts once S[106] has reached this value
inline constexpr Place pop_up_step = save_byte(145);
/// 1: the third vehicle stands on the world map
inline constexpr Place third_vehicle_parked = save_byte(146);
/// any write counts as progress in mission 18 (clear the first arena)
inline constexpr Place first_arena_won = save_byte(147);
/// any write counts as progress in mission 28 (clear the second arena)
inline constexpr Place second_arena_won = save_byte(151);
/// any write counts as progress in mission 38 (clear the third arena)
inline constexpr Place third_arena_won = save_byte(155);
/// achievement tier 0-3: 5,000, 25,000, 50,000 steps
inline constexpr Place walking_tier = save_byte(160);
/// achievement tier 0-3: 50, 100, 150 treasure boxes
inline constexpr Place boxes_tier = save_byte(161);
/// achievement tier 0-3: best combo 15, 30, 50
inline constexpr Place combo_tier = save_byte(162);
/// achievement tier 0-3: damage dealt 3,000, 8,000, 20,000
inline constexpr Place damage_tier = save_byte(163);
/// achievement tier 0-3: S[1239] (asked for as the best weapon state) 11, 25, 50
inline constexpr Place weapon_tier = save_byte(164);
/// 1: scripted view moves start and end softly
inline constexpr Place eased_view_moves = save_byte(167);
/// 1: scripted character moves follow a curve in time
inline constexpr Place curved_moves = save_byte(168);
/// 1: the next name of a place is not shown; clears itself
inline constexpr Place skip_map_name = save_byte(169);
/// 1: the running event cannot be skipped
inline constexpr Place skip_forbidden = save_byte(174);
/// the message log cannot be opened: 0 it can, 2 until the next opening effect, 3 until the field
/// is free again
inline constexpr Place log_blocked = save_byte(177);
/// set to 0 in the save made after the ending
inline constexpr Place clear_save_mark = save_byte(178);
/// 1: a dark strip behind the text banners
inline constexpr Place banner_strip = save_byte(179);
/// 1: no new clouds over the map
inline constexpr Place clouds_off = save_byte(182);
/// 1: the store review page has been opened
inline constexpr Place review_opened = save_byte(185);
/// 1: a lured battle was requested; the battle's end saves quickly and clears it
inline constexpr Place lure_battle_asked = save_byte(198);
/// 1: the text command %n8 shows the 64-bit value at S[1240]
inline constexpr Place number_is_record = save_byte(201);
/// 1: the text command %n8 shows the damage of the training battle, unless 201 is set
inline constexpr Place number_is_training = save_byte(202);
/// 1: the item event of sub-quest 70 (205), 71 (206) has run
inline constexpr PlaceList item_quest_done_a = list(save_byte(205), 2);
/// 1: the item event of sub-quest 76 (208), 84 (209), 82 (210) has run
inline constexpr PlaceList item_quest_done_b = list(save_byte(208), 3);
/// 1: inside the airship's cabin after a warp to point 43; changes the music of map 17
inline constexpr Place aboard_airship = save_byte(211);
/// 1: menu, saving and missions answer with their lock message
inline constexpr Place menu_locked = save_byte(219);
/// one per damage milestone: 0 not reached or declined, 1 reached, 2 shared
inline constexpr PlaceList damage_milestones = list(save_byte(223), 4);
/// 1: a damage milestone has just been reached; the field then offers to share it
inline constexpr Place milestone_news = save_byte(227);
/// 1 per message event 0-169 once it has run
inline constexpr PlaceList events_seen = list(save_byte(230), 170);
/// per quest id 0-168: 0 hidden, 1 under way, 2 cleared, 3 rewarded
inline constexpr PlaceList quest_states = list(save_byte(400), 169);
/// low byte of the held count, items 321-440
inline constexpr PlaceList key_item_counts_low = list(save_u8(600), 120);
/// 1: a message warp within the same map loads the map anew
inline constexpr Place warp_reloads_map = save_byte(1448);
/// bit 2m set: monster m (0-471) stands in the monster book
inline constexpr PlaceList monsters_met = bits8(1449, 118);
/// facing of the ship, 0-3, as the vehicle table stores it
inline constexpr Place ship_kept_facing = save_byte(1567);
/// facing of the third vehicle, 0-3, as the vehicle table stores it
inline constexpr Place third_vehicle_kept_facing = save_byte(1570);
/// 1: the two leaders cannot be exchanged
inline constexpr Place pair_switch_off = save_byte(1652);
/// 1: the layers of bridges and other crossings are drawn even with nobody on them
inline constexpr Place crossing_drawn = save_byte(1661);
/// how many treasury keys (item 375) were bought; the count of held items that includes worn ones
/// returns this number
inline constexpr Place treasury_keys_bought = save_byte(1662);
/// high byte of the held count, items 321-440
inline constexpr PlaceList key_item_counts_high = list(save_u8(2000), 120);
/// high byte of the held count, items 0-320
inline constexpr PlaceList item_counts_high = list(save_u8(2120), 321);
/// low byte of the held count, items 0-320
inline constexpr PlaceList item_counts_low = list(save_u8(2700), 321);
/// per cup 1-4 and rank 0-3: battles won in a row, 0-5, 5 = mastered
inline constexpr PlaceTable arena_wins = table(save_byte(4292), 4, 4);
/// one-off goods 100-149 of the weapon and armour shops: 0 on sale, other values sold
inline constexpr PlaceList goods_sold_more = list(save_byte(5450), 50);
/// one-off goods 0-99 of the weapon and armour shops: 0 on sale, other values sold
inline constexpr PlaceList goods_sold = list(save_byte(5500), 100);
/// per monster 0-471: 0 its page is still marked new, 1 read
inline constexpr PlaceList monster_page_read = list(save_byte(5600), 472);
/// how map 0-43 is entered next: 0 normally, 1 faded, 2 faded without its name, 3 with a hidden
/// leader; entering clears it
inline constexpr PlaceList map_entry_kind = list(save_byte(6800), 44);
/// 1: the automatic save is written when the leader next stands still
inline constexpr Place save_at_next_stop = save_byte(6990);
/// 1: the message window is visible
inline constexpr Place message_window_shown = save_byte(6992);
/// how many of the upgrades for games saved by older versions this game has had
inline constexpr Place game_version = save_byte(6999);

// The system record, which all slots share: `sys_save`.

/// 1 once the system record has been written; a stored record with 0 here is ignored
inline constexpr Place record_made = sys_byte(0);
/// music volume, 0-100; first 50
inline constexpr Place option_music_volume = sys_byte(2);
/// vibration: 0 off, 1 on; first 1
inline constexpr Place option_vibration = sys_byte(3);
/// save slot 0-4 last saved or loaded
inline constexpr Place last_slot = sys_byte(4);
/// text: 0 slow, 1 normal, 2 at once; first 2
inline constexpr Place option_text_speed = sys_byte(6);
/// other values than 0 double the walking speed
inline constexpr Place double_walk_speed = sys_byte(9);
/// 1: the premium rewards of the battle pass are unlocked
inline constexpr Place premium_pass_on = sys_byte(13);
/// 1 once an automatic save exists
inline constexpr Place auto_save_made = sys_byte(17);
/// 1 once the ending has been reached
inline constexpr Place game_cleared = sys_byte(19);
/// other values than 0 silence everything
inline constexpr Place sound_muted = sys_byte(20);
/// dropped items in battle: 0 fly to the party, 1 vanish at once
inline constexpr Place option_drops_vanish = sys_byte(21);
/// battle effects: 0 hidden, 1 shown, 2 light; first 1
inline constexpr Place option_battle_effects = sys_byte(22);
/// low four bits not 0: the character boarding in event 42 walks twice as fast
inline constexpr Place scene_walk_speed = sys_byte(24);
/// difficulty: 0 easy, 1 normal, 2 hard, 3 very hard; first 1
inline constexpr Place option_difficulty = sys_byte(25);
/// sound-effect volume, 0-100; first 50
inline constexpr Place option_effect_volume = sys_byte(26);
/// battle voice volume, 0-100; first 0
inline constexpr Place option_voice_volume = sys_byte(27);
/// walking by: 0 tap with route, 1 tap straight, 2 pad, 3 large pad, 4 small pad; first 2 if the
/// player begins with a finger on a touchscreen
inline constexpr Place option_move_mode = sys_byte(28);
/// option without a name, 0 or 1
inline constexpr Place option_6 = sys_byte(29);
/// 1 after the story has ended, until a new game begins: the title shows the land at dawn
inline constexpr Place title_variant = sys_byte(30);
/// 1 while keyboard or gamepad are used: cursors are shown and the on-screen pad is hidden
inline constexpr Place keys_in_use = sys_byte(31);
/// 1 once the store review page has been opened
inline constexpr Place review_done = sys_byte(32);
/// application version whose data files are installed
inline constexpr Place data_version = sys32(33);
/// counts title entries 2, 1, 0, 2 ...; first 1
inline constexpr Place title_entries = sys_byte(37);
/// 0 Japanese, 1 English
inline constexpr Place option_language = sys_byte(41);
/// pad size last chosen: 0 normal, 1 large, 2 small
inline constexpr Place last_pad_size = sys_byte(42);
/// how many party models stay loaded between battles, 0-4
inline constexpr Place option_models_kept = sys_byte(43);
/// opacity of the on-screen pad, 10-100 percent; first 100
inline constexpr Place pad_opacity = sys_byte(44);
/// 1: battles against much weaker enemies are won at once
inline constexpr Place option_quick_win = sys_byte(45);
/// sparkles under the finger: 0 hidden, 1 shown; first 1
inline constexpr Place option_tap_effect = sys_byte(46);
/// 1 after the first visit to the premium shop
inline constexpr Place premium_shop_seen = sys_byte(47);
/// 1: with the pad the leader goes on after the key is let go
inline constexpr Place option_keep_walking = sys_byte(51);
/// battles won since the last premium point, 0-2
inline constexpr Place battles_to_premium_point = sys_byte(52);
/// option without a name, 0 or 1
inline constexpr Place option_18 = sys_byte(53);
/// random encounters: 1 half, 3 double, other values normal; first 2
inline constexpr Place option_encounter_rate = sys_byte(54);
/// save button in the field: 0 hidden, 1 shown; first 1
inline constexpr Place option_save_button = sys_byte(55);
/// world map button in the field: 0 hidden, 1 shown
inline constexpr Place option_world_map_button = sys_byte(56);
/// battle commands: 0 on the right, 1 on the left
inline constexpr Place option_commands_left = sys_byte(61);
/// tap mode last chosen: 0 with route, 1 straight
inline constexpr Place last_tap_mode = sys_byte(62);
/// option without a name, 0 or 1
inline constexpr Place option_22 = sys_byte(63);
/// 1: battle lists open on the last command and skill; first 1
inline constexpr Place option_remember_command = sys_byte(64);
/// mini map offers 2 + this many sizes, 0-3; first 1
inline constexpr Place option_mini_map_steps = sys_byte(65);
/// option without a name, 0 or 1
inline constexpr Place option_25 = sys_byte(66);
/// option without a name, 0 or 1
inline constexpr Place option_17 = sys_byte(67);
/// battles won, counted 0-5 over and over
inline constexpr Place battle_round = sys_byte(68);
/// battles won since the boost "status items" last gave one
inline constexpr Place battles_to_boost_item = sys_byte(69);
/// 1: the game may offer to share results; first 1
inline constexpr Place option_sharing = sys_byte(72);
/// 1 per damage milestone once its share has been rewarded
inline constexpr PlaceList milestones_paid = list(sys_byte(77), 4);
/// 1 once the bonus for the first shared draw has been paid
inline constexpr Place share_bonus_paid = sys_byte(82);
/// battle: 0 a single possible target is taken at once, 1 every target is chosen
inline constexpr Place option_choose_targets = sys_byte(88);
/// last clock check of the thaw room: year (0 = none), month, day, hour, minute
inline constexpr PlaceList thaw_clock = list(sys_u16(90), 5);
/// gamepad: 1 on, 2 off until the next start
inline constexpr Place gamepad_on = sys_byte(101);
/// logical button 4-11 for confirm, back and five more functions; first 9, 11, 4, 8, 10, 7, 5
inline constexpr PlaceList gamepad_buttons = list(sys_byte(102), 7);
/// bit 0: notice before a purchase shown; bit 1: notice before a refresh shown
inline constexpr PlaceList premium_notices_seen = sys_bits(109, 1);
/// the four words of random stream 1, which the crafting draws use
inline constexpr PlaceList draw_random_state = list(sys32(110), 4);
/// 1 in a new record
inline constexpr PlaceList unused_ones = list(sys_byte(133), 7);
/// opacity of the other on-screen buttons, 10-100 percent; first 100
inline constexpr Place button_opacity = sys_byte(141);
/// tickets for the crafting draw, 0-99
inline constexpr Place draw_tickets = sys_byte(142);
/// battle speed: 0 normal, 1 double, 2 triple
inline constexpr Place option_battle_speed = sys_byte(144);
/// graphics: 0 speed first, 1 standard, 2 high
inline constexpr Place option_quality = sys_byte(145);
/// other values than 0: walking on the world map uses the step length of the other maps
inline constexpr Place world_steps_as_on_maps = sys_byte(146);
/// automatic battle goes on into the next battle: 0 no, 1 yes
inline constexpr Place option_keep_auto_battle = sys_byte(147);
/// 1 per daily quest once rewarded; cleared each new day
inline constexpr PlaceList daily_quests_done = list(sys_byte(148), 3);
/// days played, 0-100, then 0 again
inline constexpr Place day_count = sys_byte(151);
/// clear counts of the missions 9, 19, 29, 39, shared by all save slots
inline constexpr PlaceList shared_mission_clears = list(sys_u16(183), 4);
/// set to 0 each new day
inline constexpr Place daily_mark = sys_byte(194);
/// year of the last counted day; 0 = never
inline constexpr Place last_day_year = sys_u16(195);
/// month of the last counted day
inline constexpr Place last_day_month = sys_byte(197);
/// day of the month of the last counted day
inline constexpr Place last_day_day = sys_byte(198);
/// 1: the terms of use are accepted
inline constexpr Place terms_accepted = sys_byte(199);
/// position of the on-screen pad, x offset
inline constexpr Place pad_x = sys16(200);
/// position of the on-screen pad, y offset
inline constexpr Place pad_y = sys16(202);
/// reward mark of the daily quests 160-162 (quest id + 50)
inline constexpr PlaceList daily_quests_done_by_id = list(sys_byte(210), 3);
/// how often the device clock was found turned back
inline constexpr Place clock_violations = sys_u8(250);
/// how many of them the player has been told of
inline constexpr Place clock_violations_shown = sys_u8(251);
/// 1: the server check has counted this violation already; the next local check clears it instead
/// of counting
inline constexpr Place clock_violation_counted = sys_byte(252);
/// seconds of play until the thaw room opens again
inline constexpr Place thaw_lock_seconds = sys_u16(253);
/// 1: the thaw room is locked
inline constexpr Place thaw_locked = sys_byte(255);
/// 1: the player has used the reset of the violations
inline constexpr Place violation_reset_used = sys_byte(256);
/// 1 once the storage permission has been asked for
inline constexpr Place storage_asked = sys_byte(257);
/// effects during automatic battle: 0 hidden, 1 shown
inline constexpr Place option_effects_in_auto = sys_byte(259);
/// roulette plays left, 0 up to roulette_cap
inline constexpr Place roulette_plays = sys_byte(260);
/// most roulette plays; 99
inline constexpr Place roulette_cap = sys_byte(261);
/// 1: the menu bar stays open when a screen opens; first 1
inline constexpr Place option_keep_menu_bar = sys_byte(263);
/// 1: the daily quests are accepted by themselves; first 1
inline constexpr Place option_accept_daily = sys_byte(264);
/// extra steps of random stream 0 on a new day
inline constexpr Place daily_random_steps = sys_byte(265);
/// mini map: 0 hidden, 1 up to 2 + option_mini_map_steps, the last one whole areas; first 1
inline constexpr Place mini_map_size = sys_byte(266);
/// battle camera mode 0 or 1
inline constexpr Place option_battle_camera = sys_byte(267);
/// strength in use of the secret-room boosts, 0 off
inline constexpr PlaceList boost_strengths = list(sys_byte(268), 15);
/// bought level of the secret-room boosts, 0 none
inline constexpr PlaceList boost_levels = list(sys_byte(283), 15);
/// 1 per shared free reward of the battle pass once taken: rows 9, 29, 49, 69, 89
inline constexpr PlaceList shared_pass_free_taken = list(sys_u16(302), 5);
/// 1 per shared premium reward of the battle pass once taken: rows 19, 39, 59, 79, 99
inline constexpr PlaceList shared_pass_premium_taken = list(sys_u16(312), 5);
/// opacity of the mini map: 0-9 = 10-100 percent; first 6
inline constexpr Place option_mini_map_opacity = sys_byte(349);
/// occasions since the last advertisement: saves, battles, map warps, returns to the title
inline constexpr PlaceList advert_counts = list(sys_byte(350), 4);

}  // namespace seirinki::place

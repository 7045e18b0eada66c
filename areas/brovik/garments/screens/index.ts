/*
 * Gives the garments room an empty set of screens.
 */
import type { RoomScreens } from '../../workspace/screens/roomScreens';

export const garmentsScreens: RoomScreens = {};

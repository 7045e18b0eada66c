/*
 * Gives the profile tab of the business side its settings screen.
 */
import type { RoomScreens } from './roomScreens';
import { SettingsScreen } from './settings/SettingsScreen';

export const workspaceScreens: RoomScreens = { business: { profile: SettingsScreen } };

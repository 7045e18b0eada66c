/*
 * Registers the settings page of each area under '<area> <destination>', and the appearance page
 * under its menu key.
 */
import { AppearancePage } from './AppearancePage';
import type { RoomScreens } from './roomScreens';
import { ClientSettings, NetworkSettings } from './SettingsPages';

export const workspaceScreens: RoomScreens = {
  pages: { 'bn Settings': NetworkSettings, 'cr Settings': ClientSettings },
  settingsPages: { appearance: AppearancePage },
};

import { type ComponentType, createContext, useContext } from 'react';

import type { IconName } from '@/ui/Icon';
import type { BrovikOrder } from '../../records/work/orders';
import type { DetailName } from '../frame';
import type { BrovikTabKey } from '../tabs';
import type { Workspace } from '../workspace.types';

type TabScreens = Partial<Record<BrovikTabKey, ComponentType>>;

export interface SettingsRow {
  group: 'Business' | 'Operations';
  title: string;
  subtitle: string;
  icon: IconName;
  color: string;
  onPress: (workspace: Workspace) => void;
}

/** What a room of the workspace draws. */
export interface RoomScreens {
  /** By tab, for the tailor's side. */
  business?: TabScreens;
  /** By tab, for the client's side. */
  individual?: TabScreens;
  /** They cover the tab while the frame's field of that name is set. */
  details?: Partial<Record<DetailName, ComponentType>>;
  /** Parts of a business's order detail, below the order's own. */
  orderSections?: readonly ComponentType<{ order: BrovikOrder }>[];
  /** Rows of the settings menu. */
  settings?: readonly SettingsRow[];
  /** Pages that the settings tab shows in place of its menu, by their name. */
  settingsPages?: Readonly<Record<string, ComponentType>>;
  /** Sheets that may open over any screen. */
  sheets?: readonly ComponentType[];
  /** In the header of the tailor's side. */
  bell?: ComponentType;
}

export const RoomScreensContext = createContext<readonly RoomScreens[]>([]);

/** What all rooms draw, in their order. */
export const useRoomScreens = (): readonly RoomScreens[] => useContext(RoomScreensContext);

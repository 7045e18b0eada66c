import { type ComponentType, createContext, useContext } from 'react';

import type { IconName } from '@/ui/Icon';
import type { tints } from '@/ui/theme';
import type { TailorIdentity } from '../../records/people/tailorIdentity';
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
  tint: keyof typeof tints;
  /** What it opens: a tab, or one of the `settingsPages`. */
  tab?: BrovikTabKey;
  page?: string;
}

/** Where parts of a business's order detail stand, from its top. */
export const orderPlaces = [
  'edit',
  'details',
  'references',
  'financials',
  'funds',
  'sale',
  'status',
  'handover',
  'return',
  'staff',
  'notes',
  'trail',
  'sublets',
  'actions',
] as const;

export interface OrderSection {
  place: (typeof orderPlaces)[number];
  /** Without it: always. */
  isShown?: (order: BrovikOrder) => boolean;
  Section: ComponentType<{ order: BrovikOrder }>;
}

/** What a room of the workspace draws. */
export interface RoomScreens {
  /** By tab, for the tailor's side. */
  business?: TabScreens;
  /** By tab, for the client's side. */
  individual?: TabScreens;
  /** What covers the tab while the frame's field of that name is set. */
  details?: Partial<Record<DetailName, ComponentType>>;
  /** Parts of a business's order detail. */
  orderSections?: readonly OrderSection[];
  /** What a client can do with an order, below its summary. */
  clientOrderSections?: readonly ComponentType<{ order: BrovikOrder }>[];
  /** On the first screen of the client's side. */
  clientHomeSection?: ComponentType;
  /** Beside an order in the client's list. */
  clientOrderMark?: ComponentType<{ order: BrovikOrder }>;
  /** Rows of the settings menu. */
  settings?: readonly SettingsRow[];
  /** Pages that the settings tab shows in place of its menu, by their name. */
  settingsPages?: Readonly<Record<string, ComponentType>>;
  /** In the settings of the business, below its shop id. */
  shopIdActions?: ComponentType;
  /** Shows the finished works of a tailor to a client. */
  openTailorCatalog?: (workspace: Workspace, tailor: TailorIdentity) => void;
  /** Shows a garment to its buyer, by the id of the sale. */
  openPurchase?: (workspace: Workspace, agreementId: string) => void;
  /** Sheets that may open over any screen. */
  sheets?: readonly ComponentType[];
  /** In the header of the tailor's side. */
  bell?: ComponentType;
}

export const RoomScreensContext = createContext<readonly RoomScreens[]>([]);

/** What all rooms draw, in their order. */
export const useRoomScreens = (): readonly RoomScreens[] => useContext(RoomScreensContext);

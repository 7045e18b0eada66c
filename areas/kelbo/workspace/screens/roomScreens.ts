import { type ComponentType, createContext, type PropsWithChildren, useContext } from 'react';

import type { KelboEnquiry } from '@/contract/kelbo/enquiries';
import type { BackStep, Desk, WorkspaceSelection } from '../desk';
import type { KelboArea, KelboDestination } from '../routes';

type Pages = Partial<Record<`${KelboArea} ${KelboDestination}`, ComponentType>>;

type SelectionOf<Kind> = Extract<WorkspaceSelection, { kind: Kind }>;

export interface CaseSectionProps {
  enquiry: KelboEnquiry;
  perspective: 'sent' | 'received';
}

/** What a room shows in the workspace. */
export interface RoomScreens {
  pages?: Pages;
  /** Pages that need an acting context, which there isn't in production. */
  capacityPages?: Pages;
  /** They take the page's place while something of the kind is selected. */
  selections?: {
    [Kind in WorkspaceSelection['kind']]?: ComponentType<{ selection: SelectionOf<Kind> }>;
  };
  /** Pages of the settings of Business & Networks, by the name in `settingsPage`. */
  settingsPages?: Readonly<Record<string, ComponentType>>;
  /** Above the appearance in the settings of Clients & Relations. */
  clientSettings?: readonly ComponentType[];
  /** In an open enquiry, between it and the conversation. Only with an acting context. */
  caseSections?: readonly ComponentType<CaseSectionProps>[];
  /** Lies around the whole content, and draws something else in its place while that is open. */
  Cover?: ComponentType<PropsWithChildren>;
  /** Runs when somebody begins to work in a capacity. */
  begin?: (desk: Desk) => void;
  /** Closes the innermost thing that is open in the room's panels. */
  goBack?: BackStep;
}

export const RoomScreensContext = createContext<readonly RoomScreens[]>([]);

/** What all rooms show, in their order. */
export const useRoomScreens = (): readonly RoomScreens[] => useContext(RoomScreensContext);

import type { StoreApi } from 'zustand/vanilla';

import type { Fields } from '@/base/fields';
import type { BrovikJobRequest } from '../records/work/jobRequests';
import type { BrovikOrder } from '../records/work/orders';
import type { BrovikActionItem } from './actionItems';
import type { ClientRecord } from './clientRecords';

/** What a room does by itself while the workspace is open. */
export interface WorkspaceJob {
  /** The job restarts when one of these values changes; `false` stops it. */
  inputs: (workspace: Workspace) => readonly unknown[] | false;
  /**
   * Check `isCurrent` after each await. Returns the function that releases timers, channels and
   * listeners.
   */
  start: (workspace: Workspace, isCurrent: () => boolean) => (() => void) | void;
}

/** What the workspace needs to know of a slice. */
export interface ListedSlice {
  name: string;
  initial: () => object;
  /** Fields that the phone keeps after the workspace has been closed. */
  kept: readonly string[];
}

export interface Identified {
  id: string;
}

/** A kind of record that is safe once it was entered, also without a network. */
export interface UnsentKind<Item extends Identified = Identified> {
  name: string;
  /** Title of the alert if the server refuses it later on: "Client not saved". */
  refusal: string;
  /** How people know the record, for that alert. */
  nameOf?(record: Item): string;
  /** Where its records show. See `listIn`. */
  list?: {
    of(workspace: Workspace): readonly Item[];
    set(workspace: Workspace, records: Item[]): void;
  };
  /** What the server takes of the second state: see `records/mapping/changes.ts`. By default: all. */
  changesOf?(before: Item | null, after: Item): string[];
  /** Saves what the record holds by then. If it returns the stored one, that one shows from then on. */
  save(workspace: Workspace, record: Fields): Promise<Item | void>;
  remove?(workspace: Workspace, id: string): Promise<void>;
  /** What to send in place of a record that would be refused again. */
  mended?(workspace: Workspace, refused: Fields, isGone: boolean): Item;
}

/** Looks only at the workspace's slices. */
export type ActionSource = (workspace: Workspace) => readonly BrovikActionItem[];

/** Looks only at the workspace's slices. */
export type ClientRecordSource = (workspace: Workspace) => readonly ClientRecord[];

/** Why an order can't have this status yet, as an alert. Null if nothing is in its way. */
export type OrderGate = (
  workspace: Workspace,
  order: BrovikOrder,
  status: string,
) => { title: string; message: string } | null;

/** What becomes of a client's request once the business accepts it. */
export interface RequestAcceptance {
  /** Stores the acceptance and goes on with the work. False if it has told why it can't. */
  accept: (workspace: Workspace, request: BrovikJobRequest) => Promise<boolean>;
  /** Goes on with a request that was accepted before. */
  resume?: (workspace: Workspace, request: BrovikJobRequest) => void;
  /** Whether an accepted one still waits for the business. */
  isUnfinished?: (workspace: Workspace, request: BrovikJobRequest) => boolean;
}

/** What a room of the workspace brings along. Its screens are listed apart, as a `RoomScreens`. */
export interface WorkspaceRoom {
  /** The parts of the workspace's state that the room keeps. */
  slices?: readonly ListedSlice[];
  /** What the room does by itself while the workspace is open, such as loading its lists. */
  jobs?: readonly WorkspaceJob[];
  /** Records that are sent again until the server has them. */
  unsent?: readonly UnsentKind[];
  /** What has to be done before an order is ready or delivered. */
  orderGates?: readonly OrderGate[];
  /** What the Action Center lists. */
  actionSources?: readonly ActionSource[];
  /** What to show, beside the tab, for whom a notification (its target) or a card leads here. */
  targets?: Readonly<Record<string, (workspace: Workspace, value: string) => void>>;
  /** For requests for a garment to be made, and to buy one on the market. */
  acceptances?: { job?: RequestAcceptance; purchase?: RequestAcceptance };
  /** What clients have ordered and owe. */
  clientRecords?: ClientRecordSource;
}

/** An open workspace. Screens draw from its slices, and hand it to the operations. */
export interface Workspace {
  /** The id of the signed-in person. */
  me: string;
  /** Has a slice's state under its name. Use the slices. */
  store: StoreApi<Record<string, object>>;
  rooms: readonly WorkspaceRoom[];
  isOpen(): boolean;
  /** Loads everything anew, and sends what waits. */
  refresh(): Promise<void>;
  /** Returns the function that ends this. */
  onRefresh(load: () => Promise<void>): () => void;
  close(): void;
}

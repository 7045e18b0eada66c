import type { BrovikTabKey } from './tabs';

/** Something that the business should look at. */
export interface BrovikActionItem {
  /** Stays the same while the matter does: what the person did about it is kept under this id. */
  id: string;
  type: string;
  title: string;
  message: string;
  priority: string;
  /** In milliseconds. Infinity for reminders, which are always of now. */
  createdAt: number;
  actionTab: BrovikTabKey;
  actionLabel: string;
  sourceModule: string;
  /** Whom it is about. */
  clientName?: string;
  clientPhone?: string;
  read?: boolean;
  /** Of the order, invoice or transaction. */
  sourceId?: string | null;
  /** What it shows, by one of the rooms' `targets` and the id that this gets. */
  opens?: readonly [target: string, id: string];
  /** What it is about, such as a day: with another one, it is new again. */
  version?: string;
  /** On another phone of the business, too. */
  isResolved?: boolean;
}

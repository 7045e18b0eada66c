import type { Fields } from '@/base/fields';
import type { BrovikTabKey } from './tabs';

/** Something that the business should look at. */
export interface BrovikActionItem extends Fields {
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
  /** Of the order, invoice or transaction. */
  sourceId?: string | null;
}

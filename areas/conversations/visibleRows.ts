import { fitsPerson } from '@/areas/people/contacts/fitsPerson';
import type { ConversationListRow } from './mergeRows';

export type RowFilter = 'all' | 'unread' | 'groups';

export interface RowChoice {
  filter: RowFilter;
  /** Part of a name or number. */
  text: string;
  showsArchived: boolean;
  /** A contact is being chosen: shows people only, unfiltered. */
  isChoosing: boolean;
}

const tests: Record<RowFilter, (row: ConversationListRow) => boolean> = {
  all: () => true,
  unread: ({ unreadCount = 0 }) => unreadCount > 0,
  groups: ({ isGroup }) => isGroup === true,
};

const isPerson = ({ isGroup }: ConversationListRow) => !isGroup;

export function visibleRows(
  rows: readonly ConversationListRow[],
  { filter, text, showsArchived, isChoosing }: RowChoice,
): ConversationListRow[] {
  const isWanted = isChoosing ? isPerson : tests[filter];
  return rows.filter(
    (row) => isWanted(row) && (showsArchived || !row.archived) && fitsPerson(row, text),
  );
}

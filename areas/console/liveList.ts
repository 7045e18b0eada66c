import { type Fields, firstOf, timeOf } from '@/base/fields';
import type { AdminRole } from '@/contract/staffRoles';
import { type QuerySnapshot, sbSupabase } from '@/server/documents';
import { useAppStore } from '@/store/appStore';
import { createList, type OpenableList } from '@/store/list';
import { pageState } from '@/store/pageState';
import type { ConsolePage, ConsoleWork } from './consolePage';
import { hasRole, notYourRole } from './roles';

/** Delivers a list now and after each change. Returns the function that ends it. */
export type Listen<Row> = (
  onList: (rows: readonly Row[]) => void,
  onError: (error: unknown) => void,
) => () => void;

interface LiveListOptions<Row> {
  /** Who may see it. Without them, all staff may: for others the server would find nothing. */
  readers?: readonly AdminRole[];
  /** Whether it still needs somebody. Without it, all rows count. */
  isOpen?: (row: Row) => boolean;
  /** How many are loaded at most. */
  max?: number;
}

export interface LiveList<Row> {
  /** The list of the open console. */
  of: (page: ConsolePage) => OpenableList<Row>;
  /** The rows that still wait for a decision. */
  openOf: (rows: readonly Row[]) => readonly Row[];
  /** How many there are, in words for people: there may be more than were loaded. */
  count: (rows: readonly Row[]) => string;
  work: ConsoleWork;
}

/** A list of the console. Name its work in `consoleWork`. */
export function liveList<Row>(
  follow: Listen<Row>,
  failure: string,
  { readers, isOpen, max = Infinity }: LiveListOptions<Row> = {},
): LiveList<Row> {
  const listOf = pageState(() => createList({ failure, follow }));
  const mayRead = () => !readers || hasRole(useAppStore.getState().user, readers);
  const work: ConsoleWork = {
    inputs: ({ isConsoleEligible, isConsoleShown, userId }) =>
      isConsoleEligible && isConsoleShown && [userId, mayRead()],
    start({ page }) {
      const { store, open } = listOf(page);
      if (!mayRead()) {
        store.setState({ status: 'refused', problem: notYourRole });
        return () => store.setState(store.getInitialState());
      }
      const close = open();
      return () => {
        close();
        store.setState(store.getInitialState());
      };
    },
  };
  return {
    of: listOf,
    openOf: (rows) => (isOpen ? rows.filter(isOpen) : rows),
    count: ({ length }) => (length < max ? String(length) : `${max}+`),
    work,
  };
}

export type DocumentRow = Fields & { id: string };

export const rowsOf = <Row = DocumentRow>({ docs }: QuerySnapshot): Row[] =>
  docs.map((found) => ({ ...found.data(), id: found.id }) as Row);

const madeAt = (row: Fields) => timeOf(firstOf(row, 'createdAt', 'updated_at')) || 0;

export const newestFirst = (one: Fields, next: Fields) => madeAt(next) - madeAt(one);

export const oldestFirst = (one: Fields, next: Fields) => madeAt(one) - madeAt(next);

export const wholeTable =
  (table: string, order: (one: DocumentRow, next: DocumentRow) => number): Listen<DocumentRow> =>
  (onList, onError) =>
    sbSupabase()
      .collection(table)
      .onSnapshot((found) => onList(rowsOf(found).sort(order)), onError);

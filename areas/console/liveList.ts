import { type Fields, firstOf, timeOf } from '@/base/fields';
import { type QuerySnapshot, sbSupabase } from '@/server/documents';
import { createList, type OpenableList } from '@/store/list';
import { pageState } from '@/store/pageState';
import type { ConsolePage, ConsoleWork } from './consolePage';

/** Delivers a list now and after each change. Returns the function that ends it. */
export type Listen<Row> = (
  onList: (rows: readonly Row[]) => void,
  onError: (error: unknown) => void,
) => () => void;

export interface LiveList<Row> {
  /** The list of the open console. */
  of: (page: ConsolePage) => OpenableList<Row>;
  work: ConsoleWork;
}

/** A list of the console. Name its work in `consoleWork`. */
export function liveList<Row>(follow: Listen<Row>, failure: string): LiveList<Row> {
  const listOf = pageState(() => createList({ failure, follow }));
  const work: ConsoleWork = {
    inputs: ({ isConsoleEligible, isConsoleShown, userId }) =>
      isConsoleEligible && isConsoleShown && [userId],
    start({ page }) {
      const list = listOf(page);
      const close = list.open();
      return () => {
        close();
        list.store.setState(list.store.getInitialState());
      };
    },
  };
  return { of: listOf, work };
}

export type DocumentRow = Fields & { id: string };

export const rowsOf = <Row = DocumentRow>({ docs }: QuerySnapshot): Row[] =>
  docs.map((found) => ({ ...found.data(), id: found.id }) as Row);

const madeAt = (row: Fields) => timeOf(firstOf(row, 'createdAt', 'updated_at')) || 0;

export const newestFirst = (one: Fields, next: Fields) => madeAt(next) - madeAt(one);

export const wholeTable =
  (table: string, order: (one: DocumentRow, next: DocumentRow) => number): Listen<DocumentRow> =>
  (onList, onError) =>
    sbSupabase()
      .collection(table)
      .onSnapshot((found) => onList(rowsOf(found).sort(order)), onError);

import { type Fields, firstOf, timeOf } from '@/base/fields';
import { type QuerySnapshot, sbSupabase } from '@/server/documents';
import { createList, type OpenableList } from '@/store/list';
import type { ConsoleWork } from './consolePage';

/** Delivers a list now and after each change. Returns the function that ends it. */
export type Listen<Row> = (
  onList: (rows: readonly Row[]) => void,
  onError: (error: unknown) => void,
) => () => void;

export interface LiveList<Row> {
  /** `page.keep(list.create)` is the list of the open console. */
  create: () => OpenableList<Row>;
  work: ConsoleWork;
}

/** A list of the console. Name its work in `consoleWork`. */
export function liveList<Row>(follow: Listen<Row>, failure: string): LiveList<Row> {
  const create = () => createList({ failure, follow });
  const work: ConsoleWork = {
    inputs: ({ isConsoleEligible, userId }) => isConsoleEligible && [userId],
    start({ page }) {
      const list = page.keep(create);
      const close = list.open();
      return () => {
        close();
        list.store.setState(list.store.getInitialState());
      };
    },
  };
  return { create, work };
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

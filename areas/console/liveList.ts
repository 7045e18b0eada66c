import { createStore, type StoreApi } from 'zustand/vanilla';

import { type Fields, firstOf, timeOf } from '@/base/fields';
import { type QuerySnapshot, sbSupabase } from '@/server/documents';
import type { ConsoleWork } from './consolePage';

/** Delivers a list now and after each change. Returns the function that ends it. */
export type Listen<Row> = (
  onList: (rows: Row[]) => void,
  onError: (error: unknown) => void,
  userId: string,
) => () => void;

export interface ListState<Row> {
  rows: readonly Row[];
  status: 'loading' | 'ready' | 'failed';
  retry: () => void;
}

export interface LiveList<Row> {
  /** `page.keep(list.create)` is the list of the open console. */
  create: () => StoreApi<ListState<Row>>;
  work: ConsoleWork;
}

/** A list of the console. Name its work in `consoleWork`. */
export function liveList<Row>(listen: Listen<Row>, failure: string): LiveList<Row> {
  const empty: ListState<Row> = { rows: [], status: 'loading', retry: () => {} };
  const create = () => createStore(() => empty);
  const work: ConsoleWork = {
    inputs: ({ isConsoleEligible, userId }) => isConsoleEligible && [userId],
    start({ page, userId }) {
      const list = page.keep(create);
      let stop = () => {};
      const load = () => {
        stop();
        list.setState({ status: 'loading', retry: load });
        stop = listen(
          (rows) => list.setState({ rows, status: 'ready' }),
          () => {
            list.setState({ status: 'failed' });
            page.showMsg(failure);
          },
          userId,
        );
      };
      load();
      return () => {
        stop();
        list.setState(empty);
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

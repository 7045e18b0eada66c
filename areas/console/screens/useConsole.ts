/*
 * Gives the blocks of the console their page, their live lists and the figures counted from them.
 * A block names a LiveList, useConsole finds the page from the context, and the list's store for
 * that page is then subscribed to. Figures come out as strings, because a list that is refused,
 * loading or failed has to read differently from a count of 0.
 */
import { createContext, useContext } from 'react';
import { useStore } from 'zustand';

import type { List } from '@/base/list';
import type { AdminRole } from '@/contract/staffRoles';
import type { VerificationCount } from '@/contract/verificationDesk';
import { useAppStore } from '@/store/appStore';
import type { ConsolePage } from '../consolePage';
import type { LiveList } from '../liveList';
import { hasRole } from '../roles';
import { verificationCounts } from '../verifications/verificationProfiles';

/**
 * Null outside a provider, which useConsole turns into an error.
 */
export const Console = createContext<ConsolePage | null>(null);

/** The open console, for its blocks. */
export function useConsole(): ConsolePage {
  const page = useContext(Console);
  if (!page) throw new Error('Blocks of the console can only be shown there.');
  return page;
}

/**
 * Picks the list that belongs to the open page, without subscribing to its rows.
 */
export const useLiveList = <Row>(list: LiveList<Row>): List<Row> => list.of(useConsole());

export const useRows = <Row>(list: LiveList<Row>): readonly Row[] =>
  useStore(useLiveList(list).store, ({ rows }) => rows);

const everything = <Row>(rows: readonly Row[]) => rows;

export const useHasRole = (roles: readonly AdminRole[]): boolean =>
  useAppStore(({ user }) => hasRole(user, roles));

/** Where somebody may not see what is counted. */
export const notCounted = 'Not for your role';

/** Something about the rows, or why nobody knows: not being allowed to see them isn't 0. */
function useFigure<Row>(list: LiveList<Row>, figureOf: (rows: readonly Row[]) => string): string {
  // Rows that are already there are counted whatever the status, unless it is refused. With 12
  // rows a reload still shows the figure for 12; with none, loading gives "…", ready gives the
  // figure for an empty list and other statuses give "—".
  const { rows, status } = useStore(useLiveList(list).store);
  if (status === 'refused') return notCounted;
  if (rows.length || status === 'ready') return figureOf(rows);
  return status === 'loading' ? '…' : '—';
}

/** How many rows there are. */
export const useCount = <Row>(
  list: LiveList<Row>,
  choose: (rows: readonly Row[]) => readonly Row[] = everything,
): string => useFigure(list, (rows) => list.count(choose(rows)));

/**
 * A count that is missing from the rows reads as 0 once there is something to go by.
 */
export const useVerificationCount = (wanted: VerificationCount): string =>
  useFigure(verificationCounts, (counts) =>
    String(counts.find(({ id }) => id === wanted)?.count ?? 0),
  );

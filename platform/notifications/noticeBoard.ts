/*
 * Keeps the shown notices in a store and passes taps on to handlers. A tap removes its notice
 * first; if no handler is there yet, it waits in a single slot until it is taken.
 */
import { createStore } from 'zustand/vanilla';

import type { Notice, TappedNotice } from './notifications.types';

export interface ShownNotice extends Notice {
  shownAt: number;
}

/** As many as Android keeps of one app. */
const maxNotices = 50;

/** What a browser shows in place of the phone's notifications, the newest first. */
export const noticeBoard = createStore<{ notices: ShownNotice[] }>(() => ({ notices: [] }));

type TapHandler = (tap: TappedNotice) => void;

const tapHandlers = new Set<TapHandler>();
let missedTap: TappedNotice | null = null;

export function addNotice(notice: Notice): void {
  const { notices } = noticeBoard.getState();
  const before = notices.find(({ id }) => id === notice.id);
  // A notice with a known id keeps its first time and its place in the list. A new one goes to the
  // front, and a 51st pushes out the last.
  const shown = { ...notice, shownAt: before?.shownAt ?? Date.now() };
  noticeBoard.setState({
    notices: before
      ? notices.map((other) => (other === before ? shown : other))
      : [shown, ...notices].slice(0, maxNotices),
  });
}

export function removeNotice(id: string): void {
  const { notices } = noticeBoard.getState();
  noticeBoard.setState({ notices: notices.filter((notice) => notice.id !== id) });
}

export function tapNotice({ id, data, shownAt }: ShownNotice): void {
  removeNotice(id);
  // The time is part of the id, so a notice that is removed and shown again later gives a
  // different tap.
  const tap = { data, id: `${id} ${shownAt}` };
  // There is room for one: a later missed tap replaces the one before.
  if (!tapHandlers.size) missedTap = tap;
  for (const handler of tapHandlers) handler(tap);
}

export function onNoticeTap(handler: TapHandler): () => void {
  tapHandlers.add(handler);
  return () => tapHandlers.delete(handler);
}

/**
 * Empties the slot, so a missed tap is handed out once.
 */
export function takeMissedNoticeTap(): TappedNotice | null {
  const tap = missedTap;
  missedTap = null;
  return tap;
}

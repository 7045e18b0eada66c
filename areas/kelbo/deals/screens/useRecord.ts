import { useEffect, useRef, useState } from 'react';
import { useStore } from 'zustand';

import { fieldsOf } from '@/base/fields';
import { serverNow } from '@/server/clock';
import { useTaskOf } from '@/store/useTask';
import { useDesk } from '../../workspace/screens/useDesk';
import { openRecord, type RecordSource } from '../record';

/**
 * A record of this component alone, read again whenever `revision` changes. Give the component a `key`
 * if the source depends on something that changes.
 */
export function useRecord<Value>(source: RecordSource<Value>, revision = '') {
  const desk = useDesk();
  const [record] = useState(() => openRecord(desk, source));
  useEffect(() => record.open(), [record]);
  const { isBusy } = useTaskOf(record.tasks);
  const state = useStore(record.store);
  const isBlocked = isBusy || state.isLoading;
  const followed = useRef(revision);
  useEffect(() => {
    if (isBlocked || followed.current === revision) return;
    followed.current = revision;
    void record.follow();
  }, [record, revision, isBlocked]);
  // The record itself shows for as long as it lasts why nothing new can be agreed.
  const isShown = state.message === fieldsOf(state.value).closedBecause;
  return { ...state, message: isShown ? '' : state.message, record, isBusy, isBlocked };
}

/** The longest time that timers can wait. */
const longestWait = 2 ** 31 - 1;

/** Whether a moment has passed for the server, also when it does so while it is shown. */
export function useHasPassed(moment: string | undefined): boolean {
  const [now, setNow] = useState(serverNow);
  useEffect(() => {
    const wait = moment ? Math.max(0, Date.parse(moment) - serverNow()) : longestWait + 1;
    if (wait > longestWait) return;
    // Timers can be a little early.
    const timer = setTimeout(() => setNow(serverNow()), wait + 15);
    return () => clearTimeout(timer);
  }, [moment]);
  return moment !== undefined && Date.parse(moment) <= now;
}

import { useEffect, useState } from 'react';
import { useStore } from 'zustand';

import { useTaskOf } from '@/store/useTask';
import { useDesk } from '../../workspace/screens/useDesk';
import { openRecord, type RecordSource } from '../record';

/**
 * A record of this component alone, read again whenever `revision` changes. Give the component a `key`
 * if the source depends on something that changes.
 */
export function useRecord<Value>(source: RecordSource<Value>, revision = 0) {
  const desk = useDesk();
  const [record] = useState(() => openRecord(desk, source));
  useEffect(() => record.open(), [record, revision]);
  const { isBusy } = useTaskOf(record.tasks);
  const state = useStore(record.store);
  return { ...state, record, isBusy, isBlocked: isBusy || state.isLoading };
}

/** The longest time that timers can wait. */
const longestWait = 2 ** 31 - 1;

/** Whether a moment has passed, also when it does so while it is shown. */
export function useHasPassed(moment: string | undefined): boolean {
  const [now, setNow] = useState(Date.now);
  useEffect(() => {
    const wait = moment ? Math.max(0, Date.parse(moment) - Date.now()) : longestWait + 1;
    if (wait > longestWait) return;
    // Timers can be a little early.
    const timer = setTimeout(() => setNow(Date.now()), wait + 15);
    return () => clearTimeout(timer);
  }, [moment]);
  return moment !== undefined && Date.parse(moment) <= now;
}

/*
 * Loads progress and audit into subletDesk, where the views read them, and keeps only the error
 * text here.
 */
import { useEffect, useState } from 'react';

import { failureOf } from '@/base/failure';
import { useSlice, useWorkspace } from '../../workspace/screens/useWorkspace';
import { loadSubletRecords } from '../subletDesk';
import { newestNotice, subletNotices } from '../subletNotices';

/** Keeps a sublet's progress and history loaded. Returns why the newest may be missing, or "". */
export function useSubletRecords(id: string): string {
  const workspace = useWorkspace();
  // The effect never reads this id; as a dependency it reloads the records whenever a partner's
  // step brings a new notice.
  const newest = useSlice(subletNotices, newestNotice);
  const [problem, setProblem] = useState('');
  useEffect(() => {
    const load = () =>
      loadSubletRecords(workspace, id).then(
        () => setProblem(''),
        (error) => setProblem(failureOf(error, 'Unable to load Sublet progress.').message),
      );
    void load();
    // What onRefresh returns serves as the effect's cleanup.
    return workspace.onRefresh(load);
  }, [workspace, id, newest]);
  return problem;
}

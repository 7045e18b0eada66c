import { useEffect, useState } from 'react';

import type { Workspace } from '../workspace.types';
import { useWorkspace } from './useWorkspace';

const lastOpened = new WeakMap<Workspace, string>();

/** For a list whose rows cover it with their own pages: afterwards it goes on at the one that was opened. */
export function useListPlace(rows: readonly { id: string }[]) {
  const workspace = useWorkspace();
  const [lastAt] = useState(() => rows.findIndex(({ id }) => id === lastOpened.get(workspace)));
  // Whoever comes from elsewhere next time begins at the top.
  useEffect(() => void lastOpened.delete(workspace), [workspace]);
  return {
    initialScrollIndex: lastAt > 1 ? lastAt : undefined,
    keepPlace: (id: string) => void lastOpened.set(workspace, id),
  };
}

import { useTask } from '@/store/useTask';
import { workspaceAlert } from '../../workspace/alerts';
import { useWorkspace } from '../../workspace/screens/useWorkspace';
import { reloadSublets, tellOfSublets } from '../subletDesk';

/** A step that the other business may have made impossible: then the screen shows what is stored. */
export function useSubletTask(title: string, failure: string) {
  const workspace = useWorkspace();
  return useTask(failure, {
    onFailure(problem) {
      tellOfSublets(workspace, problem);
      workspaceAlert(workspace, 'error', title, problem);
      reloadSublets(workspace).catch((error) =>
        console.warn('[BrovikManagerNative] no sublets', error),
      );
    },
  });
}

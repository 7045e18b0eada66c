import { useStore } from 'zustand';

import { useWorkspace } from '../../workspace/screens/useWorkspace';
import { actionItemsOf, type ListedActionItem } from '../actionCenter';

/** What needs the business, the most urgent first. */
export function useActionItems(): readonly ListedActionItem[] {
  const workspace = useWorkspace();
  return useStore(workspace.store, () => actionItemsOf(workspace));
}

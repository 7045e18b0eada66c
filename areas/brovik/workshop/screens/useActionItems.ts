import { useStore } from 'zustand';

import { ordersLoader } from '../../orders/orders';
import { subletNoticesLoader } from '../../partners/subletNotices';
import { caseEventsLoader } from '../../proof/caseEvents';
import { useWorkspace } from '../../workspace/screens/useWorkspace';
import { actionItemsOf, type ListedActionItem, noticesLoader } from '../actionCenter';

/** What most of them come from. */
export const actionLoaders = [noticesLoader, ordersLoader, subletNoticesLoader, caseEventsLoader];

/** What needs the business, the most urgent first. */
export function useActionItems(): readonly ListedActionItem[] {
  const workspace = useWorkspace();
  return useStore(workspace.store, () => actionItemsOf(workspace));
}

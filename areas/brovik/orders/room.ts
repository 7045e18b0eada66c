import type { WorkspaceRoom } from '../workspace/workspace.types';
import { clientRecords } from './clientRecords';
import { scheduleEditor } from './editOrder';
import { jobForm } from './jobForm';
import { noteDrafts } from './notes';
import { orderChanges, ordersLoader, ordersReturn, orders as ordersSlice } from './orders';
import { proformas } from './proformas';

export const orders: WorkspaceRoom = {
  slices: [ordersSlice, jobForm, scheduleEditor, noteDrafts, proformas],
  jobs: [ordersLoader, ordersReturn],
  unsent: [orderChanges],
  clientRecords,
  targets: {
    business_incoming_orders: (workspace) =>
      ordersSlice.change(workspace, { businessOrdersSubTab: 'incoming' }),
  },
};

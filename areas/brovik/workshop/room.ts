/*
 * Gathers the workshop's slices, jobs, unsent staff changes and action sources into the one object
 * that describes this room to the workspace. There is no logic here, but the order of the action
 * sources matters.
 */
import type { WorkspaceRoom } from '../workspace/workspace.types';
import { actionCenter, notices, noticesLoader } from './actionCenter';
import { deliveries } from './deliveries';
import { inventory } from './inventory';
import { reminders } from './reminders';
import { reports } from './reports';
import { preserveStock, stockLoader } from './sharedStock';
import { assignment, staff, staffChanges, staffLoader } from './staff';

export const workshop: WorkspaceRoom = {
  slices: [staff, assignment, actionCenter, reports, inventory, deliveries],
  jobs: [staffLoader, noticesLoader, stockLoader, preserveStock],
  unsent: [staffChanges],
  // What others say comes before what the workspace concludes.
  actionSources: [notices, reminders],
};

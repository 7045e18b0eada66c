/*
 * Gathers the slices, loading jobs, actions and link targets of this area into one room for the
 * workspace. Both dispute targets, individual and business, open a case through the same function.
 */
import type { WorkspaceRoom } from '../workspace/workspace.types';
import { caseActions, caseEvents, caseEventsLoader } from './caseEvents';
import { caseLoader, cases, loadDisputeCase } from './cases';
import { eligibility } from './eligibility';
import { films } from './films';
import { ratings, ratingsLoader } from './ratings';
import { receipts } from './receipts';
import { returns, returnsLoader } from './returns';

export const proof: WorkspaceRoom = {
  slices: [films, receipts, eligibility, returns, ratings, cases, caseEvents],
  jobs: [returnsLoader, ratingsLoader, caseLoader, caseEventsLoader],
  actionSources: [caseActions],
  targets: {
    individual_dispute_case: loadDisputeCase,
    business_dispute_case: loadDisputeCase,
  },
};

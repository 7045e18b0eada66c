/*
 * Bundles the try-on's slices, its loaders, the job for lost looks and its unsent changes into one
 * `WorkspaceRoom` for the workspace.
 */
import type { WorkspaceRoom } from '../workspace/workspace.types';
import { creditLoader, credits, pricingLoader } from './credits';
import { designChanges, designs, designsLoader } from './designs';
import { lostLooks } from './makeLook';
import { lookPictures, studio } from './studio';

export const tryOn: WorkspaceRoom = {
  slices: [studio, lookPictures, credits, designs],
  jobs: [designsLoader, creditLoader, pricingLoader, lostLooks],
  unsent: [designChanges],
};

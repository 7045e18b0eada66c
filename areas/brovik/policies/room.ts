/*
 * Bundles the policies slice with its loaders as a workspace room.
 */
import type { WorkspaceRoom } from '../workspace/workspace.types';
import { policyLoaders, policies as slice } from './policies';

export const policies: WorkspaceRoom = { slices: [slice], jobs: policyLoaders };

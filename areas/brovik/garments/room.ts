/*
 * Hands the workspace the library's slice and its loaders.
 */
import type { WorkspaceRoom } from '../workspace/workspace.types';
import { library, libraryLoaders } from './library';

export const garments: WorkspaceRoom = { slices: [library], jobs: Object.values(libraryLoaders) };

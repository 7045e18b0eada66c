import type { WorkspaceRoom } from '../workspace/workspace.types';

export const clients: WorkspaceRoom = {};

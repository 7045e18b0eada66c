import type { WorkspaceRoom } from '../workspace/workspace.types';
import { catalog, catalogLoader } from './catalog';

export const showcase: WorkspaceRoom = { slices: [catalog], jobs: [catalogLoader] };

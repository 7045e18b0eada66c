import type { WorkspaceRoom } from '../workspace/workspace.types';
import { sublets, subletsLoader } from './sublets';

export const partners: WorkspaceRoom = { slices: [sublets], jobs: [subletsLoader] };

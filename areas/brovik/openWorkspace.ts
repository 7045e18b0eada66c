import { clients } from './clients/room';
import { garments } from './garments/room';
import { money } from './money/room';
import { orders } from './orders/room';
import { partners } from './partners/room';
import { policies } from './policies/room';
import { proof } from './proof/room';
import { requests } from './requests/room';
import { showcase } from './showcase/room';
import { tryOn } from './tryOn/room';
import { workshop } from './workshop/room';
import { startWorkspace } from './workspace/startWorkspace';
import type { BrovikWorkspaceMode } from './workspace/tabs';
import type { Workspace } from './workspace/workspace.types';

/** In the order in which their jobs start. */
const rooms = [
  policies,
  clients,
  garments,
  requests,
  orders,
  money,
  proof,
  showcase,
  partners,
  workshop,
  tryOn,
];

/** Opens the tailoring workspace of a person. Draw from its slices, and close it with the screen. */
export const openWorkspace = (options: { me: string; mode: BrovikWorkspaceMode }): Workspace =>
  startWorkspace({ ...options, rooms });

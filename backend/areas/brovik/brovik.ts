import type { Area } from '../area';
import { subletsPanel } from './partners/subletsPanel';
import { policiesPanel } from './policies/policiesPanel';
import { casesPanel } from './proof/casesPanel';
import { answerPushes } from './workspace/pushes';

export const brovik: Area = {
  answerPaths: answerPushes,
  panels: [policiesPanel, casesPanel, subletsPanel],
};

import type { Area } from '../area';
import { peoplePanel } from './peoplePanel';
import { answerRelationships } from './relationshipRoutes';
import { addRequestRoutes } from './requestRoutes';
import { answerReturns } from './returnRoutes';

export const people: Area = {
  addRoutes: addRequestRoutes,

  answerPaths(answer, backend) {
    answerRelationships(answer, backend);
    answerReturns(answer, backend);
  },

  panels: [peoplePanel],
};

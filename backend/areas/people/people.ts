import type { Area } from '../area';
import { peoplePanel } from './peoplePanel';
import { addRelationshipRoutes } from './relationshipRoutes';
import { addRequestRoutes } from './requestRoutes';
import { addReturnRoutes } from './returnRoutes';

export const people: Area = {
  addRoutes(router, backend) {
    addRelationshipRoutes(router, backend);
    addRequestRoutes(router, backend);
    addReturnRoutes(router, backend);
  },

  panels: [peoplePanel],
};

import { sqlFiles } from '../../hosted/migrations';
import type { Area } from '../area';
import { peoplePanel } from './peoplePanel';
import { addRelationshipRoutes } from './relationshipRoutes';
import { addRequestRoutes } from './requestRoutes';
import { addReturnRoutes } from './returnRoutes';

export const people: Area = {
  name: 'people',
  sqlFiles: sqlFiles(__dirname),

  addRoutes(router, services) {
    addRelationshipRoutes(router, services);
    addRequestRoutes(router, services);
    addReturnRoutes(router, services);
  },

  panels: [peoplePanel],
};

import type { Area } from '../area';
import { cardRoutes } from './routes';

export const cards: Area = {
  addRoutes: (router, backend) => void router.route('/media/bcg', cardRoutes(backend)),
};

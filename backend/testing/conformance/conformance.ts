import { apiPath } from '../../../contract/api';
import type { Area } from '../../areas/area';
import { answerSignedIn } from '../../areas/request';

interface Echo {
  id: string;
  text: string;
}

export const echoes = [
  apiPath<Echo, Echo>('GET', '/echo/:id'),
  apiPath<Echo, Echo>('PUT', '/echo/:id'),
];

/** An area that only the tests have. */
export const conformance: Area = {
  addRoutes(router, { database }) {
    const answer = answerSignedIn(router, database);
    for (const echo of echoes) {
      answer(echo, async ({ text }) => ({ id: text('id'), text: text('text') }));
    }
  },
  addFunctions(router) {
    router.post('/greet', async (context) => {
      const { name } = await context.req.json<{ name: string }>();
      return context.json({ greeting: `Hello ${name}` });
    });
  },
};

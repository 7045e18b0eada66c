import { boolean, integer, optional, string } from 'decoders';

import { apiPath } from '../../../contract/api';
import type { Area } from '../../areas/area';

const echo = { id: string, text: string, size: optional(integer), isTrue: optional(boolean) };
const both = { request: echo, reply: echo };

export const echoes = [
  apiPath('GET /echo/:id', both),
  apiPath('PUT /echo/:id', { ...both, maxBody: 1000 }),
  apiPath('DELETE /echo/:id', { ...both, envelope: 'data' }),
  apiPath('POST /echo/:id', { ...both, action: 'a', envelope: 'none', isAnonymous: true }),
];

/** An area that only the tests have. */
export const conformance: Area = {
  answerPaths(answer) {
    answer(apiPath('POST /echo/:id', { action: 'b' }), async () => {});
    for (const path of echoes) answer(path, async (request) => request);
  },
  addFunctions(router) {
    router.post('/greet', async (context) => {
      const { name } = await context.req.json<{ name: string }>();
      return context.json({ greeting: `Hello ${name}` });
    });
  },
};

/*
 * Gives the tests an area that uses the variants of the API contract: methods, envelopes, actions,
 * limits, uploads and a download. The paths are exported, and their handlers mostly return what
 * they received, so a test can compare both ends.
 */
import { boolean, integer, optional, string } from 'decoders';

import { apiPath, file } from '../../../contract/api';
import type { Area } from '../../areas/area';
import { readAll } from '../../hosted/uploads';

const echo = { id: string, text: string, size: optional(integer), isTrue: optional(boolean) };
const both = { request: echo, reply: echo };

export const echoes = [
  apiPath('GET /echo/:id', both),
  apiPath('PUT /echo/:id', { ...both, maxBody: 1000 }),
  apiPath('DELETE /echo/:id', { ...both, envelope: 'data' }),
  apiPath('POST /echo/:id', { ...both, action: 'a', envelope: 'none', isAnonymous: true }),
];

const copy = { ...both, reply: { ...echo, type: string, content: string } };
export const uploads = [
  apiPath('POST /form/:id', { ...copy, upload: 'form' }),
  apiPath('PUT /body/:id', { ...copy, upload: 'body' }),
];
export const download = apiPath('GET /file', { request: { text: string }, reply: file });

/** An area that only the tests have. */
export const conformance: Area = {
  answerPaths(answer) {
    // Shares method and path with the last of `echoes`; only the action, `a` or `b`, tells them
    // apart. It returns nothing.
    answer(apiPath('POST /echo/:id', { action: 'b' }), async () => {});
    for (const path of echoes) answer(path, async (request) => request);
    for (const path of uploads) {
      // Reads the whole upload and returns it as text, so it suits only small files of text.
      answer(path, async (request, { file: { content, type } }) => {
        return { ...request, type, content: (await readAll(content)).toString() };
      });
    }
    answer(download, async ({ text }) => ({ bytes: Buffer.from(text), type: 'text/plain' }));
  },
  addFunctions(router) {
    router.post('/greet', async (context) => {
      const { name } = await context.req.json<{ name: string }>();
      return context.json({ greeting: `Hello ${name}` });
    });
  },
};

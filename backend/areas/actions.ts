/*
 * Serves many actions of one function at a single POST path. The session check runs first, then
 * the action named in the body picks the answer, whose fields are merged into the reply.
 */
import type { Hono } from 'hono';

import { requireSession } from './account/session';
import { type Backend, Refusal } from './area';
import { type PersonalRequest, readRequest } from './request';

type Actions<Names> = { [Name in keyof Names]: { request: object; reply: object } };

/** What an edge function does, by the `action` of the request. */
export type ActionAnswers<Names extends Actions<Names>> = {
  [Name in keyof Names]: (
    backend: Backend,
    request: PersonalRequest<Names[Name]['request']>,
  ) => Promise<Names[Name]['reply']>;
};

/** Answers an edge function with several actions, for signed-in people. */
export function answerActions<Names extends Actions<Names>>(
  router: Hono,
  backend: Backend,
  functionName: string,
  answers: ActionAnswers<Names>,
): void {
  // Looks at own properties only, so a name such as “toString”, which objects inherit, is refused
  // instead of called.
  const isAction = (name: string): name is keyof Names & string => Object.hasOwn(answers, name);
  router.post(`/${functionName}`, requireSession(backend.database), async (context) => {
    const request = await readRequest<{ action: string }>(context);
    const action = request.text('action');
    if (!isAction(action)) throw new Refusal(400, 'bad_request', 'The request is not known.');
    // Spread last, an answer's own ok field would replace the true.
    return context.json({ ok: true, ...(await answers[action](backend, request)) });
  });
}

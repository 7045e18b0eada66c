import type { Hono } from 'hono';

import type { ApiPath } from '../../../contract/api';
import * as paths from '../../../contract/verification/paths';
import { evidenceLimit } from '../../../contract/verification/records';
import { missingEvidence } from '../../../contract/verification/rules';
import { requireSession } from '../account/session';
import { type Backend, Refusal } from '../area';
import { answerSignedIn, type PersonalRequest } from '../request';
import {
  changeCase,
  describeCase,
  findCase,
  isLocked,
  noCase,
  openCase,
  type PersonalCase,
  progressOf,
} from './cases';
import { storeEvidence } from './evidenceFiles';
import { acceptConsent, requireOpen, saveClaims, saveNin } from './identitySteps';
import { createChallenge, saveLocation, saveLocationEvidence } from './locationSteps';
import { refuse } from './reading';
import { authorizeUpload, matchUpload, registerDocument, registerFace } from './uploadSteps';

/** The edge function "ov-hv", with which people verify themselves. The office uses `officePanel`. */
export function addVerificationRoutes(router: Hono, backend: Backend): void {
  const answer = answerSignedIn(router, backend.database);

  async function ownCase(userId: string): Promise<PersonalCase> {
    const personal = await findCase(backend, userId);
    if (!personal) throw noCase();
    return personal;
  }

  answer(paths.openCase, async ({ me }) => {
    await openCase(backend, me);
    const personal = await ownCase(me);
    return { case: describeCase(personal), locked: isLocked(personal) };
  });

  answer(paths.readCurrentCase, async ({ me }) => {
    const personal = await findCase(backend, me);
    return { case: personal && describeCase(personal) };
  });

  answer(paths.readProgress, async ({ me, text }) => {
    const personal = await ownCase(me);
    if (personal.id !== text('id')) throw noCase();
    return { progress: progressOf(personal) };
  });

  /** Runs the step on the person's own case. Refuses other case ids. */
  const change = <Request extends { id: string }, Reply extends object>(
    path: ApiPath<Request, Reply>,
    step: (personal: PersonalCase, request: PersonalRequest<Request>) => Reply | void,
  ) =>
    answer(path, (request) =>
      changeCase(backend, request.me, (personal) => {
        if (personal.id !== request.text('id')) throw noCase();
        return step(personal, request) ?? ({} as Reply);
      }),
    );

  change(paths.acceptConsent, acceptConsent);
  change(paths.saveClaims, saveClaims);
  change(paths.saveNin, (personal, request) => ({ nin: saveNin(personal, request) }));
  change(paths.authorizeUpload, (personal, request) => ({
    upload: authorizeUpload(personal, request),
  }));
  change(paths.registerDocument, registerDocument);
  change(paths.registerFace, registerFace);
  change(paths.saveLocation, saveLocation);
  change(paths.createChallenge, (personal, request) => ({
    challenge: createChallenge(personal, request),
  }));
  change(paths.saveLocationEvidence, saveLocationEvidence);
  change(paths.submitCase, submit);

  const { method, path } = paths.storeUpload;
  router.on(method, path, requireSession(backend.database), async (context) => {
    if (!(Number(context.req.header('content-length')) < evidenceLimit)) {
      throw refuse('Evidence must be smaller than 25 MiB.');
    }
    const { userId } = context.get('session');
    const id = context.req.param('id') ?? '';
    const bytes = new Uint8Array(await context.req.arrayBuffer());
    matchUpload(await ownCase(userId), id, bytes);
    await storeEvidence(backend, userId, id, bytes);
    await changeCase(backend, userId, (personal) => {
      matchUpload(personal, id, bytes).isStored = true;
    });
    return context.json({ ok: true });
  });
}

function submit(personal: PersonalCase): void {
  requireOpen(personal);
  const missing = missingEvidence(progressOf(personal));
  if (missing.length > 0) {
    throw new Refusal(422, 'incomplete', 'Verification is incomplete.', { missing });
  }
  personal.status = 'submitted';
  personal.evidence.correction = undefined;
}

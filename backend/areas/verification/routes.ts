import type { Context, Hono } from 'hono';

import { evidenceLimit, type LocationType } from '../../../contract/verification';
import { missingEvidence } from '../../../contract/verificationRules';
import { requireSession, type SignedIn } from '../account/session';
import type { Backend } from '../area';
import { type Fields, fieldsOf } from '../fields';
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
import { oneOf, refuse } from './reading';
import { authorizeUpload, matchUpload, registerDocument, registerFace } from './uploadSteps';

/** What a step adds to the answer. */
type Step = (personal: PersonalCase, body: Fields, context: Context<SignedIn>) => object | void;

const locationType = (context: Context): LocationType =>
  oneOf(['residence', 'workplace'], context.req.param('type'), 'There is no such location.');

const steps: [method: 'PUT' | 'POST', path: string, step: Step][] = [
  ['POST', 'consents', acceptConsent],
  ['PUT', 'claims', saveClaims],
  ['PUT', 'nin', (personal, body) => ({ nin: saveNin(personal, body) })],
  ['POST', 'uploads', (personal, body) => ({ upload: authorizeUpload(personal, body) })],
  ['POST', 'documents', registerDocument],
  ['POST', 'face-checks', registerFace],
  [
    'PUT',
    'locations/:type',
    (personal, body, context) => saveLocation(personal, locationType(context), body),
  ],
  [
    'POST',
    'locations/:type/challenges',
    (personal, _, context) => ({ challenge: createChallenge(personal, locationType(context)) }),
  ],
  ['POST', 'location-evidence', saveLocationEvidence],
];

/** The function "ov-hv": a person goes through the verification with it. The office decides elsewhere. */
export function addVerificationRoutes(router: Hono, backend: Backend): void {
  const app = router.basePath('/ov-hv');
  const signedIn = requireSession(backend.database);
  const userOf = (context: Context<SignedIn>) => context.get('session').userId;

  async function ownCase(context: Context<SignedIn>): Promise<PersonalCase> {
    const personal = await findCase(backend, userOf(context));
    if (!personal) throw noCase();
    return personal;
  }

  app.post('/cases', signedIn, async (context) => {
    await openCase(backend, userOf(context));
    const personal = await ownCase(context);
    return context.json({ ok: true, case: describeCase(personal), locked: isLocked(personal) });
  });

  app.get('/cases/current', signedIn, async (context) => {
    const personal = await findCase(backend, userOf(context));
    return context.json({ ok: true, case: personal && describeCase(personal) });
  });

  app.get('/cases/:id/progress', signedIn, async (context) => {
    const personal = await ownCase(context);
    if (personal.id !== context.req.param('id')) throw noCase();
    return context.json({ ok: true, progress: progressOf(personal) });
  });

  /** Runs a step on the own case, and only when the address names that one. */
  const change = <Result>(context: Context<SignedIn>, step: (personal: PersonalCase) => Result) =>
    changeCase(backend, userOf(context), (personal) => {
      if (personal.id !== context.req.param('id')) throw noCase();
      return step(personal);
    });

  for (const [method, path, step] of steps) {
    app.on(method, `/cases/:id/${path}`, signedIn, async (context) => {
      const body = fieldsOf(await context.req.json().catch(() => null));
      const added = await change(context, (personal) => step(personal, body, context));
      return context.json({ ok: true, ...added });
    });
  }

  app.post('/cases/:id/submit', signedIn, async (context) => {
    const missing = await change(context, (personal) => {
      requireOpen(personal);
      const lacking = missingEvidence(progressOf(personal));
      if (lacking.length === 0) {
        personal.status = 'submitted';
        personal.evidence.correction = undefined;
      }
      return lacking;
    });
    if (missing.length === 0) return context.json({ ok: true });
    return context.json({ ok: false, error: 'Verification is incomplete.', missing }, 422);
  });

  app.put('/uploads/:id/content', signedIn, async (context) => {
    const id = context.req.param('id');
    if (!(Number(context.req.header('content-length')) < evidenceLimit)) {
      throw refuse('Evidence must be smaller than 25 MiB.');
    }
    const bytes = new Uint8Array(await context.req.arrayBuffer());
    matchUpload(await ownCase(context), id, bytes);
    await storeEvidence(backend, id, bytes);
    await changeCase(backend, userOf(context), (personal) => {
      matchUpload(personal, id, bytes).isStored = true;
    });
    return context.json({ ok: true });
  });
}

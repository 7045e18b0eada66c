/*
 * Connects the paths of the verification API to the steps that do the work. Most paths go through
 * `change`, which runs a step on the case of the person who asks and returns its reply. Uploads
 * take three requests: one announces the file, one stores its bytes, and one registers it as a
 * document or face. After a registration, `deleteReplaced` removes the files that are no longer in
 * use. `submit` ends the person's part, once no evidence is missing.
 */
import type { ApiPath } from '../../../contract/api';
import * as paths from '../../../contract/verification/paths';
import { missingEvidence } from '../../../contract/verification/rules';
import { readAll } from '../../hosted/uploads';
import type { Answer } from '../answer';
import { type Backend, Refusal } from '../area';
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
import { removeEvidence, storeEvidence } from './evidenceFiles';
import { acceptConsent, requireOpen, saveClaims, saveNin } from './identitySteps';
import { createChallenge, saveLocation, saveLocationEvidence } from './locationSteps';
import {
  authorizeUpload,
  matchUpload,
  registerDocument,
  registerFace,
  replacedUploads,
} from './uploadSteps';

/** The edge function "ov-hv", with which people verify themselves. The office uses `officePanel`. */
export function answerVerification(answer: Answer, backend: Backend): void {
  // For paths that need a case. `readCurrentCase` does without it, as having no case is a valid
  // answer there.
  async function ownCase(userId: string): Promise<PersonalCase> {
    const personal = await findCase(backend, userId);
    if (!personal) throw noCase();
    return personal;
  }

  answer(paths.openCase, async (_request, { me }) => {
    await openCase(backend, me);
    // Read again after opening, so that the reply shows the case as it is stored.
    const personal = await ownCase(me);
    return { case: describeCase(personal), locked: isLocked(personal) };
  });

  answer(paths.readCurrentCase, async (_request, { me }) => {
    const personal = await findCase(backend, me);
    return { case: personal && describeCase(personal) };
  });

  answer(paths.readProgress, async ({ id }, { me }) => {
    const personal = await ownCase(me);
    // The case is found by person, not by id. Another id gets the same refusal as having no case,
    // which doesn't reveal whether it exists.
    if (personal.id !== id) throw noCase();
    return { progress: progressOf(personal) };
  });

  /** Runs the step on the person's own case. Refuses other case ids. */
  const change = <Request extends { id: string }, Reply extends object>(
    path: ApiPath<Request, Reply>,
    step: (personal: PersonalCase, request: Request) => Reply | void,
    after?: (me: string) => Promise<unknown>,
  ) =>
    answer(path, async (request, { me }) => {
      const reply = await changeCase(backend, me, (personal) => {
        if (personal.id !== request.id) throw noCase();
        // Steps that return nothing are answered with an empty object.
        return step(personal, request) ?? ({} as Reply);
      });
      // Runs when the change is done. If it fails, the request fails although the registration
      // stands; sending it again is accepted, because the register steps recognise a repetition.
      await after?.(me);
      return reply;
    });

  /** First the files: if that fails, the next registration finds them again. */
  async function deleteReplaced(me: string): Promise<void> {
    // Reads the case anew, as the registration has just changed which uploads are in use.
    const replaced = replacedUploads(await ownCase(me));
    if (!replaced.length) return;
    await removeEvidence(backend, me, replaced);
    // Filters the current list by id instead of writing back the one read above, so uploads
    // announced in the meantime stay.
    await changeCase(backend, me, ({ evidence }) => {
      evidence.uploads = evidence.uploads.filter(({ id }) => !replaced.includes(id));
    });
  }

  change(paths.acceptConsent, acceptConsent);
  change(paths.saveClaims, saveClaims);
  change(paths.saveNin, (personal, request) => ({ nin: saveNin(personal, request) }));
  change(paths.authorizeUpload, (personal, request) => ({
    upload: authorizeUpload(personal, request),
  }));
  change(paths.registerDocument, registerDocument, deleteReplaced);
  change(paths.registerFace, registerFace, deleteReplaced);
  change(paths.saveLocation, saveLocation);
  change(paths.createChallenge, (personal, request) => ({
    challenge: createChallenge(personal, request),
  }));
  change(paths.saveLocationEvidence, saveLocationEvidence);
  change(paths.submitCase, submit);

  // Here the id is that of the upload, not of the case, so this path can't go through `change`.
  answer(paths.storeUpload, async ({ id }, { me, file }) => {
    const bytes = await readAll(file.content);
    // Checked before storing, so that bytes of another size or hash don't reach the storage.
    matchUpload(await ownCase(me), id, bytes);
    await storeEvidence(backend, me, id, bytes);
    await changeCase(backend, me, (personal) => {
      // Checked again because the case may have changed while the file was being stored, for
      // example by being submitted. The mark comes last: an upload marked as stored has its file.
      matchUpload(personal, id, bytes).isStored = true;
    });
  });
}

function submit(personal: PersonalCase): void {
  requireOpen(personal);
  const missing = missingEvidence(progressOf(personal));
  // The reply lists what is missing, so the app can say more than that something is.
  if (missing.length > 0) {
    throw new Refusal(422, 'incomplete', 'Verification is incomplete.', { missing });
  }
  personal.status = 'submitted';
  personal.evidence.correction = undefined;
}

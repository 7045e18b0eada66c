import { PlainFailure } from '@/base/failure';
import type { ApiPath } from '@/contract/api';
import {
  type RegistrationDraft,
  registrationDrafts,
  registrationReviews,
} from '@/contract/kelbo/registration';
import { ask } from '@/server/ask';
import { ServerRefusal } from '@/server/requestErrors';
import { sessionToken } from '@/server/sessionToken';
import { useAppStore } from '@/store/appStore';
import { KELBO_REGISTRATION_ENABLED } from '../service/kelboService';

const personNow = () => useAppStore.getState().user?.ovUserId ?? '';

/**
 * Asks a path of the registration for the person whose screen it is: nothing reaches a screen that was
 * opened for somebody else. The server's own words always show.
 */
export async function askRegistration<Request extends object, Reply>(
  owner: string,
  path: ApiPath<Request, Reply>,
  request: Request,
): Promise<Reply> {
  if (!KELBO_REGISTRATION_ENABLED || !owner || owner !== personNow()) {
    throw new PlainFailure('Registration session changed. Reopen the workspace.');
  }
  if (!sessionToken()) throw new PlainFailure('Sign in to Orvanta to continue.');
  const failure = 'Registration service could not complete the request.';
  const asked = ask<object, Reply>(path, request, { failure });
  const [answer] = await Promise.allSettled([asked]);
  if (owner !== personNow()) throw new PlainFailure('Registration session changed.');
  if (answer.status === 'fulfilled') return answer.value;
  const { reason } = answer;
  const hasExpired = reason instanceof ServerRefusal && reason.status === 401;
  throw hasExpired ? new PlainFailure('Your session needs renewal.') : reason;
}

/** All that the person has begun, with what the office says to it. */
export async function listRegistrationDrafts(owner: string): Promise<RegistrationDraft[]> {
  const [drafts, reviews] = await Promise.all([
    askRegistration(owner, registrationDrafts, {}),
    askRegistration(owner, registrationReviews, {}),
  ]);
  return drafts.map((draft) => ({
    ...draft,
    review: reviews.find(({ draft_id }) => draft_id === draft.id)?.review,
  }));
}

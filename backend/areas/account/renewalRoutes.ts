import { enrollPhoneKey, renewPhoneSession, sessionStatus } from '../../../contract/sessionRenewal';
import type { Answer } from '../answer';
import type { Backend } from '../area';
import { describeRenewal, enrollKey, renewSession } from './renewal';

/** Tells phones the state of their session, and renews it with the phone's key. */
export function answerSessions(answer: Answer, { database }: Backend): void {
  answer(sessionStatus, async (_request, { session }) => ({
    sessionId: session.id,
    expiresAt: session.expiresAt,
    ...(await describeRenewal(database, session)),
  }));
  answer(enrollPhoneKey, (request, { session }) => enrollKey(database, session, request));
  answer(renewPhoneSession, (request) => renewSession(database, request));
}

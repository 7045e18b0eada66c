import { sessionToken } from '@/server/sessionToken';
import { online } from './online';
import { askOwner } from './verifySession';

/**
 * True when the server knows no owner of the session, which then explains its refusals. The whole app
 * learns of it.
 */
export async function isSessionUnknown(): Promise<boolean> {
  const mayBeKnown = await askOwner(sessionToken()).then(Boolean, () => true);
  if (mayBeKnown) return false;
  online.validation.revalidate();
  return true;
}

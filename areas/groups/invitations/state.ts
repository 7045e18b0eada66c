/*
 * Turns the stored status and expiry time of an invitation into the title and text that explain
 * why it is closed.
 */
import { serverNow } from '@/server/clock';
import type { GroupInvitation } from '../records';

const expired = {
  title: 'Invitation expired',
  text: 'This invitation can no longer be accepted. Ask a Group Owner or Admin to issue a new invitation.',
};

const decided = (title: string) => ({
  title,
  text: 'This invitation has already been decided and cannot be used again.',
});

const states = new Map([
  ['expired', expired],
  ['accepted', decided('Invitation accepted')],
  ['rejected', decided('Invitation declined')],
  ['cancelled', decided('Invitation revoked')],
]);

/** Why an invitation can't be answered any more; null while it can. */
export function stateOfInvitation({
  invitation_status,
  expires_at,
}: Pick<GroupInvitation, 'invitation_status' | 'expires_at'>) {
  // A missing status becomes an empty string, which ends up as "Invitation unavailable".
  const status = String(invitation_status ?? '').toLowerCase();
  if (status !== 'pending') return states.get(status) ?? decided('Invitation unavailable');
  // A row may still say "pending" after its time has run out, so the clock decides here; the exact
  // moment of `expires_at` already counts as expired.
  return Date.parse(expires_at) <= serverNow() ? expired : null;
}

/*
 * Changes a block on the server first, then the state saved on this phone, and shows an alert
 * last. When the server call throws, the error reaches the caller and neither the saved state nor
 * the alert changes.
 */
import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { serverNow } from '@/server/clock';
import { withSecondTry } from '@/server/secondTry';
import { clearLocalBlockState, saveLocalBlockState } from './localBlocks';
import { blockRelationship, unblockRelationship } from './relationshipService';

const minute = 60_000;

/** Blocks a person for a while, and saves it on this phone so that it can be undone. */
export async function blockForAWhile(owner: string, peer: string, minutes: number): Promise<void> {
  const { blockedUntil, blockId } = await withSecondTry(() => blockRelationship(peer, minutes));
  // If the server's end time can't be parsed, it is estimated: 60 minutes give `serverNow()` plus
  // 3,600,000 ms.
  await saveLocalBlockState(owner, {
    contactOvUserId: peer,
    blockId,
    blockedUntil: Date.parse(blockedUntil) || serverNow() + minutes * minute,
    durationMinutes: minutes,
  });
  brovikAlertAlert(
    'Temporarily Blocked',
    'This contact will not be told that you blocked them. The block will expire automatically.',
  );
}

export async function unblockNow(owner: string, peer: string): Promise<void> {
  await withSecondTry(() => unblockRelationship(peer));
  await clearLocalBlockState(owner, peer);
  brovikAlertAlert('Unblocked', 'The temporary block has been removed.');
}

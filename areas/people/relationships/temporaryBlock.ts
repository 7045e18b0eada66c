import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { clearLocalBlockState, saveLocalBlockState } from './localBlocks';
import { blockRelationship, unblockRelationship } from './relationshipService';

const minute = 60_000;

/** In minutes. The relationship service gives no longer block. */
export const maxBlockMinutes = 10_080;

/** Keeps two people apart for a while. This phone notes it, so that it can offer the way back. */
export async function blockForAWhile(owner: string, peer: string, minutes: number): Promise<void> {
  const { blockedUntil, blockId } = await blockRelationship(peer, minutes);
  await saveLocalBlockState(owner, {
    contactOvUserId: peer,
    blockId,
    blockedUntil: Date.parse(blockedUntil) || Date.now() + minutes * minute,
    durationMinutes: minutes,
  });
  brovikAlertAlert(
    'Temporarily Blocked',
    'This contact will not be told that you blocked them. The block will expire automatically.',
  );
}

export async function unblockNow(owner: string, peer: string): Promise<void> {
  await unblockRelationship(peer);
  await clearLocalBlockState(owner, peer);
  brovikAlertAlert('Unblocked', 'The temporary block has been removed.');
}

/*
 * Keeps timed blocks for each owner, the latest saved first and at most one per contact. Expiry
 * goes by the server's time, and loading, saving and clearing all drop what has expired.
 */
import { ownedList } from '@/base/storage/ownedList';
import { serverNow } from '@/server/clock';
import { blocksKey, type LocalBlockState } from '../storedKeys';

/**
 * A block is over at the very moment of blockedUntil; a value that is no number counts as expired.
 */
const isLive = (block: LocalBlockState) => Number(block.blockedUntil) > serverNow();

const blocks = ownedList(blocksKey, (stored) => stored.filter(Boolean) as LocalBlockState[]);

/** Removes expired blocks. */
export async function loadLocalBlockStates(owner: string): Promise<LocalBlockState[]> {
  const stored = await blocks.load(owner);
  // Filters the current list once more, as it may have changed since the load.
  return stored.every(isLive) ? stored : blocks.change(owner, (current) => current.filter(isLive));
}

export async function saveLocalBlockState(owner: string, block: LocalBlockState): Promise<void> {
  await blocks.change(owner, (current) => [block, ...without(current, block.contactOvUserId)]);
}

export async function clearLocalBlockState(owner: string, contactOvUserId: string): Promise<void> {
  await blocks.change(owner, (current) => without(current, contactOvUserId));
}

const without = (current: LocalBlockState[], contactOvUserId: string) =>
  current.filter((block) => isLive(block) && block.contactOvUserId !== contactOvUserId);

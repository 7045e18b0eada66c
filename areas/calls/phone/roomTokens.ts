import { roomToken } from '@/contract/calls';
import { ask } from '@/server/ask';
import { useAppStore } from '@/store/appStore';

const tokenLifetime = 240_000;

const tokens = new Map<string, { token: string; fetchedAt: number }>();

/** A token with which the signed-in person can join a room. Cached, as a ringing phone fetches it early. */
export async function getRoomToken(roomName: string): Promise<string> {
  const user = useAppStore.getState().user;
  const participantIdentity = user?.ovUserId ?? '';
  const key = `${roomName}:${participantIdentity}`;
  const known = tokens.get(key);
  if (known && Date.now() - known.fetchedAt < tokenLifetime) return known.token;
  const participantName = user?.name || participantIdentity;
  const request = { roomName, participantIdentity, participantName };
  const { token } = await ask(roomToken, request, { failure: 'Token fetch failed' });
  tokens.set(key, { token, fetchedAt: Date.now() });
  return token;
}

/*
 * Reads the session token from the app store, trimmed; "" stands for no session.
 */
import { useAppStore } from '@/store/appStore';

export const sessionToken = (): string =>
  useAppStore.getState().user?.apiSessionToken?.trim() ?? '';

export function requireOrvantaSessionToken(): string {
  const token = sessionToken();
  if (!token) throw new Error('An authenticated Orvanta OS session is required.');
  return token;
}

/*
 * Turns the session token in the app store into request headers, reading it anew at each call, so
 * that signing in or out counts at once.
 */
import { useAppStore } from '@/store/appStore';

export const sessionToken = (): string =>
  useAppStore.getState().user?.apiSessionToken?.trim() ?? '';

const bearer = (token: string) => ({ Authorization: `Bearer ${token}` });

/** The header that names the session to the API service; none while signed out. */
export function getOrvantaAuthHeaders(): { Authorization?: string } {
  const token = sessionToken();
  return token ? bearer(token) : {};
}

export const getPushAuthHeaders = getOrvantaAuthHeaders;

/**
 * For requests that make no sense while signed out: throws instead of returning "".
 */
export function requireOrvantaSessionToken(): string {
  const token = sessionToken();
  if (!token) throw new Error('An authenticated Orvanta OS session is required.');
  return token;
}

export const requireOrvantaAuthHeaders = () => bearer(requireOrvantaSessionToken());

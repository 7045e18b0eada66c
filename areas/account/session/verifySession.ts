import { IS_ORVANTA_PRODUCTION, pushApiUrl } from '@/config/environment';
import type { VerifiedSession } from '@/server/access';
import { supabase } from '@/server/client';
import { useAppStore } from '@/store/appStore';
import { verifyStartupSession } from './startupSession';

export const iamStatusUrl = () => pushApiUrl('/auth/iam/status');

export const askOwner = (token: string) =>
  supabase.rpc('orvanta_session_user_id', { p_session_token: token });

export const verifySession = ({ userId, token }: VerifiedSession) =>
  verifyStartupSession({
    sessionToken: token,
    userId,
    development: !IS_ORVANTA_PRODUCTION,
    statusUrl: iamStatusUrl(),
    resolveIdentity: (signal) => askOwner(token).abortSignal(signal),
  });

/** False once the account has changed to another session; ask after each await. */
export function isStoredSession({ userId, token }: VerifiedSession): boolean {
  const { user } = useAppStore.getState();
  return (user?.ovUserId?.trim() ?? '') === userId && user?.apiSessionToken?.trim() === token;
}

export const hasStoredExpiryPassed = (): boolean =>
  Date.parse(useAppStore.getState().user?.apiSessionExpiresAt ?? '') <= Date.now();

import { type Fields, firstText } from '@/base/fields';
import { sbSupabase } from '@/server/documents';

/** What staff have set for all services. */
export interface PlatformFinance {
  /** ISO 4217 */
  currency: string;
  vatEnabled: boolean;
  /** In per cent, as typed. */
  vatPercent: string;
  /** The service charge that Brovik Manager takes. */
  vanticEnabled: boolean;
  vanticPercent: string;
}

export const financeOf = (stored: Fields): PlatformFinance => ({
  currency: firstText(stored, 'currency') || 'NGN',
  vatEnabled: stored.vatEnabled !== false,
  vatPercent: firstText(stored, 'vatPercent') || '0',
  vanticEnabled: stored.vanticEnabled !== false,
  vanticPercent: firstText(stored, 'vanticPercent', 'orvantaServiceChargePercent') || '0',
});

/** Only finance staff may write it. */
export const financeDocument = () =>
  sbSupabase().collection('orvanta_global_settings').doc('finance');

/** Tells the settings now, and again whenever somebody saves. Returns the end of it. */
export const followPlatformFinance = (
  take: (finance: PlatformFinance) => void,
  onError: (error: unknown) => void,
): (() => void) =>
  financeDocument().onSnapshot((stored) => take(financeOf(stored.data())), onError);

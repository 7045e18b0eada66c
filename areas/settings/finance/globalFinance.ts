import { createStore } from 'zustand/vanilla';

import { type Fields, firstText } from '@/base/fields';
import { sbSupabase } from '@/server/documents';
import { useAppStore } from '@/store/appStore';
import type { SettingsPage } from '../settingsPage';

export type FinanceTab = 'currency' | 'vat' | 'services';

interface FinanceForm {
  tab: FinanceTab;
  search: string;
  currency: string;
  vatEnabled: boolean;
  /** In per cent, as typed. */
  vatPercent: string;
  /** The service charge that Brovik Manager takes. */
  vanticEnabled: boolean;
  vanticPercent: string;
  /** Until then, saving would overwrite what others have set. */
  isLoaded: boolean;
  hasFailed: boolean;
}

export const financeOf = (stored: Fields) => ({
  currency: firstText(stored, 'currency') || 'NGN',
  vatEnabled: stored.vatEnabled !== false,
  vatPercent: firstText(stored, 'vatPercent') || '0',
  vanticEnabled: stored.vanticEnabled !== false,
  vanticPercent: firstText(stored, 'vanticPercent', 'orvantaServiceChargePercent') || '0',
});

/** The settings of the whole platform as they are being edited. */
export const createFinanceForm = () =>
  createStore<FinanceForm>(() => ({
    tab: 'currency',
    search: '',
    ...financeOf({}),
    isLoaded: false,
    hasFailed: false,
  }));

const financeDocument = () => sbSupabase().collection('orvanta_global_settings').doc('finance');

/** Fills the form now, and again whenever somebody saves. Returns the end of it. */
export function followGlobalFinance(page: SettingsPage): () => void {
  const form = page.keep(createFinanceForm);
  return financeDocument().onSnapshot(
    (stored) => form.setState({ ...financeOf(stored.data()), isLoaded: true, hasFailed: false }),
    (error) => {
      console.log('[Settings] Global finance listener failed', error);
      form.setState({ hasFailed: true });
    },
  );
}

export const isRate = (text: string): boolean => /^[\d.]*$/.test(text) && Number(text) <= 100;

export async function saveGlobalFinanceSettings(page: SettingsPage): Promise<void> {
  const form = page.keep(createFinanceForm).getState();
  if (!form.isLoaded) return;
  const vatPercent = (form.vatEnabled && form.vatPercent) || '0';
  const vanticPercent = (form.vanticEnabled && form.vanticPercent) || '0';
  if (![vatPercent, vanticPercent].every(isRate)) {
    page.showMsg('Rates are numbers from 0 to 100');
    return;
  }
  await page.whileBusy(async () => {
    try {
      await financeDocument().set(
        {
          currency: form.currency,
          vatEnabled: form.vatEnabled,
          vatPercent,
          vanticEnabled: form.vanticEnabled,
          vanticPercent,
          vanticBasis: 'gross_pi',
          vanticPayer: 'client',
          orvantaServiceChargeEnabled: form.vanticEnabled,
          orvantaServiceChargePercent: vanticPercent,
          source: 'mobile_global_settings',
          updatedBy: useAppStore.getState().user?.ovUserId ?? null,
          updatedAt: Date.now(),
        },
        { merge: true },
      );
      page.showMsg('Global Finance settings saved ✓');
    } catch {
      page.showMsg('Failed to save Global Finance settings');
    }
  });
}

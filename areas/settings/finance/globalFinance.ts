import { createStore } from 'zustand/vanilla';

import {
  financeDocument,
  financeOf,
  followPlatformFinance,
  type PlatformFinance,
} from '@/areas/wallet/platformFinance';
import { failureOf } from '@/base/failure';
import { useAppStore } from '@/store/appStore';
import { pageState } from '@/store/pageState';
import type { SettingsPage } from '../settingsPage';

export type FinanceTab = 'currency' | 'vat' | 'services';

interface FinanceForm extends PlatformFinance {
  tab: FinanceTab;
  search: string;
  /** Until then, saving would overwrite what others have set. */
  isLoaded: boolean;
  hasFailed: boolean;
  /** What holds, while the form has something else. */
  saved: PlatformFinance;
}

const failure = 'Failed to save Global Finance settings';

/** The settings of the whole platform as they are being edited. */
export const financeForm = pageState(() =>
  createStore<FinanceForm>(() => ({
    tab: 'currency',
    search: '',
    ...financeOf({}),
    isLoaded: false,
    hasFailed: false,
    saved: financeOf({}),
  })),
);

/** Fills the form now, and again whenever somebody saves. Returns the end of it. */
export function followGlobalFinance(page: SettingsPage): () => void {
  const form = financeForm(page);
  return followPlatformFinance(
    (finance) => form.setState({ ...finance, saved: finance, isLoaded: true, hasFailed: false }),
    (error) => {
      console.log('[Settings] Global finance listener failed', error);
      form.setState({ hasFailed: true });
    },
  );
}

export const isRate = (text: string): boolean => /^[\d.]*$/.test(text) && Number(text) <= 100;

export async function saveGlobalFinanceSettings(page: SettingsPage): Promise<void> {
  const form = financeForm(page).getState();
  if (!form.isLoaded) return;
  const vatPercent = (form.vatEnabled && form.vatPercent) || '0';
  const vanticPercent = (form.vanticEnabled && form.vanticPercent) || '0';
  if (![vatPercent, vanticPercent].every(isRate)) {
    page.showMsg('Rates are numbers from 0 to 100', 'error');
    return;
  }
  await page.run({ failure }, async () => {
    await financeDocument()
      .set(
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
      )
      .catch((error) => {
        const { kind } = failureOf(error, failure);
        if (kind !== 'refused') throw error;
        // Or it would look as if everybody had them.
        financeForm(page).setState(form.saved);
        throw new Error('Your role does not allow this.');
      });
    page.showMsg('Global Finance settings saved ✓');
  });
}

import { createStore } from 'zustand/vanilla';

import { failureOf } from '@/base/failure';
import { type Fields, firstText } from '@/base/fields';
import { sbSupabase } from '@/server/documents';
import { pageState } from '@/store/pageState';
import type { SettingsPage } from '../settingsPage';

type FinanceTab = 'currency' | 'vat' | 'services';

/** What staff have set for the whole platform. Rates are in per cent, as typed. */
interface GlobalFinance {
  /** ISO 4217. Payments are in naira all the same. */
  currency: string;
  vatEnabled: boolean;
  vatPercent: string;
  /** The service charge that Brovik Manager takes. */
  vanticPercent: string;
}

interface FinanceForm extends GlobalFinance {
  tab: FinanceTab;
  search: string;
  /** The settings that are in force. Until all have loaded, saving would overwrite the others. */
  saved: Partial<GlobalFinance>;
  hasFailed: boolean;
}

const failure = 'Failed to save Global Finance settings';

export const vanticStays = 'Vantic can’t be switched off: enter a rate above 0.';

const financeOf = (stored: Fields) => ({
  currency: firstText(stored, 'currency') || 'NGN',
  vatEnabled: stored.vatEnabled !== false,
  vatPercent: firstText(stored, 'vatPercent') || '0',
});

const chargesOf = (stored: Fields) => ({ vanticPercent: firstText(stored, 'vantic_percent') });

/** Each setting stands where it takes effect. */
const places = [
  { table: 'orvanta_global_settings', id: 'finance', read: financeOf },
  { table: 'brovik_policies', id: 'default', read: chargesOf },
] as const;

const documentAt = ({ table, id }: (typeof places)[number]) =>
  sbSupabase().collection(table).doc(id);

/** The settings of the whole platform as they are being edited. */
export const financeForm = pageState(() =>
  createStore<FinanceForm>(() => ({
    tab: 'currency',
    search: '',
    ...financeOf({}),
    ...chargesOf({}),
    saved: {},
    hasFailed: false,
  })),
);

export const isLoaded = ({ saved }: FinanceForm): boolean =>
  saved.currency !== undefined && saved.vanticPercent !== undefined;

/** Fills the form now, and again whenever somebody saves. Returns the end of it. */
export function followGlobalFinance(page: SettingsPage): () => void {
  const form = financeForm(page);
  const ends = places.map((place) =>
    documentAt(place).onSnapshot(
      (stored) => {
        const found = place.read(stored.data());
        form.setState(({ saved }) => ({
          ...found,
          saved: { ...saved, ...found },
          hasFailed: false,
        }));
      },
      (error) => {
        console.log('[Settings] Global finance listener failed', error);
        form.setState({ hasFailed: true });
      },
    ),
  );
  return () => {
    for (const end of ends) end();
  };
}

export const isRate = (text: string): boolean => /^[\d.]*$/.test(text) && Number(text) <= 100;

export async function saveGlobalFinanceSettings(page: SettingsPage): Promise<void> {
  const form = financeForm(page);
  const { currency, vatEnabled, saved, ...typed } = form.getState();
  if (!isLoaded(form.getState())) return;
  const vatPercent = (vatEnabled && typed.vatPercent) || '0';
  if (![vatPercent, typed.vanticPercent].every(isRate)) {
    page.showMsg('Rates are numbers from 0 to 100', 'error');
    return;
  }
  if (!Number(typed.vanticPercent)) {
    page.showMsg(vanticStays, 'error');
    return;
  }
  const [finance, charges] = places;
  await page.run({ failure }, async () => {
    try {
      const rate = String(Number(vatPercent));
      const source = 'mobile_global_settings';
      await documentAt(finance).set(
        { currency, vatEnabled, vatPercent: rate, source },
        { merge: true },
      );
      // Somebody else may have changed it since, and each change is a new version of the policies.
      if (typed.vanticPercent !== saved.vanticPercent) {
        const change = { vantic_percent: Number(typed.vanticPercent) };
        await documentAt(charges).set(change, { merge: true });
      }
    } catch (error) {
      if (failureOf(error, failure).kind !== 'refused') throw error;
      // The form shows what is in force again.
      form.setState(saved);
      throw new Error('Your role does not allow this.');
    }
    page.showMsg('Global Finance settings saved ✓');
  });
}

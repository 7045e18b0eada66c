/*
 * Takes the finance form through a real save with two people on phones of their own, one appointed
 * to staff and one without a role. The staff member saves too early, then with a rate out of
 * range, then properly. Both forms must end up with what was stored, and the reader's own attempt
 * must be refused and undone.
 */
import { createPhone } from '@/backend/testing/phone';
import { runDevAction, signUpPerson } from '@/backend/testing/server';
import { until } from '@/backend/testing/waiting';

const ends: (() => void)[] = [];
afterEach(() => {
  // Taking the entries out while ending them keeps a later test from ending them twice.
  for (const end of ends.splice(0)) end();
});

async function openFinance({ isChief }: { isChief: boolean }) {
  const person = await signUpPerson('Ada Obi');
  if (isChief) await runDevAction('staff/appoint', person.id);
  const { createSettingsPage, supabase, ...finance } = await createPhone(person, () => ({
    ...(require('./globalFinance') as typeof import('./globalFinance')),
    ...(require('../settingsPage') as typeof import('../settingsPage')),
    ...(require('@/server/client') as typeof import('@/server/client')),
  }));
  const page = createSettingsPage();
  const store = finance.financeForm(page);
  return {
    store,
    edit: store.setState,
    follow() {
      ends.push(finance.followGlobalFinance(page), () => void supabase.realtime.disconnect());
      return until({ store }, ({ isLoaded }) => isLoaded);
    },
    async save() {
      await finance.saveGlobalFinanceSettings(page);
      return page.store.getState().message;
    },
  };
}

test('staff set the finance of the platform for everybody, who can only look', async () => {
  const [chief, reader] = [
    await openFinance({ isChief: true }),
    await openFinance({ isChief: false }),
  ];
  // Nothing is followed yet, so the form hasn't loaded: saving returns without a request and the
  // message stays empty.
  chief.edit({ currency: 'USD' });
  expect(await chief.save()).toBe('');
  await chief.follow();
  await reader.follow();

  // Only the 101 is refused. With VAT switched off the typed 7.5 isn't looked at, and 0 is stored
  // in its place.
  chief.edit({ currency: 'GHS', vatEnabled: false, vatPercent: '7.5', vanticPercent: '101' });
  expect(await chief.save()).toBe('Rates are numbers from 0 to 100');
  chief.edit({ vanticPercent: '2' });
  reader.edit({ currency: 'KES', vanticPercent: '9' });
  expect(await chief.save()).toBe('Global Finance settings saved ✓');
  // What somebody has typed gives way to what was saved.
  const saved = { currency: 'GHS', vatEnabled: false, vatPercent: '0', vanticPercent: '2' };
  for (const { store } of [chief, reader]) {
    const shown = await until(
      { store },
      ({ currency, vatPercent }) => [currency, vatPercent].join() === 'GHS,0',
    );
    expect(shown).toMatchObject(saved);
  }
  reader.edit({ currency: 'KES' });
  expect(await reader.save()).toBe('Your role does not allow this.');
  // The refused save has put the stored values back, so KES is gone again.
  expect(reader.store.getState()).toMatchObject(saved);
});

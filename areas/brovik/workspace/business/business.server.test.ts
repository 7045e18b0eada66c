/*
 * Runs two people's phones against the backend to check the first save of a business. Ann saves
 * first, and Bob then asks for the shop id that she got. The order matters, as Bob's save must
 * meet an id that is already stored.
 */
import { type Person, signUpPerson } from '@/backend/testing/server';
import { until } from '@/backend/testing/waiting';
import { openWorkspacePhone } from '@/backend/testing/workspacePhone';

/**
 * Required inside the function, so that the modules load when a phone is opened and not with this
 * test.
 */
const loadPhone = () => ({
  ...(require('./business') as typeof import('./business')),
  ...(require('./saveBusiness') as typeof import('./saveBusiness')),
  ...(require('../frame') as typeof import('../frame')),
  ...(require('../../records/people/businessProfiles') as typeof import('../../records/people/businessProfiles')),
  policies: (require('../../policies/policies') as typeof import('../../policies/policies'))
    .policies,
});

const openBusiness = (person: Person) => openWorkspacePhone(person, 'business', loadPhone);

test('a business saves only what it has seen, and gets the next free shop id', async () => {
  const people = [await signUpPerson('Ann'), await signUpPerson('Bob')];
  const [ann, bob] = [await openBusiness(people[0]!), await openBusiness(people[1]!)];
  // Nothing has loaded yet, so the save must refuse without storing anything.
  expect(await ann.saveBusinessProfileSettings(ann.workspace)).toBe(false);
  for (const phone of [ann, bob]) {
    await until(phone.workspace, () => phone.businessForm.of(phone.workspace).hasLoaded);
    phone.editBusiness(phone.workspace, {
      businessName: 'Ace Fashion',
      businessPhone: '+234 0803',
    });
  }

  expect(await ann.saveBusinessProfileSettings(ann.workspace)).toBe(true);
  // Without the dial code and the leading zero, "+234 0803" is "803". The digits of the shop id
  // come from the person's id, so only their form can be checked.
  const saved = ann.business.of(ann.workspace);
  expect(saved).toMatchObject({ businessPhone: '803', businessCategory: 'Fashion & Tailoring' });
  expect(saved.stableShopId).toMatch(/^SHOP-AFX-\d{4}$/);
  // The stored number has the country's code again, unlike the one in the workspace.
  expect(await bob.getBusinessProfile(people[0]!.id)).toMatchObject({ businessPhone: '+234803' });
  const { stableShopId, businessCountry } = saved;
  const { data: kept } = await ann.supabase.from('brovik_native_snapshots').select();
  expect(kept).toMatchObject([{ businessProfile: { stableShopId, businessCountry } }]);

  // As if both ids had the same sum.
  bob.editBusiness(bob.workspace, { stableShopId: saved.stableShopId });
  expect(await bob.saveBusinessProfileSettings(bob.workspace)).toBe(true);
  // The count wraps as `nextShopId` does: after 9999 comes 0000.
  const number = (Number(saved.stableShopId.slice(-4)) + 1) % 10_000;
  expect(bob.business.of(bob.workspace).stableShopId).toBe(
    `SHOP-AFX-${String(number).padStart(4, '0')}`,
  );
  await until(
    ann.workspace,
    () => ann.policies.of(ann.workspace).serviceChargePolicy.percent === 5,
  );
  await until(
    ann.workspace,
    () => ann.policies.of(ann.workspace).financeSettings.vatPercent === '7.5',
  );
});

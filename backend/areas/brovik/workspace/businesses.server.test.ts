/*
 * Checks, as a freshly signed-up person, that the seeded business, the default policy and a
 * garment can be read, and that the search finds businesses by loosely typed words.
 */
import { signUpPerson } from '../../../testing/server';

test('clients find businesses, garments and a policy that the app accepts', async () => {
  const { client } = await signUpPerson('Ada');
  const shop = await client
    .from('brovik_business_profiles')
    .select()
    .eq('stable_shop_id', 'SHOP-ARE-5083');
  expect(shop.data).toMatchObject([{ business_name: 'Arewa Stitches' }]);
  // The words may come in another order, in small letters and with a dotted vowel. As a wildcard,
  // `a%s` would match `Arewa Stitches`, so its empty result requires the percent sign to be taken
  // literally.
  for (const [p_search, found] of [
    ['stitches arewa', ['Arewa Stitches']],
    ['zoo rọad', ['Arewa Stitches']],
    ['babban', ['Arewa Stitches']],
    ['a%s', []],
  ] as const) {
    const { data } = await client.rpc('brovik_find_businesses', { p_search }).throwOnError();
    expect(data.map((one: { business_name: string }) => one.business_name)).toEqual(found);
  }
  const { data: policy } = await client
    .from('brovik_policies')
    .select()
    .eq('id', 'default')
    .single();
  expect(policy.vantic_percent).toBeGreaterThan(0);
  const garments = await client.from('brovik_global_garments').select().eq('name', 'Agbada');
  expect(garments.data).toMatchObject([
    { slug: 'agbada', search_terms: ['wedding', 'robe', 'three piece'] },
  ]);
});

import { signUpPerson } from '../../../testing/server';

test('clients find businesses, garments and a policy that the app accepts', async () => {
  const { client } = await signUpPerson('Ada');
  const shop = await client
    .from('brovik_business_profiles')
    .select()
    .eq('stable_shop_id', 'SHOP-ARE-5083');
  expect(shop.data).toMatchObject([{ business_name: 'Arewa Stitches' }]);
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

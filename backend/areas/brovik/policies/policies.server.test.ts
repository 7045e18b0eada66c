import { runDevAction, serverAddress, signUpPerson } from '../../../testing/server';
import { openClient, rowsOf } from '../../../testing/workshops';

test('the office sets a policy, which becomes a new version', async () => {
  const ada = await openClient('Ada Obi');
  const policy = async () => (await rowsOf(ada, 'brovik_policies', { id: 'default' }))[0];
  const before = await policy();
  await runDevAction('tailoring-policies/set', 'dgc', '4');
  expect(await policy()).toMatchObject({
    market_policy: { dgcPercent: 4, vanticPercent: 5 },
    policy_version: Number(before?.policy_version) + 1,
  });
  const panel = await fetch(`${serverAddress()}/dev/tailoring-policies`);
  expect(await panel.json()).toContainEqual(expect.objectContaining({ key: 'dgc', details: '4%' }));
  await runDevAction('tailoring-policies/set', 'dgc', '3');
  await expect(runDevAction('tailoring-policies/set', 'vantic', '0')).rejects.toThrow(
    'not a possible value',
  );
  const change = ada.client
    .from('brovik_policies')
    .update({ vantic_percent: 1 })
    .eq('id', 'default');
  expect((await change.select()).data).toEqual([]);
});

test('finance staff change the policy in force, and never rewrite what orders were made under', async () => {
  const { client, id } = await signUpPerson('Ngozi');
  await runDevAction('staff/setRoles', id, 'finance_admin');
  const policies = () => client.from('brovik_policies');
  const { data: before } = await policies().select().eq('id', 'default').single();
  expect((await policies().delete().eq('id', 'default').select()).data).toEqual([]);
  const forged = { ...before, id: 'other', vantic_percent: 50 };
  expect((await policies().insert(forged)).error?.code).toBe('42501');
  const rename = policies().update({ id: 'other' }).eq('id', 'default');
  expect((await rename.select()).error?.code).toBe('42501');
  const change = { vantic_percent: before.vantic_percent, policy_version: 1000 };
  const { data } = await policies().update(change).eq('id', 'default').select().single();
  expect(data?.policy_version).toBe(before.policy_version + 1);
});

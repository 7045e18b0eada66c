/*
 * Changes policy values through the office's panel, then checks the stored row, its version and
 * what the panel answers.
 */
import { runDevAction, serverAddress } from '../../../testing/server';
import { openClient, rowsOf } from '../../../testing/workshops';

test('the office sets a policy, which becomes a new version', async () => {
  const ada = await openClient('Ada Obi');
  const policy = async () => (await rowsOf(ada, 'brovik_policies', { id: 'default' }))[0];
  // Read before the change, because the version has to grow by one, whatever it was.
  const before = await policy();
  await runDevAction('tailoring-policies/set', 'dgc', '4');
  expect(await policy()).toMatchObject({
    market_policy: { dgcPercent: 4, vanticPercent: 5 },
    policy_version: Number(before?.policy_version) + 1,
  });
  const panel = await fetch(`${serverAddress()}/dev/tailoring-policies`);
  expect(await panel.json()).toContainEqual(expect.objectContaining({ key: 'dgc', details: '4%' }));
  await runDevAction('tailoring-policies/set', 'dgc', '3');
  // Zero is refused for this setting alone; the others may be set to it.
  await expect(runDevAction('tailoring-policies/set', 'vantic', '0')).rejects.toThrow(
    'not a possible value',
  );
});

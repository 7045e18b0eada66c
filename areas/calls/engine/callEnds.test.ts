/*
 * Plays through calls whose end is hard to deliver: a dead network, a killed app, a lost phone or
 * a lost reply. The phones share a simulated exchange and a clock that the tests move by hand.
 * What matters is what the exchange holds in the end, and whether people are free to call again.
 */
import { inviteParticipant } from '../groupCalls/inviteParticipant';
import { settleKeptEnds } from './callEnds';
import { openPhones } from './testing/phones';

beforeAll(() => {
  jest.spyOn(console, 'warn').mockImplementation();
});

/** Two phones that have talked for a minute, and others. */
async function talk() {
  const phones = openPhones();
  const { clock, ann, bob } = phones;
  await ann.call('bob');
  await bob.answer();
  await clock.pass(60_000);
  expect([ann.state(), bob.state()]).toEqual(['connected', 'connected']);
  return phones;
}

test('people who have hung up while the server was away can call others once it is back', async () => {
  const { clock, exchange, ann, bob } = await talk();
  for (const phone of [ann, bob]) {
    phone.line.carries = 'nothing';
    void phone.end();
  }
  // The server still has the call as connected an hour later, because both ends are only kept on
  // the phones.
  await clock.pass(3_600_000);
  expect(exchange.endings()).toEqual([['connected', '']]);
  for (const phone of [ann, bob]) phone.line.carries = 'everything';
  expect(await bob.call('dan')).toBe(true);
  expect(await ann.call('eve')).toBe(true);
  const [ended, ...calls] = exchange.calls();
  expect(ended).toMatchObject({ status: 'ended', terminationReason: 'completed' });
  // The talk lasted a minute. The kept end carries the time of hanging up, so the hour without a
  // server doesn't count.
  expect(Number(ended?.endedAt) - Number(ended?.connectedAt)).toBe(60_000);
  expect(calls.map(({ status }) => status)).toEqual(['dialing', 'dialing']);
});

test('whose app was killed in a call can call back at once, but not while another phone talks', async () => {
  const { clock, exchange, ann, bob, openPhone } = await talk();
  // Ann's first phone is still in the call, so her other one is refused. Only the restart below
  // proves that the talk is gone.
  await expect(openPhone('ann').call('bob')).rejects.toThrow('already');
  const restarted = ann.restart();
  const calling = restarted.call('bob');
  await clock.pass(0);
  expect(await calling).toBe(true);
  expect([restarted.state(), bob.state()]).toEqual(['calling', 'ended']);
  // `prepareForLoss` stored the reason "interrupted" while the call ran, and the restarted app
  // delivered it.
  expect(exchange.endings()).toEqual([
    ['ended', 'interrupted'],
    ['dialing', ''],
  ]);
});

test('whose phone is lost in a call can call others with a new one', async () => {
  const { clock, exchange, ann, bob, openPhone } = await talk();
  ann.restart();
  // Bob's own phone still works, so a second one of his is refused, while Ann's new phone is let
  // through.
  await expect(openPhone('bob').call('eve')).rejects.toThrow('already');
  expect(await openPhone('ann').call('eve')).toBe(true);
  await clock.pass(0);
  expect(bob.state()).toBe('ended');
  expect(exchange.endings()[0]).toEqual(['ended', 'stale_recovery']);
});

test('whoever is still being called stops ringing when the others hang up', async () => {
  const { clock, exchange, ann, bob } = await talk();
  await inviteParticipant(ann.engine, { ovUserId: 'eve' });
  await clock.pass(2000);
  await bob.end();
  await clock.pass(0);
  expect(ann.state()).toBe('ended');
  // Bob's talk with Ann was answered and is completed. Eve's invitation was not, so `takenBack`
  // applies.
  expect(exchange.endings()).toEqual([
    ['ended', 'completed'],
    ['cancelled', 'cancelled'],
  ]);
});

test('a call that nobody can say whether it rings is taken back', async () => {
  const { clock, exchange, ann } = openPhones();
  // Requests arrive but their replies are lost. The server has the call although Ann is told that
  // it failed.
  ann.line.carries = 'requests';
  await expect(ann.call('bob')).rejects.toThrow('Network request failed');
  await clock.pass(1000);
  expect(exchange.endings()).toEqual([['cancelled', 'cancelled']]);
});

test('a call fails on both sides if the phone never hears that it has answered', async () => {
  const { clock, exchange, ann, bob, openPhone } = openPhones();
  const bobsOther = openPhone('bob');
  await ann.call('bob');
  bobsOther.line.carries = 'nothing';
  await expect(bobsOther.answer()).rejects.toThrow('Network request failed');
  await bob.answer();
  bobsOther.line.carries = 'everything';
  // The other phone now delivers its `unheardAnswer`. That counts only for a call answered there,
  // so the talk on Bob's first phone goes on.
  void settleKeptEnds(bobsOther.engine);
  await clock.pass(1000);
  expect([ann.state(), bob.state()]).toEqual(['connected', 'connected']);

  await ann.end();
  await clock.pass(3000);
  await ann.call('bob');
  // Known from before.
  bob.engine.server.requireRelationship = async () => {};
  // The answer arrives, but Bob's phone doesn't hear so and sends `unheardAnswer`. The check
  // stubbed above would otherwise fail first, for want of a reply.
  bob.line.carries = 'requests';
  await expect(bob.answer()).rejects.toThrow('Network request failed');
  await clock.pass(1000);
  expect([ann.state(), ann.words(), exchange.endings()[1]]).toEqual([
    'ended',
    'Call failed',
    ['ended', 'failed'],
  ]);
});

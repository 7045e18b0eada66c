/*
 * Plays whole discussions through openSeclusion on the phones of three people, where Eve is the
 * one excluded. Each phone made by open has its own list of alerts and its own access to the
 * request module, so a test can read what one person was told or replace one person's request. The
 * first test follows the key and the end of a discussion, the second a repeated send.
 */
import { foundGroup, openPhoneWith } from '@/backend/testing/groupPhones';

const open = (name: string) =>
  openPhoneWith(name, () => {
    // The alert presenter is replaced by one that collects messages, so failures can be read as
    // text.
    const alerts: string[] = [];
    const bus = require('@/base/alerts/alertBus') as typeof import('@/base/alerts/alertBus');
    bus.setBrovikAlertPresenter(({ message }) => alerts.push(message));
    return {
      alerts,
      ...(require('./openSeclusion') as typeof import('./openSeclusion')),
      requests: require('../seclusions') as typeof import('../seclusions'),
    };
  });

test('two phones agree on one key, and the excluded person stays outside', async () => {
  const [ann, bob, eve] = await Promise.all([open('Ann'), open('Bob'), open('Eve')]);
  const group = await foundGroup(ann, bob, eve);
  const sessionId = await ann.groups.createGroupSeclusion({
    parentConversationId: group,
    excludedUserIds: [eve.id],
  });
  const [anns, bobs, eves] = [ann, bob, eve].map((phone) =>
    phone.openSeclusion(phone.id, sessionId, group),
  );
  // The types don't know that three phones give three discussions; this check narrows them.
  if (!anns || !bobs || !eves) throw new Error('A discussion is missing.');
  // Both create a key; one of them counts.
  expect(await Promise.all([anns.send(' A shirt for Eve? '), bobs.send('Yes')])).toEqual([
    true,
    true,
  ]);
  expect(await eves.send('Hello')).toBe(false);

  // Exactly one alert, from the failed send: her list has not been opened yet.
  expect(eve.alerts).toEqual([expect.stringContaining('not open to you')]);

  const ends = [anns, bobs, eves].map(({ messages }) => messages.open());
  const shownTo = async ({ messages }: typeof anns) => {
    await messages.refresh();
    return messages.store.getState();
  };
  for (const discussion of [anns, bobs]) {
    const { rows } = await shownTo(discussion);
    // Sorted because the two were sent at the same time and either may come first.
    expect(rows.map(({ text }) => text).sort()).toEqual(['A shirt for Eve?', 'Yes']);
  }
  // Closed through the service and not through an open discussion, so Bob's can learn of it only
  // by loading.
  await ann.groups.closeGroupSeclusion(sessionId);
  await shownTo(bobs);
  expect(bobs.store.getState().closed).toBe(true);
  expect(await shownTo(eves)).toMatchObject({
    rows: [],
    status: 'refused',
    problem: expect.stringContaining('not open to you'),
  });
  for (const end of ends) end();
});

test('a message whose answer got lost is there once, though it is sent again', async () => {
  const [ann, bob, eve] = await Promise.all([open('Ann'), open('Bob'), open('Eve')]);
  const group = await foundGroup(ann, bob, eve);
  const sessionId = await ann.groups.createGroupSeclusion({
    parentConversationId: group,
    excludedUserIds: [eve.id],
  });
  // Taken before the spy is set, so the replacement can still reach the real request.
  const { sendSeclusionMessage } = ann.requests;
  // The message does arrive, and then the answer fails: the server has it while the phone believes
  // it was not sent.
  jest.spyOn(ann.requests, 'sendSeclusionMessage').mockImplementationOnce(async (message) => {
    await sendSeclusionMessage(message);
    throw new Error('Network request failed');
  });
  const discussion = ann.openSeclusion(ann.id, sessionId, group);
  expect(await discussion.send('A shirt for Eve?')).toBe(false);
  expect(await discussion.send('A shirt for Eve?')).toBe(true);
  expect(await discussion.send('A shirt for Eve?')).toBe(true);
  // Three sends leave two messages: the retry reused the first id, and the third send followed a
  // success and got a new one.
  expect(await ann.groups.listSeclusionMessages(sessionId, 10)).toHaveLength(2);
});

/*
 * Plays the staff invitation through from offer to answer, with the client functions of
 * staffSecurity talking to a test server. Each test signs people up, gives each a phone with its
 * own session, and lets runDevAction play the office that invites, sets roles or dismisses. The
 * phones then list, answer and check their status, so a rule is tested by what a person's own
 * phone gets back.
 */
import { createPhone } from '@/backend/testing/phone';
import { runDevAction, signUpPerson } from '@/backend/testing/server';

async function openPhone(name: string) {
  const { id, ...person } = await signUpPerson(name);
  // The module is required inside the callback, with only its type taken at the top, so that
  // createPhone decides when it loads.
  const staff = await createPhone(
    { id, ...person },
    () => require('./staffSecurity') as typeof import('./staffSecurity'),
  );
  return { id, ...staff };
}

test('only the invited person can accept a post, once, and only staff have a code', async () => {
  const [ada, bola] = [await openPhone('Ada Obi'), await openPhone('Bola Ade')];
  await runDevAction('office/invite', ada.id, 'support_admin');
  const [posting] = await ada.listNativeStaffInvitationMessages();
  const id = posting?.id ?? '';
  expect(posting).toMatchObject({ message_type: 'staff_invitation', accepted: null });
  expect(await bola.listNativeStaffInvitationMessages()).toEqual([]);
  // Bola knows the right id here, so the refusal depends on who answers, not on a wrong id.
  await expect(bola.answerStaffInvitation(id, true)).rejects.toThrow('no longer open');
  await expect(ada.readTimeCode()).rejects.toThrow('Only members of the staff');

  await ada.answerStaffInvitation(id, true);
  // The phone says it again when the reply got lost.
  await ada.answerStaffInvitation(id, true);
  // Repeating the same answer goes through, but a settled invitation can't be turned round.
  await expect(ada.answerStaffInvitation(id, false)).rejects.toThrow('no longer open');
  expect(await ada.getNativeTbanStatus()).toMatchObject({ eligible: true });
  expect((await ada.readTimeCode()).code).toMatch(/^\d{6}$/);
  expect(await bola.getNativeTbanStatus()).toMatchObject({ eligible: false });
});

test('whoever is dismissed does not come back by an older offer', async () => {
  const ada = await openPhone('Ada Obi');
  await runDevAction('staff/setRoles', ada.id, 'auditor');
  // The offer is made while Ada is an auditor and is still unanswered when she is dismissed, so it
  // must end together with her post.
  await runDevAction('office/invite', ada.id, 'super_admin');
  const [posting] = await ada.listNativeStaffInvitationMessages();
  await runDevAction('staff/dismiss', ada.id);
  await expect(ada.answerStaffInvitation(posting?.id ?? '', true)).rejects.toThrow(
    'no longer open',
  );
  expect(await ada.getNativeTbanStatus()).toMatchObject({ eligible: false });
  // The message stays in the list as a notice, and the array match demands that it is the only
  // one.
  expect(await ada.listNativeStaffInvitationMessages()).toMatchObject([
    { message_type: 'notice', body: expect.stringContaining('This offer has ended.') },
  ]);
});

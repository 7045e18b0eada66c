/*
 * Runs governance actions and login confirmations as staff with different roles, and then reads
 * the tables to see what was really written. The first test follows an action to its message, its
 * record and its audit entry. The second tries to confirm logins as the wrong person, twice, and
 * after a dismissal. `console/fill` has to run before the rows are read, as it supplies the queues
 * and the login requests.
 */
import { losingAnswers } from '@/backend/testing/losingAnswers';
import { type Person, runDevAction } from '@/backend/testing/server';
import { openStaffPhone } from '@/backend/testing/staffPhone';
import type { DocumentRow } from './liveList';

/**
 * The modules are required inside the callback, so they load when the phone is opened and not
 * along with this file.
 */
const openDesk = (roles: string) =>
  openStaffPhone(roles, () => ({
    ...(require('./governance/governanceActions') as typeof import('./governance/governanceActions')),
    ...(require('./logins/loginRequests') as typeof import('./logins/loginRequests')),
  }));

const rowsOf = async ({ client }: Person, table: string) =>
  (await client.from(table).select().throwOnError()).data as DocumentRow[];

test('an action is recorded once it has succeeded, and leaves no trace if it is refused', async () => {
  const desk = await openDesk('support_admin');
  const { page, runGovernanceAction } = desk;
  await runDevAction('console/fill', 'Governance');
  const [found] = await rowsOf(desk, 'commander_cases');
  const [workflow] = await rowsOf(desk, 'commander_approval_workflows');
  if (!found || !workflow) throw new Error('The queues are empty.');

  // A support admin may not decide workflows. The refusal shows as the first message below and
  // leaves no audit entry.
  await runGovernanceAction(page, 'approveMobileWorkflow', workflow);
  const close = () => runGovernanceAction(page, 'closeMobileCase', found);
  // Two presses at the same moment have to end in one success message and one audit entry.
  await Promise.all([close(), close()]);
  expect(desk.messages).toEqual(['You may not change this.', 'Governance case closed ✓']);

  const closed = (await rowsOf(desk, 'commander_cases')).find(({ id }) => id === found.id);
  expect(closed).toMatchObject({
    status: 'closed',
    closedByUid: desk.id,
    closedByName: 'support_admin',
    closedAt: expect.stringMatching(/^\d{4}-.*Z$/),
  });
  expect(await rowsOf(desk, 'admin_audit_logs')).toMatchObject([
    {
      actorUid: desk.id,
      action: 'mobile_case_closed',
      targetType: 'commander_case',
      targetId: found.id,
      metadata: { caseType: found.caseType },
    },
  ]);

  const [open] = await rowsOf(desk, 'commander_investigations');
  // Resolving the same investigation twice under `losingAnswers` must still leave a single audit
  // entry for it.
  await losingAnswers(/commander_investigations/, async () => {
    await runGovernanceAction(page, 'resolveMobileInvestigation', open as DocumentRow);
    await runGovernanceAction(page, 'resolveMobileInvestigation', open as DocumentRow);
  });
  // Sorted, because the rows are read without a fixed order.
  const recorded = (await rowsOf(desk, 'admin_audit_logs')).map(({ action }) => action).sort();
  expect(recorded).toEqual(['mobile_case_closed', 'mobile_investigation_resolved']);
});

test('only the person who logs in can confirm it, and only once', async () => {
  const ada = await openDesk('auditor');
  const chief = await openDesk('super_admin');
  await runDevAction('console/fill', 'Staff logins');
  const requests = await rowsOf(ada, 'admin_login_requests');
  expect(requests).toHaveLength(2);
  const [first, second] = requests.map(({ id }) => id);

  // Answers in the phone's own name, unless another person's id is passed as the third argument.
  const answer = (phone: typeof ada, requestId = '', { id }: { id: string } = phone) =>
    phone.approveAdminLoginRequest({ requestId, staffUid: id, approvedByUid: id });
  // The chief fails both under their own id and when giving Ada's, so neither a high role nor a
  // borrowed id is enough.
  await expect(answer(chief, first)).rejects.toThrow();
  await expect(answer(chief, first, ada)).rejects.toThrow();
  await answer(ada, first);
  await expect(answer(ada, first)).rejects.toThrow('You may not change this.');
  await runDevAction('staff/dismiss', ada.id);
  // The second request was never answered, so it is the dismissal that makes this one fail.
  await expect(answer(ada, second)).rejects.toThrow();
});

import { createPhone } from '@/backend/testing/phone';
import { type Person, runDevAction, signUpPerson } from '@/backend/testing/server';

async function openStaffPhone(name: string, roles: string) {
  const person = await signUpPerson(name);
  await runDevAction('staff/setRoles', person.id, roles);
  const modules = await createPhone(person, () => ({
    ...(require('./governance/governanceActions') as typeof import('./governance/governanceActions')),
    ...(require('./logins/loginRequests') as typeof import('./logins/loginRequests')),
  }));
  const page = { showMsg: jest.fn(), keep: <Value>(create: () => Value) => create() };
  return { ...modules, person, page };
}

const rowsOf = async ({ client }: Person, table: string) =>
  (await client.from(table).select().throwOnError()).data as { id: string }[];

test('an action is recorded once it has succeeded, and leaves no trace if it is refused', async () => {
  const support = await openStaffPhone('Ada Obi', 'support_admin');
  const { person, page, runGovernanceAction } = support;
  await runDevAction('console/fill', 'Governance');
  const [found] = await rowsOf(person, 'commander_cases');
  const [workflow] = await rowsOf(person, 'commander_approval_workflows');
  if (!found || !workflow) throw new Error('The queues are empty.');

  await runGovernanceAction(page, 'approveMobileWorkflow', workflow);
  expect(page.showMsg).toHaveBeenLastCalledWith('You may not change this.');
  await runGovernanceAction(page, 'closeMobileCase', found);
  expect(page.showMsg).toHaveBeenLastCalledWith('Governance case closed ✓');

  const closed = (await rowsOf(person, 'commander_cases')).find(({ id }) => id === found.id);
  expect(closed).toMatchObject({
    status: 'closed',
    closedByUid: person.id,
    closedByName: 'Commander',
    closedAt: expect.stringMatching(/^\d{4}-.*Z$/),
  });
  expect(await rowsOf(person, 'admin_audit_logs')).toMatchObject([
    {
      actorUid: person.id,
      action: 'mobile_case_closed',
      targetType: 'commander_case',
      targetId: found.id,
      metadata: { caseType: 'impersonation' },
    },
  ]);
});

test('only the person who logs in can confirm it, and only once', async () => {
  const ada = await openStaffPhone('Ada Obi', 'auditor');
  const chief = await openStaffPhone('Chief', 'super_admin');
  await runDevAction('console/fill', 'Staff logins');
  const requests = await rowsOf(ada.person, 'admin_login_requests');
  expect(requests).toHaveLength(2);
  const [first, second] = requests.map(({ id }) => id);

  const answer = (phone: typeof ada, requestId = '', { id } = phone.person) =>
    phone.approveAdminLoginRequest({ requestId, staffUid: id, approvedByUid: id });
  await expect(answer(chief, first)).rejects.toThrow();
  await expect(answer(chief, first, ada.person)).rejects.toThrow();
  await answer(ada, first);
  await expect(answer(ada, first)).rejects.toThrow('You may not change this.');
  await runDevAction('staff/dismiss', ada.person.id);
  await expect(answer(ada, second)).rejects.toThrow();
});

/*
 * Gives the newest people withdrawals and checked bank accounts. It goes through the wallet's own
 * functions instead of inserting rows, so the samples come about by the same steps as on the
 * wallet's panel.
 */
import type { Backend } from '../../area';
import { checkAccount, deposit, withdraw } from '../../wallet/walletPanel';

const newestPeople = ({ database }: Backend) =>
  database.query<{ id: string; name: string }>(
    'select id, display_name as name from ov_users order by created_at desc limit 3',
  );

/**
 * Matched to people by position, so there must be as many as the limit in the query above.
 */
const amounts = ['12500', '3200.50', '180000'];

export async function addWithdrawals(backend: Backend) {
  for (const [index, { id }] of (await newestPeople(backend)).entries()) {
    const amount = amounts[index] ?? '';
    // The same amount goes in before it goes out: the second person gets 3200.50 and then
    // withdraws 3200.50.
    await deposit(backend, id, amount);
    await withdraw(backend, id, amount);
  }
}

/** The bank knows the first person by another name. */
export async function addVerifications(backend: Backend) {
  for (const [index, { id, name }] of (await newestPeople(backend)).entries()) {
    await checkAccount(backend, id, index === 0 ? `${name} Ventures` : name);
  }
}

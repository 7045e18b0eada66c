import type { Hono } from 'hono';

import type { Database } from '../../hosted/database';
import { type Backend, Refusal } from '../area';
import { readRequest } from '../request';
import { deviceOf } from './device';
import { issueKey } from './keyRoutes';
import { requireSession } from './session';
import { startProven } from './verifications';

interface Owner {
  id: string;
  phone: string;
  hasKey: boolean;
  mustRecover: boolean;
  isOlderThanKeys: boolean;
}

/** Accounts created before this day have no key yet. */
export const firstDayOfKeys = '2025-01-01';

const ownerColumns = `person.id, person.phone, account_key.user_id is not null as "hasKey",
  coalesce(account_key.must_recover, false) as "mustRecover",
  person.created_at < '${firstDayOfKeys}' as "isOlderThanKeys"`;

async function upgrade(database: Database, { id, phone, hasKey }: Owner) {
  if (hasKey) return { ok: true, alreadyHasMak: true };
  return { ok: true, ...(await issueKey(database, await startProven(database, id, phone))) };
}

/** Accounts from before there were keys get theirs on a phone that they already use. */
export function addUpgradeRoutes(router: Hono, { database }: Backend): void {
  async function readOwner(userId: string): Promise<Owner> {
    const [owner] = await database.query<Owner>(
      `select ${ownerColumns} from ov_users person
       left join sign_in_keys account_key on account_key.user_id = person.id where person.id = $1`,
      [userId],
    );
    if (!owner) throw new Error('A session belongs to nobody.');
    return owner;
  }

  router.post('/auth/mak-migration-status', requireSession(database), async (context) => {
    const { hasKey, mustRecover, isOlderThanKeys } = await readOwner(context.get('session').userId);
    return context.json({
      ok: true,
      migrationRequired: isOlderThanKeys && !hasKey,
      ...(mustRecover && { nextStep: 'reauthenticate' }),
    });
  });

  router.post('/auth/migrate-existing-mak/start', requireSession(database), async (context) =>
    context.json(await upgrade(database, await readOwner(context.get('session').userId))),
  );

  // Nobody is signed in here. The phone has to name itself and the place where its pushes arrive
  // as they were registered for this very account.
  router.post('/auth/migrate-existing-mak/device-claim', async (context) => {
    const request = await readRequest(context);
    const [owner] = await database.query<Owner>(
      `select ${ownerColumns} from ov_devices device
       join ov_users person on person.id = device.user_id
       left join sign_in_keys account_key on account_key.user_id = person.id
       where device.user_id::text = $1 and device.device_id = $2 and device.push_token = $3
         and device.revoked_at is null and ($4 = '' or phone_key(person.phone) = phone_key($4))`,
      [
        request.text('userId'),
        deviceOf(request).deviceId,
        request.text('pushToken'),
        request.text('phone'),
      ],
    );
    if (!owner) {
      throw new Refusal(403, 'unknown_device', 'This phone is not known for this account.');
    }
    return context.json(await upgrade(database, owner));
  });
}

/*
 * Gives a key to accounts that have none, either for a signed-in person or for a registered device
 * without a session. Both ways read the account into the same owner shape and end in upgrade,
 * which starts a verification that already counts as proven and issues the key from it. The status
 * path only reads, and tells the phone whether it has to upgrade.
 */
import { claimKeyUpgrade, keyUpgradeStatus, startKeyUpgrade } from '../../../contract/signIn';
import type { Database } from '../../hosted/database';
import type { Answer } from '../answer';
import { type Backend, Refusal } from '../area';
import { deviceOf } from './device';
import { issueKey } from './keyRoutes';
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

/**
 * Both queries join the key table from the left, so a missing row means no key, and coalesce turns
 * its null into false.
 */
const ownerColumns = `person.id, person.phone, account_key.user_id is not null as "hasKey",
  coalesce(account_key.must_recover, false) as "mustRecover",
  person.created_at < '${firstDayOfKeys}' as "isOlderThanKeys"`;

async function upgrade(database: Database, { id, phone, hasKey }: Owner) {
  // Returning here keeps a repeated request from starting another verification or issuing a second
  // key.
  if (hasKey) return { ok: true, alreadyHasMak: true };
  // The verification has to exist before the key is issued. Starting it can fail with a 429 when
  // this account already holds seven unexpired ones for the number.
  return { ok: true, ...(await issueKey(database, await startProven(database, id, phone))) };
}

/** Accounts from before there were keys get theirs on a phone that they already use. */
export function answerUpgrades(answer: Answer, { database }: Backend): void {
  async function readOwner(userId: string): Promise<Owner> {
    const [owner] = await database.query<Owner>(
      `select ${ownerColumns} from ov_users person
       left join sign_in_keys account_key on account_key.user_id = person.id where person.id = $1`,
      [userId],
    );
    if (!owner) throw new Error('A session belongs to nobody.');
    return owner;
  }

  answer(keyUpgradeStatus, async (_request, { me }) => {
    const { hasKey, mustRecover, isOlderThanKeys } = await readOwner(me);
    // An account from June 2024 without a key has to migrate; once it has one, or if it was
    // created in June 2025, it doesn't.
    return {
      ok: true,
      migrationRequired: isOlderThanKeys && !hasKey,
      ...(mustRecover && { nextStep: 'reauthenticate' }),
    };
  });

  answer(startKeyUpgrade, async (_request, { me }) => upgrade(database, await readOwner(me)));

  // Nobody is signed in here. The phone has to name itself and the place where its pushes arrive
  // as they were registered for this very account.
  answer(claimKeyUpgrade, async (request) => {
    // User, device and push token must all match one device row that isn't revoked.
    const [owner] = await database.query<Owner>(
      `select ${ownerColumns} from ov_devices device
       join ov_users person on person.id = device.user_id
       left join sign_in_keys account_key on account_key.user_id = person.id
       where device.user_id::text = $1 and device.device_id = $2 and device.push_token = $3
         and device.revoked_at is null and ($4 = '' or phone_key(person.phone) = phone_key($4))`,
      [request.userId, deviceOf(request).deviceId, request.pushToken, request.phone],
    );
    if (!owner) {
      throw new Refusal(403, 'unknown_device', 'This phone is not known for this account.');
    }
    return upgrade(database, owner);
  });
}

/*
 * Makes a registered person a Super Commander, found by phone number. The role, the number, the
 * free places and the person are checked in this order, and the first failure is shown without
 * writing anything. Only then does `runAction` write the staff record, the profile and the audit
 * entry.
 */
import { createStore } from 'zustand/vanilla';

import {
  countSuperCommanders,
  getCommanderUser,
  upsertCommanderUser,
} from '@/areas/account/profiles/staffUserRepository';
import type { UserProfile } from '@/areas/account/profiles/userRecords';
import { searchUserProfiles, updateUserProfile } from '@/areas/account/profiles/usersRepository';
import { sanitizeUserFacingError } from '@/base/alerts/userFacingError';
import { plainNumber } from '@/base/phoneCountries';
import { reasonOf } from '@/server/requestErrors';
import { type SessionUser, useAppStore } from '@/store/appStore';
import { pageState } from '@/store/pageState';
import type { ConsolePage } from '../consolePage';
import { runAction } from '../runAction';

const maxSuperCommanders = 3;
const failure = 'Super Commander promotion failed';

/**
 * Each page has its own fields.
 */
export const promotionForm = pageState(() => createStore(() => ({ phone: '', note: '' })));

/**
 * `commanderRoles` count only where `adminRoles` is no list: an empty list already means no.
 */
const mayPromote = (user: SessionUser | null) => {
  const roles = Array.isArray(user?.adminRoles) ? user.adminRoles : (user?.commanderRoles ?? []);
  return roles.some((role) => role === 'super_admin' || role === 'super_commander');
};

/** The person with exactly this number, while there is room for another Super Commander. */
async function findCandidate(phone: string): Promise<UserProfile> {
  if (!phone) throw new Error('Enter phone number to promote');
  // With three in office, 3 >= 3 refuses everybody, also somebody who is one of them.
  if ((await countSuperCommanders()) >= maxSuperCommanders) {
    throw new Error(`Super Commander limit reached: maximum ${maxSuperCommanders}`);
  }
  // The search may find similar numbers, but only an equal one counts.
  const candidate = (await searchUserProfiles(phone)).find((user) => user.phone === phone);
  if (!candidate?.id) throw new Error('No Orvanta user found with this phone number');
  return candidate;
}

/**
 * Written to both the staff record and the profile, so that the two agree.
 */
const standing = {
  command_center_enabled: true,
  admin_status: 'approved',
  admin_roles: ['super_admin'],
  commander_status: 'approved',
  commander_roles: ['super_commander'],
  commander_level: 'super_commander',
};

export async function promoteSuperCommanderByPhone(page: ConsolePage): Promise<void> {
  const form = promotionForm(page);
  const { user } = useAppStore.getState();
  if (!mayPromote(user)) {
    page.showMsg('Only Super Commander can promote another Super Commander', 'error');
    return;
  }
  const phone = plainNumber(form.getState().phone);
  const note = form.getState().note.trim();
  let candidate: UserProfile;
  try {
    // This comes before `runAction`, which needs the person's id for the audit entry and as the
    // key of its task.
    candidate = await findCandidate(phone);
  } catch (error) {
    page.showMsg(sanitizeUserFacingError(reasonOf(error), failure), 'error');
    return;
  }
  await runAction(page, {
    async write({ uid }) {
      const now = new Date().toISOString();
      // What is stored already is spread first, so other fields survive while the new standing
      // wins. Without a record, the spread adds nothing.
      const stored = await getCommanderUser(candidate.id);
      await upsertCommanderUser({
        ...stored,
        ...standing,
        uid: candidate.id,
        promoted_by_uid: uid,
        promoted_by_name: user?.name || 'Super Commander',
        metadata: {
          ...stored?.metadata,
          phone,
          name: nameOf(candidate),
          promotionNote: note,
          createdAt: now,
          updatedAt: now,
        },
      });
      // Comes second, so that a refused staff record leaves the profile as it was.
      await updateUserProfile(candidate.id, standing);
    },
    audit: {
      action: 'super_commander_promoted',
      targetType: 'commander_user',
      targetId: candidate.id,
      summary: 'Promoted registered Orvanta user to Super Commander',
      metadata: { phone, note, maxSuperCommanders },
    },
    // Runs after success only: a failed promotion keeps the number and the note for another try.
    close: () => form.setState({ phone: '', note: '' }),
    success: 'Super Commander promoted ✓',
    failure,
  });
}

/**
 * Without a full name, the parts that exist are joined: "Ada" alone stays "Ada", without a space.
 */
const nameOf = ({ name, firstName, lastName }: UserProfile): string =>
  name || [firstName, lastName].filter(Boolean).join(' ').trim();

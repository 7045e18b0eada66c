/*
 * Puts together the Profile section of Settings: the profile card, the account's numbers and
 * codes, links to other screens, and the ways out of the account. The exported record describes
 * the section to the menu and names the component that draws it. Links are plain data which one
 * small component turns into rows, and pressing a row pushes its route. Two of the links depend on
 * flags in the page's store, and both ways out are handed the page.
 */
import { type Href, router } from 'expo-router';
import { useStore } from 'zustand';

import { groupNumber } from '@/base/phoneCountries';
import { copyText } from '@/platform/touch/clipboard';
import { useAppStore } from '@/store/appStore';
import { useTaskOf } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import type { IconName } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { Cell, Cells } from '@/ui/records/Cells';
import type { tints } from '@/ui/theme';
import { askToDelete, handleLogout, leavingTask } from '../../leaving';
import { numberChange, openNumberChange } from '../../profile/numberChange';
import { RestoreAccess } from '../RestoreAccess';
import { SettingRow } from '../SettingRow';
import type { Section } from '../sections.types';
import { useIsBusy, useSettings } from '../shell/useSettings';
import { NumberChangeSheet } from './NumberChangeSheet';
import { ProfileCard } from './ProfileCard';

/**
 * This object is built while the module loads, before the lines below have run. It can name
 * `ProfileSection` because function declarations are hoisted; as a `const` arrow function, that
 * would throw here.
 */
export const profile: Section = {
  id: 'profile',
  title: 'Profile',
  note: 'Identity and personal information',
  icon: 'person-outline',
  tint: 'mint',
  Content: ProfileSection,
};

function ProfileSection() {
  const page = useSettings();
  // Both are false when Settings opens, so the two staff links are absent until something sets the
  // flags in the page's store.
  const { hasStaffPosting, hasStaffCode } = useStore(page.store);
  // Two kinds of busy: this one follows the leaving task alone and drives "SIGN OUT", while
  // `isBusy` follows whatever task of the page is running and drives the link for deletion.
  const { isBusy: isLeaving } = useTaskOf(page.tasks, leavingTask);
  const isBusy = useIsBusy();
  return (
    <>
      <ProfileCard />
      <AccountCard />
      <Links links={identityLinks} />
      {hasStaffPosting && <Links links={[postingLink]} />}
      {hasStaffCode && <Links links={[codeLink]} />}
      <Links links={[invitationLink]} />
      <RestoreAccess />
      <Button kind="danger" label="SIGN OUT" busy={isLeaving} onPress={() => handleLogout(page)} />
      <Button
        compact
        kind="dangerLink"
        label="Delete My Account"
        busy={isBusy}
        onPress={() => void askToDelete(page)}
      />
    </>
  );
}

function AccountCard() {
  const page = useSettings();
  // The button that opens the sheet and the sheet itself have to get the same `change`, since it
  // is what connects them.
  const change = numberChange(page);
  const user = useAppStore((state) => state.user);
  // The failure handler is the second argument of `then`, so it answers for a failed copy and not
  // for an error thrown while the success message is shown.
  const copyReferral = () =>
    copyText(user?.referralCode ?? '').then(
      () => page.showMsg('Referral code copied ✓'),
      () => page.showMsg('The code could not be copied', 'error'),
    );
  return (
    <>
      <Cells>
        <Cell
          wide
          label="PHONE NUMBER"
          value={groupNumber(user?.phone ?? '') || 'Not available'}
          trailing={
            <Button
              compact
              kind="link"
              label="Change"
              accessibilityLabel="Change phone number"
              onPress={() => openNumberChange(change)}
            />
          }
        />
        <Cell wide label="COMMUNICATION STATUS" value="Phone verified ✓" color="success" />
        <Cell
          wide
          label="REFERRAL CODE"
          value={user?.referralCode || 'N/A'}
          trailing={
            <IconButton icon="copy-outline" label="Copy referral code" onPress={copyReferral} />
          }
        />
      </Cells>
      <NumberChangeSheet change={change} />
    </>
  );
}

/**
 * What one row needs. Apart from `opens`, the fields go to `SettingRow` as they are, so their
 * names have to match its props.
 */
interface Link {
  icon: IconName;
  tint: keyof typeof tints;
  label: string;
  value: string;
  opens: Href;
}

/**
 * The label also serves as the row's React key, so no two links of one list may share it.
 */
const identityLinks: Link[] = [
  {
    icon: 'finger-print',
    tint: 'blue',
    label: 'Human Verification',
    value: 'Verify your identity or view your current status',
    opens: '/human-verification',
  },
  {
    icon: 'card-outline',
    tint: 'sage',
    label: 'My Business Card — BCG',
    value: 'Create and edit your independent Business Card',
    opens: '/bcg',
  },
  {
    icon: 'book-outline',
    tint: 'mauve',
    label: 'Mirel — Professional Biography',
    value: 'Build or continue your professional story',
    opens: '/mirel-profile',
  },
];

/**
 * Drawn only while `hasStaffPosting` is set. It is a list of its own, and so gets its own card.
 */
const postingLink: Link = {
  icon: 'mail-unread-outline',
  tint: 'sand',
  label: 'In-App',
  value: 'Official Staff posting',
  opens: '/in-app',
};

const codeLink: Link = {
  icon: 'keypad-outline',
  tint: 'slate',
  label: 'TBAN',
  value: 'Staff Security authentication number',
  opens: '/tban',
};

const invitationLink: Link = {
  icon: 'share-social-outline',
  tint: 'mint',
  label: 'Send Invitation',
  value: 'Manage cards, send referral invitations or share a card alone',
  opens: '/bcg-invite',
};

/**
 * Takes `opens` out of each link and spreads the rest onto the row. A separator belongs to each
 * row but the first: the three identity links get two, and a list of one link gets none.
 */
const Links = ({ links }: { links: Link[] }) => (
  <Card padded={false}>
    {links.map(({ opens, ...row }, index) => (
      <SettingRow
        key={row.label}
        {...row}
        separator={index > 0}
        onPress={() => router.push(opens)}
      />
    ))}
  </Card>
);

import { followStaffRecord, refreshAccount } from '@/areas/account/signIn/sessionUser';
import { repeat } from '@/areas/account/work/repeat';
import type { WorkItem } from '@/areas/account/work/workItem';
import { consoleWork } from '@/areas/console/consoleWork';
import { inbox } from '@/navigation/inbox';
import { callService } from '@/platform/calls/callService';
import { followGlobalFinance } from './finance/globalFinance';
import { refreshIdentity } from './profile/ownIdentity';
import { refreshPortraitReview } from './profile/portrait';
import { readScreenColour } from './screenColours';
import type { SectionId, SettingsPage } from './settingsPage';
import { getNativeTbanStatus, listNativeStaffInvitationMessages } from './staff/staffSecurity';

/** What the work of the open Settings can depend on. */
interface SettingsNow {
  page: SettingsPage;
  userId: string;
  token: string;
  isFocused: boolean;
  section: SectionId | 'menu';
  isConsoleEligible: boolean;
  isSuperAdmin: boolean;
  isConsoleShown: boolean;
}

type SettingsWork = WorkItem<SettingsNow>;

const screenColour: SettingsWork = {
  start({ page }, isCurrent) {
    void readScreenColour().then((colour) => {
      if (isCurrent()) page.store.setState({ colour });
    });
  },
};

/** Somebody has asked for the wallet, and came here before the Services tab could open it. */
const openWallet: SettingsWork = {
  start({ page }) {
    if (inbox.take('pendingOpenCofra')) page.select('cofra');
  },
};

/** Keeps a mark up to date that only a signed-in person can have. */
const staffMark = (
  mark: 'hasStaffCode' | 'hasStaffPosting',
  read: () => Promise<boolean>,
  warning: string,
): SettingsWork => ({
  inputs: (now) => [now.userId, now.token],
  start({ page, userId, token }, isCurrent) {
    const show = (value: boolean) => {
      if (isCurrent()) page.store.setState({ [mark]: value });
    };
    if (!userId || !token) return show(false);
    read().then(show, (error) => {
      console.warn(warning, error);
      show(false);
    });
  },
});

const staffCode = staffMark(
  'hasStaffCode',
  async () => (await getNativeTbanStatus()).eligible === true,
  '[StaffSecurity] TBAN eligibility check failed',
);

const staffPosting = staffMark(
  'hasStaffPosting',
  async () => {
    const messages = await listNativeStaffInvitationMessages();
    return messages.some((message) => message.message_type === 'staff_invitation');
  },
  '[InApp] invitation visibility check failed',
);

const whileFocused = (now: SettingsNow) => now.isFocused && now.userId !== '' && [now.userId];

const portraitReview: SettingsWork = {
  inputs: whileFocused,
  start: ({ page }) => void refreshPortraitReview(page),
};

const ownIdentity: SettingsWork = {
  inputs: whileFocused,
  start({ userId }, isCurrent) {
    // The phone has the identity from before.
    refreshIdentity(userId, isCurrent).catch(() => {});
  },
};

const isTrue = (answer?: Promise<unknown>): Promise<boolean> =>
  Promise.resolve(answer).then(
    (value) => value === true,
    () => false,
  );

/** People may come back from Android's settings, where they have changed it. */
const callPermissions: SettingsWork = {
  inputs: (now) => now.isFocused && [],
  start({ page }, isCurrent) {
    const read = async () => {
      const [screensCalls, silencesPhone] = await Promise.all([
        isTrue(callService?.hasCallScreeningRole?.()),
        isTrue(callService?.hasNotificationPolicyAccess?.()),
      ]);
      if (isCurrent()) page.store.setState({ screensCalls, silencesPhone });
    };
    return repeat(read, '[Settings] the permissions for calls are unknown:');
  },
};

const globalFinance: SettingsWork = {
  inputs: ({ userId }) => userId !== '' && [userId],
  start: ({ page }) => followGlobalFinance(page),
};

/** Somebody may have joined or left the staff since signing in. */
const staffRoles: SettingsWork = {
  inputs: whileFocused,
  start() {
    // The phone has the roles from before.
    refreshAccount().catch(() => {});
  },
};

/** Whoever is dismissed loses the console at once. */
const staffRecord: SettingsWork = {
  inputs: ({ isConsoleEligible, userId }) => isConsoleEligible && [userId],
  start: ({ userId }) => followStaffRecord(userId),
};

/** What runs while Settings is open, whichever section shows. */
export const settingsWork: readonly SettingsWork[] = [
  screenColour,
  openWallet,
  staffCode,
  staffPosting,
  portraitReview,
  ownIdentity,
  callPermissions,
  globalFinance,
  staffRoles,
  staffRecord,
  ...consoleWork,
];

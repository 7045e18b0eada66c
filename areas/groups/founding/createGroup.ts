/*
 * Turns the input of an open studio into a group on the server. The input is checked on the phone
 * first; then a single task uploads the photo, creates the group with its invitations in one call,
 * drops the draft and alerts the invitees. Progress and errors reach the screen through the
 * studio's store. The draft may only go once the server has answered with an id, because until
 * then a new attempt needs the same creation token.
 */
import { reportDiagnosticEvent } from '@/areas/telemetry/diagnostics';
import { reasonOf } from '@/server/requestErrors';
import { uploadGroupPicture } from '../groupPicture';
import { createGroupAtomic, listGroupInvitations } from '../groupService';
import { expiryHours } from '../invitations/expiry';
import { sendInvitationPush } from '../invitations/invite';
import type { Studio, StudioState, StudioStep } from './studio';

/** The new group, as the conversation list opens it. */
export interface FoundedGroup {
  uid: string;
  isGroup: true;
  name: string;
  groupName: string;
  phone: string;
  avatar: string | null;
  groupAvatar: string;
}

/** In milliseconds: enough to read the last words. */
const pauseAfterSuccess = 500;
const pauseAfterFailedNotices = 1600;

const hasLength = (text: string, min: number, max: number) =>
  text.length >= min && text.length <= max;

/**
 * The order counts: the first check that fails decides the message and the step, so faults come up
 * in the order of the steps.
 */
const checks: { isRight: (group: StudioState) => boolean; text: string; step: StudioStep }[] = [
  {
    // Measured after trimming, just as the name is sent: " A " counts as one character and fails.
    isRight: ({ name }) => hasLength(name.trim(), 2, 80),
    text: 'Group name must be between 2 and 80 characters.',
    step: 'details',
  },
  {
    // The purpose is optional: a blank one passes, while "No" is too short with its two
    // characters.
    isRight: ({ purpose }) => !purpose.trim() || hasLength(purpose.trim(), 3, 500),
    text: 'Add a clear group purpose between 3 and 500 characters.',
    step: 'details',
  },
  {
    isRight: ({ invitees }) => invitees.length >= 2,
    text: 'Select at least two people to create this group.',
    step: 'members',
  },
  {
    isRight: ({ expiry }) => expiryHours(expiry) !== null,
    text: 'Invitation expiry must be between 1 hour and 90 days.',
    step: 'review',
  },
];

/** Creates the group and invites its first members. Null on failure: the studio says why. */
export async function createGroup(studio: Studio): Promise<FoundedGroup | null> {
  const { store, tasks } = studio;
  const input = store.getState();
  const failed = checks.find(({ isRight }) => !isRight(input));
  if (failed) {
    store.setState({ error: failed.text, step: failed.step });
    return null;
  }
  let group: FoundedGroup | null = null;
  const failure = 'Group creation failed.';
  const onFailure = (error: string) => store.setState({ error, progress: '' });
  await tasks.run({ failure, onFailure }, async () => {
    store.setState({ error: '', progress: 'Preparing your group…' });
    try {
      group = await found(studio, input);
      // A failure before this point leaves the draft and its creation token in place for the next
      // attempt.
      studio.finish();
    } catch (error) {
      // Thrown on after the report, so that the task fails as well and the alerts below are not
      // reached.
      report(reasonOf(error) || failure);
      throw error;
    }
    await alertInvitees(studio, group.uid);
  });
  return group;
}

const report = (message: string) =>
  reportDiagnosticEvent({
    eventType: 'error',
    severity: 'error',
    errorName: 'GroupCreateError',
    message,
    area: 'Messages',
  }).catch(() => {
    // Reporting is best effort.
  });

async function found(
  { me, store }: Studio,
  { name, purpose, photo, expiry, invitees, creationToken }: StudioState,
): Promise<FoundedGroup> {
  let picture: string | null = null;
  // The picture goes first because its address is part of the creation call; if the upload fails,
  // no group is created. The founder is its owner here, as the group has no id yet.
  if (photo) {
    store.setState({ progress: 'Uploading group photo…' });
    picture = await uploadGroupPicture(me, photo);
  }
  store.setState({ progress: 'Creating group and invitations atomically…' });
  const groupName = name.trim();
  const uid = await createGroupAtomic({
    creationToken,
    groupName,
    description: purpose.trim(),
    purpose: purpose.trim(),
    groupImageUrl: picture,
    memberUserIds: invitees,
    invitationExpiryHours: expiryHours(expiry) ?? undefined,
  });
  return {
    uid,
    isGroup: true,
    name: groupName,
    groupName,
    phone: 'Group chat',
    avatar: picture,
    groupAvatar: picture ?? '',
  };
}

/** Never fails: the invitations stand, and the invited people see them in their list. */
async function alertInvitees({ store }: Studio, conversationId: string): Promise<void> {
  store.setState({ progress: 'Sending invitation alerts…' });
  const { invitees } = store.getState();
  // A list that can't be read counts as empty: no alerts go out then, and the group still opens.
  const invitations = (await listGroupInvitations(conversationId).catch(() => [])).filter(
    ({ invitation_status }) => invitation_status === 'pending',
  );
  let failures = 0;
  // One at a time, counted by place in the selection. If the second of three invitees has no
  // pending invitation, the progress reads 1 of 3, then 3 of 3.
  for (const [index, invitee] of invitees.entries()) {
    const invitation = invitations.find(({ invited_user_id }) => invited_user_id === invitee);
    if (!invitation) continue;
    store.setState({ progress: `Alerting invitee ${index + 1} of ${invitees.length}…` });
    await sendInvitationPush(invitation.invitation_id, invitee).catch(() => {
      failures += 1;
    });
  }
  if (failures) {
    const alerts = failures === 1 ? '1 push alert' : `${failures} push alerts`;
    const error = `Group created securely. ${alerts} could not be delivered, but the invitation remains pending and recoverable.`;
    store.setState({ error, progress: '' });
  } else {
    store.setState({ progress: 'Group created. Opening chat…' });
  }
  // The task waits for this too, so the group is returned 500 ms after the last message, or 1600
  // ms after it if alerts failed.
  const pause = failures ? pauseAfterFailedNotices : pauseAfterSuccess;
  await new Promise((resolve) => setTimeout(resolve, pause));
}

/*
 * Hands a drawn card with an invitation text to another app, then records the invitation. The work
 * runs through attempt and needs the person's confirmation and a referral code. That one code goes
 * into the text, the link and the record. The record comes after the hand-over, so an invitation
 * that wasn't sent leaves none.
 */
import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { ORVANTA_INVITE_HOST } from '@/config/environment';
import type { BcgCardRecord } from '@/contract/cards/records';
import { sbSupabase } from '@/server/documents';
import type { SessionUser } from '@/store/appStore';
import { shareFile } from '../export/shareFile';
import { linkInvitation } from '../service/sharing';
import type { CardSharing } from './cardSharing';

/**
 * The encoding keeps a code in one piece within the query: A&B becomes A%26B instead of starting a
 * second parameter.
 */
const linkFor = (code: string) =>
  `https://${ORVANTA_INVITE_HOST}/invite?ref=${encodeURIComponent(code)}`;

export function orvantaInvitationCopy(name: string, referralCode: string): string {
  // A code of spaces alone is empty after this and throws, so no text goes out with a link that
  // lacks its code.
  const code = referralCode.trim();
  if (!code) throw new Error('A referral code is required to send an Orvanta invitation.');
  return [
    `${name.trim() || 'An Orvanta user'} is inviting you to Orvanta.`,
    '',
    "Join me in Orvanta and let's do business genuinely.",
    `My Referral Code: ${code}`,
    'Looking forward to seeing you here.',
    '',
    `Install / Join Orvanta: ${linkFor(code)}`,
  ].join('\n');
}

/** Hands the artwork and the words of the invitation to another app, and remembers it. */
export const shareInvitation = (
  { store, attempt }: CardSharing,
  user: SessionUser,
  card: BcgCardRecord,
  draw: () => Promise<Uint8Array>,
): Promise<void> =>
  attempt(async () => {
    const { side, isConfirmed } = store.getState();
    if (!isConfirmed) return;
    const code = user.referralCode?.trim() ?? '';
    // Stops before the artwork is drawn and before anything leaves the app.
    if (!code) {
      throw new Error(
        'Your referral code is missing. Complete referral setup before sending an invitation.',
      );
    }
    // Set by onCopied while shareFile runs. It picks the closing alert, since copied words still
    // have to be pasted by the person.
    let isCopied = false;
    const isSent = await shareFile(
      {
        name: `Orvanta-BCG-${card.id}-${card.version}-${side}.png`,
        content: await draw(),
        mimeType: 'image/png',
      },
      'Orvanta invitation and Business Card',
      {
        subject: 'Invitation to join Orvanta',
        message: orvantaInvitationCopy(user.name ?? '', code),
        onCopied: () => {
          isCopied = true;
        },
      },
    );
    // Nothing is recorded here, and the confirmation stands for another try.
    if (!isSent) return;
    // The invitation is out already: a missing record must not look like a failure.
    await record(user, code, card).catch((error) =>
      console.warn('[Cards] The invitation could not be recorded.', error),
    );
    // Used up even when the record failed, because the invitation itself went out.
    store.setState({ isConfirmed: false });
    if (isCopied) {
      brovikAlertAlert(
        'Invitation copied',
        'The artwork is saved, and the words with your link are copied. Paste them where you want to send them.',
      );
      return;
    }
    brovikAlertAlert(
      'Sent to sharing app',
      'Your invitation artwork was handed to the selected application. This does not prove delivery, acceptance or installation.',
    );
  });

async function record(user: SessionUser, code: string, card: BcgCardRecord): Promise<void> {
  const invitation = await sbSupabase()
    .collection('orvanta_invitations')
    .add({
      inviter_uid: user.ovUserId,
      inviter_name: user.name || 'An Orvanta user',
      inviter_photo: user.avatar ?? '',
      referral_code: code,
      invite_link: linkFor(code),
      business_card_id: card.id,
      business_card_version: card.version,
      channel: 'native_card_share',
      created_at: new Date().toISOString(),
    });
  // Needs the id that add has just returned, so it can't run alongside it. If it rejects, the
  // added record stays and the caller logs the error.
  await linkInvitation(card.id, invitation.id);
}

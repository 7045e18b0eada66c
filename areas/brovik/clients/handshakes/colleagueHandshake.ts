/*
 * Asks another registered business for a link that allows subletting. The contact is first
 * resolved to a business profile, then the relationship is requested, the linked businesses are
 * reloaded, and the outcome is told both in the status of the links and in an alert. All of it
 * runs in one try, so a contact without a profile and a failed request end the same way.
 */
import { failureOf } from '@/base/failure';
import { getBusinessProfile } from '../../records/people/businessProfiles';
import type { BrovikClient } from '../../records/people/clients';
import { requestB2BRelationship } from '../../records/people/partnerships';
import { workspaceAlert } from '../../workspace/alerts';
import { business } from '../../workspace/business/business';
import { loadAfterStep } from '../../workspace/jobs';
import type { Workspace } from '../../workspace/workspace.types';
import { reloadLinkedBusinesses, tellOfLinks } from '../book/colleagues';

const notLinked = 'This C/C contact is not linked to an authoritative registered T/B profile.';

/** Proves that a colleague has a business of their own, and asks it for a link. */
export async function sendB2BHandshake(
  workspace: Workspace,
  { clientUid }: BrovikClient,
): Promise<void> {
  const { me } = workspace;
  tellOfLinks(workspace, 'Verifying registered T/B identity…');
  try {
    // The contact's uid serves only for this lookup. The ids of the recipient are taken from the
    // profile, not from what the book says.
    const profile = await getBusinessProfile(clientUid);
    if (!profile) throw new Error(notLinked);
    const { status } = await requestB2BRelationship({
      initiatorUid: me,
      initiatorShopId: business.of(workspace).stableShopId,
      recipientUid: profile.ownerUid,
      recipientShopId: profile.stableShopId,
    });
    // Awaited before the outcome is told, so the message doesn't run ahead of the reload.
    await loadAfterStep(workspace, () => reloadLinkedBusinesses(workspace));
    // Any status but active is told as waiting: the other business has yet to accept, and Sublet
    // stays locked until then.
    if (status === 'active') {
      tellOfLinks(workspace, 'B2B relationship already active.');
      const message = 'This registered T/B is already connected for Sublet.';
      workspaceAlert(workspace, 'success', 'B2B Already Active', message);
    } else {
      tellOfLinks(
        workspace,
        'B2B handshake sent. Sublet remains locked until the receiving T/B accepts.',
      );
      const message = 'The registered T/B must accept before Sublet is enabled.';
      workspaceAlert(workspace, 'success', 'B2B Handshake Sent', message);
    }
  } catch (error) {
    console.warn('[Brovik] B2B handshake not sent', error);
    const { message } = failureOf(error, 'Unable to send B2B handshake.');
    tellOfLinks(workspace, message);
    workspaceAlert(workspace, 'error', 'B2B Handshake Failed', message);
  }
}

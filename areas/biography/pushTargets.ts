/*
 * Sends both kinds of attestation push to the same screen, with the invitation id taken from the
 * push's `invitation` field.
 */
import type { Fields } from '@/base/fields';
import { type PushTargets, pushText } from '@/server/pushFields';

const openAttestation = (push: Fields) => ({
  pathname: '/mirel-attestation' as const,
  params: { invitationId: pushText(push, 'invitation') },
});

export const biographyTargets: PushTargets = {
  mirel_attestation_invitation: openAttestation,
  mirel_attestation: openAttestation,
};

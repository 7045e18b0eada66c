import type { ConsentType } from './records';

export const noticeVersion = 'ov-hv-v1';

interface Notice {
  type: ConsentType;
  title: string;
  text: string;
}

/**
 * The consents, in the order in which they are asked for. Change `noticeVersion` with the texts: the
 * server refuses a consent to another text.
 */
export const notices: readonly Notice[] = [
  {
    type: 'privacy_notice',
    title: 'Your evidence stays private',
    text: 'Orvanta will process your identity, document, face and location evidence only for identity verification, fraud prevention and legally required review.',
  },
  {
    type: 'identity_verification',
    title: 'May we verify your identity?',
    text: 'You authorize Orvanta to compare your legal claims with your government identity evidence and record an authoritative result.',
  },
  {
    type: 'biometric_processing',
    title: 'May we compare your face?',
    text: 'You authorize face comparison and, when you choose it, live-selfie and liveness processing. A static photograph cannot prove live presence.',
  },
  {
    type: 'location_evidence',
    title: 'May we check location evidence?',
    text: 'You authorize short, server-challenged GPS samples for your claimed residence and workplace. GPS supports device presence; it does not prove ownership or employment.',
  },
];

/** The text that a consent's hash is computed from. */
export const noticeText = ({ title, text }: Notice): string => `${title}\n${text}`;

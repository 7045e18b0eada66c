/** First parts of the texts that a phone signs to renew its session. */
export const enrolmentLabel = 'orvanta-development-enrolment-v1';
export const renewalLabel = 'orvanta-development-renewal-v1';

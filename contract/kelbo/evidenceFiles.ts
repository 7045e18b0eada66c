/** In bytes. */
export const mostEvidenceBytes = 10 * 1024 * 1024;

export const evidenceTypes = ['application/pdf', 'image/jpeg', 'image/png', 'image/webp'] as const;
type EvidenceType = (typeof evidenceTypes)[number];

const beginnings: Record<EvidenceType, RegExp> = {
  'application/pdf': /^%PDF-/,
  'image/jpeg': /^\xff\xd8\xff/,
  'image/png': /^\x89PNG\r\n\x1a\n/,
  'image/webp': /^RIFF[^]{4}WEBP/,
};

/** What a file is by its content, whatever its name says. Undefined for all that is no evidence. */
export function evidenceTypeOf(bytes: Uint8Array): EvidenceType | undefined {
  const start = String.fromCharCode(...bytes.subarray(0, 12));
  return evidenceTypes.find((type) => beginnings[type].test(start));
}

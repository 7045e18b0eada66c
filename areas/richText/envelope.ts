import { fieldsOf } from '@/base/fields';
import { maxCharacters, normalizeOrvantaRichDocument } from './document/document';
import { plainTextFromOrvantaDocument } from './document/plainText';
import type { OrvantaRichDocument, OrvantaRichNode } from './document/records';
import { cleanString, readNumber } from './document/values';

export const ORVANTA_RICH_CONTENT_TYPE = 'rich_document';
export const ORVANTA_RICH_CONTENT_VERSION = 1;
export const ORVANTA_RICH_SCHEMA_VERSION = 1;
export const ORVANTA_RICH_FEATURE_VERSION = 1;

const maxEnvelopeLength = 500_000;

/** What a rich message encrypts. Nothing in it points to the phone that wrote it. */
export interface OrvantaRichEnvelope {
  contentType: typeof ORVANTA_RICH_CONTENT_TYPE;
  contentVersion: number;
  schemaVersion: number;
  featureVersion: number;
  document: OrvantaRichDocument;
  plainText: string;
}

export const containsTable = (node: OrvantaRichNode | OrvantaRichDocument): boolean =>
  node.type === 'table' || (node.content ?? []).some(containsTable);

/** Editors lose the cells of a table in their plain text, so that one is always made anew. */
export function createOrvantaRichEnvelope(
  document: unknown,
  plainText?: unknown,
): OrvantaRichEnvelope {
  const kept = normalizeOrvantaRichDocument(document);
  const givenText = containsTable(kept) ? null : plainText;
  return {
    contentType: ORVANTA_RICH_CONTENT_TYPE,
    contentVersion: ORVANTA_RICH_CONTENT_VERSION,
    schemaVersion: ORVANTA_RICH_SCHEMA_VERSION,
    featureVersion: ORVANTA_RICH_FEATURE_VERSION,
    document: kept,
    plainText: cleanString(givenText ?? plainTextFromOrvantaDocument(kept), maxCharacters),
  };
}

export function serializeOrvantaRichEnvelope(envelope: {
  document: unknown;
  plainText?: unknown;
}): string {
  const text = JSON.stringify(createOrvantaRichEnvelope(envelope.document, envelope.plainText));
  if (text.length > maxEnvelopeLength) {
    throw new Error(
      'Rich-text message exceeds the secure transport size limit. Split the document or reduce embedded media before sending.',
    );
  }
  return text;
}

/** The envelope of a decrypted text, or null for any text that is none. */
export function parseOrvantaRichEnvelope(
  text: string | null | undefined,
): OrvantaRichEnvelope | null {
  if (!text || text.length > maxEnvelopeLength) return null;
  try {
    const envelope = fieldsOf(JSON.parse(text));
    const isKnown =
      envelope.contentType === ORVANTA_RICH_CONTENT_TYPE &&
      readNumber(envelope.contentVersion) === ORVANTA_RICH_CONTENT_VERSION &&
      readNumber(envelope.schemaVersion) === ORVANTA_RICH_SCHEMA_VERSION;
    return isKnown ? createOrvantaRichEnvelope(envelope.document, envelope.plainText) : null;
  } catch {
    // Other texts may begin like an envelope; the caller says that this one can't be shown.
    return null;
  }
}

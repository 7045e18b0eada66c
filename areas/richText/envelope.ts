/*
 * Wraps a rich document and its plain text in a versioned envelope, writes that as JSON and reads
 * it back. Writing and reading both go through `createOrvantaRichEnvelope`, so a received document
 * is normalised just like one of our own. They also share one limit of length, but writing throws
 * beyond it while reading answers null.
 */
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

/** The content of a rich message before encryption, without addresses of files on this phone. */
export interface OrvantaRichEnvelope {
  contentType: typeof ORVANTA_RICH_CONTENT_TYPE;
  contentVersion: number;
  schemaVersion: number;
  featureVersion: number;
  document: OrvantaRichDocument;
  plainText: string;
}

/**
 * Looks at the node itself and then at its descendants, and stops at the first table.
 */
export const containsTable = (node: OrvantaRichNode | OrvantaRichDocument): boolean =>
  node.type === 'table' || (node.content ?? []).some(containsTable);

/** Editors leave the cells of tables out of their plain text: then it is made from the document. */
export function createOrvantaRichEnvelope(
  document: unknown,
  plainText?: unknown,
): OrvantaRichEnvelope {
  // Normalised first, so that the search for tables and the plain text describe what is sent and
  // not what was given.
  const kept = normalizeOrvantaRichDocument(document);
  // Null makes the text below come from the document. A given '' is not replaced, since `??`
  // passes over null and undefined alone.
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

/** Null for a text that is no envelope. */
export function parseOrvantaRichEnvelope(
  text: string | null | undefined,
): OrvantaRichEnvelope | null {
  // The length is checked before parsing, so an overlong text costs no work.
  if (!text || text.length > maxEnvelopeLength) return null;
  try {
    const envelope = fieldsOf(JSON.parse(text));
    const isKnown =
      envelope.contentType === ORVANTA_RICH_CONTENT_TYPE &&
      readNumber(envelope.contentVersion) === ORVANTA_RICH_CONTENT_VERSION &&
      readNumber(envelope.schemaVersion) === ORVANTA_RICH_SCHEMA_VERSION;
    // Built anew and not passed on: the result carries this app's own feature version, whatever
    // the text said. A document that cannot be normalised throws and ends as null below.
    return isKnown ? createOrvantaRichEnvelope(envelope.document, envelope.plainText) : null;
  } catch {
    // Plain texts may look like an envelope.
    return null;
  }
}

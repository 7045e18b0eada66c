import { type Fields, firstOf, firstText } from '@/base/fields';
import type { LocalMessage } from './records';
import { hasRenderableLocalRichContent } from './renderableContent';
import { statusRank } from './status';

/** What decryption shows where it can't produce the text. */
const placeholders = new Set([
  '[History unavailable]',
  '[Unable to decrypt message]',
  '[Encrypted message]',
]);

export const isUnavailableLocalText = (text: string): boolean => placeholders.has(text.trim());

/** Decides when a later copy has lost what an earlier one still has. */
interface LossRules {
  hasLostText: (later: Fields) => boolean;
  hasLostDocument: (earlier: LocalMessage, later: LocalMessage) => boolean;
}

const textNames = ['text', 'plainText', 'plain_text'];

/** Between copies that were stored apart: an empty text says nothing. */
export const betweenStored: LossRules = {
  hasLostText: (later) => {
    const text = firstText(later, ...textNames);
    return !text || isUnavailableLocalText(text);
  },
  hasLostDocument: (earlier, later) =>
    hasRenderableLocalRichContent(earlier.richDocument) &&
    !hasRenderableLocalRichContent(later.richDocument),
};

/** From what is stored to what comes in: an empty text was emptied on purpose. */
export const overStored: LossRules = {
  hasLostText: (later) => isUnavailableLocalText(String(later.text ?? '')),
  hasLostDocument: (earlier, later) => Boolean(earlier.richDocument) && !later.richDocument,
};

const contentNames = [
  ['contentType', 'content_type'],
  ['contentVersion', 'content_version'],
  ['schemaVersion', 'schema_version'],
  ['featureVersion', 'feature_version'],
] as const;

/** What the earlier copy still knows of the message's words. */
function keptWords(earlier: LocalMessage, later: LocalMessage, rules: LossRules): Fields {
  // Their older names aren't typed.
  const had: Fields = earlier;
  const has: Fields = later;
  const kept: Fields = {};
  const text = firstText(had, ...textNames);
  if (text && !isUnavailableLocalText(text) && rules.hasLostText(has)) {
    kept.text = firstOf(had, 'text', 'plainText');
    kept.plainText = firstOf(had, 'plainText', 'text');
  }
  if (rules.hasLostDocument(earlier, later)) {
    kept.richDocument = earlier.richDocument;
    for (const [name, twin] of contentNames) {
      kept[name] = firstOf(had, name, twin);
      kept[twin] = firstOf(had, twin, name);
    }
    kept.contentType ??= 'rich_document';
    kept.content_type ??= 'rich_document';
    kept.plainText ??=
      firstOf(has, 'plainText', 'plain_text') ?? firstOf(had, 'plainText', 'text') ?? '';
  }
  if (!firstOf(has, 'encryptedText', 'encrypted_text')) {
    kept.encryptedText = firstOf(had, 'encryptedText', 'encrypted_text');
    kept.encrypted_text = firstOf(had, 'encrypted_text', 'encryptedText');
  }
  return kept;
}

/** Fields that say something, over others. */
function overlay(fields: Fields, over: Fields): Fields {
  const merged = { ...fields };
  for (const name in over) if (over[name] !== undefined) merged[name] = over[name];
  return merged;
}

/**
 * One message out of two copies. The later copy wins, but it never takes back how far the message
 * has come, nor words that only it has lost. Of a message that was deleted no words are kept.
 */
export function mergeCopies(
  earlier: LocalMessage,
  later: LocalMessage,
  rules: LossRules,
): LocalMessage {
  const merged = overlay(earlier, later);
  const isEmptied = later.deleted || later.expired;
  const kept = isEmptied ? {} : keptWords(earlier, later, rules);
  const hasComeFurther = statusRank(earlier.status) > statusRank(later.status);
  const status = (hasComeFurther && earlier.status) || later.status || earlier.status;
  return { ...overlay(merged, kept), status } as LocalMessage;
}

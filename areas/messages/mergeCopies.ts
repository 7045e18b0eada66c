import { type Fields, firstOf, firstText, isSame } from '@/base/fields';
import type { LocalMessage } from './records';
import { hasRenderableLocalRichContent } from './renderableContent';
import { statusRank } from './status';

/** Shown in place of texts that couldn't be decrypted. */
const placeholders = new Set([
  '[History unavailable]',
  '[Unable to decrypt message]',
  '[Encrypted message]',
]);

export const isUnavailableLocalText = (text: string): boolean => placeholders.has(text.trim());

/** Decide whether a later copy lacks content by mistake, so that the earlier copy's is kept. */
interface LossRules {
  hasLostText: (later: Fields) => boolean;
  hasLostDocument: (earlier: LocalMessage, later: LocalMessage) => boolean;
}

const textNames = ['text', 'plainText', 'plain_text'];

/** Between two saved copies, an empty text means that it is missing. */
export const storedCopyRules: LossRules = {
  hasLostText: (later) => {
    const text = firstText(later, ...textNames);
    return !text || isUnavailableLocalText(text);
  },
  hasLostDocument: (earlier, later) =>
    hasRenderableLocalRichContent(earlier.richDocument) &&
    !hasRenderableLocalRichContent(later.richDocument),
};

/** In an incoming copy, an empty text was emptied on purpose. */
export const incomingCopyRules: LossRules = {
  hasLostText: (later) => isUnavailableLocalText(String(later.text ?? '')),
  hasLostDocument: (earlier, later) => Boolean(earlier.richDocument) && !later.richDocument,
};

const contentNames = [
  ['contentType', 'content_type'],
  ['contentVersion', 'content_version'],
  ['schemaVersion', 'schema_version'],
  ['featureVersion', 'feature_version'],
] as const;

const isEditedLater = (one: LocalMessage, other: LocalMessage): boolean =>
  (one.editedAt ?? 0) > (other.editedAt ?? 0);

/** The content that only the earlier copy has. */
function lostContent(earlier: LocalMessage, later: LocalMessage, rules: LossRules): Fields {
  // Untyped, for the older field names.
  const had: Fields = earlier;
  const has: Fields = later;
  const kept: Fields = {};
  const text = firstText(had, ...textNames);
  if (text && !isUnavailableLocalText(text) && rules.hasLostText(has)) {
    kept.text = firstOf(had, 'text', 'plainText');
    kept.plainText = firstOf(had, 'plainText', 'text');
    if (isEditedLater(later, earlier)) {
      // Its new words couldn't be read, so they count as not there yet.
      kept.editedAt = earlier.editedAt ?? null;
      kept.encryptedText = kept.encrypted_text = firstOf(had, 'encryptedText', 'encrypted_text');
    }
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

/** Like a spread, but `undefined` replaces nothing. */
function overlay(fields: Fields, over: Fields): Fields {
  const merged = { ...fields };
  for (const name in over) if (over[name] !== undefined) merged[name] = over[name];
  return merged;
}

const earliest = (one = Infinity, other = Infinity): number | undefined =>
  Number.isFinite(one) || Number.isFinite(other) ? Math.min(one, other) : undefined;

/**
 * The later copy wins, except that the status never goes back and lost content is kept. A deleted
 * message keeps no content. Returns one of the two objects if it already says all.
 */
export function mergeCopies(
  earlier: LocalMessage,
  later: LocalMessage,
  rules: LossRules,
): LocalMessage {
  // Deleted on this phone only: whatever the server has stays hidden.
  if (earlier.deleted && earlier.deletedFor?.length) return earlier;
  // From before it was edited, or deleted for everyone. Only a refused deletion sets that field back.
  const isOutdated =
    (earlier.deleted === true && later.deleted === undefined) ||
    (!later.deleted && isEditedLater(earlier, later));
  const merged = isOutdated ? overlay(later, earlier) : overlay(earlier, later);
  const isEmptied = merged.deleted || later.expired;
  const kept = isEmptied ? {} : lostContent(earlier, later, rules);
  const hasComeFurther = statusRank(earlier.status) > statusRank(later.status);
  const status = (hasComeFurther && earlier.status) || later.status || earlier.status;
  const knownFrom = earliest(earlier.knownFrom, later.knownFrom);
  const all = { ...overlay(merged, kept), status, knownFrom } as LocalMessage;
  return [earlier, later].find((copy) => isSame(copy, all)) ?? all;
}

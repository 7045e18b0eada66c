/*
 * Takes a file that proves something in a registration, checks it, and stores its bytes and then a
 * row that describes it. The file belongs either to a place of the form, open while the
 * registration is editable, or to a place that a policy update asks for, which can set limits of
 * its own. Its id comes from its content, so a repeated upload adds no second row.
 */
import { createHash } from 'node:crypto';

import { evidenceTypeOf, mostEvidenceBytes } from '../../../../contract/kelbo/evidenceFiles';
import {
  answerableStatuses,
  evidenceSlotOf,
  type KelboPolicyRequirement,
} from '../../../../contract/kelbo/ownBusinesses';
import { uploadEvidence } from '../../../../contract/kelbo/registration';
import { EVIDENCE_SLOTS } from '../../../../contract/kelbo/registrationForm';
import type { Answer } from '../../answer';
import { type Backend, Refusal } from '../../area';
import { storeEvidence } from '../../verification/evidenceFiles';
import { isEditable } from './drafts';

const refuse = (message: string) => new Refusal(422, 'not_accepted', message);

/** What a new rule accepts in this place. Undefined if it asks for nothing there. */
async function requirementAt({ database }: Backend, draftId: string, slot: string) {
  // Only updates with an answerable status count. If several ask for evidence in the same place,
  // the first one found decides.
  const updates = await database.query<{ requirements: KelboPolicyRequirement[] }>(
    `select requirements from kelbo_policy_updates
     join kelbo_policies on version = policy_version
     where draft_id = $1 and status = any ($2)`,
    [draftId, answerableStatuses],
  );
  return updates
    .flatMap(({ requirements }) => requirements)
    .find(({ key, type }) => type === 'evidence' && evidenceSlotOf(key) === slot);
}

/** The same file in the same place has the same id: a phone that got no answer sends it again. */
function idOfEvidence(draftId: string, slot: string, bytes: Uint8Array): string {
  const hash = createHash('sha256').update(`${draftId} ${slot} `).update(bytes).digest('hex');
  // Cuts the first 32 hex digits into the form of a UUID and puts an 8 where version and variant
  // belong. A digest that starts with 0123456789abcdef0123456789abcdef gives
  // 01234567-89ab-8def-8123-456789abcdef.
  return hash.replace(/^(.{8})(.{4}).(.{3}).(.{3})(.{12}).*/, '$1-$2-8$3-8$4-$5');
}

/** Files that prove what a registration says. */
export function answerEvidence(answer: Answer, backend: Backend): void {
  const { database } = backend;
  answer(uploadEvidence, async ({ id, slot, original_name, content_base64 }, { me }) => {
    const [draft] = await database.query<{ isEditable: boolean }>(
      `select ${isEditable} and is_listed as "isEditable" from kelbo_registrations
       where id = $1 and owner_user_id = $2`,
      [id, me],
    );
    if (!draft) throw new Refusal(404, 'no_draft', 'This registration is not there any more.');
    const isOfForm = EVIDENCE_SLOTS.some(({ key }) => key === slot);
    const requirement = isOfForm ? undefined : await requirementAt(backend, id, slot);
    // A place of the form closes with the registration. One that a policy asks for stays open even
    // when the registration can't be edited.
    if (isOfForm ? !draft.isEditable : !requirement) {
      throw refuse('Nothing more can be added here at present.');
    }
    // Node skips characters that aren't base64 instead of throwing, so damaged input shows itself
    // in the checks below. The type is found from the bytes, whatever the name of the file says.
    const bytes = Buffer.from(content_base64, 'base64');
    const type = evidenceTypeOf(bytes);
    if (!type) throw refuse('Select a PDF, JPEG, PNG or WebP file.');
    const { mimeTypes = [], maxBytes } = requirement ?? {};
    if (mimeTypes.length > 0 && !mimeTypes.includes(type)) {
      throw refuse('This file format is not allowed by the published policy.');
    }
    // The smaller limit wins, so a policy can lower the general one but not raise it.
    if (bytes.length > Math.min(mostEvidenceBytes, maxBytes ?? mostEvidenceBytes)) {
      throw refuse('This file is too large.');
    }
    const fileId = idOfEvidence(id, slot, bytes);
    // Comes before the row, so that no row describes a file that couldn't be stored. If the insert
    // fails, another try arrives at the same id.
    await storeEvidence(backend, me, fileId, bytes);
    // On a repeat the first row stays, with its first name, even if the file has been renamed
    // since.
    await database.query(
      `insert into kelbo_registration_evidence
         (id, registration_id, slot, original_name, mime_type, byte_size)
       values ($1, $2, $3, $4, $5, $6)
       on conflict (id) do nothing`,
      [fileId, id, slot, original_name.slice(0, 180), type, bytes.length],
    );
    return { id: fileId, slot, upload_state: 'received_unreviewed' };
  });
}

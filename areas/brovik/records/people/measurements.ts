/*
 * Reads and stores two records per owner: the list of fields a business measures, and one person's
 * own measurements with their unit. A caller reads a record first, keeps its updated_at and hands
 * it back as expectedUpdatedAt, which then becomes a condition of the save. A conflict shows
 * differently in the two saves: the list throws, the measurements come back as null. The list goes
 * through a service or straight to its table, depending on the configuration.
 */
import { PlainFailure } from '@/base/failure';
import { type Fields, fieldsOf } from '@/base/fields';
import { TAILORING_API } from '@/config/tailoring';
import { outdatedMeasurements, recordPath } from '@/contract/tailoringRecords';
import { askService, requireRows } from '../mapping/recordService';
import { addRow, changeRowWith, findRow, saveRow } from '../mapping/rows';

const setups = 'brovik_measurement_setup';
const ownMeasurements = 'brovik_individual_measurements';

export interface MeasurementField {
  id: string;
  label: string;
  category: string;
  zone: string;
  icon?: string;
}

export interface MeasurementValue extends Omit<MeasurementField, 'icon'> {
  /** As it was typed. */
  value: string;
}

/**
 * Stored beside the values. Nothing here converts a value from one unit to the other.
 */
export type MeasurementUnit = 'cm' | 'inch';

/** What a business measures of its clients. */
interface BrovikMeasurementSetup extends Fields {
  owner_uid: string;
  fields: MeasurementField[];
  updated_at: string;
}

/** A person's own body. */
export interface BrovikIndividualMeasurements extends Fields {
  owner_uid: string;
  unit: MeasurementUnit;
  template_fields: MeasurementField[];
  measurements: MeasurementValue[];
  updated_at: string;
}

export const getBrovikMeasurementSetup = async (ownerUid: string) =>
  (await findRow(setups, { where: { owner_uid: ownerUid } })) as BrovikMeasurementSetup | null;

const kind = 'BM_MEASUREMENT_API_ENABLED';

/** Rejects, with words, if the list isn't any more as it was stored at `expectedUpdatedAt`. Null: there is none. */
export async function upsertBrovikMeasurementSetup(
  ownerUid: string,
  fields: MeasurementField[],
  expectedUpdatedAt: string | null,
): Promise<BrovikMeasurementSetup | null> {
  if (!ownerUid) return null;
  const where = { owner_uid: ownerUid };
  // The request names no owner. The owner serves here to check the answer, so requireRows has to
  // run before the row is cast and handed out.
  if (TAILORING_API[kind]) {
    const request = { fields, expectedUpdatedAt };
    const row = await askService(kind, recordPath('POST measurement-setup'), request);
    requireRows(kind, [row], { where });
    return row as BrovikMeasurementSetup;
  }
  // The list is written twice, as a column and inside payload, because fieldsInSetup falls back to
  // payload when the column is null. Keep both in step.
  const row = { ...where, fields, payload: { fields }, updated_at: new Date().toISOString() };
  // With a time, owner and time must both match: if the row now says 10:05 and the caller read it
  // at 10:00, no row is changed and the check below throws.
  const stored = expectedUpdatedAt
    ? await changeRowWith(setups, { ...where, updated_at: expectedUpdatedAt }, row)
    : await saveRow(setups, row, 'owner_uid');
  if (!stored) throw new PlainFailure(outdatedMeasurements);
  return stored as BrovikMeasurementSetup;
}

/** The fields of a stored list. None is the same as an empty one. */
export function fieldsInSetup(stored: BrovikMeasurementSetup | null): MeasurementField[] {
  // Only null or undefined falls through to payload. An empty list in the column counts as the
  // answer, so a list that was cleared doesn't come back from there.
  const fields = stored?.fields ?? fieldsOf(stored?.payload).fields;
  return Array.isArray(fields) ? fields : [];
}

export const getBrovikIndividualMeasurements = async (ownerUid: string) =>
  (await findRow(ownMeasurements, {
    where: { owner_uid: ownerUid },
  })) as BrovikIndividualMeasurements | null;

/** Null if they aren't any more as they were stored at `expectedUpdatedAt`. A null there means: there were none. */
export async function upsertBrovikIndividualMeasurements(
  ownerUid: string,
  fields: MeasurementField[],
  measurements: MeasurementValue[],
  unit: string,
  expectedUpdatedAt: string | null,
): Promise<BrovikIndividualMeasurements | null> {
  if (!ownerUid) return null;
  const where = { owner_uid: ownerUid };
  const body = {
    unit: unit === 'inch' ? 'inch' : 'cm',
    template_fields: fields,
    measurements,
    updated_at: new Date().toISOString(),
  };
  // A known time means an update under that condition, null means a first insert. Neither branch
  // sets a default unit, since body has already turned all but 'inch' into 'cm'.
  const saving = expectedUpdatedAt
    ? changeRowWith(ownMeasurements, { ...where, updated_at: expectedUpdatedAt }, body)
    : addRow(ownMeasurements, { ...where, ...body }).catch((error) => {
        // PostgreSQL's code for a broken unique constraint: a row has been added since the caller
        // found none. It gives the same null as an outdated update, while other errors go on to
        // the caller.
        if (fieldsOf(error).code === '23505') return null;
        throw error;
      });
  return (await saving) as BrovikIndividualMeasurements | null;
}

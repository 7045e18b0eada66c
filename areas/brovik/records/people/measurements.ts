import type { Fields } from '@/base/fields';
import { findRow, saveRow } from '../mapping/rows';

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

export type MeasurementUnit = 'cm' | 'inch';

/** What a business measures of its clients. */
export interface BrovikMeasurementSetup extends Fields {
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

export async function upsertBrovikMeasurementSetup(
  ownerUid: string,
  fields: MeasurementField[],
): Promise<BrovikMeasurementSetup | null> {
  if (!ownerUid) return null;
  const updated_at = new Date().toISOString();
  const row = { owner_uid: ownerUid, fields, payload: { fields }, updated_at };
  return (await saveRow(setups, row, 'owner_uid')) as BrovikMeasurementSetup;
}

export const getBrovikIndividualMeasurements = async (ownerUid: string) =>
  (await findRow(ownMeasurements, {
    where: { owner_uid: ownerUid },
  })) as BrovikIndividualMeasurements | null;

export async function upsertBrovikIndividualMeasurements(
  ownerUid: string,
  fields: MeasurementField[],
  measurements: MeasurementValue[],
  unit: string,
): Promise<BrovikIndividualMeasurements | null> {
  if (!ownerUid) return null;
  const row = {
    owner_uid: ownerUid,
    unit: unit === 'inch' ? 'inch' : 'cm',
    template_fields: fields,
    measurements,
    updated_at: new Date().toISOString(),
  };
  return (await saveRow(ownMeasurements, row, 'owner_uid')) as BrovikIndividualMeasurements;
}

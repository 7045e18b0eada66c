import type { BrovikClient, BrovikMeasurementEntry } from '../../records/people/clients';
import type { MeasurementField, MeasurementUnit } from '../../records/people/measurements';
import { workspaceAlert } from '../../workspace/alerts';
import { slice } from '../../workspace/slices';
import type { Workspace } from '../../workspace/workspace.types';
import { clientBook, findClient, saveClient } from '../book/clientBook';
import { blankMeasurements } from './fields';
import { inUnit, measuredIn } from './merged';
import { measurementSetup } from './setup';

interface Sheet {
  entries: BrovikMeasurementEntry[];
  unit: MeasurementUnit;
  /** What was stored when typing began. */
  before?: BrovikMeasurementEntry[];
}

interface Worksheet {
  measurementClientId: string;
  /** What was typed and isn't saved yet, by client: nobody gets another one's values. */
  drafts: Readonly<Record<string, Sheet>>;
  /** The unit chosen last, for new measurements. Those that clients send may have another one. */
  usualUnit: MeasurementUnit | null;
}

/** The client who is being measured. */
export const worksheet = slice<Worksheet>(
  'worksheet',
  () => ({ measurementClientId: '', drafts: {}, usualUnit: null }),
  ['measurementClientId', 'drafts', 'usualUnit'],
);

const unitIn = (entries: readonly BrovikMeasurementEntry[]) =>
  entries.find(({ unit }) => unit)?.unit;

/** A new phone goes by whoever was measured last. */
export function usualUnitOf(workspace: Workspace): MeasurementUnit {
  const { usualUnit } = worksheet.of(workspace);
  if (usualUnit) return usualUnit;
  const measured = clientBook
    .of(workspace)
    .clients.find(({ measurements }) => unitIn(measurements));
  return unitIn(measured?.measurements ?? []) ?? 'cm';
}

/** What was typed for the client, else what is stored, else empty fields. */
export function sheetOf(
  client: Pick<BrovikClient, 'id' | 'measurements'> | undefined,
  drafts: Worksheet['drafts'],
  template: readonly MeasurementField[],
  usualUnit: MeasurementUnit,
): Sheet {
  const draft = client && drafts[client.id];
  if (draft) return draft;
  const stored = client?.measurements ?? [];
  return {
    entries: stored.length ? stored : blankMeasurements(template),
    unit: measuredIn(stored, usualUnit).unit,
  };
}

const currentSheet = (workspace: Workspace, client: BrovikClient): Sheet =>
  sheetOf(
    client,
    worksheet.of(workspace).drafts,
    measurementSetup.of(workspace).measurementTemplate,
    usualUnitOf(workspace),
  );

export function changeSheet(
  workspace: Workspace,
  client: BrovikClient,
  change: (sheet: Sheet) => Partial<Sheet>,
): void {
  worksheet.change(workspace, ({ drafts }) => {
    const sheet = currentSheet(workspace, client);
    const before = sheet.before ?? client.measurements;
    return { drafts: { ...drafts, [client.id]: { ...sheet, before, ...change(sheet) } } };
  });
}

/** The numbers stay as they are. */
export function chooseUnit(
  workspace: Workspace,
  client: BrovikClient,
  unit: MeasurementUnit,
): void {
  changeSheet(workspace, client, () => ({ unit }));
  worksheet.change(workspace, { usualUnit: unit });
}

/** Fields of the same name hold the same value. */
export const enterValue = (
  workspace: Workspace,
  client: BrovikClient,
  label: string,
  value: string,
) =>
  changeSheet(workspace, client, ({ entries }) => ({
    entries: entries.map((entry) => (entry.label === label ? { ...entry, value } : entry)),
  }));

/**
 * Puts the measurements that a client has sent onto their sheet, from where they can be saved. What else the
 * tailor knows of them stays there.
 */
export function fillSheet(
  workspace: Workspace,
  client: BrovikClient,
  sent: readonly BrovikMeasurementEntry[],
): void {
  const sheet = currentSheet(workspace, client);
  const unit = unitIn(sent) ?? 'cm';
  const known = (label: string) => sheet.entries.find((entry) => entry.label === label);
  const isNew = ({ label, value }: BrovikMeasurementEntry) =>
    inUnit(known(label)?.value ?? '', sheet.unit, unit) !== value;
  if (!sent.some(isNew)) return;
  const others = sheet.entries.filter(({ label }) => !sent.some((entry) => entry.label === label));
  const kept = others.map((entry) => ({
    ...entry,
    value: inUnit(entry.value, sheet.unit, unit),
    unit,
  }));
  changeSheet(workspace, client, () => ({ unit, entries: [...sent, ...kept] }));
}

export const dropSheet = (workspace: Workspace, clientId: string): void =>
  worksheet.change(workspace, ({ drafts: { [clientId]: _dropped, ...drafts } }) => ({ drafts }));

/** Rejects if the server refuses them. What was typed then stays on the sheet. */
export async function saveMeasurementsToClient(
  workspace: Workspace,
  clientId: string,
): Promise<void> {
  const client = findClient(workspace, clientId);
  if (!client) {
    const message = 'Select a valid client before saving measurements.';
    workspaceAlert(workspace, 'error', 'Client Not Found', message);
    return;
  }
  const saved = worksheet.of(workspace).drafts[clientId];
  const { entries, unit, before = client.measurements } = currentSheet(workspace, client);
  const measurements = entries.map((entry) => ({ ...entry, unit }));
  const outcome = await saveClient(workspace, clientId, {
    ...{ measurements, measuredAfter: before },
    measuredAt: Date.now(),
  });
  // What was typed meanwhile isn't saved yet.
  if (worksheet.of(workspace).drafts[clientId] === saved) dropSheet(workspace, clientId);
  const name = client.fullName || 'client';
  workspaceAlert(
    workspace,
    'success',
    'Measurements Saved',
    outcome === 'saved'
      ? `Measurements saved for ${name}.`
      : `Measurements of ${name} are safe on this phone. They are sent while Brovik Manager is open and the network allows.`,
  );
}

import { type Fields, fieldsOf } from '@/base/fields';
import { isServerFault, isTransientNetworkError } from '@/server/requestErrors';
import { filled, given, mapFields, type RecordOf } from '../mapping/choices';
import { findRow } from '../mapping/rows';
import { SessionEnded } from '../mapping/session';

const finance = {
  /** As the office has typed it. */
  vatPercent: given('vatPercent', 'vat_percent').text(),
  source: filled('source').or('command_center_supabase_finance').text(),
};

/** The tax of all businesses. "" where the office has said nothing. */
export type FinanceSettings = RecordOf<typeof finance>;

/** Some tables have the settings in a column of their own. */
const settingsOf = (row: Fields): FinanceSettings =>
  mapFields(finance, fieldsOf(row.settings || row.value || row.config || row));

/** The first of these rows counts. Servers needn't have all tables. */
const places: [table: string, column: string][] = [
  ['orvanta_global_settings', 'id'],
  ['orvanta_finance_settings', 'id'],
  ['command_center_finance_settings', 'key'],
];

export async function findFinanceSettings(): Promise<FinanceSettings | null> {
  for (const [table, column] of places) {
    const row = await findRow(table, { where: { [column]: 'finance' } }).catch((error) => {
      // Without its answer nobody knows what the row says, and orders would go without their tax.
      if (error instanceof SessionEnded || isServerFault(error)) throw error;
      if (isTransientNetworkError(error)) throw error;
      return null;
    });
    if (row) return settingsOf(row);
  }
  return null;
}

import { type Fields, fieldsOf, firstOf, textOf } from '@/base/fields';
import { findRow } from '../records/mapping/rows';
import {
  type BrovikDisputeReturnPolicy,
  type BrovikMarketPolicy,
  type BrovikServiceChargePolicy,
  getBrovikDisputeReturnPolicy,
  getBrovikMarketPolicy,
  getBrovikServiceChargePolicy,
  marketPolicyOf,
  policiesTable,
} from '../records/money/policies';
import { loader } from '../workspace/jobs';
import { slice } from '../workspace/slices';
import type { Workspace } from '../workspace/workspace.types';

interface FinanceSettings {
  currency: string;
  /** As the office has typed it. */
  vatPercent: string;
  source: string;
}

const serviceChargePolicyOf = (policy: Partial<BrovikServiceChargePolicy>) => ({
  /** Of the labour. No order of a client from Orvanta can do without it. */
  percent: policy.vanticPercent ?? 0,
  basis: policy.vanticBasis ?? 'service_subtotal',
  payer: policy.vanticPayer ?? 'client',
  label: policy.vanticLabel ?? 'Brovik Manager Service Charge',
  chargeCode: policy.vanticChargeCode ?? 'VANTIC',
  serviceCode: policy.serviceCode ?? 'brovik_manager',
  policyVersion: policy.policyVersion ?? 0,
  source: 'brovik_policies/default',
  /** Of the fabric, where the tailor finds it. */
  fgcEnabled: policy.fgcEnabled ?? true,
  fgcPercent: policy.fgcPercent ?? 0,
  fgcBasis: policy.fgcBasis ?? 'tailor_sourced_fabric',
  fgcPayer: policy.fgcPayer ?? 'client',
  fgcChargeCode: policy.fgcChargeCode ?? 'FGC',
});

export type ServiceChargePolicy = ReturnType<typeof serviceChargePolicyOf>;

export interface Policies {
  financeSettings: FinanceSettings;
  serviceChargePolicy: ServiceChargePolicy;
  marketPolicy: BrovikMarketPolicy;
  disputeReturnPolicy: BrovikDisputeReturnPolicy | null;
}

/**
 * What the office has laid down for all businesses. The phone keeps it, so that an order entered
 * without a network has its taxes and charges.
 */
export const policies = slice<Policies>(
  'policies',
  () => ({
    financeSettings: { currency: 'NGN', vatPercent: '0', source: 'defaults' },
    serviceChargePolicy: serviceChargePolicyOf({}),
    marketPolicy: marketPolicyOf(null),
    disputeReturnPolicy: null,
  }),
  ['financeSettings', 'serviceChargePolicy', 'marketPolicy', 'disputeReturnPolicy'],
);

/** The first of these rows counts. */
const financeRows: [table: string, column: string][] = [
  ['orvanta_global_settings', 'id'],
  ['orvanta_finance_settings', 'id'],
  ['command_center_finance_settings', 'key'],
];

async function findFinanceRow(): Promise<Fields | null> {
  for (const [table, column] of financeRows) {
    const row = await findRow(table, { where: { [column]: 'finance' } }).catch(() => null);
    if (row) return row;
  }
  return null;
}

export function applyFinanceSettings(workspace: Workspace, row: Fields): void {
  const settings = fieldsOf(row.settings || row.value || row.config || row);
  policies.change(workspace, ({ financeSettings: { currency, vatPercent } }) => ({
    financeSettings: {
      currency: textOf(settings.currency) || currency,
      vatPercent: textOf(firstOf(settings, 'vatPercent', 'vat_percent')) || vatPercent,
      source: textOf(settings.source) || 'command_center_supabase_finance',
    },
  }));
}

export async function loadFinanceSettings(workspace: Workspace): Promise<void> {
  const row = await findFinanceRow();
  if (row) applyFinanceSettings(workspace, row);
}

function readPolicies() {
  const stored = getBrovikServiceChargePolicy();
  return Promise.all([stored, getBrovikMarketPolicy(stored), getBrovikDisputeReturnPolicy(stored)]);
}

/** Takes over all of them or none, as they belong together. What the office hasn't set stays. */
function takePolicies(
  workspace: Workspace,
  [charge, market, disputeReturn]: Awaited<ReturnType<typeof readPolicies>>,
): void {
  policies.change(workspace, {
    ...(charge && { serviceChargePolicy: serviceChargePolicyOf(charge) }),
    ...(market && { marketPolicy: market }),
    ...(disputeReturn && { disputeReturnPolicy: disputeReturn }),
  });
}

/** Call it before something is charged: on a bad network, the policies may not have come yet. */
export async function requirePolicies(workspace: Workspace): Promise<void> {
  const { financeSettings, serviceChargePolicy } = policies.of(workspace);
  await Promise.all([
    financeSettings.source === 'defaults' && loadFinanceSettings(workspace),
    serviceChargePolicy.percent <= 0 &&
      readPolicies().then((found) => takePolicies(workspace, found)),
  ]);
}

export const policyLoaders = [
  loader({
    what: 'finance settings',
    inputs: () => [],
    load: findFinanceRow,
    take: (workspace, row) => row && applyFinanceSettings(workspace, row),
    watch: () => ({ orvanta_global_settings: 'id=eq.finance' }),
  }),
  loader({
    what: 'policies',
    inputs: () => [],
    load: readPolicies,
    take: takePolicies,
    watch: () => ({ [policiesTable]: 'id=eq.default' }),
  }),
];

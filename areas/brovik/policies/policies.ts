import { type FinanceSettings, findFinanceSettings } from '../records/money/financeSettings';
import {
  type BrovikDisputeReturnPolicy,
  type BrovikMarketPolicy,
  type BrovikServiceChargePolicy,
  getBrovikDisputeReturnPolicy,
  getBrovikMarketPolicy,
  getBrovikServiceChargePolicy,
  marketPolicyOf,
  policiesTable,
  serviceChargeOf,
} from '../records/money/policies';
import { loader } from '../workspace/jobs';
import { slice } from '../workspace/slices';
import type { Workspace } from '../workspace/workspace.types';

const serviceChargePolicyOf = (policy: BrovikServiceChargePolicy) => ({
  /** Of the labour. No order of a client from Orvanta can do without it. */
  percent: policy.vanticPercent,
  basis: policy.vanticBasis,
  payer: policy.vanticPayer,
  label: policy.vanticLabel,
  chargeCode: policy.vanticChargeCode,
  serviceCode: policy.serviceCode,
  policyVersion: policy.policyVersion,
  source: 'brovik_policies/default',
  /** Of the fabric, where the tailor finds it. */
  fgcEnabled: policy.fgcEnabled,
  fgcPercent: policy.fgcPercent,
  fgcBasis: policy.fgcBasis,
  fgcPayer: policy.fgcPayer,
  fgcChargeCode: policy.fgcChargeCode,
});

type ServiceChargePolicy = ReturnType<typeof serviceChargePolicyOf>;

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
    financeSettings: { vatPercent: '0', source: 'defaults' },
    serviceChargePolicy: serviceChargePolicyOf(serviceChargeOf({ fgc_enabled: true })),
    marketPolicy: marketPolicyOf(),
    disputeReturnPolicy: null,
  }),
  ['financeSettings', 'serviceChargePolicy', 'marketPolicy', 'disputeReturnPolicy'],
);

/** What the office hasn't set stays. */
function applyFinanceSettings(workspace: Workspace, found: FinanceSettings | null): void {
  policies.change(workspace, ({ financeSettings: { vatPercent } }) => ({
    financeSettings: {
      vatPercent: found?.vatPercent || vatPercent,
      source: found?.source ?? 'not set',
    },
  }));
}

const loadFinanceSettings = async (workspace: Workspace): Promise<void> =>
  applyFinanceSettings(workspace, await findFinanceSettings());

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

/** The office has been asked at least once, if only to hear that there is none. */
export const isTaxKnown = (workspace: Workspace): boolean =>
  policies.of(workspace).financeSettings.source !== 'defaults';

/** Call it before something is charged: on a bad network, the policies may not have come yet. */
export async function requirePolicies(workspace: Workspace): Promise<void> {
  const { serviceChargePolicy } = policies.of(workspace);
  await Promise.all([
    !isTaxKnown(workspace) && loadFinanceSettings(workspace),
    serviceChargePolicy.percent <= 0 &&
      readPolicies().then((found) => takePolicies(workspace, found)),
  ]);
}

export const policyLoaders = [
  loader({
    what: 'finance settings',
    inputs: () => [],
    load: findFinanceSettings,
    take: applyFinanceSettings,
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

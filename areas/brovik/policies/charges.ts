import { type Fields, isFields, numberOf } from '@/base/fields';
import { majorUnits, moneyOf, shareMoney } from '@/base/money';
import {
  type BrovikDisputeReturnSnapshot,
  buildBrovikDisputeReturnSnapshot,
} from '../records/money/policies';
import type { Policies } from './policies';

interface BrovikOrderChargeInput {
  /** The agreed price of the labour. */
  subtotal?: number;
  /** Of fabric that the business finds. */
  fabricCost?: number;
  depositPaid?: number;
  /** "manual_client": entered by the business for somebody who came to the shop. */
  transactionOrigin?: string;
  /** "tailor" if the business finds the fabric. */
  fabricSource?: string;
  applyVat?: boolean;
}

/** To whole kobo. The epsilon makes 1.005 count as it is written. */
const round = (amount: number) => Math.round((amount + Number.EPSILON) * 100) / 100;

/** Exact, as the server works it out. In floating point, 7.5 % of ₦29 is less than the half kobo that it ends in. */
const percentOf = (amount: number, percent: number) =>
  majorUnits(shareMoney(moneyOf(amount), percent).share);

/**
 * What an order costs, by the policies of this moment. The order keeps the result. It is in naira, whatever
 * currency the office has chosen for the platform: payments are.
 */
export function computeOrderCharges(
  { financeSettings, serviceChargePolicy: charge }: Policies,
  {
    transactionOrigin = 'orvanta_client',
    fabricSource = 'client',
    applyVat = true,
    ...amounts
  }: BrovikOrderChargeInput,
) {
  const subtotal = numberOf(amounts.subtotal);
  const fabricCost = numberOf(amounts.fabricCost);
  const depositPaid = numberOf(amounts.depositPaid);
  const isManual = transactionOrigin === 'manual_client';

  const vatPct = applyVat ? numberOf(financeSettings.vatPercent) : 0;
  const vatAmount = percentOf(subtotal, vatPct);

  const hasFgc =
    transactionOrigin === 'orvanta_client' && fabricSource === 'tailor' && charge.fgcEnabled;
  const fgcPercent = hasFgc ? charge.fgcPercent : 0;
  const fgcAmount = percentOf(fabricCost, fgcPercent);

  const vanticBase = round(subtotal);
  const vanticPercent = isManual ? 0 : charge.percent;
  const vanticAmount = percentOf(vanticBase, vanticPercent);

  const grossAmount = round(subtotal + fabricCost + vatAmount);
  const total = round(grossAmount + vanticAmount + fgcAmount);

  return {
    policy: {
      currency: 'NGN',
      vatPercent: vatPct,
      serviceChargeEnabled: true,
      serviceChargePercent: charge.percent,
      serviceChargeBasis: charge.basis,
      serviceChargePayer: charge.payer,
      serviceChargeLabel: charge.label,
      serviceChargeCode: charge.chargeCode,
      serviceCode: charge.serviceCode,
      policyVersion: charge.policyVersion,
      source: charge.source,
    },
    subtotal,
    fabricCost,
    vatBase: subtotal,
    vanticBase,
    vatPct,
    vatAmount,
    grossAmount,
    orvantaServiceChargeEnabled: !isManual,
    orvantaServiceChargePct: vanticPercent,
    vanticEnabled: !isManual,
    vanticPercent,
    vanticAmount,
    vanticBasis: charge.basis,
    vanticPayer: charge.payer,
    vanticLabel: charge.label,
    vanticChargeCode: charge.chargeCode,
    vanticServiceCode: charge.serviceCode,
    vanticPolicyVersion: charge.policyVersion,
    fgcEnabled: fgcPercent > 0,
    fgcPercent,
    fgcAmount,
    fgcBasis: charge.fgcBasis,
    fgcPayer: charge.fgcPayer,
    fgcChargeCode: charge.fgcChargeCode,
    transactionOrigin,
    serviceChargeEligibility: isManual ? 'pbs_included' : 'remote_client',
    total,
    depositPaid,
    balance: round(Math.max(total - depositPaid, 0)),
    currency: 'NGN',
  };
}

export type BrovikOrderCharges = ReturnType<typeof computeOrderCharges>;

interface BrovikMarketChargeInput {
  garmentAmount?: number;
  deliveryMethod?: string;
  deliveryFee?: number;
  applyVat?: boolean;
}

const atLeastZero = (value: unknown) => Math.max(0, numberOf(value));

/** What a garment on the market costs its buyer. */
export function computeMarketCharges(
  { financeSettings, marketPolicy: market }: Policies,
  { deliveryMethod = 'pickup', applyVat = true, ...amounts }: BrovikMarketChargeInput,
) {
  const isDelivered = deliveryMethod === 'delivery';
  const garmentAmount = atLeastZero(amounts.garmentAmount);
  const deliveryFee = isDelivered ? atLeastZero(amounts.deliveryFee) : 0;
  const vatPct = applyVat ? atLeastZero(financeSettings.vatPercent) : 0;
  const vatAmount = percentOf(garmentAmount, vatPct);
  const vanticPercent = market.vanticEnabled ? atLeastZero(market.vanticPercent) : 0;
  const vanticAmount = percentOf(garmentAmount, vanticPercent);
  const dgcPercent = isDelivered && market.dgcEnabled ? atLeastZero(market.dgcPercent) : 0;
  const dgcAmount = percentOf(deliveryFee, dgcPercent);
  return {
    garmentAmount,
    deliveryMethod,
    deliveryFee,
    vatEnabled: applyVat,
    vatPct,
    vatAmount,
    vanticPercent,
    vanticAmount,
    vanticBasis: market.vanticBasis,
    dgcPercent,
    dgcAmount,
    dgcBasis: market.dgcBasis,
    total: round(garmentAmount + vatAmount + vanticAmount + deliveryFee + dgcAmount),
    policy: {
      source: market.source,
      policyVersion: market.policyVersion,
      marketPolicy: { ...market },
      vatPercent: vatPct,
    },
  };
}

export type BrovikMarketCharges = ReturnType<typeof computeMarketCharges>;

/**
 * Adds the rules for disputes and returns to the policies that a sale keeps. Rules that it has kept
 * once stay, also when its price is worked out anew.
 */
export function attachDisputeReturnSnapshot<Snapshot extends object>(
  { disputeReturnPolicy }: Policies,
  snapshot: Snapshot,
  transactionType: 'order' | 'market' = 'order',
  existing: Fields | null = null,
): Snapshot & { disputeReturnPolicy?: unknown; disputeReturn?: BrovikDisputeReturnSnapshot } {
  if (isFields(existing) && existing.disputeReturn) {
    return {
      ...snapshot,
      disputeReturnPolicy: existing.disputeReturnPolicy ?? null,
      disputeReturn: existing.disputeReturn as BrovikDisputeReturnSnapshot,
    };
  }
  if (!disputeReturnPolicy) return { ...snapshot };
  return {
    ...snapshot,
    disputeReturnPolicy,
    disputeReturn: buildBrovikDisputeReturnSnapshot(disputeReturnPolicy, transactionType),
  };
}

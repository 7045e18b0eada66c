/*
 * Reads the office's policies on service charge, market sales and disputes from a single row, and
 * works out the deadlines of a sale from them. getBrovikServiceChargePolicy fetches the row. The
 * market and dispute readers accept its promise as `stored`, so that one request can serve all
 * three, and fetch the row themselves if they are given none. readPolicy then finds the nested
 * policy in that result. buildBrovikDisputeReturnSnapshot makes no request: it copies the rules it
 * is handed and counts the periods from the time of receipt.
 */
import { type Fields, fieldsOf, isFields, timeOf } from '@/base/fields';
import { always, fieldsEach, filled, given, mapFields, type RecordOf } from '../mapping/choices';
import { findRow } from '../mapping/rows';

/** What the office has laid down for all businesses, in the row "default". */
export const policiesTable = 'brovik_policies';
const source = 'brovik_policies/default';

/**
 * For what is off until the office turns it on: a missing value, 1 or the text "true" all give
 * false.
 */
const isTrue = (name: string) => given<unknown>(name).change((value) => value === true);
/**
 * For what is on until the office turns it off: a missing value gives true, and so does anything
 * else but a real false.
 */
const isNotFalse = (name: string) => given<unknown>(name).change((value) => value !== false);

const serviceCharge = {
  vanticEnabled: always(true),
  vanticPercent: given('vantic_percent').number(),
  vanticBasis: given('vantic_basis').or('service_subtotal'),
  vanticPayer: given('vantic_payer').or('client'),
  vanticLabel: given('vantic_label').or('Brovik Manager Service Charge'),
  vanticChargeCode: given('vantic_charge_code').or('VANTIC'),
  serviceCode: given('service_code').or('brovik_manager'),
  fgcEnabled: isTrue('fgc_enabled'),
  fgcPercent: given('fgc_percent').number(),
  fgcBasis: given('fgc_basis').or('tailor_sourced_fabric'),
  fgcPayer: given('fgc_payer').or('client'),
  fgcChargeCode: given('fgc_charge_code').or('FGC'),
  policyVersion: given('policy_version').number(),
  enabled: isNotFalse('enabled'),
};

export type BrovikServiceChargePolicy = RecordOf<typeof serviceCharge>;

/**
 * Only maps. That the percentage is above zero is checked in getBrovikServiceChargePolicy.
 */
export const serviceChargeOf = (row: Fields): BrovikServiceChargePolicy =>
  mapFields(serviceCharge, row);

/** Null if nothing is laid down. A row without a service charge is a mistake, and an error. */
export async function getBrovikServiceChargePolicy(): Promise<BrovikServiceChargePolicy | null> {
  const row = await findRow(policiesTable, { where: { id: 'default' } });
  if (!row) return null;
  // The negated comparison also catches what isn't a number: a missing column gives NaN, and `NaN
  // <= 0` would be false and let it through. "7.5" passes; 0, null and "abc" throw.
  if (!(Number(row.vantic_percent) > 0)) {
    throw new Error('Authoritative CC-BM Vantic Percent must be greater than zero');
  }
  // Later spreads win: mapped fields over columns, columns over metadata. The raw columns have to
  // stay in the result, because readPolicy looks for the other policies in them.
  return { ...fieldsOf(row.metadata), ...row, ...serviceChargeOf(row) };
}

/** The others stand in the same row. Whoever reads several hands it over. */
type Stored = ReturnType<typeof getBrovikServiceChargePolicy>;

/** A policy may have a column of its own or stand in the metadata, and goes by two names. */
async function readPolicy(stored: Stored, name: string, column: string) {
  // The wider type gives access to the raw columns, which the promise's own type doesn't mention.
  // If the service charge was refused with an error, this await throws it again, so the other
  // policies can't be read either.
  const row: (Fields & BrovikServiceChargePolicy) | null = await stored;
  if (!row) return null;
  const metadata = fieldsOf(row.metadata);
  const places = [row[name], row[column], metadata[name], metadata[column]];
  // `found` is undefined if the row has no such policy, which callers must tell from null for no
  // row at all. Places that hold something other than an object, such as null or text, are passed
  // over.
  return { found: places.find(isFields), rowVersion: row.policyVersion };
}

/**
 * `configured` is read from `enabled`, so a stored policy counts unless it says false. A policy
 * without a version of its own takes that of the row, which marketPolicyOf hands over as the
 * extras.
 */
const market = {
  configured: isNotFalse('enabled'),
  source: always(source),
  policyVersion: given('policyVersion', 'policy_version', '.policyVersion').number(),
  fullPaymentRequired: isNotFalse('fullPaymentRequired'),
  vanticEnabled: isNotFalse('vanticEnabled'),
  vanticPercent: given('vanticPercent', 'vantic_percent').number(),
  vanticBasis: filled('vanticBasis', 'vantic_basis').or('market_bargain_subtotal'),
  vanticPayer: filled('vanticPayer', 'vantic_payer').or('client'),
  vanticChargeCode: filled('vanticChargeCode', 'vantic_charge_code').or('VANTIC'),
  dgcEnabled: isNotFalse('dgcEnabled'),
  dgcPercent: given('dgcPercent', 'dgc_percent').number(),
  dgcBasis: filled('dgcBasis', 'dgc_basis').or('delivery_fee'),
  dgcPayer: filled('dgcPayer', 'dgc_payer').or('client'),
  dgcChargeCode: filled('dgcChargeCode', 'dgc_charge_code').or('DGC'),
};

export type BrovikMarketPolicy = RecordOf<typeof market> & { metadata?: Fields };

/** Without a policy nothing is charged, and it counts as not configured. */
export const marketPolicyOf = (policy?: Fields, rowVersion = 0): BrovikMarketPolicy => ({
  ...mapFields(market, policy ?? { enabled: false }, { policyVersion: rowVersion }),
  ...(policy && { metadata: policy }),
});

export async function getBrovikMarketPolicy(
  stored: Stored = getBrovikServiceChargePolicy(),
): Promise<BrovikMarketPolicy | null> {
  const policy = await readPolicy(stored, 'marketPolicy', 'market_policy');
  // Null only without a row. A row that lacks a market policy gives an unconfigured one with the
  // row's version.
  return policy && marketPolicyOf(policy.found, policy.rowVersion);
}

const hours = (name: string) =>
  given<unknown>(name).change((value) => {
    // Number() makes 0 of both null and "", and that would be a period that ends at once. They
    // become NaN here and then null, for no limit, while "48" gives 48 and a real 0 stays 0.
    const count = value === null || value === '' ? NaN : Number(value);
    return Number.isNaN(count) ? null : count;
  });

const windows = {
  ...fieldsEach('orderIssueReportingHours marketIssueReportingHours marketReturnHours', hours),
  ...fieldsEach('tbResponseHours icResponseHours tovrinResponseHours', hours),
  ...fieldsEach('approvedReturnHandoverHours returnTransitTimeoutHours', hours),
  ...fieldsEach('tbReturnedItemInspectionHours correctionRemakeCompletionHours', hours),
  ...fieldsEach('replacementHours refundProcessingHours caseInactivityTimeoutHours', hours),
  ...fieldsEach('resolutionAcceptanceHours autoCloseHours appealEscalationHours', hours),
};

const evidence = {
  tbOriginalPackagingVideoRequired: isNotFalse('tbOriginalPackagingVideoRequired'),
  ...fieldsEach('icReceiptOpeningVideoRequired icReturnPackagingVideoRequired', isTrue),
  ...fieldsEach('tbReturnReceiptOpeningVideoRequired', isTrue),
};

const receiptFallback = {
  ...fieldsEach('courierDeliveryCanStartEligibility pickupHandoverCanStartEligibility', isTrue),
  deliveryProofRequired: isNotFalse('deliveryProofRequired'),
  ...fieldsEach('delayedReceiptEvidenceGraceHours networkUploadGraceHours', hours),
};

const caseByCase = (name: string) => filled(name).or('case_by_case');

const financial = {
  ...fieldsEach('garmentRefundMode tailoringRefundMode fabricRefundMode', caseByCase),
  ...fieldsEach('deliveryFeeTreatment vanticTreatment dgcTreatment vatTreatment', caseByCase),
  ...fieldsEach('otherGovernedChargesTreatment', caseByCase),
  returnDeliveryPayer: filled('returnDeliveryPayer').or('case_decision'),
  ...fieldsEach('partialRefundAllowed fullRefundAllowed', isNotFalse),
};

export interface BrovikDisputeReturnPolicy {
  configured: boolean;
  source: string;
  periodUnit: 'hours';
  policyVersion: number;
  /** In hours; null for no limit. */
  windows: RecordOf<typeof windows>;
  evidence: RecordOf<typeof evidence>;
  receiptFallback: RecordOf<typeof receiptFallback>;
  financial: RecordOf<typeof financial>;
}

export async function getBrovikDisputeReturnPolicy(
  stored: Stored = getBrovikServiceChargePolicy(),
): Promise<BrovikDisputeReturnPolicy | null> {
  const policy = await readPolicy(stored, 'disputeReturnPolicy', 'dispute_return_policy');
  if (!policy) return null;
  // A row without this policy goes on with an empty one, so that every period is null and the
  // flags take their defaults.
  const found = policy.found ?? {};
  // Unlike the market policy, this one is configured only by an explicit true. A version that
  // isn't a number, such as "v2", becomes 0.
  return {
    configured: found.configured === true,
    source,
    periodUnit: 'hours',
    policyVersion: Number(found.policyVersion ?? policy.rowVersion) || 0,
    windows: mapFields(windows, fieldsOf(found.windows)),
    evidence: mapFields(evidence, fieldsOf(found.evidence)),
    receiptFallback: mapFields(
      receiptFallback,
      fieldsOf(found.receiptFallback ?? found.receipt_fallback),
    ),
    financial: mapFields(financial, fieldsOf(found.financial)),
  };
}

const msPerHour = 3_600_000;

/** The rules that a sale keeps, whatever the office changes later. */
export function buildBrovikDisputeReturnSnapshot(
  policy: BrovikDisputeReturnPolicy | null,
  transactionType: string,
  receivedAt: unknown = null,
) {
  const receipt = timeOf(receivedAt);
  // Has to be known before a date is formatted: toISOString throws on an invalid date.
  const isReceived = !Number.isNaN(receipt);
  const { orderIssueReportingHours, marketIssueReportingHours, marketReturnHours } =
    policy?.windows ?? {};
  // Every type but "order" gets the market's period. Without a policy the period is undefined, and
  // `?? null` turns it into the null that endOf tests for.
  const disputeHours =
    (transactionType === 'order' ? orderIssueReportingHours : marketIssueReportingHours) ?? null;
  // Only market sales have a period for returns.
  const returnHours = (transactionType === 'market' ? marketReturnHours : null) ?? null;
  // For 48 hours, 172,800,000 ms are added: received at 10:00 UTC, the period ends at 10:00 UTC
  // two days later. Without a receipt or a limit there is no end.
  const endOf = (period: number | null) =>
    isReceived && period !== null ? new Date(receipt + period * msPerHour).toISOString() : null;
  const [disputeEnd, returnEnd] = [endOf(disputeHours), endOf(returnHours)];
  // Sorting as text puts these in order of time, since toISOString writes them all in UTC and in
  // the same form. The last is the later end: with 48 hours for disputes and 72 for returns,
  // eligibility lasts 72. With no ends it is null.
  const ends = [disputeEnd, returnEnd].filter((end) => end !== null).sort();
  // The groups are copied, so the snapshot shares no object with the policy. Without a policy they
  // are empty objects and the version is 0.
  return {
    policyVersion: policy?.policyVersion || 0,
    transactionType,
    applicableDisputePeriodHours: disputeHours,
    applicableReturnPeriodHours: returnHours,
    receiptTimestamp: isReceived ? new Date(receipt).toISOString() : null,
    disputeEligibilityExpiryTimestamp: disputeEnd,
    returnEligibilityExpiryTimestamp: returnEnd,
    eligibilityExpiryTimestamp: ends.at(-1) ?? null,
    evidenceRequirements: { ...policy?.evidence },
    receiptFallbackPolicy: { ...policy?.receiptFallback },
    refundPolicyValues: { ...policy?.financial },
    operationalDeadlines: { ...policy?.windows },
    source: policy?.source || source,
    snapshottedAt: new Date().toISOString(),
  };
}

export type BrovikDisputeReturnSnapshot = ReturnType<typeof buildBrovikDisputeReturnSnapshot>;

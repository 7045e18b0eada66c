import { numberOf } from '@/base/fields';
import { amountIn, formatAmount, typedAmount } from '../records/money/formatAmount';
import type { BrovikJobRequest } from '../records/work/jobRequests';

/** What requests, or else orders and invoices, have for this. */
interface Kinds {
  requestKind?: string;
  orderKind?: string | null;
  transactionOrigin?: string | null;
}

/** A garment that was made already. */
export const isMarketPurchase = ({ requestKind, orderKind, transactionOrigin }: Kinds): boolean =>
  transactionOrigin === 'marketplace' || [requestKind, orderKind].includes('market_purchase');

/** A garment that is sold at the price of its seller. */
export const isFixedPrice = (request: BrovikJobRequest): boolean =>
  isMarketPurchase(request) && request.marketPricingMode === 'fixed';

/**
 * Where the two sides are: nothing proposed yet; the tailor's proposal or the client's counter waits
 * for an answer; the counter was too low, and the business names the next price; the client has approved; the
 * business has accepted.
 */
type Negotiation = 'open' | 'proposed' | 'countered' | 'declined' | 'approved' | 'accepted';

const negotiations: Readonly<Record<string, Negotiation>> = {
  tailor_proposed: 'proposed',
  client_countered: 'countered',
  client_approved: 'approved',
  fixed_price_requested: 'approved',
  tailor_accepted: 'accepted',
};

const negotiationOf = ({ negotiationStatus, marketCounterDeclined }: BrovikJobRequest) =>
  marketCounterDeclined ? 'declined' : (negotiations[negotiationStatus ?? ''] ?? 'open');

export interface RequestTerms {
  isMarket: boolean;
  /** The tailor finds the fabric, and it has a price of its own. */
  hasFabric: boolean;
  /** Counts the proposals of both sides. 0 before the first. */
  version: number;
  negotiation: Negotiation;
  /** For the labour, or for a garment of the market. In naira; null before the first proposal. */
  price: number | null;
  fabricCost: number | null;
  total: number;
  /** How much of it the business may draw before the delivery, in percent. */
  labourWithdrawal: number | null;
  fabricWithdrawal: number | null;
  /** Of a garment of the market. */
  isDelivered: boolean;
  deliveryFee: number | null;
  applyVat: boolean;
}

/** The terms that are stored. */
export function termsOf(request: BrovikJobRequest): RequestTerms {
  const isMarket = isMarketPurchase(request);
  const hasFabric = !isMarket && request.fabricSource === 'tailor';
  const price = request.labourAmount;
  const fabricCost = hasFabric ? request.fabricCost : 0;
  return {
    isMarket,
    hasFabric,
    version: request.proposalVersion,
    negotiation: negotiationOf(request),
    price,
    fabricCost,
    total: request.totalAmount ?? numberOf(price) + numberOf(fabricCost),
    labourWithdrawal: isMarket ? 0 : request.labourWithdrawalPercent,
    fabricWithdrawal: hasFabric ? request.fabricWithdrawalPercent : 0,
    isDelivered: isMarket && request.marketDeliveryMethod === 'delivery',
    deliveryFee: request.marketDeliveryFee || null,
    applyVat: request.marketApplyVat,
  };
}

type BargainSide = 'tailor' | 'client';

/** Who has to answer next. Null once both agree, or when it was declined. */
export function turnOf(request: BrovikJobRequest): BargainSide | null {
  const { negotiation } = termsOf(request);
  const isOpen = ['pending_review', 'negotiating'].includes(request.workflowStage);
  if (!isOpen || negotiation === 'accepted') return null;
  return negotiation === 'proposed' ? 'client' : 'tailor';
}

/** "₦96,000 · Your turn", for one of the sides. The price is the last one that was named. */
export function bargainInWords(request: BrovikJobRequest, side: BargainSide): string {
  const { total } = termsOf(request);
  const turn = turnOf(request);
  const other = side === 'client' ? 'tailor' : 'client';
  const next = turn === side ? 'Your turn' : `Waiting for the ${other}`;
  const words = turn && (request.marketSoldOut ? 'Sold out' : next);
  return [total > 0 && formatAmount(total), words].filter(Boolean).join(' · ');
}

/** Terms as somebody types them. */
export interface TypedTerms {
  price: string;
  fabricCost: string;
  labourWithdrawal: string;
  fabricWithdrawal: string;
  /** Of a garment that is sent to its buyer. */
  deliveryFee: string;
  applyVat: boolean;
}

const typed = (value: number | null) => (value === null ? '' : String(value));

/** What the fields show first. A stored 0 is a 0 there, too. */
export const typedTermsOf = (terms: RequestTerms): TypedTerms => ({
  price: typedAmount(terms.price),
  fabricCost: typedAmount(terms.fabricCost),
  labourWithdrawal: typed(terms.labourWithdrawal),
  fabricWithdrawal: typed(terms.fabricWithdrawal),
  deliveryFee: typedAmount(terms.deliveryFee),
  applyVat: terms.applyVat,
});

/** In naira. What can't be read counts as nothing. */
export const amountOf = (text: string): number => amountIn(text) ?? 0;

/** NaN for "7,5": it could be read as 75. */
const percentOf = (text: string): number =>
  /^(\d+(\.\d+)?)?$/.test(text.trim()) ? Number(text) : NaN;

const isPercent = (value: number): boolean => value >= 0 && value <= 100;

/** The fields of a request that a proposal changes. */
export function proposedTerms({ isMarket, hasFabric }: RequestTerms, fields: TypedTerms) {
  const labourAmount = amountOf(fields.price);
  const fabricCost = hasFabric ? amountOf(fields.fabricCost) : 0;
  return {
    labourAmount,
    fabricCost,
    totalAmount: labourAmount + fabricCost,
    labourWithdrawalPercent: isMarket ? 0 : percentOf(fields.labourWithdrawal),
    fabricWithdrawalPercent: hasFabric ? percentOf(fields.fabricWithdrawal) : 0,
  };
}

type ProposedTerms = ReturnType<typeof proposedTerms>;

type Problem = [title: string, message: string];

const missing: Record<BargainSide, Record<'garment' | 'labour' | 'fabric', string>> = {
  tailor: {
    garment: 'Enter the negotiated garment price before sending the proposal.',
    labour: 'Enter a valid labour price before sending the proposal.',
    fabric: 'Enter the Tailor-Sourced fabric cost before sending the proposal.',
  },
  client: {
    garment: 'Enter your counter price for the garment.',
    labour: 'Enter a valid labour price for your counter offer.',
    fabric: 'Enter the proposed Tailor-Sourced fabric cost.',
  },
};

const priceProblem = (side: BargainSide, isMarket: boolean): Problem =>
  isMarket
    ? ['Garment Price Required', missing[side].garment]
    : ['Labour Price Required', missing[side].labour];

/** The first thing that is wrong with the terms that somebody wants to send. */
export function termsProblem(
  side: BargainSide,
  { isMarket, hasFabric }: RequestTerms,
  proposed: ProposedTerms,
): Problem | null {
  const checks: [isWrong: boolean, problem: Problem][] = [
    [proposed.labourAmount <= 0, priceProblem(side, isMarket)],
    [hasFabric && proposed.fabricCost <= 0, ['Fabric Cost Required', missing[side].fabric]],
    [
      !isPercent(proposed.labourWithdrawalPercent),
      ['Invalid Labour Withdrawal', 'Labour withdrawal percentage must be between 0 and 100.'],
    ],
    [
      !isPercent(proposed.fabricWithdrawalPercent),
      ['Invalid Fabric Withdrawal', 'Fabric withdrawal percentage must be between 0 and 100.'],
    ],
  ];
  return checks.find(([isWrong]) => isWrong)?.[1] ?? null;
}

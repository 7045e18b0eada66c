import { type Fields, firstText } from '@/base/fields';

/** A target of the workspace, and the field of the push with the id of the record to open there. */
type NoticeTarget = readonly [target: string, record: string];

const clientOrder: NoticeTarget = ['individual_client_order', 'orderId'];
const clientRequest: NoticeTarget = ['individual_client_order', 'requestId'];
const jobAnswer: NoticeTarget = ['individual_client_requests', 'requestId'];
const incomingOrder: NoticeTarget = ['business_incoming_orders', 'requestId'];
const businessOrder: NoticeTarget = ['business_order', 'orderId'];
const businessFunds: NoticeTarget = ['business_funds', ''];
const clientCase: NoticeTarget = ['individual_dispute_case', 'caseId'];

/** Where notices and pushes of tailoring lead, by their type. */
const targets: Readonly<Record<string, NoticeTarget>> = {
  brovik_business_card: ['individual_received_cards', 'cardId'],
  brovik_business_card_accepted: ['business_clients_colleagues', 'clientUid'],
  brovik_handshake_request: ['business_pending_handshakes', 'handshakeId'],
  brovik_handshake_accepted: ['individual_following', 'handshakeId'],
  brovik_handshake_declined: ['individual_handshakes', 'handshakeId'],
  brovik_job_request: incomingOrder,
  brovik_market_interest: incomingOrder,
  brovik_job_terms_proposed: clientRequest,
  brovik_market_terms_proposed: clientRequest,
  brovik_job_terms_countered: incomingOrder,
  brovik_job_terms_approved: incomingOrder,
  brovik_market_terms_countered: incomingOrder,
  brovik_market_terms_approved: incomingOrder,
  brovik_job_request_accepted: jobAnswer,
  brovik_job_request_declined: jobAnswer,
  brovik_proforma_invoice: ['individual_client_proforma', 'piId'],
  order_ready: clientOrder,
  order_dispatched: clientOrder,
  order_handed_over: clientOrder,
  order_cancelled: clientOrder,
  order_reopened: clientOrder,
  pickup_scheduled: clientOrder,
  delivery_requested: clientOrder,
  ready_for_pickup: clientOrder,
  out_for_delivery: clientOrder,
  order_client_left: businessOrder,
  brovik_verified_job_rating: businessOrder,
  cofra_payment_received: businessFunds,
  cofra_payment_released: businessFunds,
  cofra_early_share: businessFunds,
  cofra_payment_refunded: ['business_invoice', 'piId'],
  brovik_sublet: ['business_sublet', 'noticeId'],
  brovik_case_opened: clientCase,
  brovik_case_message: clientCase,
  brovik_return_inspected: clientCase,
};

export const noticeTypes: readonly string[] = [
  ...Object.keys(targets),
  'brovik_market_fulfilment',
  'brovik_dispute_case',
];

/** The target of a notice or push, and the record. Without one, the workspace opens on its first page. */
export function targetOf(type: string, push: Fields = {}): NoticeTarget {
  // These go to both sides.
  if (type === 'brovik_market_fulfilment') {
    // The sale is gone, and only its request can be shown.
    if (firstText(push, 'requestId')) return clientRequest;
    const isReceived = firstText(push, 'status').toLowerCase() === 'delivered';
    return [isReceived ? 'business_market' : 'individual_market', 'agreementId'];
  }
  if (type === 'brovik_dispute_case') return [`${firstText(push, 'side')}_dispute_case`, 'caseId'];
  return (Object.hasOwn(targets, type) && targets[type]) || ['', ''];
}
